#include <gmock/gmock.h>

#include "../engine/silence.h"
#include "config/tables.h"
#include "engine/widget/label.h"
#include "game_manager.h"
#include "messages/account.h"
#include "messages/base.h"
#include "messages/chat.h"
#include "messages/dungeon.h"
#include "net/net_mgr.h"
#include "player/player.h"
#include "player/shields.h"
#include "resource_manager.h"
#include "scene/scenes.h"
#include "sound/sound_manager.h"
#include "support/game_screen.h"
#include "ui/common/dialogs.h"
#include "ui/common/tips.h"

using testing::ElementsAre;

namespace {

// Notes when it is built and torn down.
class NotedScene : public SceneView, public Refills<BattleData>, public Receives<s2c_dungeon_battle> {
public:
    NotedScene(std::vector<std::string>& notes, std::string name, bool refills)
        : notes_(notes), name_(std::move(name)), refills_(refills) {
        notes_.push_back("+" + name_);
    }
    ~NotedScene() override { notes_.push_back("-" + name_); }
    std::shared_ptr<Node> root() override { return root_; }
    bool refill(const BattleData&) override {
        if (refills_) notes_.push_back("refilled");
        return refills_;
    }
    void receive(const s2c_dungeon_battle&) override { notes_.push_back("told"); }

private:
    std::vector<std::string>& notes_;
    std::string name_;
    bool refills_;
    std::shared_ptr<Node> root_ = std::make_shared<Node>();
};

}  // namespace

class ScenesTest : public testing::Test, public GameScreen {
protected:
    ScenesTest() {
        if (g_CSVConfig.build.empty()) InitCSVRead(files);
        RegisterPBFile(files);
        game.Manager = std::make_unique<GameManager>(game);
        game.Manager->initPlayer(s2c_account_login{clock.unixSeconds()});
        add(village_scene, "village");
        add(battle_scene, "battle", true);
        add(town_hub_scene, "hub");
        add(card_battle_scene, "cards");
        scenes().backHome();
    }
    ~ScenesTest() override { game.Manager.reset(); }  // its scenes write notes to the last
    void add(auto scene, std::string name, bool refills = false) {
        scenes().registerScene(scene, [this, name, refills](Game&, const auto&) {
            return std::make_unique<NotedScene>(notes, name, refills);
        });
    }
    GameManager& scenes() { return *game.Manager; }
    void pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += frame) {
            step(frame);
            game.step(frame);
        }
    }
    template <class M>
    void receive(const M& what) {
        game.net->ReceiveMsg(encode(::message{.type = std::string(keyOf<M>()), .data = encode(what)}));
    }

    std::vector<std::string> notes;
};

TEST_F(ScenesTest, ChangeOneAfterTheOther) {
    scenes().runScene(town_hub_scene);
    EXPECT_TRUE(stage.blocker.blocking());
    pass(0.3);
    scenes().runScene(battle_scene, {});  // in time: takes the place of the first
    EXPECT_EQ(scenes().currentSceneType(), ENUM_SCENE_TYPE::Village) << "what is shown, not what is wanted";
    pass(1.8);
    EXPECT_THAT(notes, ElementsAre("+village", "-village", "+battle"));
    scenes().runScene(town_hub_scene);  // the mist clears: waits until it has gone
    EXPECT_EQ(scenes().currentSceneType(), ENUM_SCENE_TYPE::Battle);
    pass(5);
    EXPECT_THAT(notes, ElementsAre("+village", "-village", "+battle", "-battle", "+hub"));
    EXPECT_FALSE(stage.blocker.blocking());
    EXPECT_FALSE(scenes().changingScene());
}

TEST_F(ScenesTest, TheNextOpponentNeedsNoMist) {
    s2c_fight_data raid{.battle_type = 4, .ext_data = {{1, 12}, {2, 9}}};
    raid.attacker.emplace().role_id = 5;
    receive(raid);
    pass(5);
    receive(raid);
    EXPECT_THAT(notes, ElementsAre("+village", "-village", "+battle", "refilled"));
    receive(s2c_fight_data{.battle_type = 3});
    pass(5);
    EXPECT_EQ(notes.back(), "+battle") << "a revenge opens its own";
}

