#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <type_traits>
#include <vector>

// Lets one piece of code walk any plain struct that lists its fields: messages, saved accounts. The struct has
//     static void each(auto& self, auto&& field) { field("name", self.name); field("level", self.level); }
// or a free eachField(const Struct&, auto&& field) of the same kind beside it.

struct TypeLayout;

struct FieldLayout {
    const char* name;
    std::size_t offset;
    const TypeLayout* type;
};

struct TypeLayout {
    enum Kind { Bool, Int32, Int64, UInt32, Double, Text, Record, Optional, List, Map };

    Kind kind;
    std::vector<FieldLayout> fields;  // of a record

    // Only for optionals, lists and maps: how to reach the items in them.
    using Visit = std::function<void(std::int64_t key, const void* item)>;  // `key` is the index in lists
    const TypeLayout* item = nullptr;
    void (*visit)(const void* holder, const Visit& visit) = nullptr;
    void* (*add)(void* holder, std::int64_t key) = nullptr;  // answers with the new item; only maps look at the key
    void (*clear)(void* holder) = nullptr;

    bool isInteger() const { return kind <= UInt32; }
};

void addField(TypeLayout& record, const char* name, std::ptrdiff_t offset, const TypeLayout& type);
std::int64_t integerAt(const TypeLayout& type, const void* value);
void setInteger(const TypeLayout& type, void* value, std::int64_t number);  // the nearest that fits

template <class T>
const TypeLayout& layoutOf();

template <class T>
    requires requires(const T& value) { T::each(value, [](auto&&...) {}); }
void eachField(const T& value, auto&& field) {
    T::each(value, field);
}

template <std::same_as<bool> T>
TypeLayout describe(const T*) {
    return {TypeLayout::Bool};
}
template <std::same_as<std::int32_t> T>
TypeLayout describe(const T*) {
    return {TypeLayout::Int32};
}
template <std::same_as<std::int64_t> T>
TypeLayout describe(const T*) {
    return {TypeLayout::Int64};
}
template <std::same_as<std::uint32_t> T>
TypeLayout describe(const T*) {
    return {TypeLayout::UInt32};
}
template <std::same_as<double> T>
TypeLayout describe(const T*) {
    return {TypeLayout::Double};
}
template <std::same_as<std::string> T>
TypeLayout describe(const T*) {
    return {TypeLayout::Text};
}

template <class T>
    requires requires(const T& value) { eachField(value, [](auto&&...) {}); }
[[gnu::cold]] TypeLayout describe(const T*) {  // runs once for each of hundreds of types: small and quickly built
    TypeLayout layout{TypeLayout::Record};
    const T example{};
    const auto* start = reinterpret_cast<const std::byte*>(&example);
    eachField(example, [&]<class Field>(const char* name, const Field& field) {
        addField(layout, name, reinterpret_cast<const std::byte*>(&field) - start, layoutOf<Field>());
    });
    return layout;
}

template <class T>
TypeLayout describe(const std::optional<T>*) {
    using Holder = std::optional<T>;
    return {.kind = TypeLayout::Optional,
            .item = &layoutOf<T>(),
            .visit =
                [](const void* holder, const TypeLayout::Visit& visit) {
                    if (const auto& value = *static_cast<const Holder*>(holder)) visit(0, &*value);
                },
            .add = [](void* holder, std::int64_t) -> void* { return &static_cast<Holder*>(holder)->emplace(); },
            .clear = [](void* holder) { static_cast<Holder*>(holder)->reset(); }};
}

template <class T>
TypeLayout describe(const std::vector<T>*) {
    using Holder = std::vector<T>;
    return {.kind = TypeLayout::List,
            .item = &layoutOf<T>(),
            .visit =
                [](const void* holder, const TypeLayout::Visit& visit) {
                    for (std::int64_t key = 0; const T& value : *static_cast<const Holder*>(holder))
                        visit(key++, &value);
                },
            .add = [](void* holder, std::int64_t) -> void* { return &static_cast<Holder*>(holder)->emplace_back(); },
            .clear = [](void* holder) { static_cast<Holder*>(holder)->clear(); }};
}

template <std::integral Key, class T>
TypeLayout describe(const std::map<Key, T>*) {
    using Holder = std::map<Key, T>;
    return {.kind = TypeLayout::Map,
            .item = &layoutOf<T>(),
            .visit =
                [](const void* holder, const TypeLayout::Visit& visit) {
                    for (const auto& [key, value] : *static_cast<const Holder*>(holder)) visit(key, &value);
                },
            .add = [](void* holder, std::int64_t key) -> void* {
                return &(*static_cast<Holder*>(holder))[static_cast<Key>(key)];
            },
            .clear = [](void* holder) { static_cast<Holder*>(holder)->clear(); }};
}

template <class T>
const TypeLayout& layoutOf() {
    static const TypeLayout layout = describe(static_cast<const T*>(nullptr));
    return layout;
}
