#include "server/session.h"

#include <algorithm>

#include "hero/equipment.h"
#include "hero/hero_store.h"
#include "messages/activity.h"
#include "messages/goods.h"
#include "messages/hero.h"
#include "player/attributes.h"
#include "server/world.h"

namespace server {
namespace {
std::vector<p_key_value> attributesOf(const Account& account) {
    const Village& village = account.village;
    std::vector<p_key_value> attributes{
        {ATTR_GEM, village.gem},       {ATTR_GOLD, village.gold},
        {ATTR_WATER, village.water},   {ATTR_OIL, village.oil},
        {ATTR_TROPHY, account.trophy}, {ATTR_LEVEL, account.level},
        {ATTR_EXP, account.exp},       {ATTR_VIP, account.vip_level},
        {ATTR_PAID, account.sum_pay},  {ATTR_SHIELD_END, static_cast<int>(account.shield_time)}};
    for (const auto& [key, count] : account.counts) attributes.push_back({key, count});
    return attributes;
}

s2c_role_attr_change changedAttributes(const Account& now, const Account& before) {
    const auto old = attributesOf(before);
    s2c_role_attr_change change;
    for (const p_key_value& attribute : attributesOf(now))
        if (std::ranges::find(old, attribute) == old.end()) change.kvs.push_back(attribute);
    return change;
}

s2c_goods_update changedItems(const Village& now, const Village& before) {
    s2c_goods_update change;
    for (const auto& [id, piece] : now.equips)
        if (const p_equip* old = GetEquip(before.equips, id); !old || *old != piece) change.equip_lst.push_back(piece);
    for (const auto& [item, count] : now.items)
        if (count != GetItemNum(before.items, item)) change.goods_lst.push_back({item, count});
    for (const auto& [item, count] : before.items)
        if (!now.items.contains(item)) change.goods_lst.push_back({item, 0});
    return change;
}

s2c_hero_update changedHeroes(const Village& now, const Village& before) {
    s2c_hero_update change;
    for (const auto& [id, hero] : now.heroes) {
        const Hero* old = GetHeroData(before, id);
        if (p_hero record = recordOf(now, hero); !old || record != recordOf(before, *old))
            change.hero_lst.push_back(std::move(record));
    }
    return change;
}
}  // namespace

ErrorCode errorOf(Missing missing) {
    switch (missing.what) {
        case Missing::Builder: return ERROR_BUILDER;
        case Missing::Resource: return ERROR_RESOURCE;
        case Missing::Gems: return ERROR_GEM;
        case Missing::Item: return ERROR_ITEM;
        case Missing::Place: return ERROR_PLACE;
        case Missing::Level:
        case Missing::Building:
        case Missing::Upgrade: return ERROR_LEVEL;
        case Missing::Research: return ERROR_LOCKED;
        case Missing::Count:
        case Missing::TopLevel: return ERROR_COUNT;
        case Missing::Busy: return ERROR_BUSY;
        case Missing::Unknown: return ERROR_NOT_FOUND;
        default: return ERROR_OTHER;
    }
}

Session::Session(World& world, Account* account)
    : world(world), account(account), random(world.random), accounts(world.accounts) {}

std::int64_t Session::now() const { return world.now(); }

void Session::send(std::string_view key, std::string data) { world.post(*this, key, std::move(data)); }

void Session::refuse(std::string_view key, ErrorCode code) {
    world.refuseWork(*this);
    push(s2c_message_err{.type = std::string(key), .errcode = code});
}

void tellTotals(Session& session) { session.push(s2c_role_attr_change{attributesOf(*session.account)}); }

void tellChanges(Session& session, const Account& before) {
    const Account& now = *session.account;
    if (const auto change = changedAttributes(now, before); !change.kvs.empty()) session.push(change);
    if (const auto change = changedItems(now.village, before.village);
        !change.goods_lst.empty() || !change.equip_lst.empty())
        session.push(change);
    if (const auto change = changedHeroes(now.village, before.village); !change.hero_lst.empty()) session.push(change);
    for (const auto& [activity, count] : now.activities.counts) {
        const auto old = before.activities.counts.find(activity);
        if (old == before.activities.counts.end() || old->second != count)
            session.push(s2c_activity_count{activity, count});
    }
}

}  // namespace server
