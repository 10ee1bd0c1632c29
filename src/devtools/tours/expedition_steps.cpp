// Steps that spare a tour the fights that it isn't about.
#include "devtools/tours/game_tour.h"
#include "player/expedition/expeditions.h"
#include "server/expedition/expeditions.h"

// "win expeditions 102 to 108": with three stars, and without their rewards.
void addExpeditionSteps(GameTour& tour) {
    tour.addStep("win expeditions", [&tour](const TourWords& rest) {
        const int first = static_cast<int>(tourNumber(rest, 0)), last = static_cast<int>(tourNumber(rest, 2));
        tour.play.server.workFor(tour.play.accountOf(*tour.client).id, [&](server::Session& session) {
            for (const ExpeditionRow& row : g_CSVConfig.expedition)
                if (row.id >= first && row.id <= last)
                    modifyExpeditionStar(session.account->of<server::Expeditions>(), row.id, mostExpeditionStars);
            tellExpeditions(session);
        });
        const auto hasHeard = [&] {
            return expeditions(*tour.game().MyPlayer).getDungeonStar(last) == mostExpeditionStars;
        };
        if (!tour.play.passUntil(hasHeard)) throw TourFailure("the client has not heard of it");
        tour.play.pass(0.5);
    });
}
