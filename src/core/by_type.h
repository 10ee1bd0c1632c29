#pragma once

#include <memory>
#include <utility>
#include <vector>

// Tells types apart at run time, cheaper than `typeid`.
using TypeKey = const void*;
template <class T>
TypeKey typeKey() {
    static char key;
    return &key;
}

// One value of each type, made when it is first asked for. Its owner needn't know the types, so a new one changes no
// header that others include.
class ByType {
public:
    ByType() = default;
    ByType(const ByType&) = delete;
    ByType& operator=(const ByType&) = delete;

    template <class T>
    T& get() {
        for (const auto& [type, value] : values_)
            if (type == typeKey<T>()) return *static_cast<T*>(value.get());
        return *static_cast<T*>(values_.emplace_back(typeKey<T>(), std::make_shared<T>()).second.get());
    }

private:
    std::vector<std::pair<TypeKey, std::shared_ptr<void>>> values_;
};
