#pragma once

#include <array>
#include <functional>
#include <string>
#include <utility>

#include "common/missing.h"

class Game;
class Player;

// What a resource is bought for, as the server hears it; the building, the unit and so on follow.
enum BoughtFor { TO_BUILD = 1, TO_RESEARCH, TO_UPGRADE, TO_REMOVE, TO_DEVELOP = 10, TO_FOUND_CLAN };

// Something that a player orders and that may be refused: [=] { return village.upgrade(id); }
// What it captures must last as long as the game, as windows do.
struct Command : std::function<Missing()> {
    Command() = default;
    template <class Order>
    Command(Order order, std::array<int, 4> boughtFor = {}) : function(std::move(order)), boughtFor(boughtFor) {}

    std::array<int, 4> boughtFor{};
};
Command researchOf(Player& player, int unit);  // its next level

// Offers what is missing, if anything, and repeats the command once the player has it: gems buy resources and finish
// the shortest job of the builders. For all else it says why not. `givenUp`: the player would rather not free a
// builder.
void remedy(Game& game, Missing missing, Command retry, std::function<void()> givenUp = {});

// The offer of `remedy` for a missing resource, under a title of the caller's.
void offerResource(Game& game, std::string title, Missing missing, const Command& retry);

// Runs the command, or offers what is missing for it. `offerTitle` stands over the offer of a missing resource.
void attempt(Game& game, const Command& command, const std::string& offerTitle = "");

std::string reasonOf(Missing missing);  // "需要大本营达到5级"
std::string buildingName(int type);
