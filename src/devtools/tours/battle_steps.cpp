// Steps that lead into fights without the windows that do so for a player.
#include <algorithm>

#include "devtools/tours/game_tour.h"
#include "game.h"
#include "game_manager.h"
#include "messages/fight.h"
#include "net/requests.h"
#include "player/player.h"
#include "scene/battle/battle_main_view.h"
#include "server/social/vassals.h"

namespace {

void waitForFight(GameTour& tour) {
    GameManager& manager = *tour.game().Manager;
    if (!tour.play.passUntil([&] { return manager.sceneAs<BattleMainView>() && !manager.changingScene(); }))
        throw TourFailure("no fight is shown");
}

void search(GameTour& tour, const TourWords& id) {
    tour.game().Manager->entries.findMatch(id.empty() ? "" : id.front(), true);
    waitForFight(tour);
}

// Makes the player a vassal, as if he had lost a conquest.
void becomeVassal(GameTour& tour, const TourWords& master) {
    server::World& world = tour.play.server;
    const auto masterId = static_cast<std::int64_t>(tourNumber(master, 0));
    world.work([&] { server::enthral(world, masterId, tour.game().MyPlayer->pId, 0); });
    tour.play.pass(0.1);
}

void watchLastRaid(GameTour& tour) {
    Game& game = tour.game();
    game.requests->request(c2s_role_battle_log{}).then(game.life, [&game](const s2c_role_battle_log& logs) {
        if (logs.attack_logs.empty()) return;
        const p_battle_log& last = *std::ranges::max_element(logs.attack_logs, {}, &p_battle_log::raid_time);
        game.Manager->entries.sendBattleVedio(last.vedio_log_id, last.raid_time);
    });
    waitForFight(tour);
}

}  // namespace

void addBattleSteps(GameTour& tour) {
    tour.addStep("search for a raid", [&tour](const TourWords& id) { search(tour, id); });
    tour.addStep("become the vassal of", [&tour](const TourWords& master) { becomeVassal(tour, master); });
    tour.addStep("watch the last raid", [&tour](const TourWords&) { watchLastRaid(tour); });
}
