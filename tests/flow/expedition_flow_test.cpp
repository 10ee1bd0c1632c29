#include <gmock/gmock.h>

#include <set>

#include "battle/battle_result.h"
#include "battle/order/raider.h"
#include "core/scratch_folder.h"
#include "hero/hero_config.h"
#include "item/gained_items.h"
#include "messages/hero.h"
#include "player/expedition/expeditions.h"
#include "server/expedition/expeditions.h"
#include "support/played_account.h"
#include "support/played_game.h"
#include "ui/common/window_registry.h"
#include "ui/expedition/pages.h"

using testing::ElementsAre;
using testing::IsEmpty;

namespace {

class ExpeditionFlow : public testing::Test {
protected:
    void SetUp() override {
        server.random = Random(5);
        client.net.handlers.on<s2c_dungeon_fight>([this](const auto& opened) { fight = opened; });
        client.net.handlers.on<s2c_dungeon_result>([this](const auto& told) { result = told; });
        client.logIn();
        const int townHall = player.buildModel.firstOf(TOWN_HALL)->serverId;
        for (Village* village : client.villages()) village->buildModel.buildList[townHall].lev = 10;
        client.account().village.heroes.begin()->second.build_idx = client.add({.bId = HERO_HALL, .lev = 1});
        player.requests.request(c2s_fetch_heros{});
        RequireDungeonInfo(player);
        client.pass(1);
    }
    server::Expeditions& stored() { return client.account().of<server::Expeditions>(); }
    void setEnergy(int energy) { stored().curEnergy = player.of<DungeonMgr>().curEnergy = energy; }
    template <class Request>
    void send(const Request& request) {
        client.net.SendMsg(request);
        client.exchange();
    }
    // Sends the hero in; the stars are the client's word.
    void enterAndDeploy(int id) {
        fight.reset();
        send(c2s_dungeon_enter{id});
        ASSERT_TRUE(fight) << id;
        Battle battle(battleSetupOf(*fight, 1, heroAllowance(player.buildModel.buildList, 0)));
        battle.add({PlaceHero{.hero = fight->hero_lst.at(0).hero_id, .cell = {1, 1}}});
        battle.step();
        for (const Operation& operation : battle.log()) send(*dungeonFightOp(operation));
    }
    void play(int id, int stars) {
        enterAndDeploy(id);
        addEnterExpedition(player, id, stars);
        send(c2s_dungeon_fight_result{.star = stars});
        send(c2s_dungeon_exit{});
    }
    void expectAgreement() {
        const DungeonMgr& own = player.of<DungeonMgr>();
        EXPECT_EQ(own.curEnergy, stored().curEnergy);
        EXPECT_EQ(own.usedFreeTrustCount, stored().usedFreeTrustCount);
        EXPECT_EQ(own.dungeonCountList, stored().dungeonCountList);
        EXPECT_EQ(own.passedDungeonList, stored().passedDungeonList);
        EXPECT_EQ(player.buyEnergyCount, client.account().buy_energy_count);
        EXPECT_EQ(player.gem, client.account().village.gem);
    }

    ScratchFolder scratch;
    ManualClock clock;
    server::GameServer server{clock, Random(1), scratch.path};
    PlayedAccount client{server, clock};
    Player& player = client.player;
    std::optional<s2c_dungeon_fight> fight;
    s2c_dungeon_result result;
};

}  // namespace

TEST_F(ExpeditionFlow, OnlyAVictoryCostsAndOnlyTheFirstPaysItsAward) {
    const int gems = player.gem;
    send(c2s_dungeon_enter{102});
    EXPECT_THAT(std::exchange(client.refusals, {}), ElementsAre("dungeon_enter"));
    play(101, 0);
    enterAndDeploy(101);
    send(c2s_dungeon_exit{});
    EXPECT_EQ(stored().curEnergy, 100);
    EXPECT_FALSE(expeditions(player).isDungeonUnlock(102));

    play(101, 2);
    EXPECT_EQ(player.gem, gems + 20);
    play(101, 1);
    EXPECT_EQ(player.gem, gems + 20);
    EXPECT_EQ(stored().curEnergy, 88);
    EXPECT_EQ(expeditions(player).getDungeonStar(101), 2);
    const Hero& hero = player.heroes.begin()->second;
    EXPECT_TRUE(hero.level > 1 || hero.exp == 2 * result.exp);
    EXPECT_THAT(client.refusals, IsEmpty());
    expectAgreement();
}

TEST_F(ExpeditionFlow, EnergyThatWasSweptAwayDuringAFightDoesNotPayItToo) {
    play(101, 3);
    setEnergy(6);
    enterAndDeploy(102);
    RequireDungeonTrust(player, 101, 1, TRUST_FOR_GEMS);
    addEnterExpedition(player, 102, 3);
    send(c2s_dungeon_fight_result{.star = 3});
    EXPECT_EQ(stored().curEnergy, 0);
    expectAgreement();
}

