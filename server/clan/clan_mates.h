#pragma once

#include "server/clan/clan.h"

// What the neighbours do in clans, so that a player alone has clan mates. Each answers something that has just
// happened, with requests of their own and a few seconds later.
namespace server {

int largestTroopWithin(const Village& village, int room);  // the type that a neighbour gives; 0: none

void neighboursApplyTo(World& world, const Clan& clan);  // until it has the members that a war needs
void neighboursAnswer(World& world, const Clan& clan, std::int64_t applicant);
void neighboursWelcome(World& world, std::int64_t clanId, std::int64_t newcomer);
void neighboursReinforce(World& world, const Clan& clan, std::int64_t asker);
void neighboursKeepAsking(World& world, std::int64_t clanId);                 // one of them is gone
void neighbourAsksAgain(World& world, const Clan& clan, std::int64_t asker);  // he has got all that a donor can give

}  // namespace server
