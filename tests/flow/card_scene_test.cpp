/*
 * Plays the dungeon card battle in the real scene while the server is stalled, so that records,
 * chests and refusals reach the client just when a test pushes them. The fixture logs in, stalls
 * the server and enters the scene; each test then mixes pushed messages with taps and waits. The
 * checks read the widgets, the scene's playback and the requests still pending.
 */
#include <gmock/gmock.h>

#include "common/constants_card.h"
#include "common/constants_texts.h"
#include "messages/base.h"
#include "net/net_mgr.h"
#include "net/requests.h"
#include "player/player.h"
#include "scene/card/dungeon_scene.h"
#include "scene/scenes.h"
#include "server/card/rounds.h"
#include "support/played_game.h"

using testing::IsEmpty;

namespace {

// The scene of a dungeon, with a server that says only what the test lets it say.
class CardSceneTest : public testing::Test, protected PlayedGame {
protected:
    CardSceneTest() {
        play("log in\n");
        // Set after the login, which needs the server's answers, and before the scene is entered,
        // whose requests must stay open.
        tour.play.serverIsStalled = true;
        enter();
    }
    void enter() {
        tour.game().Manager->runScene(card_battle_scene, {dungeon, {50001, 51001}});
        play("wait 4\n");
    }
    template <class Message>
    void push(const Message& what) {
        // Encoded twice, the payload and then the envelope with its key, so that it takes the
        // client's route for received data.
        tour.game().net->ReceiveMsg(encode(message{.type = std::string(keyOf<Message>()), .data = encode(what)}));
    }
    // Waves count from 1, rows from 0: wave 3 reads m[2]. The result is the caller's and is not
    // derived from the fight.
    void pushWave(int wave, int result) {
        const server::CardTeam own{{.pos = 1, .hp = 9000, .max_hp = 9000, .damage = 20000, .blow = 5010}};
        const server::CardTeam monsters = server::monsterCards(dungeonRowOf(dungeon).m[wave - 1]);
        push(s2c_dungeon_battle{server::fightCards(own, monsters, 1).rounds, result, unitsOf(own), unitsOf(monsters)});
    }
    template <class Message>
    bool wasSent() {
        // The stalled server answers nothing, so a request that was sent is still pending.
        return tour.game().requests->isPending<Message>();
    }

    static constexpr int dungeon = 101;
};

TEST_F(CardSceneTest, ThreeWavesLeadToTheChestAndThenToTheResult) {
    pushWave(1, waveWon);
    play("tap Button_PlayMode\ntap Button_PlayMode\nwait for Button_AttackNow within 60\n");
    tour.game().MyPlayer->events(CardsRearranged{{50001, 58001}});
    play("tap Button_AttackNow\ntap CheckBox_Auto\n");
    pushWave(2, waveWon);
    const CardPlayback& playback = tour.game().Manager->sceneAs<DungeonScene>()->playback();
    EXPECT_EQ(playback.own()[1].sId, 58001);
    ASSERT_TRUE(tour.play.passUntil([&] { return playback.awaitsRecord(); })) << "the third is asked for by itself";
    push(s2c_dungeon_chest{{30, 22}});
    pushWave(3, cardBattleWon);

    play("wait for Button_Waiver within 60\n");
    EXPECT_FALSE(wasSent<c2s_dungeon_result>());
    for (int taps = 0; taps < 20 && playback.phase() == CardPlayback::Phase::Search; ++taps)
        play("tap chest\nwait 1\n");
    play("wait 1.5\nexpect Button_Exit hidden\n");
    EXPECT_TRUE(wasSent<c2s_dungeon_chest_result>());
    EXPECT_TRUE(wasSent<c2s_dungeon_result>());
    play("wait for Button_Exit\n");  // no result comes
}

TEST_F(CardSceneTest, ADungeonWhoseRecordDoesNotComeCanBeLeftAndItReachesNoOther) {
    play("expect Button_Exit hidden\nwait for Button_Exit\ntap Button_Exit\nwait for BTN4_Abattoir\nwait 2\n");
    enter();
    const CardPlayback& playback = tour.game().Manager->sceneAs<DungeonScene>()->playback();
    pushWave(1, cardBattleWon);
    push(s2c_dungeon_chest{{30, 22}});
    // Neither the record that ends a battle nor the chest may be taken while this battle waits for
    // its first wave.
    EXPECT_TRUE(playback.awaitsRecord() && !playback.treasure()) << "both are of the battle before";
    pushWave(1, waveWon);
    EXPECT_FALSE(playback.awaitsRecord());
}

TEST_F(CardSceneTest, ARefusalEndsTheBattleAndSaysWhyOnce) {
    push(s2c_message_err{.type = "dungeon_enter", .errcode = ERROR_ENERGY});
    play("wait for BTN4_Abattoir\nwait 2\nexpect Label_PromptText 体力不足。\ntap Button_Confirm\nwait 1\n");
    EXPECT_FALSE(shownWidget(tour.client->stage, "Label_PromptText"));
}

}  // namespace
