/*
 * Translates the server's rounds into actions that can be played without further checks of sides,
 * slots or amounts. `decodeRounds` passes each action through `decodeAction` and keeps it only if
 * it has a valid slot to act from and at least one to act on. `damageDealt` adds up rounds decoded
 * in this way.
 */
#include "scene/card/card_record.h"

#include <algorithm>

#include "common/constants_card.h"
#include "common/level_row.h"
#include "config/tables.h"
#include "core/log.h"
#include "player/card/card_formation.h"

namespace {

// Whatever isn't the player's side counts as the other, so no third value gets through.
int campOf(int side) { return side == ownCamp ? ownCamp : opposingCamp; }

// The type is checked before the cast. A missing row or a type other than 1 or 2 becomes InPlace,
// which needs neither a run nor a flight.
CardAction::Kind kindOf(const p_card_action& action) {
    const CardSkillRow* row = g_CSVHashConfig.skill.find(levelRow(action.skill_id, action.skill_lvl));
    if (!row) devLog("A card uses skill {} at level {}, which has no row", action.skill_id, action.skill_lvl);
    const bool isKnown = row && (row->act_type == CardAction::Melee || row->act_type == CardAction::Projectile);
    return isKnown ? static_cast<CardAction::Kind>(row->act_type) : CardAction::InPlace;
}

CardAction decodeAction(const p_card_action& told) {
    CardAction action{campOf(told.atk_type), told.atk_pos, told.skill_id, kindOf(told), {}};
    // Targets with an invalid slot are left out one by one. A negative amount becomes 0, which
    // counts as a miss. The actor's slot is left for `decodeRounds` to check.
    for (const p_card_target& target : told.list)
        if (isFormationPos(target.def_pos))
            action.targets.push_back({campOf(target.def_type), target.def_pos, std::max(0, target.effect_val)});
    return action;
}

}  // namespace

// One target on the actor's own side is enough, even if others are wounded.
bool CardAction::heals() const { return std::ranges::count(targets, camp, &CardTarget::camp) > 0; }

std::deque<CardRound> decodeRounds(const std::vector<p_card_round>& rounds) {
    std::deque<CardRound> decoded;
    for (const p_card_round& round : rounds) {
        // Added before its actions are checked, so a round that loses them all stays as an empty
        // one and the count of rounds still matches the record.
        CardRound& actions = decoded.emplace_back();
        for (const p_card_action& told : round.list) {
            CardAction action = decodeAction(told);
            if (isFormationPos(action.pos) && !action.targets.empty())
                actions.push_back(std::move(action));
            else
                devLog("An action of slot {} is left out: it names no slot to act from or on", told.atk_pos);
        }
    }
    return decoded;
}

// Adds the amounts as told, whatever life the target had left; healing doesn't count. The sum has
// 64 bits, as many int amounts could exceed an int.
std::int64_t damageDealt(const std::deque<CardRound>& rounds, int camp) {
    std::int64_t damage = 0;
    for (const CardRound& round : rounds)
        for (const CardAction& action : round)
            for (const CardTarget& target : action.targets)
                if (action.camp == camp && target.camp != camp) damage += target.amount;
    return damage;
}
