#pragma once

#include <bit>
#include <concepts>
#include <cstdint>
#include <type_traits>

#include "common/grid.h"

// One number for the state of a fight. Two devices that agree on it after every step have seen the same fight.
class StateHash {
public:
    void operator()(std::integral auto value) { mix(static_cast<std::uint64_t>(value)); }
    template <class Enum>
        requires std::is_enum_v<Enum>
    void operator()(Enum value) {
        mix(static_cast<std::uint64_t>(value));
    }
    void operator()(double value) { mix(std::bit_cast<std::uint64_t>(value + 0.0)); }  // -0 is 0
    void operator()(Offset point) { (*this)(point.x, point.y); }
    void operator()(MapPoint cell) { (*this)(cell.x, cell.y); }
    void operator()(const auto&... values)
        requires(sizeof...(values) > 1)
    {
        ((*this)(values), ...);
    }

    std::uint64_t value() const { return value_; }

private:
    void mix(std::uint64_t value) {
        value_ = (value_ ^ value) * 0x9e3779b97f4a7c15;
        value_ ^= value_ >> 32;
    }
    std::uint64_t value_ = 0x243f6a8885a308d3;
};
