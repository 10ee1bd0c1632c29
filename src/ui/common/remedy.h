#pragma once

#include <functional>
#include <string>

#include "common/missing.h"

class Game;

// Something that a player orders and that may be refused: [=] { return village.upgrade(id); }
// What it captures must last as long as the game, as windows do.
using Command = std::function<Missing()>;

// Offers what is missing, if anything, and repeats the command once the player has it: gems buy resources and finish
// the shortest job of the builders. For all else it says why not. `givenUp`: the player would rather not free a
// builder.
void remedy(Game& game, Missing missing, Command retry, std::function<void()> givenUp = {});

// The offer of `remedy` for a missing resource, under a title of the caller's.
void offerResource(Game& game, std::string title, Missing missing, const Command& retry);

// Does it, or offers what it takes; a missing resource under a title of the caller's, if there is one.
void attempt(Game& game, const Command& command, const std::string& offerTitle = "");

std::string reasonOf(Missing missing);  // "需要大本营达到5级"
