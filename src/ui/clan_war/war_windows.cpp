/*
 * Turns a war's id and its times into what several war pages show: an event that names a castle,
 * an example war, and texts of remaining or elapsed time. All times are in seconds and are worked
 * out from the moment the war was matched.
 */
#include "ui/clan_war/war_windows.h"

#include <fmt/format.h>

#include <algorithm>

#include "devtools/test_war.h"
#include "game.h"
#include "guild/war/war_messages.h"
#include "player/player.h"
#include "ui/common/window.h"

namespace {
constexpr int minute = 60, hour = 3600, day = 86400;
}

// An unknown war counts as the own side, and an unknown member gives index 1.
void showWarBase(Game& game, WindowHost& windows, std::int64_t warId, std::int64_t role) {
    const QorGuildWarData* war = GetClanWarData(*game.MyPlayer, warId);
    const p_war_member* member = war ? war->GetClanMemberInfo(role) : nullptr;
    game.MyPlayer->events(
        WarBaseWanted{.own = !war || war->IsMyClanMember(role), .selectIndex = member ? member->idx : 1});
    windows.closeAll();
}

std::int64_t exampleWar(Game& game) {
    Player& player = *game.MyPlayer;
    if (const QorGuildWarData* war = GetCurClanWarData(player)) return war->GetClanWarID();
    if (!GetClanWarData(player, testWarId)) feedTestWar(player);
    return testWarId;
}

std::string timeLeftOfWarDay(std::int64_t matched, std::int64_t now) {
    // The remainder restarts the count after each length; on an exact multiple the full length is
    // left, not 0. With 3725 seconds left, the text is 1H2M5S.
    const std::int64_t length = battleDayStart(0), left = length - (now - matched) % length;
    return fmt::format("{}H{}M{}S", left / hour, left % hour / minute, left % minute);
}

// An attack that ends after the battle day, during the reckoning, has no time left.
std::string timeLeftAfter(const p_war_event& attack, std::int64_t matched) {
    const std::int64_t left = std::max<std::int64_t>(battleDayEnd(matched) - attack.end_time, 0);
    return fmt::format("距联盟对战结束还有{}小时{}分钟", left / hour, left % hour / minute);
}

std::string timeSinceWar(std::int64_t matched, std::int64_t now) {
    const std::int64_t since = std::max<std::int64_t>(now - battleDayEnd(matched), 0);
    // Exactly 86400 seconds still reads as 24 hours; whole days, rounded down, start one second
    // later.
    if (since > day) return fmt::format("{}天前", since / day);
    return fmt::format("{}小时{}分前", since / hour, since % hour / minute);
}
