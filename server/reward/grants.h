#pragma once

#include <span>

#include "server/store/account.h"

// Hands out an award. Item ids 1 to 9 are money, experience and the like, 4000 to 6000 equipment, all others items.
void grant(Account& account, const p_goods& goods);
void grant(Account& account, std::span<const p_goods> goods);
void gainExperience(Account& account, int amount);
