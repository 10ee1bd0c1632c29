#pragma once

#include <cstdint>

class Player;
class QorGuildWarData;
struct p_war_castle;

// What the player may do in a war. The server checks it again.

enum class NoWarAttack { None, NotBattleDay, NotOnRoster, NoneLeft, BaseTaken };
NoWarAttack whyNoWarAttack(const QorGuildWarData& war, std::int64_t attacker, std::int64_t base, std::int64_t now);

int housingIn(const Player& player, const p_war_castle& castle);
int roomInWarCastle(const Player& player, std::int64_t owner);  // in the current war

int unitsGivenInWar(const Player& player, std::int64_t receiver);
bool mayGiveWarTroop(const Player& player, std::int64_t receiver, int troopType);
