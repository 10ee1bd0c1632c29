#pragma once

#include <filesystem>
#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "messages/dungeon.h"
#include "server/game_server.h"

namespace server::balance {

// What a player was given of gold and water, and what of it his stores had no room for.
struct Gain {
    int given = 0, lost = 0;
};

std::vector<p_goods> goodsIn(const p_dungeon_gain& gain);  // all of what an expedition brought

// A player without a screen, in a world of his own. He acts through the server's Desk, under everybody's rules, on a
// clock that only he turns forward.
class FollowedPlayer {
public:
    explicit FollowedPlayer(const std::filesystem::path& folder);

    void logIn();
    void logOut();
    void pass(double seconds);
    double seconds() const { return clock_.steady(); }  // since his first login

    template <class M>
    Answer ask(const M& request) {
        return server_.act(id_, request);
    }
    // Asks for a reward that brings these goods.
    template <class M>
    bool take(const char* from, std::span<const p_goods> goods, const M& request) {
        const int before = purse();
        const bool taken = static_cast<bool>(ask(request));
        if (taken) book(from, goods, before);
        return taken;
    }
    void book(const char* from, std::span<const p_goods> goods, int purseBefore);
    int purse() const { return village().gold + village().water; }

    const Account& account() const { return *server_.accounts.find(id_); }
    const Village& village() const { return account().village; }

    std::map<std::string, Gain> gains;  // by what has brought them
    std::map<int, int> defeats;         // by expedition, since he last won there

private:
    ManualClock clock_;
    GameServer server_;
    std::unique_ptr<Link> link_;
    std::int64_t id_ = 0;
};

// What he does in a visit, as often as he likes.
void takeRewards(FollowedPlayer& player);
void tendVillage(FollowedPlayer& player);    // collects, builds, researches, trains
void developHeroes(FollowedPlayer& player);  // and what they wear
// Items that he lacks, the most wanted first: for the next research, for his heroes and for what they wear.
int itemForResearch(const FollowedPlayer& player);  // 0: none
std::vector<int> itemsForHeroes(const FollowedPlayer& player);
// False when nothing more can be done for now.
bool goOnExpedition(FollowedPlayer& player);
bool raidSomebody(FollowedPlayer& player);

}  // namespace server::balance
