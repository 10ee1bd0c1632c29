#pragma once

#include <functional>
#include <optional>

#include "core/connection.h"
#include "core/lifetime.h"
#include "player/building/storage_rules.h"
#include "scene/card/card_battle_view.h"
#include "scene/card/card_chest.h"
#include "scene/followed_fight.h"
#include "ui/common/page.h"

struct CardBattleData;

// A card dungeon or the world boss: it asks for wave after wave, leads to the chest, and opens the result.
class DungeonScene : public CardBattleView,
                     public Receives<s2c_dungeon_battle>,
                     public Receives<s2c_dungeon_chest>,
                     public Receives<s2c_dungeon_result> {
public:
    DungeonScene(Game& game, const CardBattleData& data);
    ~DungeonScene() override;

    int dungeonId() const { return dungeon_.id; }
    void receive(const s2c_dungeon_battle& record) override;
    void receive(const s2c_dungeon_chest& chest) override;
    void receive(const s2c_dungeon_result& result) override;
    std::optional<Target> targetNamed(const std::string& name) override;  // "chest": a tap on the way to it

private:
    void follow(const CardEvent& event) override;
    void frameShown() override;
    void wireButtons();
    template <class Request>
    void sendBattleData(Request request);
    std::function<void(int)> refused();  // handles a refused request: the battle ends
    void awaitServer();
    void endWave(WaveEnded::Outcome outcome);
    void initTreasure();
    void giveup();
    void send_treasure_result();
    void showResultePanel();
    void showVictory();
    void openWindow(const Opening& window);

    DungeonRow dungeon_;
    FollowedFight server_;
    int chestCode_ = 0;  // how the server knows the chest
    std::optional<CardChest> chest_;
    std::optional<s2c_dungeon_result> resultData;
    Purse roomBeforeWave_{};    // the server pays a victory as soon as it is won
    bool wantsResult_ = false;  // the battle is won and its search is over, and the victory isn't shown yet
    bool isStuck_ = false;      // the server is silent: the player may leave
    Connection patience_, listening_;
    Lifetime life_;
};
