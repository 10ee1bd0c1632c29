#pragma once
#include <array>
#include <cstddef>
#include <utility>

// A small constant table by id; what it doesn't list takes a common value.
template <class Value, std::size_t size>
struct ById {
    std::array<std::pair<int, Value>, size> entries;
    Value otherwise;

    constexpr const Value* find(int id) const {
        for (const auto& entry : entries)
            if (entry.first == id) return &entry.second;
        return nullptr;
    }
    constexpr const Value& operator[](int id) const {
        const Value* found = find(id);
        return found ? *found : otherwise;
    }
};

template <class Value, std::size_t size>
constexpr ById<Value, size> byId(const std::pair<int, Value> (&entries)[size], Value otherwise = {}) {
    return {std::to_array(entries), otherwise};
}

// One value for each level from 1; a level out of range takes the nearest end.
template <class Value, std::size_t size>
struct ByLevel {
    std::array<Value, size> values;

    constexpr const Value& operator[](int level) const {
        return values[level < 1 ? 0 : level > static_cast<int>(size) ? size - 1 : level - 1];
    }
};

template <class Value, std::size_t size>
constexpr ByLevel<Value, size> byLevel(const Value (&values)[size]) {
    return {std::to_array(values)};
}
