#pragma once

#include <map>
#include <optional>
#include <vector>

#include "common/game_types.h"
#include "common/grid.h"
#include "config/tables.h"
#include "messages/common.h"

// One building, trap or obstacle of an account.
struct BuildRecord {
    int serverId = 0;                  // names the building in every message
    int bId = 0;                       // ENUM_BUILD_TYPE, 900 and up obstacles
    int pos = noCell;                  // anchor cell
    int lev = 0;                       // 0 while under construction
    int upgradeTime = 0;               // seconds left; the last one stays until the server says that the time is over
    std::optional<int> removeTime;     // likewise, but down to 0; absent while nobody removes it
    int gold = 0, water = 0, oil = 0;  // its stock
    int unstocked = 0;                 // produced part of the next whole unit, in 1/3600
    std::uint32_t state = 0;           // brokenBit, secondAttackBit
    int bulletCount = 0;

    bool isBroke() const { return state & brokenBit; }
    int weaponType() const { return state & secondAttackBit ? 2 : 1; }
    bool isUpgrading() const { return upgradeTime > 0; }
    bool isRemoving() const { return removeTime && *removeTime > 0; }
    int& stock(int resource) { return resource == GOLD ? gold : resource == WATER ? water : oil; }
    int stock(int resource) const { return resource == GOLD ? gold : resource == WATER ? water : oil; }

    // The design row of its level; a building at level 0 has that of level 1. Null for a type without rows.
    const BuildRow* configData() const;
};

using BuildList = std::map<int, BuildRecord>;  // by server index; every walk goes in this order

struct Build_Model {
    BuildList buildList;
    std::vector<p_tombstone> tombList;
    int nextBuildServerId = 0;  // 0 until the server has named the last index in use

    BuildRecord* getBuildByServerID(int serverId);  // null when there is none; `find` for short
    BuildRecord* find(int serverId) { return getBuildByServerID(serverId); }
    const BuildRecord* find(int serverId) const { return const_cast<Build_Model*>(this)->find(serverId); }
    const BuildRecord* firstOf(int buildType) const;
    int levelOf(int buildType) const;  // of the first one; 0 when there is none
    int townHallLevel() const { return levelOf(TOWN_HALL); }
};

bool isHidden(int buildType);  // visitors and attackers don't see it before it acts

BuildRecord x_cf_decode_p_building_info(const p_building_info& building);
p_building_info x_cf_encode_p_building_info(const BuildRecord& record);
