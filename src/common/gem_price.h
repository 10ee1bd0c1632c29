#pragma once

#include <cstdint>

// Prices in gems. Client and server both ask here.

enum class PriceKind { GoldOrWater = 1, Oil = 2 };

int countTimeNeedGem(double seconds);                              // to finish a remaining time at once
int x_gem_exchange_resource(PriceKind kind, std::int64_t amount);  // to buy an amount of a resource; at least 1
std::int64_t x_getRounding(double number);                         // half up
