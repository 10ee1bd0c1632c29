#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "battle/battle_data.h"
#include "player/card/card_formation.h"
#include "scene/scene_view.h"
#include "scene/visit/scout_context.h"

class Player;
struct s2c_card_pvp_battle;
struct s2c_dungeon_fight;

// Every scene by its key, and what it is built from: manager.runScene(battle_scene, data).

struct ScoutData {
    std::int64_t role_id = 0;
    BuildList buildings;  // without what is hidden
    std::vector<p_guard_hero> heroes;
    ScoutContext context;
};

struct CardBattleData {
    int dungeonId = 0;
    CardIds cards{};
};

enum TblShowClanType { clanType_Allie = 1, clanType_Enemy };

struct ClanWarEntry {
    int state = 0;                              // TblClanWarState
    TblShowClanType clanType = clanType_Allie;  // the map that is shown first
    std::int64_t battleId = 0;                  // 0: no war is known
    bool isReplay = true;                       // another war than the clan's current one
    std::int64_t roleId = 0;                    // the castle to scroll to; 0: none
    bool comesBack = false;                     // the player returns from that castle, which is selected again
};

enum class LayoutTab { Village, ClanWar };

inline constexpr SceneKey<> village_scene{ENUM_SCENE_TYPE::Village};
inline constexpr SceneKey<std::shared_ptr<Player>> visit_scene{ENUM_SCENE_TYPE::Visit};
inline constexpr SceneKey<BattleData> battle_scene{ENUM_SCENE_TYPE::Battle};
inline constexpr SceneKey<ReplayData> replay_scene{ENUM_SCENE_TYPE::Replay};
inline constexpr SceneKey<ClanWarEntry> clan_war_scene{ENUM_SCENE_TYPE::ClanWarMap};
inline constexpr SceneKey<ScoutData> scouting_scene{ENUM_SCENE_TYPE::ClanWarScouting};
inline constexpr SceneKey<CardBattleData> card_battle_scene{ENUM_SCENE_TYPE::CardBattle};
inline constexpr SceneKey<> town_hub_scene{ENUM_SCENE_TYPE::TownHub};
inline constexpr SceneKey<s2c_card_pvp_battle> card_arena_scene{ENUM_SCENE_TYPE::CardArenaBattle};
inline constexpr SceneKey<s2c_dungeon_fight> expedition_scene{ENUM_SCENE_TYPE::Expedition};
inline constexpr SceneKey<LayoutTab> layouts_scene{ENUM_SCENE_TYPE::Layouts};  // see getDataFromServer
