#pragma once

#include <functional>
#include <vector>

// Swallows every finger while a scripted sequence or a change of scenes runs. The last state pushed decides.
class TouchEventBlocker {
public:
    explicit TouchEventBlocker(std::function<void()> onBlocking) : onBlocking_(std::move(onBlocking)) {}

    void push(bool blocks);
    void pop();
    void clear() { states_.clear(); }
    bool blocking() const { return !states_.empty() && states_.back(); }

private:
    std::function<void()> onBlocking_;
    std::vector<bool> states_;
};
