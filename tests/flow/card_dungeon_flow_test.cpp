/*
 * Checks card dungeons and the world boss on both sides of the connection. Through ask a test
 * talks straight to the server and gets the answer itself, so the client learns of the change
 * later, from a request of its own or a new login. Through push a test sends the client a message
 * as if the server had, and scripted taps play the windows and scenes in between. Stalling the
 * server and waiting produce the late replies that several tests are about. Energy, gems and
 * entries are compared on the client, on the server or on both.
 */
#include <gmock/gmock.h>

#include "common/constants_card.h"
#include "net/net_mgr.h"
#include "net/requests.h"
#include "player/card/card_dungeon_rules.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "scene/scenes.h"
#include "server/expedition/expeditions.h"
#include "support/played_game.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/dungeon_ways.h"
#include "ui/dungeon/pages.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// Two timed dungeons with different ways in: the ordinary entry refuses boss, which is fought
// through the world requests, and lets mine be entered twice a day.
constexpr int boss = 4001, mine = 3001;

class CardDungeonFlow : public testing::Test, protected PlayedGame {
protected:
    CardDungeonFlow() { play("log in town hall 8 with heroes gems 900\nwait 3\n"); }
    const CardDungeons& state() { return player().of<CardDungeons>(); }
    template <class Request>
    server::Answer ask(const Request& request) {
        return tour.play.server.act(account().id, request);
    }
    template <class Message>
    void push(const Message& what) {
        // The message is encoded twice, first by itself and then inside the envelope that carries
        // its key, so it takes the client's usual way of receiving.
        tour.game().net->ReceiveMsg(encode(message{.type = std::string(keyOf<Message>()), .data = encode(what)}));
    }
    // Changes the server's account, where the card battles are reckoned; the client's heroes stay
    // as they were.
    void makeHeroesMighty() {
        for (auto& [id, hero] : account().village.heroes) {
            hero.level = 99;
            hero.potentials = {.damage = 100'000, .hp = 100'000};
        }
    }
    // Entering fights the first wave and each next one more, so the third answer, which is
    // returned, is the one that ends the dungeon and carries the chest.
    server::Answer winDungeon(int id) {
        EXPECT_TRUE(ask(c2s_dungeon_enter{id, true}) && ask(c2s_dungeon_next{}));
        return ask(c2s_dungeon_next{});
    }
    int serversEnergy() { return account().of<server::Expeditions>().curEnergy; }
};

TEST_F(CardDungeonFlow, OneLentCardStandsInTheFormationUntilTheNextLogin) {
    RequireDungeonCardPull(player());
    play("wait 0.5\n");
    const p_friend_card first = state().friendList.at(0), second = state().friendList.at(1);
    // Six heroes fill the six places, so the lent card finds none. With two heroes it gets the
    // first free one, which is place 3.
    setFormationHeroes(player(), std::vector<std::int64_t>{1, 2, 3, 4, 5, 6});
    EXPECT_FALSE(setFormationFriendPos(player(), first.role_id)) << "no room";
    setFormationHeroes(player(), std::vector<std::int64_t>{1, 2});
    EXPECT_FALSE(setFormationFriendPos(player(), 77)) << "not offered";
    EXPECT_TRUE(setFormationFriendPos(player(), first.role_id));
    EXPECT_TRUE(changeFormationPos(player(), 3, 5));
    // The second lent card takes the place of the first instead of joining it, so it stands at 5,
    // where the first was moved just before. That gives the expected row: two heroes, two gaps,
    // the lent card, a gap.
    EXPECT_TRUE(setFormationFriendPos(player(), second.role_id));

    const auto cardOf = [this](int hero) { return cardIdOf(player().heroes.at(hero).type_id, 8); };
    const CardIds wanted{cardOf(1), cardOf(2), 0, 0, cardIdOf(second.type_id, second.card_level), 0};
    std::vector<CardIds> shown;
    // Connected after the changes but before their replies have come. Just one event may follow,
    // with the last formation; a reply to an earlier change would add another and fail the check.
    Connection watching = player().events.connect(
        [&](const Event& event) { on<CardsRearranged>(event, [&](const auto& now) { shown.push_back(now.cards); }); });
    play("wait 0.5\n");
    EXPECT_THAT(shown, ElementsAre(wanted)) << "older replies don't show";
    watching.disconnect();

    // The same hero twice is refused, and the formation known before has to be back after the
    // reply.
    setFormationHeroes(player(), std::vector<std::int64_t>{3, 3});  // refused
    play("wait 0.5\n");
    EXPECT_EQ(formationCards(player()), wanted);
    // Two own heroes and the lent card fight. The stances after it are refused as well: two lent
    // cards at once, and the player's own id as the lender.
    EXPECT_EQ(ask(c2s_dungeon_enter{101, true}).find<s2c_dungeon_battle>().value().self_info.size(), 3u);
    EXPECT_FALSE(ask(c2s_dungeon_stance{{{1, 0, first.role_id}, {2, 0, second.role_id}}}));
    EXPECT_FALSE(ask(c2s_dungeon_stance{{{1, 0, account().id}}}));

    play("restart\nlog in\nwait 1\n");
    EXPECT_EQ(formationCards(player()), (CardIds{cardOf(1), cardOf(2)}));
}

