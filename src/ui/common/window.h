#pragma once

#include <any>
#include <memory>
#include <string>
#include <string_view>

#include "engine/widget.h"

class Game;
class VillageCommands;

// Where a window lives and what it may ask for. It names no other window: it opens them by key.
class WindowHost {
public:
    virtual ~WindowHost() = default;
    virtual Node& layer() = 0;                                             // the HUD layer, at the depths of depths.h
    virtual void openPage(std::string_view key, std::any parameter = {}) = 0;    // unknown: a tip that it comes later
    virtual void closeTop() = 0;
    virtual VillageCommands* village() = 0;                                // null while another scene is shown
};

// One window: a layout, a class, a function that opens it. Made on first use, then shown and hidden.
class Window {
public:
    Window(Game& game, WindowHost& host, std::string_view layout);
    virtual ~Window();

    void open(std::any parameter = {});
    void close();
    bool isOpen() const;
    Widget& root() { return *root_; }

    // What changed marks it; it redraws once a frame, and only while it is open.
    void markStale() { stale_ = true; }

protected:
    virtual void opened(const std::any&) {}
    virtual void closed() {}
    virtual void refresh() {}

    Game& game;
    WindowHost& host;

private:
    std::shared_ptr<Widget> root_;
    bool stale_ = false;
};
