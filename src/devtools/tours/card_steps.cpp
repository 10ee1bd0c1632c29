// Steps of the card mode whose taps can't be written down beforehand.
#include "devtools/tours/game_tour.h"

void addCardSteps(GameTour& tour) {
    tour.addStep("find the chest", [&tour](const TourWords&) {
        constexpr int mostTaps = 30;
        for (int taps = 0; taps < mostTaps; ++taps) {
            SceneView* scene = tour.game().Manager->currentScene();
            const std::optional<Target> way = scene ? scene->targetNamed("chest") : std::nullopt;
            if (!way) return;
            way->press();
            tour.play.pass(1);
        }
        throw TourFailure("the cards don't get there");
    });
}
