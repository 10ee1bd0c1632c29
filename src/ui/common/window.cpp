#include "ui/common/window.h"

#include <algorithm>

#include "game.h"
#include "player/player.h"
#include "ui/common/depths.h"
#include "ui/common/window_effects.h"

Window::Window(Game& game, WindowHost& host, std::string_view layout)
    : game(game), host(host), root_(game.host.ui.load(layout)), bind(game.host.ui, *root_, layout) {
    root().setVisible(false);
    root().eachFrame(
        [this](double) {
            if (open_ && stale_) redraw();
        },
        "refresh");
    host.layer().add(root_, depths::page);
}

Window::~Window() { root().removeFromParent(); }

void Window::open(std::any parameter) {
    opened(parameter);
    show();
}

void Window::show() {
    open_ = true;
    redraw();  // now: nobody sees the state it was left in
    root().setVisible(true);
    root().pauseTouches(false);
    openWindowAction(root());
}

void Window::close() {
    if (!std::exchange(open_, false)) return;
    root().pauseTouches(true);  // a second tap on its way out does nothing
    closeWindowAction(root());
    closed();
}

void Window::follow(std::initializer_list<Topic> topics) {
    listening_ += game.MyPlayer->events.connect([this, topics = std::vector(topics)](const Event& event) {
        on<Changed>(event, [&](const Changed& changed) { stale_ |= std::ranges::count(topics, changed.topic) > 0; });
    });
}

void Window::redraw() {
    stale_ = false;
    refresh();
}
