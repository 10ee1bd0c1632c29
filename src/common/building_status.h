#pragma once

#include <cstdint>

// The status of a building is a set of bits; those without a name are passed on as they came.
constexpr std::uint32_t brokenBit = 2;        // a sprung trap, a ruined clan castle
constexpr std::uint32_t secondAttackBit = 8;  // of a defence with two modes

constexpr std::uint32_t withBit(std::uint32_t status, std::uint32_t bit, bool on) {
    return on ? status | bit : status & ~bit;
}