TEST_F(CardDungeonFlow, TheLaunchWindowStaysWhileNoCardCanFight) {
    tour.game().g_UIMgr->openPage(dungeon_launch_ui, {101});
    play("wait 0.5\n");
    // Each stance takes up place 1 without a card that can fight: nothing in it, a hero 999 or a
    // lender 77.
    for (const p_stance& only : {p_stance{.pos = 1}, p_stance{1, 999, 0}, p_stance{1, 1, 77}}) {
        push(s2c_dungeon_stance{{only}});
        play("tap Button_Launch\nwait 1\nexpect Button_Launch shown\n");
        EXPECT_FALSE(tour.game().Manager->changingScene());
    }
}

TEST_F(CardDungeonFlow, OnlyAVictoryCostsEnergyAndItsChestOpensOnce) {
    const int energy = serversEnergy();
    EXPECT_FALSE(ask(c2s_dungeon_enter{102, true})) << "locked";
    EXPECT_FALSE(ask(c2s_dungeon_enter{boss, true}));
    // The heroes are still weak here, so the battle is lost. A lost battle has no next wave and no
    // result to fetch, and the energy stays untouched.
    EXPECT_EQ(ask(c2s_dungeon_enter{5001, true}).find<s2c_dungeon_battle>().value().result, cardBattleLost);
    EXPECT_FALSE(ask(c2s_dungeon_next{}));
    EXPECT_FALSE(ask(c2s_dungeon_result{}));
    EXPECT_EQ(serversEnergy(), energy);

    makeHeroesMighty();
    const p_pos_info chest = winDungeon(101).find<s2c_dungeon_chest>().value().pos;
    EXPECT_FALSE(ask(c2s_dungeon_next{}));
    // The chest opens for the sum of its coordinates: at 3 and 4 the answer 7 is right and 8 is
    // refused. A wrong answer doesn't use up the chest, but the right one works a single time.
    EXPECT_FALSE(ask(c2s_dungeon_chest_result{chest.pos_x + chest.pos_y + 1}));
    EXPECT_TRUE(ask(c2s_dungeon_chest_result{chest.pos_x + chest.pos_y}));
    EXPECT_FALSE(ask(c2s_dungeon_chest_result{chest.pos_x + chest.pos_y}));

    push(s2c_dungeon_relogin{true, 101});  // the client asks for the result, which pays nothing again
    play("wait 0.5\n");
    EXPECT_EQ(serversEnergy(), energy - 6);
    EXPECT_EQ(player().of<DungeonMgr>().curEnergy, energy - 6);
    EXPECT_EQ(expeditions(player()).getDungeonStar(101), 3);
}

TEST_F(CardDungeonFlow, AVictoryThatNobodyWaitedForIsKnownAtHome) {
    makeHeroesMighty();
    // The requests go out one after another without waiting for replies, so the exit is already
    // sent when the victory becomes known. The client still has to record it.
    Requests& requests = player().requests;
    requests.request(c2s_dungeon_enter{101, true});
    // Starts at 2 because entering has already fought the first wave.
    for (int wave = 2; wave <= usualCardWaves; ++wave) requests.request(c2s_dungeon_next{});
    requests.request(c2s_dungeon_exit{});
    play("wait 1\n");
    EXPECT_TRUE(expeditions(player()).isDungeonPassed(101));
    EXPECT_EQ(player().of<DungeonMgr>().curEnergy, serversEnergy());
}

