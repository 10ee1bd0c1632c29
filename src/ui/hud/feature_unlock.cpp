/*
 * Decides by player level or town hall level whether a feature's button may be shown; each limit
 * counts from that level on.
 */
#include "ui/hud/feature_unlock.h"

#include "player/player.h"

bool checkUIOpenState(const Player& player, Feature feature) {
    switch (feature) {
        case Feature::Vip:
        case Feature::FirstPayment: return player.lev >= 2;
        case Feature::Friends: return player.lev >= 3;
        case Feature::Wheel: return player.lev >= 4;
        case Feature::Heroes: return player.lev >= 5;
        case Feature::Equipment: return player.lev >= 6;
        case Feature::SignIn: return player.buildModel.townHallLevel() >= 2;
        case Feature::Conquest: return player.buildModel.townHallLevel() >= 3;
    }
    // Each feature has its case, so only a value outside the enum gets here.
    return false;
}
