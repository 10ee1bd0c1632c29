#include "server/account_json.h"

#include <nlohmann/json.hpp>

using Json = nlohmann::ordered_json;

namespace {
// What is kept of the village. Sums that follow from the buildings are left out.
void eachOf(const Boost*, auto& self, auto&& field) {
    field("serverId", self.serverId);
    field("lastTime", self.lastTime);
    field("value", self.value);
    field("startTime", self.startTime);
}
void eachOf(const BuildRecord*, auto& self, auto&& field) {
    field("serverId", self.serverId);
    field("bId", self.bId);
    field("pos", self.pos);
    field("lev", self.lev);
    field("upgradeTime", self.upgradeTime);
    field("removeTime", self.removeTime);
    field("gold", self.gold);
    field("water", self.water);
    field("oil", self.oil);
    field("unstocked", self.unstocked);
    field("state", self.state);
    field("bulletCount", self.bulletCount);
}
void eachOf(const ProductionQueue*, auto& self, auto&& field) {
    field("startTime", self.startTime);
    field("entries", self.entries);
}
void eachOf(const Barrack*, auto& self, auto&& field) {
    field("serverID", self.serverID);
    field("troopQueue", self.troopQueue);
}
void eachOf(const Village*, auto& self, auto&& field) {
    field("serverTick", self.serverTick);
    field("gem", self.gem);
    field("items", self.items);
    field("heroes", self.heroes);
    field("equips", self.equips);
    field("buildings", self.buildModel.buildList);
    field("tombstones", self.buildModel.tombList);
    field("nextBuildServerId", self.buildModel.nextBuildServerId);
    field("boosts", self.accelerateTimerList);
    field("technologies", self.labMgr.technologyList);
    field("researched", self.labMgr.upgradeType);
    field("researchStart", self.labMgr.startTime);
    field("researchEnd", self.labMgr.endTime);
    field("troops", self.armyCampMgr.troopList);
    field("barracks", self.barrackMgr.barrackList);
    field("brewing", self.spellFactory.spellCreatingList);
    field("spells", self.spellFactory.spellCompletedList);
}
template <class T> requires requires(T& value) { T::each(value, [](auto&&...) {}); }
void eachOf(const T*, auto& self, auto&& field) { T::each(self, field); }

template <class T> concept HasFields = requires(T& value) { eachOf(static_cast<const T*>(nullptr), value, [](auto&&...) {}); };

Json save(const auto& value) { return value; }
template <HasFields T> Json save(const T& value);
template <class T> Json save(const std::optional<T>& value) { return value ? save(*value) : Json(); }
template <class T> Json save(const std::vector<T>& values) {
    Json list = Json::array();
    for (const T& value : values) list.push_back(save(value));
    return list;
}
template <class Key, class T> Json save(const std::map<Key, T>& values) {
    Json list = Json::object();
    for (const auto& [key, value] : values) list[std::to_string(key)] = save(value);
    return list;
}
template <HasFields T> Json save(const T& value) {
    Json object = Json::object();
    eachOf(static_cast<const T*>(nullptr), value, [&](const char* name, const auto& field) { object[name] = save(field); });
    return object;
}

void load(const Json& json, auto& value) { json.get_to(value); }
template <HasFields T> void load(const Json& json, T& value);
template <class T> void load(const Json& json, std::optional<T>& value) {
    if (!json.is_null()) load(json, value.emplace());
}
template <class T> void load(const Json& json, std::vector<T>& values) {
    values.clear();
    for (const Json& item : json) load(item, values.emplace_back());
}
template <class Key, class T> void load(const Json& json, std::map<Key, T>& values) {
    for (const auto& [key, item] : json.items()) load(item, values[static_cast<Key>(std::stoll(key))]);
}
template <HasFields T> void load(const Json& json, T& value) {
    eachOf(static_cast<const T*>(nullptr), value, [&](const char* name, auto& field) {
        if (const auto found = json.find(name); found != json.end()) load(*found, field);
    });
}
}

std::string toJson(const Account& account) { return save(account).dump(1, ' ', false, Json::error_handler_t::replace); }

std::optional<Account> accountFromJson(std::string_view text) try {
    Account account;
    load(Json::parse(text), account);
    resetPlayerResourse(account.village);
    return account;
} catch (const std::exception&) {
    return std::nullopt;
}