TEST_F(CardDungeonFlow, TimedDungeonsOpenAnewEachDay) {
    makeHeroesMighty();
    RequireActiveDungeonList(player());
    // Uses up both entries of the day, so the third is refused. The client hasn't seen these
    // fights and has to ask for the dungeon's state before it can show 0.
    for (int entry = 0; entry < 2; ++entry) EXPECT_TRUE(winDungeon(mine));
    EXPECT_FALSE(ask(c2s_dungeon_enter{mine, true}));
    RequireDungeonInfo(player());
    play("wait 0.5\n");
    EXPECT_EQ(expeditions(player()).getRemainEnterDungeonCount(mine), 0);
    // After a day the client counts 2 entries again without a new request, and the server agrees
    // by letting the player in.
    play("wait 86400\n");
    EXPECT_EQ(expeditions(player()).getRemainEnterDungeonCount(mine), 2);
    EXPECT_TRUE(isDungeonOpen(player(), mine) && isDungeonOpen(player(), boss));
    EXPECT_TRUE(ask(c2s_dungeon_enter{mine, true}));

    const std::int64_t now = player().serverTick;
    // Offsets in seconds around the present. Both ends belong to the open time, since a span that
    // starts and finishes right now is open; one that starts a second later or ended a second ago
    // isn't.
    for (const auto& [start, finish, isOpen] :
         {std::tuple{0, 0, true}, std::tuple{1, 9, false}, std::tuple{-9, -1, false}, std::tuple{-9, 9, true}}) {
        push(s2c_dungeon_activity_notice{ACTIVE_STARTS, mine, now + start, now + finish});
        EXPECT_EQ(isDungeonOpen(player(), mine), isOpen) << start << " to " << finish;
    }
    push(s2c_dungeon_activity_notice{ACTIVE_ENDS, mine});
    EXPECT_FALSE(isDungeonOpen(player(), mine));
}

TEST_F(CardDungeonFlow, TheBossKeepsItsWoundsAndRevivesArePaidAndCounted) {
    // Adds up the life the monsters have as the battle begins. After a revive that has to be the
    // first sum less the damage dealt, so the boss isn't healed.
    const auto lifeIn = [](const server::Answer& answer) {
        const s2c_dungeon_battle record = answer.find<s2c_dungeon_battle>().value();
        std::int64_t life = 0;
        for (const p_card_unit& monster : record.des_info) life += monster.hp;
        return life;
    };
    EXPECT_FALSE(ask(c2s_dungeon_boss_revive{GEM})) << "nobody has fallen";
    const server::Answer first = ask(c2s_dungeon_world_enter{boss, 1});
    const std::int64_t dealt = first.find<s2c_dungeon_boss_revive>().value().cur_damage;
    EXPECT_GT(dealt, 0);
    EXPECT_FALSE(ask(c2s_dungeon_world_next{})) << "no way around the revive";
    EXPECT_FALSE(ask(c2s_dungeon_boss_revive{OIL}));
    EXPECT_EQ(lifeIn(ask(c2s_dungeon_boss_revive{GEM})), lifeIn(first) - dealt);
    // With the one before, these make three revives for an attack, and a fourth is refused. At 10
    // gems each they take the 900 gems to 870; the refused tries with oil and beyond the limit
    // cost nothing.
    EXPECT_TRUE(ask(c2s_dungeon_boss_revive{GEM}) && ask(c2s_dungeon_boss_revive{GEM}));
    EXPECT_FALSE(ask(c2s_dungeon_boss_revive{GEM}));
    EXPECT_EQ(account().village.gem, 870);

    // With the first attack these are the three entries of the day. A new one may begin though the
    // last is not finished.
    EXPECT_TRUE(ask(c2s_dungeon_world_enter{boss, 1}) && ask(c2s_dungeon_world_enter{boss, 1}));
    EXPECT_FALSE(ask(c2s_dungeon_world_enter{boss, 1}));
    // Ranks count from 1, the list from 0, hence the subtraction.
    const auto standing = ask(c2s_dungeon_world_boss{boss, 1}).find<s2c_dungeon_world_boss>().value();
    EXPECT_EQ(standing.list.at(standing.my_rank - 1).name, account().name);
    play("wait 86400\n");
    EXPECT_EQ(ask(c2s_dungeon_world_boss{boss, 1}).find<s2c_dungeon_world_boss>().value().my_damage, 0);
    EXPECT_TRUE(ask(c2s_dungeon_world_enter{boss, 1}));
}

