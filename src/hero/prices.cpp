/*
 * Collects prices line by line, checks them against the village's stock and takes them from it.
 * pay checks nothing itself, so canPay or CheckMaterialCondition belongs before it.
 */
#include "hero/prices.h"

#include "hero/items.h"
#include "player/village.h"

void add(Prices& prices, int resource, int amount) {
    if (amount > 0) prices.push_back({Price::Resource, resource, amount});
}

void addItem(Prices& prices, int item, int count) {
    if (GetItem(item)) prices.push_back({Price::Item, item, count});
}

Missing lacking(const Village& village, const Price& price) {
    if (price.kind == Price::Resource) return checkResourseEnough(village, {price.id, price.amount});
    // Reports the shortfall, not the price: 5 asked and 3 held gives 2.
    const int few = price.amount - GetItemNum(village.items, price.id);
    return few > 0 ? Missing{Missing::Item, price.id, few} : Missing{};
}

Missing CheckMaterialCondition(const Village& village, const Prices& prices) {
    for (const Price& price : prices)
        if (const Missing missing = lacking(village, price)) return missing;
    return {};
}

Missing canPay(const Village& village, const std::optional<Prices>& prices) {
    // An empty list can be paid, whereas absent prices answer TopLevel.
    return prices ? CheckMaterialCondition(village, *prices) : Missing{Missing::TopLevel};
}

void pay(Village& village, const Prices& prices) {
    for (const auto& [kind, id, amount] : prices) {
        if (kind == Price::Resource)
            costResourse(village, {id, amount});
        else
            takeItems(village.items, id, amount);
    }
}
