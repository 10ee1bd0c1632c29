/*
 * Decides when the fight on the screen can no longer count, and says so to the player. A refusal,
 * or a deadline reached on the steady clock, makes the fight lost until it is marked as decided.
 * The word tests sort message keys into those of a fight and those of a card battle.
 */
#include "scene/followed_fight.h"

#include <algorithm>
#include <array>

#include "common/constants_texts.h"
#include "core/clock.h"
#include "game.h"
#include "messages/dungeon.h"
#include "messages/fight.h"
#include "net/message_table.h"
#include "ui/common/dialogs.h"

FollowedFight::FollowedFight(Game& game, std::optional<int> openSeconds) : game_(game) {
    if (openSeconds) closesAt_ = game.host.clock.steady() + *openSeconds;
}

void FollowedFight::refuse(int errorCode) { refusal_ = errorCode; }

bool FollowedFight::isLost() const {
    return !isDecided_ && (refusal_ || (closesAt_ && game_.host.clock.steady() >= *closesAt_));
}

// Marking the fight as decided makes isLost() false from here on, so a scene may ask again and
// again and the notice still comes once.
bool FollowedFight::endsNow() {
    if (!isLost()) return false;
    isDecided_ = true;
    tellOfLostFight(game_, refusal_.value_or(ERROR_NOT_FOUND));
    return true;
}

void tellOfLostFight(Game& game, int reason) {
    // A deadline that ran out arrives as ERROR_NOT_FOUND, so it gets the general sentence, as does
    // a code without a text.
    const char* known = reason == ERROR_NOT_FOUND || reason == ERROR_OTHER ? nullptr : errorTest(reason);
    game.dialogs->showNotice(known ? known : "服务器已经结束了这场战斗，战果以服务器的记录为准。", [] {});
}

bool isWordOfFight(std::string_view key) {
    constexpr std::array words{keyOf<c2s_fight_begin>(), keyOf<c2s_fight_op>(), keyOf<c2s_fight_result>(),
                               keyOf<c2s_dungeon_fight_op>(), keyOf<c2s_dungeon_fight_result>()};
    return std::ranges::count(words, key) > 0;
}

bool isWordOfCardBattle(std::string_view key) {
    constexpr std::array words{keyOf<c2s_dungeon_enter>(), keyOf<c2s_dungeon_next>(), keyOf<c2s_dungeon_world_next>(),
                               keyOf<c2s_dungeon_result>()};
    return std::ranges::count(words, key) > 0;
}
