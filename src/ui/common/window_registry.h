#pragma once

#include <functional>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "core/connection.h"
#include "ui/common/window.h"

// All windows of the village by key. Each is made when it is first asked for; pages that led to the open one wait
// behind it and come back, as they were, when it closes.
class WindowRegistry : public WindowHost {
public:
    using Factory = std::function<std::unique_ptr<Window>(Game&, WindowHost&)>;

    WindowRegistry(Game& game, std::shared_ptr<Node> layer);
    ~WindowRegistry() override;

    // Each family of windows registers its own: windows.add<ShopWindow>("shop").
    template <class Kind>
    void add(std::string key) {
        add(std::move(key), [](Game& game, WindowHost& host) { return std::make_unique<Kind>(game, host); });
    }
    void add(std::string key, Factory factory) { factories_.insert_or_assign(std::move(key), std::move(factory)); }
    std::vector<std::string> keys() const;

    Window* find(std::string_view key);  // made if need be; null for a key that nobody has registered
    template <class Kind>
    Kind* find(std::string_view key) {
        return dynamic_cast<Kind*>(find(key));
    }

    Node& layer() override { return *layer_; }
    void openPage(std::string_view key, std::any parameter = {}) override;
    void closeTop() override;
    void closeAll() override;
    const std::string& topPage() const;  // its key; empty when none is open
    VillageCommands* village() override { return village_; }
    void setVillage(VillageCommands* village) { village_ = village; }

private:
    struct Page {
        std::string key;
        std::any parameter;
        int visit = 0;  // which opening of the window this was
    };

    void openTop();
    bool goBack();
    void showShade(bool shown);

    Game& game_;
    std::shared_ptr<Node> layer_, shade_;
    VillageCommands* village_ = nullptr;
    std::map<std::string, Factory, std::less<>> factories_;
    std::map<std::string, std::unique_ptr<Window>, std::less<>> windows_;
    std::map<std::string, int, std::less<>>
        lastVisit_;            // by key: a window that was opened with something else in between
    std::vector<Page> pages_;  // the last one is open
    int visits_ = 0;
    Connection backKey_;
};
