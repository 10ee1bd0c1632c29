#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string_view>
#include <vector>

#include "core/connection.h"
#include "ui/common/window.h"

// Windows by key, on one layer. The village has one, `g_UIMgr`; a scene with windows of its own makes another.
// A window is made when it is first asked for. Pages that led to the open one wait behind it and come back, as they
// were, when it closes.
class WindowRegistry : public WindowHost {
public:
    WindowRegistry(Game& game, std::shared_ptr<Node> layer);
    ~WindowRegistry() override;

    // Each family of windows registers its own: windows.add<GoodsWindow>(shop_goods_ui).
    template <class Kind, class Parameter>
    void add(const Page<Parameter>& page);
    std::vector<std::string_view> keys() const;
    std::vector<Opening> examples(std::string_view key) const;  // ways to open it with the account as it is now

    Window* find(std::string_view key);  // made if need be; null for a key that nobody has registered

    Node& layer() override { return *layer_; }
    using WindowHost::openPage;
    void openPage(Opening opening) override;
    void replaceTop(Opening opening) override;
    void closeTop() override;
    void closePage(std::string_view key) override;
    void closeAll() override;
    std::string_view topPage() const;         // its key; empty when none is open
    bool isOpen(std::string_view key) const;  // in sight, on top or under one that lies above
    VillageCommands* village() override { return village_; }
    void setVillage(VillageCommands* village) { village_ = village; }

private:
    struct Entry {
        std::function<std::unique_ptr<Window>(const WindowSetup&)> make;
        std::function<void(Window&, const std::any& parameter)> opened;
        std::function<std::vector<Opening>(Game&)> examples;
        std::unique_ptr<Window> window;
        int lastVisit = 0;  // the one whose parameter the window holds
    };
    struct Visit {
        Opening opening;
        int number = 0;
    };

    using Nodes = std::vector<std::shared_ptr<Node>>;

    void insert(std::string_view key, Entry entry);
    std::vector<Visit> inSight() const;
    void arrange(bool closingEffect);
    Nodes closingAbove(Window& window, const Nodes& order) const;
    void bringUp(const Visit& visit, bool onTop);
    bool goBack();
    void showShade(bool shown);

    Game& game_;
    std::shared_ptr<Node> layer_, shade_;
    VillageCommands* village_ = nullptr;
    std::map<std::string_view, Entry> entries_;
    std::vector<Visit> visits_;  // the back stack; the last one is on top
    int lastNumber_ = 0;
    int arrangements_ = 0;  // tells `arrange` that a window has opened or closed another meanwhile
    Connection backKey_;
};

template <class Kind, class Parameter>
void WindowRegistry::add(const Page<Parameter>& page) {
    const auto make = [](const WindowSetup& setup) -> std::unique_ptr<Window> { return std::make_unique<Kind>(setup); };
    const auto opened = [](Window& window, [[maybe_unused]] const std::any& parameter) {
        [[maybe_unused]] Kind& kind = static_cast<Kind&>(window);
        if constexpr (!std::same_as<Parameter, NoParameter>)
            kind.opened(std::any_cast<const Parameter&>(parameter));
        else if constexpr (requires { kind.opened(); })
            kind.opened();
    };
    const auto examples = [page]([[maybe_unused]] Game& game) {
        std::vector<Opening> openings;
        if constexpr (std::same_as<Parameter, NoParameter>)
            openings.push_back(page);
        else
            for (const Parameter& example : Kind::examples(game)) openings.push_back(page.with(example));
        return openings;
    };
    insert(page.key, {make, opened, examples});
}
