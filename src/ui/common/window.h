#pragma once

#include <initializer_list>
#include <string_view>
#include <type_traits>

#include "core/connection.h"
#include "core/lifetime.h"
#include "engine/layout/bind.h"
#include "player/events.h"
#include "ui/common/page.h"

class Game;
class Player;
class VillageCommands;

// Where a window lives and what it may ask for. A window names no other window's class: it opens them by key.
class WindowHost {
public:
    virtual ~WindowHost() = default;
    virtual Node& layer() = 0;  // at the depths of depths.h

    virtual void openPage(Opening opening) = 0;
    template <class Parameter>
    void openPage(const Page<Parameter>& page, std::type_identity_t<Parameter> parameter) {
        openPage(page.with(std::move(parameter)));
    }
    virtual void replaceTop(Opening opening) = 0;  // Back doesn't lead to the one that it replaces
    virtual void closeTop() = 0;
    virtual void closePage(std::string_view key) = 0;  // also from under others, which stay
    virtual void closeAll() = 0;                       // back to the scene
    virtual VillageCommands* village() = 0;            // null while another scene is shown
};

// What the registry hands to a window that it makes.
struct WindowSetup {
    Game& game;
    WindowHost& windows;
    std::string_view key;
};

// One window: a layout and a class in one .cpp file. Made on first use, then shown and hidden.
//     class GoodsWindow : public Window {
//     public:
//         explicit GoodsWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/shop_goods.json") {
//             closeWith({"btn_close"});
//             follow({Topic::Account});
//         }
//         // Both only where the page has a parameter; without one, `void opened()` is called if it is there.
//         void opened(const ShopShelf& shelf) { shelf_ = shelf; }
//         static std::vector<ShopShelf> examples(Game&) { return {{SHOP_ARMY}, {SHOP_MALL}}; }
//     private:
//         void refresh() override { gems_.setNumber(player().gem); }
//         Label& gems_ = bind("label_gems");
//     };
// The console opens it with its `examples`, and the test of all windows with each of them.
class Window {
public:
    Window(const WindowSetup& setup, std::string_view layout);
    virtual ~Window();
    Window(const Window&) = delete;
    Window& operator=(const Window&) = delete;

    void show(bool withEffect);  // the registry does; others call `WindowHost::openPage`
    void close(bool withEffect);
    bool isOpen() const { return open_; }
    Widget& root() { return *root_; }

    // A stale window redraws once a frame, and only while it is open.
    void markStale() { stale_ = true; }
    virtual bool back() { return false; }  // the Back key: true when the window did something of its own with it

protected:
    void leave() { windows.closePage(key_); }                         // what a close button does
    void closeWith(std::initializer_list<std::string_view> buttons);  // each of them leaves
    void follow(std::initializer_list<Topic> topics);                 // stale whenever one of them changes
    void followSeconds();  // stale with every second of the account's clock: it shows times that run
    template <class Kind>
    void hear(std::function<void(const Kind&)> act) {  // also while it is closed
        listen([act = std::move(act)](const Event& event) { on<Kind>(event, act); });
    }
    void nameForGuide(std::string keyNode, Widget& control);  // the tutorial may point at it

    std::shared_ptr<void> busy();  // request(...).holds(busy()): the busy overlay until the answer

    Player& player() const;  // the own one
    Ui& ui() const;

    virtual void closed() {}
    virtual void refresh() {}

    bool shrinksOnClose = false;  // it shrinks to half its size as it closes

    Game& game;
    WindowHost& windows;
    Lifetime life;  // for continuations: request(...).then(life, ...)

private:
    void listen(std::function<void(const Event&)> listener);
    void redraw();

    std::string_view key_;
    std::shared_ptr<Widget> root_;

protected:
    const Bind bind;  // the widgets of the layout by name

private:
    bool open_ = false, stale_ = true;
    Connections listening_;
};
