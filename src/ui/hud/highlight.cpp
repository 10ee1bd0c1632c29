#include "ui/hud/highlight.h"

#include "engine/figure.h"
#include "engine/widget.h"
#include "game.h"

Figure& highlight(Game& game, Widget& button, HighlightKind kind, float scale) {
    const bool gift = kind == HighlightKind::Gift;
    Figures figures(game.host.files, game.host.pictures);
    figures.load(gift ? "res/effect/dungeon/jmtx_icontx/jmtx_icontx.ExportJson"
                      : "res/effect/common/zy_an_yxtx/zy_an_yxtx.ExportJson");
    for (const auto& part : button.children()) part->setDepth(1);
    Figure& light = button.add(figures.make(gift ? "jmtx_icontx" : "zy_an_yxtx"), gift ? 0 : 2);
    light.setPosition({button.size().width / 2, button.size().height / 2});
    light.setScale(scale);
    light.play("run", true);
    return light;
}
