#pragma once

#include <memory>
#include <type_traits>
#include <utility>

// Tells others whether the object that has this as a member still lives. Make it the last member, so that it ends
// first.
class Lifetime {
public:
    Lifetime() = default;
    Lifetime(const Lifetime&) {}  // a copy of the owner has a life of its own
    Lifetime& operator=(const Lifetime&) { return *this; }

    std::weak_ptr<const void> alive() const { return token_; }
    operator std::weak_ptr<const void>() const { return token_; }

private:
    std::shared_ptr<const void> token_ = std::make_shared<char>();
};

// A function that does nothing once its owner (a Lifetime or a weak_ptr) is gone.
template <class Function>
auto whileAlive(std::weak_ptr<const void> owner, Function function) {
    return [owner = std::move(owner), function = std::move(function)](auto&&... args) mutable {
        if (const auto held = owner.lock()) function(std::forward<decltype(args)>(args)...);
    };
}
