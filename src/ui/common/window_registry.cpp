#include "ui/common/window_registry.h"

#include <fmt/format.h>

#include <algorithm>
#include <ranges>
#include <stdexcept>

#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "game.h"
#include "ui/common/depths.h"

WindowRegistry::WindowRegistry(Game& game, std::shared_ptr<Node> layer) : game_(game), layer_(std::move(layer)) {
    shade_ = game.host.ui.load("res/ui/newui/page_shade.json");
    shade_->setVisible(false);
    layer_->add(shade_, depths::page);
}

WindowRegistry::~WindowRegistry() { shade_->removeFromParent(); }

void WindowRegistry::insert(std::string_view key, Entry entry) { entries_.insert_or_assign(key, std::move(entry)); }

std::vector<std::string_view> WindowRegistry::keys() const {
    const auto keys = std::views::keys(entries_);
    return {keys.begin(), keys.end()};
}

std::vector<Opening> WindowRegistry::examples(std::string_view key) const {
    const auto entry = entries_.find(key);
    return entry == entries_.end() ? std::vector<Opening>{} : entry->second.examples(game_);
}

Window* WindowRegistry::find(std::string_view key) {
    const auto found = entries_.find(key);
    if (found == entries_.end()) return nullptr;
    Entry& entry = found->second;
    if (!entry.window) entry.window = entry.make({game_, *this, found->first});
    return entry.window.get();
}

void WindowRegistry::openPage(Opening opening) {
    if (!find(opening.key)) throw std::logic_error(fmt::format("no window is registered as {}", opening.key));
    if (topPage() == opening.key) {  // the open window shows something else now; Back needn't lead through it twice
        opening.lies = visits_.back().opening.lies;
        visits_.pop_back();
    }
    visits_.push_back({std::move(opening), ++lastNumber_});
    backKey_ = game_.host.stage.onBack([this] { return goBack(); });
    arrange(false);  // a window that makes room for another is gone at once
}

void WindowRegistry::replaceTop(Opening opening) {
    if (!visits_.empty()) visits_.pop_back();
    openPage(std::move(opening));
}

void WindowRegistry::closeTop() { closePage(topPage()); }

void WindowRegistry::closePage(std::string_view key) {
    const auto isMeant = [key](const Visit& visit) { return visit.opening.key == key; };
    const auto latest = std::find_if(visits_.rbegin(), visits_.rend(), isMeant);
    if (latest == visits_.rend()) return;
    visits_.erase(std::next(latest).base());
    arrange(true);
}

void WindowRegistry::closeAll() {
    if (visits_.empty()) return;
    visits_.clear();
    arrange(true);
}

std::string_view WindowRegistry::topPage() const { return visits_.empty() ? "" : visits_.back().opening.key; }

bool WindowRegistry::isOpen(std::string_view key) const {
    const auto entry = entries_.find(key);
    return entry != entries_.end() && entry->second.window && entry->second.window->isOpen();
}

// The visits whose windows are in sight, from the lowest to the top. A window can be seen only once: with its latest
// visit.
std::vector<WindowRegistry::Visit> WindowRegistry::inSight() const {
    std::vector<Visit> seen;
    for (const Visit& visit : std::views::reverse(visits_)) {
        const auto isSameWindow = [&](const Visit& other) { return other.opening.key == visit.opening.key; };
        if (std::ranges::none_of(seen, isSameWindow)) seen.insert(seen.begin(), visit);
        if (visit.opening.lies == Lies::Instead) break;
    }
    return seen;
}

// Makes the screen show what the back stack says. A window that opens or closes meanwhile may open or close others: the
// newer call of this function then does all that is left.
void WindowRegistry::arrange(bool closingEffect) {
    const int mine = ++arrangements_;
    const std::vector<Visit> seen = inSight();
    const Nodes order = layer_->children();
    for (auto& [key, entry] : entries_) {
        const auto isThis = [&key = key](const Visit& visit) { return visit.opening.key == key; };
        if (entry.window && std::ranges::none_of(seen, isThis)) entry.window->close(closingEffect);
        if (mine != arrangements_) return;
    }
    for (const Visit& visit : seen) {
        const Nodes closing = closingAbove(*entries_.at(visit.opening.key).window, order);
        bringUp(visit, &visit == &seen.back());
        if (mine != arrangements_) return;
        for (const auto& window : closing) layer_->add(window->removeFromParent(), depths::page);
    }
    showShade(!seen.empty());
    if (seen.empty()) backKey_.disconnect();
}

// The windows that are still on their way out and lay over this one when the layer had that order.
WindowRegistry::Nodes WindowRegistry::closingAbove(Window& window, const Nodes& order) const {
    Nodes closing;
    if (!window.isOpen()) return closing;
    const auto isClosing = [this](const std::shared_ptr<Node>& node) {
        return node->visible() && std::ranges::any_of(std::views::values(entries_), [&node](const Entry& entry) {
                   return entry.window && &entry.window->root() == node.get() && !entry.window->isOpen();
               });
    };
    const auto own = std::ranges::find(order, &window.root(), &std::shared_ptr<Node>::get);
    std::copy_if(own, order.end(), std::back_inserter(closing), isClosing);
    return closing;
}

void WindowRegistry::bringUp(const Visit& visit, bool onTop) {
    const int mine = arrangements_;
    Entry& entry = entries_.at(visit.opening.key);
    Window& window = *entry.window;
    if (onTop) layer_->add(shade_->removeFromParent(), depths::page);
    layer_->add(window.root().removeFromParent(), depths::page);

    const bool isNew = std::exchange(entry.lastVisit, visit.number) != visit.number;
    if (isNew) entry.opened(window, visit.opening.parameter);
    if (mine == arrangements_ && (isNew || !window.isOpen())) window.show(!isNew || visit.opening.withEffect);
}

// During a fight the windows wait out of sight, for the way back to the map of expeditions.
bool WindowRegistry::goBack() {
    if (visits_.empty() || !layer_->shownOnStage()) return false;
    if (!find(topPage())->back()) closeTop();
    return true;
}

void WindowRegistry::showShade(bool shown) {
    if (!shown) return shade_->run(sequence({fadeTo(0.2f, 0), hide()}), "shade");
    if (!shade_->visible()) shade_->setOpacity(0);
    shade_->setVisible(true);
    shade_->run(fadeTo(0.15f, 1), "shade");
}