TEST_F(ScenesTest, ACardBattleHearsWhatCameWhileItWasBuilt) {
    receive(s2c_dungeon_battle{});
    scenes().runScene(card_battle_scene, {});
    pass(0.2);
    receive(s2c_dungeon_battle{});
    while (!scenes().currentScene() || scenes().awaitsScene()) pass(frame);
    ASSERT_TRUE(scenes().changingScene()) << "the mist still lifts";
    receive(s2c_dungeon_battle{});
    pass(5);
    receive(s2c_dungeon_battle{});
    EXPECT_THAT(notes, ElementsAre("+village", "-village", "+cards", "told", "told", "told"));
}

TEST_F(ScenesTest, BroadcastsPassOverVillagesAndTheirFightsAndWaitElsewhere) {
    const auto arrives = [&] {
        receive(s2c_chat_broadcast{.type = 5, .params = {"甲", "8"}});
        return game.tips->ticker.shown();
    };
    EXPECT_TRUE(arrives());
    for (const auto& scene : {town_hub_scene, village_scene}) {
        scenes().runScene(scene);
        pass(5);
        EXPECT_EQ(arrives(), scene.type == village_scene.type);
    }
    scenes().runScene(card_battle_scene, {});
    pass(5);
    EXPECT_FALSE(arrives());
    scenes().runScene(battle_scene, {});
    pass(5);
    EXPECT_TRUE(game.tips->ticker.shown()) << "what came meanwhile";
}

TEST_F(ScenesTest, ButtonsClick) {
    files.writeWhole("res/sound/mp3/ui_click.ogg", silence(60));
    game.sounds->LoadSoundFile();
    game.dialogs->showMBox(1, 156);
    pass(0.5);
    EXPECT_TRUE(sounds.playing().empty());
    tap("Button_Confirm");
    EXPECT_EQ(sounds.playing().size(), 1u);
}

TEST_F(ScenesTest, ASearchAsksForShieldGoldAndId) {
    Player& player = *game.MyPlayer;
    std::vector<std::string> sent;
    const auto listening = game.net->sent.connect([&](std::string_view key) { sent.emplace_back(key); });
    add_shield_time(player, 3600);
    player.gold = 0;
    scenes().entries.findMatch("1e5");
    ASSERT_TRUE(game.dialogs->popupPanel());
    pass(0.5);
    tap("Button_Confirm");
    pass(0.5);
    EXPECT_TRUE(game.dialogs->mBoxPanel()) << "too little gold";
    player.gold = 1000;
    scenes().entries.findMatch("1e5", true);
    EXPECT_GT(shieldSecondsLeft(player), 0) << "nothing was sent, so the shield stays";
    EXPECT_TRUE(sent.empty());
    scenes().entries.findMatch("10001", true);
    EXPECT_EQ(shieldSecondsLeft(player), -1);
    EXPECT_THAT(sent, ElementsAre("role_find_match"));
    receive(s2c_message_err{.type = "role_find_match", .errcode = 1});
    EXPECT_GT(shieldSecondsLeft(player), 0) << "no opponent, no fight";
}

TEST_F(ScenesTest, BattlesLeaveNoSheetBehind) {
    BattleRecord defender;
    for (const int type : {1, 16, 17, 19, 21, 23}) defender.buildings[type] = {.serverId = type, .bId = type};
    defender.troops = {{1, 5, 1}, {2, 5, 3}, {100, 3, 1}};
    std::vector<std::weak_ptr<const Sheet>> used;
    for (int battle = 0; battle < 3; ++battle) {
        game.ResManager->resStartBattle(nullptr, defender);
        for (const char* name : {"res/build/scene_animation/battle", "res/soldier/all/army_100_1"})
            used.push_back(pictures.sheet(name));
        game.ResManager->resEndBattle(*game.MyPlayer);
    }
    for (const auto& sheet : used) EXPECT_TRUE(sheet.expired());
}