TEST_F(CardDungeonFlow, ASlainBossPaysAndIsClosedForTheDay) {
    makeHeroesMighty();
    // Replaces the potentials set one line above by fifty times as much, while the level of 99
    // stays.
    for (auto& [id, hero] : account().village.heroes) hero.potentials = {.damage = 5'000'000, .hp = 5'000'000};
    auto record = ask(c2s_dungeon_world_enter{boss, 1}).find<s2c_dungeon_battle>().value();
    // Goes on as long as a wave is won and the boss still stands. The limit of 10 keeps a battle
    // that never ends from hanging the test; it should take 6 waves.
    for (int won = 0; record.result == waveWon && won < 10; ++won)
        record = ask(c2s_dungeon_world_next{}).find<s2c_dungeon_battle>().value();
    EXPECT_EQ(record.result, cardBattleWon);
    EXPECT_EQ(record.wave, 6);
    EXPECT_FALSE(ask(c2s_dungeon_result{}).find<s2c_dungeon_result>().value().money.empty());
    // One entry has been used, so this is refused because the boss is dead and not for want of
    // entries.
    EXPECT_FALSE(ask(c2s_dungeon_world_enter{boss, 6}));
    RequireActiveDungeonList(player());
    play("wait 2\n");
    EXPECT_FALSE(isDungeonOpen(player(), boss));
}

TEST_F(CardDungeonFlow, AgainEntersTheBossAnewAndItsEndClosesTheBattle) {
    ASSERT_TRUE(RequireDungeonWorldBossEnter(tour.game(), boss, 1));
    play("wait for Button_gem_challenge within 200\n");
    tour.game().g_UIMgr->replaceTop(dungeon_ret_failed_ui.with({boss}));
    play("wait 1\ntap Button_again\nwait for Panel_Announcement\nwait for Button_gem_challenge within 200\nwait 1\n");
    // The repeated attack counts as a second entry, unlike a return to one that is waiting.
    EXPECT_EQ(expeditions(player()).getEnterDungeonCount(boss), 2);
    // The revive is paid only if the new attack is still alive on the server: 900 gems become 890.
    // An exit sent late by the old scene would have ended it.
    play("tap Button_gem_challenge\nwait 1\n");
    EXPECT_EQ(player().gem, 890) << "the old scene's exit hasn't ended the new attack";

    push(s2c_dungeon_activity_notice{ACTIVE_IS_OVER, boss});
    play("wait for BTN3_Altar\n");
    EXPECT_EQ(expeditions(player()).getEnterDungeonCount(boss), 0);
}

TEST_F(CardDungeonFlow, ABossAttackThatBeginsWithoutThePlayerWaitsForHim) {
    GameManager& manager = *tour.game().Manager;
    tour.play.serverIsStalled = true;
    ASSERT_TRUE(RequireDungeonWorldBossEnter(tour.game(), boss, 1));
    play("wait 20\n");
    // The player leaves for another scene while the reply is held back. When it arrives, it must
    // not pull him into the battle.
    manager.runScene(layouts_scene, LayoutTab::Village);
    play("wait 5\n");
    tour.play.serverIsStalled = false;
    play("wait 2\n");
    EXPECT_EQ(manager.currentSceneType(), ENUM_SCENE_TYPE::Layouts);

    manager.runScene(village_scene);
    play("wait 6\n");
    // The attack already runs on the server, so this leads into it instead of starting another:
    // the count of entries stays at 1.
    ASSERT_TRUE(RequireDungeonWorldBossEnter(tour.game(), boss, 1));
    play("wait for Button_gem_challenge within 200\ntap Button_gem_challenge\nwait 1\n");
    EXPECT_EQ(player().gem, 890);
    EXPECT_EQ(expeditions(player()).getEnterDungeonCount(boss), 1);
}

