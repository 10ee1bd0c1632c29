#pragma once

#include <fmt/format.h>
#include <gmock/gmock.h>

#include <stdexcept>
#include <string_view>

#include "devtools/tours/game_tour.h"
#include "player/player.h"

// The whole game, played in the steps of a tour (tests/tours/README.md). A base for fixtures, or a local variable.
struct PlayedGame {
    explicit PlayedGame(const LocalPlayOptions& options = {}) : tour(options) {}
    ~PlayedGame() { EXPECT_THAT(tour.play.errors, testing::IsEmpty()); }

    // A step that fails ends the test, which names it.
    void play(std::string_view steps) {
        const TourResult result = tour.run(steps);
        if (!result) throw std::runtime_error(fmt::format("line {} of\n{}\n{}", result.line, steps, result.reason));
    }
    Game& game() { return tour.game(); }
    Player& player() { return *game().MyPlayer; }
    server::Account& account() { return tour.play.accountOf(*tour.client); }  // as the server has it

    GameTour tour;
};
