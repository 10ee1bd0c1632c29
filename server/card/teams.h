#pragma once

#include <optional>

#include "player/card/card_formation.h"
#include "server/card/rounds.h"
#include "server/session.h"

// Who stands in a player's six slots.
namespace server {

CardFormation strongestOf(const Village& village, int heroes = MAX_FORMATION_POS_NUM);
CardFormation strongestOf(const Account& account);
CardTeam cardsOf(const Village& village, const CardFormation& team);  // the village's own heroes in it

// None unless every slot is one of the six, and every own hero is the village's and stands once.
std::optional<CardFormation> formationFrom(const Village& village, const std::vector<p_stance>& slots);

// The team for dungeons and the world boss, with the lent card.
CardTeam dungeonCards(Session& session);
std::vector<std::int64_t> dungeonHeroes(const Account& account);  // the player's own ones in that team
void tellDungeonFormation(Session& session);

}  // namespace server
