#pragma once

class Player;
class WindowRegistry;

// The sums of what the two quick panels list, for the badges of their buttons.
int newsOfHeroes(const Player& player);
int newsOfEquipment(const Player& player);

void registerQuickPanels(WindowRegistry& windows);
