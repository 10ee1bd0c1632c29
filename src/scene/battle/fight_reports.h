#pragma once

#include <cstdint>
#include <functional>
#include <optional>

#include "battle/battle.h"
#include "core/connection.h"
#include "core/lifetime.h"
#include "player/building/storage_rules.h"
#include "scene/followed_fight.h"
#include "ui/battle/battle_outcome.h"

class Game;
class Player;
struct s2c_dungeon_result;

// Tells the server what happens in a fight that the player leads, and the account what it has brought.
class FightReports {
public:
    struct Subject {
        std::optional<std::int64_t> key = {};  // as the server names the fight
        int expedition = 0;
        std::optional<int> openSeconds = {};
    };
    FightReports(Game& game, Battle& battle, Subject subject);
    ~FightReports();

    void follow(const BattleEvent& event);
    void recv_fb_battle_result(const s2c_dungeon_result& result);
    void giveUp();  // ends the fight without a result: the server settles what it has heard of
    std::optional<BattleOutcome> takeOutcome();  // once, when the result can be shown

    FollowedFight server;

private:
    void refuse();
    bool isExpedition() const { return battle_.setup().battleType == BATTLE_TYPE::Expedition; }
    int trophies() const;
    std::function<void(Player&)> undoOf(const Deed& deed) const;
    void sendBattleOp(const Operation& operation);
    void takeFromArmy(const Deed& deed);
    void battleEnd();
    void sendBattleResult();
    void bookBattleResult();
    void countHeroData();
    BattleOutcome outcome(Purse& room) const;  // takes the room that the loot needs

    Game& game_;
    Battle& battle_;
    const Subject subject_;
    bool awaitsRewards_ = false;   // the result of an expedition has been sent, and its rewards haven't come
    bool noRequestIsDue_ = false;  // when the message at hand came
    std::optional<BattleOutcome> outcome_;
    Connections listening_;
    Lifetime life_;
};
