#include "ui/common/window_registry.h"

#include <ranges>

#include "core/log.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "game.h"
#include "ui/common/depths.h"
#include "ui/common/tips.h"

WindowRegistry::WindowRegistry(Game& game, std::shared_ptr<Node> layer) : game_(game), layer_(std::move(layer)) {
    shade_ = game.host.ui.load("res/ui/newui/page_shade.json");
    shade_->setVisible(false);
    layer_->add(shade_, depths::shade);
}

WindowRegistry::~WindowRegistry() { shade_->removeFromParent(); }

std::vector<std::string> WindowRegistry::keys() const {
    const auto keys = std::views::keys(factories_);
    return {keys.begin(), keys.end()};
}

Window* WindowRegistry::find(std::string_view key) {
    if (const auto made = windows_.find(key); made != windows_.end()) return made->second.get();
    const auto factory = factories_.find(key);
    if (factory == factories_.end()) return nullptr;
    return (windows_[factory->first] = factory->second(game_, *this)).get();
}

void WindowRegistry::openPage(std::string_view key, std::any parameter) {
    if (!find(key)) {
        devLog("No window is registered as {}.", key);
        game_.tips->showTips(0, "敬请期待！");
        return;
    }
    if (!pages_.empty()) find(pages_.back().key)->close();
    pages_.push_back({std::string(key), std::move(parameter)});
    openTop();
    showShade(true);
    backKey_ = game_.host.stage.onBack([this] { return goBack(); });
}

void WindowRegistry::openTop() {
    Page& page = pages_.back();
    Window& window = *find(page.key);
    layer_->add(window.root().removeFromParent(), window.root().depth());  // above those opened before it
    int& last = lastVisit_[page.key];
    if (page.visit != 0 && page.visit == last) {
        window.markStale();
        window.show();
        return;
    }
    last = page.visit = ++visits_;
    window.open(page.parameter);
}

void WindowRegistry::closeTop() {
    if (pages_.empty()) return;
    find(pages_.back().key)->close();
    pages_.pop_back();
    if (!pages_.empty()) return openTop();
    showShade(false);
    backKey_.disconnect();
}

void WindowRegistry::closeAll() {
    if (pages_.empty()) return;
    pages_.erase(pages_.begin(), pages_.end() - 1);
    closeTop();
}

const std::string& WindowRegistry::topPage() const {
    static const std::string none;
    return pages_.empty() ? none : pages_.back().key;
}

bool WindowRegistry::goBack() {
    if (pages_.empty()) return false;
    if (!find(pages_.back().key)->back()) closeTop();
    return true;
}

void WindowRegistry::showShade(bool shown) {
    if (!shown) return shade_->run(sequence({fadeTo(0.2f, 0), hide()}), "shade");
    if (!shade_->visible()) shade_->setOpacity(0);
    shade_->setVisible(true);
    shade_->run(fadeTo(0.15f, 1), "shade");
}
