#include "common/gem_price.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace {

struct TimeBand {
    double from, slope;
    int base;
};
constexpr TimeBand timeBands[] = {
    {86400, 0.001427469135802469, 260}, {3600, 0.002898550724637681, 20}, {60, 0.005367231638418079, 1}};

constexpr std::array<double, 6> gems{1, 5, 25, 125, 600, 3000};
constexpr std::array<double, 6> goldAmounts{100, 1e3, 1e4, 1e5, 1e6, 1e7};
constexpr std::array<double, 6> oilAmounts{1, 10, 100, 1e3, 1e4, 1e5};

}  // namespace

int countTimeNeedGem(double seconds) {
    if (!(seconds > 0)) return 0;
    for (const auto& band : timeBands)
        if (seconds > band.from)
            return static_cast<int>(std::floor(band.slope * (seconds - band.from) + band.base)) + 1;
    return 1;
}

std::int64_t x_getRounding(double number) {
    const double whole = std::floor(number);
    return static_cast<std::int64_t>(whole) + (number - whole >= 0.5 ? 1 : 0);
}

int x_gem_exchange_resource(PriceKind kind, std::int64_t amount) {
    const auto& amounts = kind == PriceKind::Oil ? oilAmounts : goldAmounts;
    const double a = static_cast<double>(amount);
    if (a <= amounts[0]) return 1;
    std::size_t i = 0;  // amounts past the table go on along its last line
    while (i + 2 < amounts.size() && a > amounts[i + 1]) ++i;
    const double perGem = (amounts[i + 1] - amounts[i]) / (gems[i + 1] - gems[i]);
    return static_cast<int>(std::max<std::int64_t>(1, x_getRounding((a - amounts[i]) / perGem + gems[i])));
}
