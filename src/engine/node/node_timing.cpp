/*
 * Runs a node's timers and actions. Starting one creates the `Timing` on first use;
 * `Stage::advance` collects nodes through `listActive` and calls `advance` on them, which steps
 * timers, then actions, then `update`. Callbacks may start or stop things and even remove the
 * node, so stopping an action only marks it, and the entry is erased after the loop.
 */
#include "engine/node/node_timing.h"

#include <algorithm>

Node::Timing& Node::timing() {
    if (!timing_) timing_ = std::make_unique<Timing>();
    return *timing_;
}

void Node::Timing::add(Connection connection, std::string_view key) {
    // Ended timers are cleared out here, when the next one is added, so the list does not grow
    // without end.
    std::erase_if(ticking, [](const Ticking& each) { return !each.connection; });
    ticking.push_back({std::string(key), std::move(connection)});
}

// What a callback starts begins with the next frame, what it stops goes no further in this one.
void Node::Timing::advanceActions(Node& node, double seconds) {
    const std::size_t count = actions.size();
    for (std::size_t i = 0; i < count && present; ++i) {
        // A copy of the pointer, because a callback that starts an action may make the vector move
        // its contents.
        const auto playing = actions[i];
        if (playing->stopped) continue;
        // The action gets both flags by address, so it can notice in the middle of its work that
        // it was stopped or that the node left.
        ActionTime time{seconds, &playing->stopped, &present};
        try {
            if (playing->run->advance(node, time)) playing->stopped = true;
        } catch (...) {
            playing->stopped = true;  // otherwise the action would fail again in each frame
            throw;
        }
    }
    std::erase_if(actions, [](const auto& playing) { return playing->stopped; });
}

void Node::run(Action action, std::string_view key) {
    // An empty key must not reach `stop`, which would take it as a match for everything started
    // without one.
    if (!key.empty()) stop(key);
    timing().actions.push_back(std::make_shared<Timing::Playing>(std::move(action), key));
}

void Node::every(double seconds, std::function<void()> tick, std::string_view key) {
    if (!key.empty()) stop(key);
    timing().add(timing().timers.every(seconds, std::move(tick)), key);
}

void Node::after(double seconds, std::function<void()> call, std::string_view key) {
    if (!key.empty()) stop(key);
    timing().add(timing().timers.after(seconds, std::move(call)), key);
}

void Node::eachFrame(std::function<void(double)> update, std::string_view key) {
    if (!key.empty()) stop(key);
    timing().add(timing().timers.eachFrame(std::move(update)), key);
}

void Node::stop(std::string_view key) {
    if (!timing_) return;
    for (const auto& playing : timing_->actions)
        if (playing->key == key) playing->stopped = true;
    // The entry stays in the list, disconnected; erasing it could upset a walk that is under way.
    for (auto& ticking : timing_->ticking)
        if (ticking.key == key) ticking.connection.disconnect();
}

void Node::stopAllActions() {
    if (!timing_) return;
    for (const auto& playing : timing_->actions) playing->stopped = true;
}

bool Node::running(std::string_view key) const {
    if (!timing_) return false;
    // Stopped entries may still be in both lists, so being listed is not enough.
    return std::ranges::any_of(timing_->actions,
                               [&](const auto& each) { return !each->stopped && each->key == key; }) ||
           std::ranges::any_of(timing_->ticking, [&](const auto& each) { return each.connection && each.key == key; });
}

void Node::advance(double seconds) {
    const auto self = weak_from_this().lock();  // a callback may drop this node
    if (timing_) {
        // Set again in each frame. If a timer then takes the node off the stage, `stand` clears
        // it, and actions and `update` are skipped even if the node is put back at once.
        timing_->present = true;
        timing_->timers.step(seconds);
        timing_->advanceActions(*this, seconds);
        if (!timing_->present) return;
    }
    if (updates_) update(seconds);
}

void Node::listActive(std::vector<std::shared_ptr<Node>>& active) {
    // `updates_` starts as true, so a new node is listed at least once; the base `update` then
    // clears it, and a node without timing drops out. Visibility is not asked, so hidden nodes go
    // on.
    if (timing_ || updates_) active.push_back(shared_from_this());
    for (const auto& child : children_) child->listActive(active);
}
