#pragma once

#include <cstdint>
#include <iterator>

// Gives the same numbers for a seed on every device. Whoever needs chance is handed one, so that a test can name the
// seed.
class Random {
public:
    using result_type = std::uint64_t;

    explicit Random(std::uint64_t seed) : state_(seed) {}
    static Random fromDevice();

    std::uint64_t operator()();
    int between(int low, int high);  // both included
    double unit();                   // 0 up to, not including, 1
    bool chance(double share) { return unit() < share; }
    auto& pick(auto&& list) {  // one of them; the list mustn't be empty
        return *std::next(std::begin(list), between(0, static_cast<int>(std::size(list)) - 1));
    }

    static constexpr std::uint64_t min() { return 0; }
    static constexpr std::uint64_t max() { return UINT64_MAX; }

private:
    std::uint64_t state_;
};

// The count-th draw of a seed. It depends on these four values only, so a recording needs to keep no generator.
int drawOf(std::uint64_t seed, std::uint64_t count, int low, int high);
