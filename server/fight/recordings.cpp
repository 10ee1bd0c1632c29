#include "server/fight/recordings.h"

#include <optional>

#include "battle/fight_rules.h"
#include "battle/order/raider.h"
#include "server/fight/sides.h"
#include "server/neighbour/neighbours.h"

namespace server {
namespace {

// The raid that the tutorial shows, by a neighbour on a weaker one. Fighting it takes long, so it is done once for all
// players.
s2c_replay_fight_vedio demonstration(Accounts& accounts) {
    constexpr int townHall = 5, seed = 1;
    const s2c_fight_data fight{.battle_type = static_cast<int>(BATTLE_TYPE::Raid),
                               .attacker = attackerSide(*accounts.current(neighbourOf(townHall + 1, 0))),
                               .defender = defenderSide(*accounts.current(neighbourOf(townHall - 1, 1)), Offers::Loot)};
    Battle battle(battleSetupOf(battleOf(fight), seed, {}));
    raidFrom(battle, 0);
    return {fight.battle_type, *fight.attacker, fight.defender, textOf(battle.log()), battle.duration(), seed};
}

// Id and time together are known only to those who were shown a log of the fight.
void replay(Session& session, const c2s_replay_fight_vedio& request) {
    const Recording* recording = session.world.records<Recording>().find(request.log_id);
    if (!canReplay(session.world, request.log_id) || recording->time != request.timestamp)
        return session.refuse(request, ERROR_EXPIRED);
    session.reply(recording->replay);
}

}  // namespace

void keepRecording(World& world, std::int64_t id) {
    if (Recording* recording = world.records<Recording>().change(id)) ++recording->keepers;
}

void releaseRecording(World& world, std::int64_t id) {
    auto recordings = world.records<Recording>();
    if (Recording* recording = recordings.change(id); recording && --recording->keepers <= 0) recordings.erase(id);
}

bool canReplay(World& world, std::int64_t id) {
    const Recording* recording = world.records<Recording>().find(id);
    return recording && recording->rules == fightRules();
}

void serveRecordings(Desk& desk) {
    std::optional<s2c_replay_fight_vedio> shown;
    desk.on<c2s_replay_fight_vedio>([shown](Session& session, const c2s_replay_fight_vedio& request) mutable {
        if (!request.is_test_replay) return replay(session, request);
        if (!shown) shown = demonstration(session.accounts);
        session.reply(*shown);
    });
}

}  // namespace server
