#pragma once

#include <any>
#include <initializer_list>
#include <string_view>

#include "core/connection.h"
#include "engine/layout/bind.h"
#include "player/events.h"

class Game;
class VillageCommands;

// Where a window lives and what it may ask for. It names no other window: it opens them by key.
class WindowHost {
public:
    virtual ~WindowHost() = default;
    virtual Node& layer() = 0;  // the HUD layer, at the depths of depths.h
    virtual void openPage(std::string_view key, std::any parameter = {}) = 0;  // unknown: a tip that it comes later
    virtual void closeTop() = 0;
    virtual void closeAll() = 0;             // back to the village
    virtual VillageCommands* village() = 0;  // null while another scene is shown
};

// One window: a layout, a class, a function that opens it. Made on first use, then shown and hidden.
//     class ShopWindow : public Window {
//     public:
//         ShopWindow(Game& game, WindowHost& host) : Window(game, host, "res/ui/newui/shop.json") {
//             close.onTap = [this] { leave(); };
//             follow({Topic::Account});
//         }
//     protected:
//         void refresh() override { gems.setNumber(...); }
//     private:
//         Button& close = bind("btn_close");
//         Label& gems = bind("label_gems");
//     };
class Window {
public:
    Window(Game& game, WindowHost& host, std::string_view layout);
    virtual ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    void open(std::any parameter = {});  // the host does; others call `WindowHost::openPage`
    void show();                         // again, as it was left
    void close();
    bool isOpen() const { return open_; }
    Widget& root() { return *root_; }

    // What changed marks it; it redraws once a frame, and only while it is open.
    void markStale() { stale_ = true; }
    virtual bool back() { return false; }  // the Back key: true when the window did something of its own with it

protected:
    void leave() { host.closeTop(); }                  // what a close button does
    void follow(std::initializer_list<Topic> topics);  // stale whenever one of them changes

    virtual void opened(const std::any&) {}
    virtual void closed() {}
    virtual void refresh() {}

    Game& game;
    WindowHost& host;

private:
    void redraw();

    std::shared_ptr<Widget> root_;

protected:
    const Bind bind;  // the widgets of the layout by name

private:
    bool open_ = false, stale_ = true;
    Connections listening_;
};
