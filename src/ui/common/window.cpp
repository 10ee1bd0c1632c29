/*
 * Keeps a window's layout, visibility and redrawing together. Events and the account's clock only
 * mark the window stale; a callback on the root then redraws it in the next frame if it is open,
 * so many changes in one frame cost one refresh. show redraws at once whether stale or not, which
 * is why a closed window may miss changes.
 */
#include "ui/common/window.h"

#include <algorithm>

#include "game.h"
#include "guideline/guide_line.h"
#include "player/player.h"
#include "ui/common/depths.h"
#include "ui/common/dialogs.h"
#include "ui/common/window_effects.h"

Window::Window(const WindowSetup& setup, std::string_view layout)
    : game(setup.game), windows(setup.windows), key_(setup.key), root_(ui().load(layout)), bind(ui(), *root_, layout) {
    root().setVisible(false);
    root().eachFrame(
        [this](double) {
            if (open_ && stale_) redraw();
        },
        "refresh");
    windows.layer().add(root_, depths::page);
}

// The layer shares the root, and the root's callbacks use this window, so it has to leave the
// layer here.
Window::~Window() { root().removeFromParent(); }

Player& Window::player() const { return *game.MyPlayer; }

Ui& Window::ui() const { return game.host.ui; }

void Window::show(bool withEffect) {
    open_ = true;
    redraw();  // at once, so that nobody sees what it showed last
    // This has to come before the effect, as openWindowAction does nothing to a hidden window.
    root().setVisible(true);
    root().pauseTouches(false);
    if (withEffect) return openWindowAction(root());
    stopWindowAction(root());
}

void Window::close(bool withEffect) {
    // Makes closed() run once for each time the window was open. It runs as the effect starts, not
    // when it ends.
    if (!std::exchange(open_, false)) return;
    root().pauseTouches(true);  // a second tap on its way out does nothing
    if (!withEffect)
        root().setVisible(false);
    else if (shrinksOnClose)
        closeSmallWindowAction(root());
    else
        closeWindowAction(root());
    closed();
}

void Window::closeWith(std::initializer_list<std::string_view> buttons) {
    for (const std::string_view name : buttons) bind.widget(name).onTap = [this] { leave(); };
}

void Window::follow(std::initializer_list<Topic> topics) {
    // The topics are copied because the array behind an initializer_list doesn't outlive the call.
    hear<Changed>([this, topics = std::vector(topics)](const Changed& changed) {
        stale_ |= std::ranges::count(topics, changed.topic) > 0;
    });
}

void Window::followSeconds() {
    root().eachFrame([this, drawn = std::int64_t{}](double) mutable {
        if (!open_ || drawn == player().serverTick) return;
        drawn = player().serverTick;
        stale_ = true;
    });
}

void Window::listen(std::function<void(const Event&)> listener) {
    listening_ += player().events.connect(std::move(listener));
}

void Window::nameForGuide(std::string keyNode, Widget& control) {
    game.g_GuideLine->setKeyNode(std::move(keyNode), targetOf(control));
}

std::shared_ptr<void> Window::busy() { return game.dialogs->busy.during(root()); }

void Window::redraw() {
    // Cleared before refresh, so that a mark set during it lasts until the next frame.
    stale_ = false;
    refresh();
}