TEST_F(CardDungeonFlow, ARevivedAttackWaitsForAPlayerWhoHasLeft) {
    GameManager& manager = *tour.game().Manager;
    ASSERT_TRUE(RequireDungeonWorldBossEnter(tour.game(), boss, 1));
    play("wait for Button_gem_challenge within 200\nwait 1\n");
    tour.play.serverIsStalled = true;
    // The revive is asked for, but its reply is held back until the player has given up and left
    // the battle.
    play("tap Button_gem_challenge\nwait 20\ntap Button_exit\nwait 6\n");
    tour.play.serverIsStalled = false;
    play("wait 2\n");
    EXPECT_EQ(player().gem, 890);
    EXPECT_EQ(manager.currentSceneType(), ENUM_SCENE_TYPE::TownHub);

    ASSERT_TRUE(RequireDungeonWorldBossEnter(tour.game(), boss, 1));
    // Two revives remain of three, and the gems are still 890. The paid revive has been kept for
    // the return and isn't charged again.
    play("wait for Button_gem_challenge within 200\nwait 1\nexpect Label_value_remain_recover_count 2\n");
    EXPECT_EQ(expeditions(player()).getEnterDungeonCount(boss), 1);
    EXPECT_EQ(player().gem, 890);
}

TEST_F(CardDungeonFlow, ASweepForCoinsNeedsNoGems) {
    play("win expeditions 101 to 102\n");
    // Both sides are set, or the client would still offer gems that the server no longer has.
    account().village.gem = player().gem = 0;
    tour.game().g_UIMgr->openPage(trust_set_ui, {102});
    play("wait 0.5\nexpect TextField_set_count 3\n");  // the free sweeps
    // Nine taps from 3 would make 12, but the count stops at 10.
    for (int taps = 0; taps < 9; ++taps) play("tap Button_addCount\n");
    // Without gems the first button changes nothing and the window stays. Coins then pay for the
    // 10 sweeps, which also use up the entries of the day.
    play(
        "wait 0.4\nexpect TextField_set_count 10\n"
        "tap Button_gem_trust\nwait 0.5\nexpect Button_gem_trust shown\n"
        "tap Button_gold_trust\nwait 2\nexpect Label_trust_count_value 10\n");
    EXPECT_EQ(serversEnergy(), player().of<DungeonMgr>().curEnergy);
    EXPECT_EQ(expeditions(player()).getRemainEnterDungeonCount(102), 0);
}

TEST_F(CardDungeonFlow, TheProposedSweepFitsEntriesAndEnergy) {
    const ExpeditionRow& elite = *getDungeonCSVConfig(1101);  // three entries a day, of 12 energy each
    DungeonMgr& own = player().of<DungeonMgr>();
    // The proposal is the smaller of the entries left and the energy divided by 12, but at least
    // 1. With 1 entered and 100 energy that's 2 entries against 8 runs, so 2; with 24 energy it's
    // 2 runs against 3 entries. With 3 entered nothing is left and 1 is still proposed.
    for (const auto& [entered, energy, runs] :
         {std::tuple{0, 100, 3}, std::tuple{1, 100, 2}, std::tuple{0, 24, 2}, std::tuple{3, 100, 1}}) {
        own.dungeonCountList[elite.id] = entered;
        own.curEnergy = energy;
        EXPECT_EQ(getDefaultTrustCount(expeditions(player()), elite), runs) << entered << " entered, " << energy;
    }
}

TEST_F(CardDungeonFlow, AwardsAreMergedAndTheRarestComeFirst) {
    // Equal items are added up, 2 and 3 of 7777 to 5, and so are equal heroes, but item 51 and
    // hero 51 stay apart although they share a number. Heroes come before items.
    const s2c_dungeon_result result{.item = {{7777, 2}, {51, 1}, {7777, 3}}, .heros = {51, 70, 51}};
    EXPECT_THAT(awardsOf(result), ElementsAre(CardAward{70, 1, true, false, 3}, CardAward{51, 2, true},
                                              CardAward{7777, 5}, CardAward{51, 1}));
    // What the chest holds is kept apart from the sweep's own gain: its 4 and 2 of 7777, one given
    // as money and one as an item, become a single award of 6 before the sweep's 1. The entry 1
    // among the heroes yields no award.
    const s2c_dungeon_trust sweep{.result = {.item = {{7777, 1}}, .heros = {1, 51}},
                                  .chest = p_dungeon_gain{.money = {{7777, 4}}, .item = {{7777, 2}}}};
    EXPECT_THAT(awardsOf(sweep, player()),
                ElementsAre(CardAward{51, 1, true}, CardAward{7777, 6, false, true}, CardAward{7777, 1}));
}

}  // namespace
