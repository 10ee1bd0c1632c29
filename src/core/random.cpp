/*
 * A generator steps a counter and mixes it into each number; drawOf() reaches any draw directly by
 * multiplying the step.
 */
#include "core/random.h"

#include <random>

namespace {
constexpr std::uint64_t kStep = 0x9e3779b97f4a7c15;

// The finishing steps of SplitMix64: every bit of the input changes half the bits of the result.
std::uint64_t mix(std::uint64_t x) {
    x = (x ^ (x >> 30)) * 0xbf58476d1ce4e5b9;
    x = (x ^ (x >> 27)) * 0x94d049bb133111eb;
    return x ^ (x >> 31);
}

// The upper 32 bits are a share of 2^32 that the width stretches: from 1 to 6, 0x80000000 gives
// 0x80000000 * 6 / 2^32 = 3, so 4.
int scaled(std::uint64_t bits, int low, int high) {
    if (high < low) std::swap(low, high);
    const auto width = static_cast<std::uint64_t>(std::int64_t{high} - low + 1);
    return static_cast<int>(low + static_cast<std::int64_t>(((bits >> 32) * width) >> 32));
}
}  // namespace

Random Random::fromDevice() {
    std::random_device device;
    return Random((std::uint64_t{device()} << 32) | device());
}

std::uint64_t Random::operator()() { return mix(state_ += kStep); }

int Random::between(int low, int high) { return scaled((*this)(), low, high); }

// 53 bits are what a double holds exactly, so nothing rounds up to 1.
double Random::unit() { return static_cast<double>((*this)() >> 11) * 0x1p-53; }

int drawOf(std::uint64_t seed, std::uint64_t count, int low, int high) {
    return scaled(mix(mix(seed + kStep) + count * kStep), low, high);
}
