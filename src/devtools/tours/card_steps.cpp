// Steps of the card mode whose taps can't be written down beforehand.
#include "devtools/tours/game_tour.h"

void addCardSteps(GameTour& tour) {
    // Waits for the victory. A chest that lies beside the cards is found without a search.
    tour.addStep("find the chest", [&tour](const TourWords&) {
        constexpr double longestFight = 120;
        constexpr int mostTaps = 30;
        const auto way = [&tour] {
            SceneView* scene = tour.game().Manager->currentScene();
            return scene ? scene->targetNamed("chest") : std::nullopt;
        };
        const auto isFound = [&tour] { return shownWidget(tour.client->stage, "Button_take_award") != nullptr; };
        tour.play.passUntil([&] { return way() || isFound(); }, longestFight);
        for (int taps = 0; taps < mostTaps && !isFound(); ++taps) {
            if (const auto chest = way()) chest->press();
            tour.play.pass(1);
        }
        if (!isFound()) throw TourFailure("the cards don't get there");
    });
}
