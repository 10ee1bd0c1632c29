#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "messages/dungeon.h"
#include "player/card/card_formation.h"

class Handlers;
class Player;

// The client's side of card dungeons, timed dungeons and the world boss. Energy, entries and stars are those of the
// expeditions. A change raises Topic::Cards.

struct DungeonWorldBoss {
    int curDungeonId = 0, curWave = 0;
    int curBossProgress = 0;  // per cent
    std::vector<p_damage_rank> rankList;
    int myRank = 0;  // 0: the player hasn't hurt the boss yet
    std::int64_t myDamage = 0;
    int curPage = 0, maxPage = 0;

    // Of the attack under way.
    std::int64_t curDamage = 0;
    std::optional<int> recoverCount;  // revives left; none until the server has said

    bool mayRevive() const { return recoverCount.value_or(1) > 0; }
};

// An attack on the world boss that began, or went on after a revive, when the player had left. He has paid for it, so
// it waits for him.
struct BegunAttack {
    int dungeonId = 0;
    std::optional<s2c_dungeon_battle> firstRecord;  // follows the entry
};

struct CardDungeons {  // player.of<CardDungeons>()
    CardFormation formationPosList;
    CardFormation stored;       // as the server has named it last
    int unansweredStances = 0;  // meanwhile `stored` is older than what the player sees
    std::vector<p_friend_card> friendList;
    std::vector<p_open_dungeon> activeDungeonList;
    DungeonWorldBoss worldBossDungeon;
    std::optional<BegunAttack> begunAttack;
    s2c_dungeon_chest_result chestAward;  // of the battle under way
};

enum LenderType { LENT_BY_STRANGER = 1, LENT_BY_FRIEND };  // `role_type` of a card
const p_friend_card* getFriendByRoleId(const Player& player, std::int64_t roleId);

// None when a slot names a hero or a lender whom the client doesn't know.
std::optional<CardIds> formationCards(const Player& player);
void launchNextWave(Player& player);  // raises CardsRearranged

// Each tells the server, and is taken back if the server refuses.
bool changeFormationPos(Player& player, int posA, int posB);
bool setFormationFriendPos(Player& player, std::int64_t roleId);  // in place of another lent card; false: no room
void setFormationHeroes(Player& player, std::span<const std::int64_t> heroes);  // a lent card stays if there is room

bool isActiveDungeon(int id);                                // timed, a trial or a world boss: not on the map
p_open_dungeon getActiveTime(const Player& player, int id);  // start and end are 0 when it isn't listed
bool isDungeonOpen(const Player& player, int id);            // from its first through its last second

void recvDungeonResult(Player& player, const s2c_dungeon_result& result);  // books the entry of a victory

void RequireDungeonCardPull(Player& player);
void RequireActiveDungeonList(Player& player);

enum ActiveNoticeType { ACTIVE_STARTS = 1, ACTIVE_ENDS, ACTIVE_IS_OVER };
struct ActiveDungeonNoticed {  // an event
    int id = 0;
    bool isOpen = false;
};

void registerCardDungeonHandlers(Handlers& handlers, Player& player);
