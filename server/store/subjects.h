#pragma once

#include <any>
#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "server/store/json.h"

namespace server {

// What features keep for an account, one value of each type, saved under the type's `savedAs`. See Account::of.
class Subjects {
public:
    template <class T>
    T& get() {
        (void)known<T>;
        std::any& value = values_[T::savedAs];
        return value.has_value() ? std::any_cast<T&>(value) : value.emplace<T>();
    }
    template <class T>
    const T& get() const {
        (void)known<T>;
        static const T untouched{};
        const auto found = values_.find(T::savedAs);
        return found == values_.end() ? untouched : std::any_cast<const T&>(found->second);
    }

    void write(std::string& out) const;                           // as further members of a JSON object
    void read(const std::string& name, const std::string& json);  // throws when it is damaged

    void moveDates(std::int64_t after, std::int64_t seconds);  // see dates.h

    struct Type {
        const TypeLayout& (*layout)();
        std::any (*make)();
        const void* (*valueIn)(const std::any&);
    };

private:
    static bool introduce(std::string_view name, Type type);

    // A type is introduced before main(), by being used anywhere, so that accounts can be read without a list of types.
    template <class T>
    static inline const bool known =
        savesAllFields<T>() &&
        introduce(T::savedAs, {&layoutOf<T>, [] { return std::any(T{}); },
                               [](const std::any& value) -> const void* { return std::any_cast<T>(&value); }});

    std::map<std::string_view, std::any> values_;
    std::map<std::string, std::string> unknown_;  // saved by another version of the server; kept as they came
};

}  // namespace server
