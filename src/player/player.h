#pragma once

#include <functional>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "core/by_type.h"
#include "core/clock.h"
#include "core/lifetime.h"
#include "core/signal.h"
#include "messages/role.h"
#include "player/events.h"
#include "player/village.h"

class Handlers;
class Requests;

// One account as the client knows it: the own one for the whole game, a visited one while its village is shown.
// Subjects are plain data with functions in files of their own; whoever shows them listens to `events`.
class Player : public Village {
public:
    Player(const Clock& clock, Requests& requests) : clock(clock), requests(requests) {}

    const Clock& clock;
    Requests& requests;
    Signal<const Event&> events;

    std::int64_t pId = 0;
    std::string name;
    std::int64_t labelId = 0;  // the id that players see
    int lev = 0, exp = 0, trophy = 0;

    // Seconds left.
    int requestCDTime = 0;
    int normalSearchTime = 0, slaveSearchTime = 0;

    int buyEnergyCount = 0;  // bought today
    std::optional<p_clan_brief> clanData;
    std::map<int, p_troop_info> clanTroopList;  // in the clan castle, by type x 100 + level
    std::map<int, std::int64_t> defendHero;     // hero by the hall that it guards
    std::vector<p_guard_hero> watchHeroList;    // of a visited village

    // A subject with a struct of its own, empty at first: player.of<Friends>().list
    template <class Subject>
    Subject& of() {
        return subjects_.get<Subject>();
    }
    template <class Subject>
    const Subject& of() const {
        return subjects_.get<Subject>();
    }

    std::vector<std::function<void()>> atLogin;  // each subject asks for what "role_info" doesn't bring

    double clockAtTick = 0;  // the steady clock's seconds at which serverTick held

private:
    mutable ByType subjects_;

public:
    Lifetime life;
};

void changed(Player& player, auto... topics) { (player.events(Changed{topics}), ...); }

void setSystemTime(Player& player, std::int64_t serverTime);

// Lets the time pass that has gone by since the last call. Cheap between two seconds, so call it every frame.
void playerTick(Player& player);

void registerPlayerHandlers(Handlers& handlers, Player& player);  // all subjects of the account

void resetRequestCDTime(Player& player);

void recv_donate_soldier(Player& player, int type, int level, int count);
void costClanTroop(Player& player, const std::vector<p_troop_info>& troops);  // out of the clan castle
void recv_camp_changed(Player& player, std::optional<p_clan_brief> clan);

void setDefendHero(Player& player, int hallServerId, std::int64_t heroId);
std::map<int, std::int64_t> getHeroBuildIdAndHero(const Player& player);  // every hall that stands; 0 without a hero

int GetLeadership(int playerLevel);