TEST_F(ExpeditionFlow, EveryHeroJoinsAndEveryGuidedMaterialDropsOnTheWay) {
    for (const int kind : {DungeonType::Normal, DungeonType::Elite})
        for (const auto& entry : expeditions(player).getShowDungeonListByType(kind)) {
            setEnergy(100);
            play(entry.config->id, 3);
        }
    play(104, 3);
    std::multiset<int> lines;
    std::set<int> allLines;
    for (const auto& [id, hero] : player.heroes) lines.insert(g_CSVHashConfig.hero.find(hero.type_id)->hero_type);
    for (const HeroRow& hero : g_CSVConfig.hero) allLines.insert(hero.hero_type);
    EXPECT_THAT(lines, testing::ElementsAreArray(allLines));
    for (const LabRow& research : g_CSVConfig.lab)
        EXPECT_TRUE(!research.dungeon_id || expeditions(player).isDungeonPassed(research.dungeon_id)) << research.id;

    for (const HeroMaterialRow& prompt : g_CSVConfig.heroMaterial) {
        const int before = GetItemNum(player.items, prompt.item_id);
        for (int day = 0; day < 20 && GetItemNum(player.items, prompt.item_id) == before; ++day) {
            setEnergy(100);
            startExpeditionDay(stored());
            RequireDungeonTrust(player, prompt.dungeon_id, 3, TRUST_FOR_GEMS);
            client.exchange();
        }
        EXPECT_GT(GetItemNum(player.items, prompt.item_id), before) << "prompt " << prompt.id;
    }
    EXPECT_THAT(client.refusals, IsEmpty());
}

TEST_F(ExpeditionFlow, SweepsAndEnergyArePaidOnceHoweverTheyAreAnswered) {
    play(101, 3);
    const int gems = player.gem;
    client.link->stalled = true;
    for (int tap = 0; tap < 2; ++tap) {
        RequireDungeonTrust(player, 101, 5, TRUST_FOR_GEMS);
        RequireDungeonShopEnergy(player);
    }
    client.pass(20);
    client.link->stalled = false;
    client.pass(1);
    EXPECT_EQ(player.gem, gems - 2 * 5) << "three runs and the first purchase are free";
    EXPECT_EQ(stored().curEnergy, 100 - 6 * 6 + 100);
    expectAgreement();

    setEnergy(50);
    RequireDungeonShopEnergy(player);
    for (const int runs : {0, -3, 9, 1'000'000'000}) send(c2s_dungeon_trust{101, runs, TRUST_FOR_GEMS});
    EXPECT_EQ(client.refusals.size(), 5u);
    expectAgreement();

    clock.advance(86'400);
    client.pass(2);
    EXPECT_EQ(stored().curEnergy, 100);
    EXPECT_EQ(stored().usedFreeTrustCount, 0);
    expectAgreement();
}

struct ExpeditionWindows : testing::Test, PlayedGame {};

TEST_F(ExpeditionWindows, OpenTheLootOnlyOfTheirOwnSweep) {
    play("log in\nwait 0.5\nwin expeditions 101 to 101");
    const auto energy = [&]() -> int& { return account().of<server::Expeditions>().curEnergy; };
    game().g_UIMgr->openPage(expedition_strafe_ui, {101});
    energy() = 0;  // the server refuses
    play("wait 0.6\ntap Button_strafe\nwait 0.6");

    energy() = 100;
    RequireDungeonTrust(player(), 101, 1, TRUST_FOR_GEMS);  // the card dungeons ask under the same key
    play("wait 0.6");
    EXPECT_EQ(energy(), 94);
    EXPECT_EQ(game().g_UIMgr->topPage(), "");
}

TEST_F(ExpeditionWindows, PreviewOnlyTheirOwnChestAndShowGainsOnceTheyAreGiven) {
    play("log in\nwait 0.5\nwin expeditions 101 to 108");
    game().g_UIMgr->openPage(dungeon_section_award_ui, {1});
    game().g_UIMgr->openPage(dungeon_section_award_ui, {7});  // no such chest: its preview never comes
    play("wait 0.6\nexpect Panel_5 hidden\nexpect Button_take_award disabled");

    game().g_UIMgr->openPage(dungeon_section_award_ui, {1});
    int& stars = account().of<server::Expeditions>().passedDungeonList[108];
    stars = 2;
    play("wait 0.6\nexpect Label_10 80\ntap Button_take_award\nwait 1.5\nexpect Button_take_award enabled");
    EXPECT_FALSE(game().gain_item_ui->getVisible());

    play("win expeditions 108 to 108\ntap Button_take_award\nwait 1.5");
    EXPECT_TRUE(game().gain_item_ui->getVisible());
    EXPECT_TRUE(expeditions(player()).isSectionAwardTaken(1));
}
