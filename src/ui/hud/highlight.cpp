/*
 * Hangs a looping light in the middle of a button, as a child of it.
 */
#include "ui/hud/highlight.h"

#include "engine/figure/figure.h"
#include "engine/widget/widget.h"
#include "game.h"

Figure& highlight(Game& game, Widget& button, HighlightKind kind, float scale) {
    const bool gift = kind == HighlightKind::Gift;
    const char* rays = "res/effect/dungeon/jmtx_icontx/jmtx_icontx";
    const char* stars = "res/effect/common/zy_an_yxtx/zy_an_yxtx";
    // The button's own parts move to depth 1, which leaves room for rays behind them at 0 and
    // stars above them at 2.
    for (const auto& part : button.children()) part->setDepth(1);
    Figure& light = button.add(game.host.figures.makeFrom(gift ? rays : stars), gift ? 0 : 2);
    light.setPosition({button.size().width / 2, button.size().height / 2});
    light.setScale(scale);
    light.play("run", true);
    return light;
}
