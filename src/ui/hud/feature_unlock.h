#pragma once

class Player;

// Features whose buttons a new player doesn't see yet.
enum class Feature { Vip, Heroes, Equipment, Wheel, FirstPayment, Friends, SignIn, Conquest };

bool checkUIOpenState(const Player& player, Feature feature);
