#pragma once

#include <map>
#include <memory>
#include <optional>

// Values that requests overwrite before the server has agreed, such as the cell of a building. The old value of a
// refused request comes back only when no later request has overwritten it again; otherwise it becomes the old value
// of that one.
template <class Key, class Value>
class Overwrites {
public:
    struct Overwrite {
        Value old;
        std::weak_ptr<Overwrite> next;

        std::optional<Value> takeBack() const {
            const auto later = next.lock();
            if (!later) return old;
            later->old = old;
            return std::nullopt;
        }
    };

    // The request's undo keeps what this returns.
    std::shared_ptr<Overwrite> note(const Key& key, Value old) {
        auto made = std::make_shared<Overwrite>(Overwrite{std::move(old), {}});
        if (const auto earlier = latest_[key].lock()) earlier->next = made;
        latest_[key] = made;
        return made;
    }

private:
    std::map<Key, std::weak_ptr<Overwrite>> latest_;
};
