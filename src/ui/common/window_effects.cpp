/*
 * Runs the scaling and fading with which windows and dialogs come and go, and puts lights on
 * buttons. The effects on one node share a motion name, so a new one takes the place of the one
 * under way.
 */
#include "ui/common/window_effects.h"

#include "config/design_config.h"
#include "engine/figure/figure.h"
#include "engine/node/action.h"
#include "engine/node/node.h"
#include "engine/widget/widget.h"
#include "game.h"

namespace {

constexpr std::string_view motion = "window";  // a window that is opened while it closes stays open

void shrinkAway(Node& window, float seconds, float scale) {
    if (!window.visible()) return;
    window.setScale(1);
    // The window ends hidden but still shrunk, so whatever shows it again has to set its scale, as
    // openWindowAction and stopWindowAction do.
    window.run(sequence({scaleTo(seconds, scale).eased(Ease::BackIn), hide()}), motion);
}

}  // namespace

void openWindowAction(Node& window) {
    if (!window.visible()) return;
    window.setScale(static_cast<float>(g_DesignConfig.window_scale_start));
    window.run(scaleTo(static_cast<float>(g_DesignConfig.window_shake_time), 1.0f).eased(Ease::BackOut), motion);
}

void stopWindowAction(Node& window) {
    // Also stops a closing under way, whose last step would hide the window that has just been
    // shown.
    window.stop(motion);
    window.setScale(1);
}

void closeWindowAction(Node& window) { shrinkAway(window, 0.25f, 0.96f); }

void closeSmallWindowAction(Node& window) { shrinkAway(window, 0.3f, 0.5f); }

void popUp(Node& all, Node& frame) {
    all.setOpacity(0);
    all.run(fadeTo(0.12f, 1), motion);
    frame.setScale(0.82f);
    frame.run(scaleTo(0.24f, 1.0f).eased(Ease::BackOut), motion);
}

void popAway(Node& all, Node& frame) {
    // Both effects take 0.12 seconds, so the frame has finished shrinking when everything is
    // removed.
    all.run(sequence({fadeTo(0.12f, 0), removeSelf()}), motion);
    frame.run(scaleTo(0.12f, 0.9f).eased(Ease::In), motion);
}

Figure& highlight(Game& game, Widget& button, HighlightKind kind, float scale) {
    const bool gift = kind == HighlightKind::Gift;
    const char* rays = "res/effect/dungeon/jmtx_icontx/jmtx_icontx";
    const char* stars = "res/effect/common/zy_an_yxtx/zy_an_yxtx";
    // With the children at depth 1, a light at 0 lies behind them and one at 2 in front.
    for (const auto& part : button.children()) part->setDepth(1);
    Figure& light = button.add(game.host.figures.makeFrom(gift ? rays : stars), gift ? 0 : 2);
    light.setPosition({button.size().width / 2, button.size().height / 2});
    light.setScale(scale);
    light.play("run", true);
    return light;
}
