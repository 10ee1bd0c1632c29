#pragma once

#include <span>
#include <string>
#include <vector>

#include "messages/common.h"
#include "player/building/storage_rules.h"

class Player;
struct Village;

// What the storages take of a gain; the rest is lost. Whatever tells a player what he has got asks here.
struct Arrival {
    std::vector<p_goods> came;
    Purse lost{};
};

Purse roomIn(const Village& village);
Purse lossOf(const Village& village, Cost gain);  // for want of room now
// The room when the player last asked for something. The server may name the new totals before or after the message
// that tells of a gain, so what came of it can't be worked out from the storages as they are then.
Purse& roomWhenAsked(Player& player);
Purse& roomForClaims(Player& player);  // the same without what claims on their way will bring

// These take the room that the goods need.
Arrival takeIn(Purse& room, std::span<const p_goods> goods);
int takeIn(Purse& room, Cost gain, Purse& lost);  // returns what came, and adds the rest to `lost`
// Leaves what came, and returns what was lost. Iron and coins may be among the items, too.
Purse takeIn(Purse& room, std::vector<p_id_num>& money, std::vector<p_id_num>& items);

// Shows what has come in the window of gained items. For claims: the player has agreed to lose the rest.
void gain(Player& player, std::span<const p_goods> goods);

// For gains about which he wasn't asked.
struct Spilled {
    Purse lost{};
};
void tellLoss(Player& player, const Purse& lost);  // raises Spilled, unless nothing is lost
std::string wordsOfLoss(const Purse& lost);
std::string wordsOf(const Purse& purse);  // "40黑铁、3金币"
