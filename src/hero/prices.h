#pragma once

#include <optional>
#include <vector>

#include "common/missing.h"

struct Village;

// What a step of growth costs, line by line as windows show it.
struct Price {
    enum Kind { Resource = 1, Item = 2 };
    Kind kind = Resource;
    int id = 0;  // RESOURCE_TYPE or row of equip.csv
    int amount = 0;
    friend bool operator==(const Price&, const Price&) = default;
};
using Prices = std::vector<Price>;

void add(Prices& prices, int resource, int amount);  // nothing for an amount of 0
void addItem(Prices& prices, int item, int count);   // nothing for an item that doesn't exist

Missing lacking(const Village& village, const Price& price);
Missing CheckMaterialCondition(const Village& village, const Prices& prices);  // the first line that can't be paid
// No prices at all mean that there is nothing more to reach.
Missing canPay(const Village& village, const std::optional<Prices>& prices);
void pay(Village& village, const Prices& prices);
