#include <filesystem>
#include <set>
#include <tuple>
#include <utility>

#include "battle/rewards.h"
#include "common/direct_search.h"
#include "core/log.h"
#include "fight_fixture.h"
#include "messages/mail.h"
#include "server/fight/opponents.h"
#include "server/fight/recordings.h"
#include "server/reward/tallies.h"

using namespace server;

TEST_F(FightTest, ARaidMovesWhatTheClientSawAndCanBeWatchedAgain) {
    Account& target = *server->accounts.change(defender);
    target.clan_troop = {{.type = 1, .num = 3, .level = 1}};
    for (auto& [id, record] : target.village.buildModel.buildList) record.water /= 2;
    resetPlayerResourse(target.village);
    const Account before = target;
    const int trophies = account(attacker).trophy;
    const s2c_fight_data fight = search(defender);
    const int gold = account(attacker).village.gold, water = account(attacker).village.water;
    EXPECT_EQ(gold, goldForSearches - 170);
    Battle& seen = play(fight);
    ASSERT_GT(seen.battleStar(), 0);

    client->send(fightResult(seen, fight.key));
    EXPECT_EQ(refusal(), 0);

    const Loot loot = seen.field().getResourseList;
    const int won = trophiesWon(seen.setup().stakes, seen.battleStar());
    ASSERT_TRUE(loot.gold > loot.water && loot.water > 0 && won > 0);
    EXPECT_EQ(account(attacker).trophy, trophies + won);
    const Loot bonus = leagueBonus(BATTLE_TYPE::Raid, trophies + won, seen.battleStar());
    EXPECT_EQ(account(attacker).village.gold, gold + loot.gold + bonus.gold);
    EXPECT_EQ(account(attacker).village.water, water + loot.water + bonus.water);
    EXPECT_EQ(account(attacker).village.armyCampMgr.troopList, seen.army().troopsLeft());
    EXPECT_EQ(account(attacker).village.spellFactory.spellCompletedList, seen.army().spellsLeft());
    EXPECT_EQ(counted(account(attacker), MissionType::Raid, 0), 1);
    EXPECT_EQ(client->take<s2c_activity_count>(), (s2c_activity_count{ACTIVITY_LOOT, 1}));
    EXPECT_EQ(counted(account(attacker), MissionType::Loot, GOLD), loot.gold);
    EXPECT_EQ(counted(account(attacker), MissionType::Destroy, WALL), seen.tally.desList.at(WALL));

    const Account& after = account(defender);
    const auto heldBy = [](const Account& it) {
        return lootOnOffer({.defender = {.buildings = it.village.buildModel.buildList}});
    };
    EXPECT_NEAR(heldBy(after).gold, heldBy(before).gold - loot.gold, 100) << "but for what the mines make meanwhile";
    EXPECT_NEAR(heldBy(after).water, heldBy(before).water - loot.water, 100);
    EXPECT_LE(before.village.gold - after.village.gold, before.village.gold * 15 / 100);
    EXPECT_EQ(after.trophy, before.trophy - won);
    EXPECT_EQ(after.shield_time, server->now() + 8 * 3600);
    EXPECT_TRUE(after.clan_troop.empty());
    EXPECT_EQ(after.village.buildModel.tombList, seen.tally.tombList);
    std::set<int> sprung, broken;
    for (const Operation& it : seen.log())
        if (const auto* trap = std::get_if<TrapSprung>(&it.deed)) sprung.insert(trap->serverId);
    for (const auto& [id, record] : after.village.buildModel.buildList)
        if (record.isBroke()) broken.insert(id);
    EXPECT_EQ(broken, sprung);

    const p_battle_log log = client->take<s2c_role_new_battle_log>().value().attack_log;
    EXPECT_EQ(std::tuple(log.star, log.damage, log.loot_gold, log.trophy),
              std::tuple(seen.battleStar(), seen.battleBroke(), loot.gold, won));
    client->send(c2s_replay_fight_vedio{log.vedio_log_id, log.raid_time + 1});
    EXPECT_EQ(refusal(), ERROR_EXPIRED);
    client->send(c2s_replay_fight_vedio{log.vedio_log_id, log.raid_time});
    const ReplayData recording = replayOf(client->take<s2c_replay_fight_vedio>().value());
    Battle replay(battleSetupOf(recording));
    replay.addRecording(recording.op_data);
    replay.runToEnd();
    EXPECT_EQ(replay.hash(), seen.hash());

    const auto isOffered = [&] {
        client->send(c2s_role_battle_log{});
        return client->take<s2c_role_battle_log>().value().attack_logs.at(0).can_replay;
    };
    EXPECT_TRUE(isOffered());
    server->records<Recording>().change(log.vedio_log_id)->rules += 1;
    EXPECT_FALSE(isOffered()) << "by today's rules it would end otherwise";
    client->send(c2s_replay_fight_vedio{log.vedio_log_id, log.raid_time});
    EXPECT_EQ(refusal(), ERROR_EXPIRED);
}

TEST_F(FightTest, TheTutorialsRaidPaysOnce) {
    const auto army = account(attacker).village.armyCampMgr.troopList;
    const auto raid = [&] {
        server->accounts.change(attacker)->village.armyCampMgr.troopList = army;
        const s2c_fight_data fight = search(lastTutorialTarget);
        client->send(fightResult(play(fight), fight.key));
        return battle->field().getResourseList.any() && battle->setup().stakes.win > 0;
    };
    server->accounts.change(attacker)->guideStep = raidLesson;
    search(lastTutorialTarget);
    client->send(c2s_fight_begin{seed});
    client->send(c2s_fight_op{"0,1,1,1,1,1"});
    client->send(c2s_fight_result2{});
    EXPECT_TRUE(raid()) << "the first try was left before it had brought anything";
    const Account after = account(attacker);
    EXPECT_FALSE(raid()) << "the second try shows no gain, and has none";
    EXPECT_EQ(account(attacker).trophy, after.trophy);
    EXPECT_EQ(account(attacker).village.water, after.village.water);
    EXPECT_EQ(account(attacker).village.armyCampMgr.troopList, army) << "nor does it cost troops";
}

TEST_F(FightTest, WhoHoldsHisVillageWinsWhatTheAttackerCanLose) {
    constexpr int few = 2;
    server->accounts.change(attacker)->trophy = few;
    const int trophies = account(defender).trophy;
    const s2c_fight_data fight = search(defender);
    client->send(c2s_fight_begin{seed});
    client->send(c2s_fight_op{"0,1,1,1,1,1"});
    client->send(c2s_fight_result{.key = fight.key});
    EXPECT_EQ(account(attacker).trophy, 0);
    EXPECT_EQ(account(defender).trophy, trophies + few);
    ServerClient reader(*server);
    reader.logIn("defender");
    reader.send(c2s_role_battle_log{});
    EXPECT_EQ(reader.take<s2c_role_battle_log>().value().defence_logs.back().trophy, few);
}

TEST_F(FightTest, ForgedOperationsAndResultsGainNothing) {
    const LogCapture quiet;
    const s2c_fight_data fight = search(defender);
    const Account before = account(attacker);
    const BuildList stores = account(defender).village.buildModel.buildList;
    const int troops = troopsOf(attacker);
    const auto townHall = std::ranges::find(fight.defender.buildings, int{TOWN_HALL}, &p_building_info::type);
    const auto refuses = [&](const std::string& op) {
        client->send(c2s_fight_op{op});
        return refusal() != 0;
    };
    EXPECT_TRUE(refuses("0,1,1,1,1,1")) << "before the fight has begun";
    client->send(c2s_fight_begin{seed});
    for (const std::string& op : {fmt::format("0,1,1,1,{},{}", 2 * townHall->pos_x - 3, 2 * townHall->pos_y - 3),
                                  std::string("0,1,1,106,1,1"),
                                  {"0,2,1,5004,900,900"},
                                  {"0,5,1,1"},
                                  {"0,7,1"},
                                  {"0,6,999,1,9999,999,1,1,80,58,30"},
                                  {"60,1,1,1,1,1"},
                                  {"0,1,1,1,1,1;0,1,1,1,1,1"},
                                  {"nonsense"}})
        EXPECT_TRUE(refuses(op)) << op;
    EXPECT_EQ(troopsOf(attacker), troops);

    EXPECT_FALSE(refuses("1,1,6,1,1,1")) << "taken, but at his own level";
    EXPECT_TRUE(refuses("0.5,1,1,1,1,1")) << "back in time";
    const c2s_fight_result boast{.key = fight.key, .star = 3, .damage = 100, .duration = 180, .loot_gold = 99999};
    client->send(boast);
    const p_battle_log log = client->take<s2c_role_new_battle_log>().value().attack_log;
    EXPECT_EQ(log.star, 0);
    EXPECT_EQ(log.attacker_troops,
              (Troops{{.type = 1, .num = 1, .level = before.village.armyCampMgr.troopList[0].level}}));
    EXPECT_EQ(server->records<Recording>().find(fight.key)->replay.duration, fightClockSlack);
    EXPECT_EQ(account(attacker).village.gold, before.village.gold);
    EXPECT_EQ(counted(account(defender), MissionType::Defence, 0), 1);
    for (const auto& [id, record] : account(defender).village.buildModel.buildList)
        EXPECT_EQ(lootOf(record), lootOf(stores.at(id))) << record.bId;

    const int trophies = account(attacker).trophy;
    EXPECT_LT(trophies, before.trophy);
    client->send(boast);
    EXPECT_EQ(refusal(), ERROR_NOT_FOUND);
    EXPECT_EQ(account(attacker).trophy, trophies);
}

TEST_F(FightTest, WhatIsSaidOfAFightThatIsClosedDoesNothingToTheNext) {
    const LogCapture quiet;
    const s2c_fight_data first = search(neighbourOf(3, 0));
    EXPECT_EQ(first.open_seconds, longestOpenFight);
    const s2c_fight_data second = search(neighbourOf(3, 1));
    const auto refuses = [&](const auto& message) {
        client->send(message);
        return refusal() == ERROR_NOT_FOUND && client->take<s2c_role_train_sync>();
    };
    EXPECT_TRUE(refuses(c2s_fight_begin{seed, first.key}));
    client->send(c2s_fight_begin{seed, second.key});
    EXPECT_TRUE(refuses(c2s_fight_op{"0,1,1,1,1,1", first.key}));
    EXPECT_TRUE(refuses(c2s_fight_result{.key = first.key}));
    client->send(c2s_fight_result2{first.key});
    ASSERT_TRUE(openFightOf(*server, attacker));
    EXPECT_TRUE(openFightOf(*server, attacker)->operations.empty());
    client->send(c2s_fight_result2{second.key});
    EXPECT_FALSE(openFightOf(*server, attacker));
}

TEST_F(FightTest, ASearchEndsTheShieldAndARefusedOneDoesNot) {
    const std::int64_t until = server->accounts.change(attacker)->shield_time = server->now() + 9999;
    search(99);
    EXPECT_EQ(account(attacker).shield_time, until);
    search(defender);
    EXPECT_EQ(account(attacker).shield_time, 0);
}

TEST_F(FightTest, WhatHasLeftTheAccountSinceTheOpeningCantBeDeployedAndExtraHeroesCostGems) {
    const s2c_fight_data fight = search(defender);
    const int gems = account(attacker).village.gem;
    client->send(c2s_fight_begin{seed});
    server->accounts.change(attacker)->village.armyCampMgr.troopList.clear();
    client->send(c2s_fight_op{"0,1,1,1,1,1"});
    EXPECT_NE(refusal(), 0);
    for (const p_battle_hero& hero : fight.attacker->hero_lst) client->send(fightOp({PlaceHero{hero.hero_id, {1, 1}}}));
    EXPECT_EQ(account(attacker).village.gem, gems - 20) << "he has one hero more than halls";
}

TEST_F(FightTest, HoweverAFightBreaksOffItIsSettledOnce) {
    const s2c_fight_data fight = search(defender);
    const int trophies = account(attacker).trophy, gold = account(attacker).village.gold;
    const Battle& seen = play(fight);
    const int won = trophiesWon(seen.setup().stakes, seen.battleStar());
    wait(1);
    server->store.waitUntilSaved();
    std::filesystem::copy(scratch.path / "world", scratch.path / "killed");
    const auto expectSettled = [&](const char* how) {
        SCOPED_TRACE(how);
        EXPECT_EQ(account(attacker).trophy, trophies + won);
        EXPECT_EQ(account(attacker).village.gold,
                  gold + seen.field().getResourseList.gold +
                      leagueBonus(BATTLE_TYPE::Raid, trophies + won, seen.battleStar()).gold);
        EXPECT_EQ(troopsOf(attacker), 0);
        EXPECT_FALSE(isUnderAttack(*server, defender));
    };

    client.reset();
    wait(1);
    expectSettled("a lost line");
    start("world");
    expectSettled("and a restart after it");
    start("killed");
    expectSettled("a killed server");
    start("killed");
    logIn();
    client->send(c2s_role_battle_log{});
    EXPECT_EQ(client->take<s2c_role_battle_log>().value().attack_logs.size(), 1u);
    expectSettled("and a second start");
}

TEST_F(FightTest, TheDefendersLoginWaitsUntilTheFightEndsOrItsTimeIsUp) {
    const int trophies = account(attacker).trophy;
    search(defender);
    client->send(c2s_fight_begin{seed});
    ServerClient other(*server);
    other.logIn("defender");
    EXPECT_EQ(other.take<s2c_message_err>().value().errcode, ERROR_LOGIN_QUEUE);
    wait(longestOpenFight - 1);
    search(defender);
    EXPECT_EQ(refusal(), ERROR_ONLINE) << "or the attacker could keep him out for ever";
    other.step();
    EXPECT_FALSE(other.take<s2c_role_info>());
    wait(1);
    other.step();
    EXPECT_TRUE(other.take<s2c_role_info>());
    EXPECT_EQ(account(attacker).trophy, trophies) << "nothing was deployed";
    EXPECT_TRUE(server->records<Recording>().all().empty());
}

TEST_F(FightTest, ASearchFindsOnlyWhoMayBeAttacked) {
    std::int64_t last = 0;
    for (int i = 0; i < 4; ++i) {
        const s2c_fight_data fight = search(0);
        EXPECT_EQ(fight.defender.house_level, 5);
        EXPECT_NE(std::exchange(last, fight.defender.role_id), fight.defender.role_id);
    }
    const int gold = account(attacker).village.gold, gems = account(attacker).village.gem;
    const auto refusalOf = [&](std::int64_t id) {
        search(id);
        return refusal();
    };
    EXPECT_EQ(refusalOf(attacker), ERROR_NO_PLAYER);
    EXPECT_EQ(refusalOf(99), ERROR_NO_PLAYER);
    server->accounts.change(attacker)->clan = server->accounts.change(defender)->clan = p_clan_brief{99};
    EXPECT_EQ(refusalOf(defender), ERROR_CLAN_MATE);
    server->accounts.change(attacker)->clan.reset();
    server->accounts.change(defender)->shield_time = server->now() + 10;
    EXPECT_EQ(refusalOf(defender), ERROR_SHIELD);
    wait(10);
    server->accounts.change(defender)->guideStep = raidLesson;
    EXPECT_EQ(refusalOf(defender), ERROR_SHIELD) << "a beginner";
    // Past the raid he can be attacked, even if he never does the last lesson, which names the village.
    server->accounts.change(defender)->guideStep = raidLesson + 1;
    ASSERT_TRUE(server->act(neighbourOf(3, 0), c2s_role_find_match{.search_id = defender}));
    EXPECT_EQ(refusalOf(defender), ERROR_UNDER_ATTACK);
    EXPECT_EQ(account(attacker).village.gold, gold) << "a refusal costs nothing";
    EXPECT_EQ(openFightOf(*server, attacker)->defender, last) << "and leaves him his opponent";

    allocResourse(server->accounts.change(attacker)->village, {GOLD, 1000});
    EXPECT_EQ(refusalOf(neighbourOf(2, 0)), 0);
    wait(directSearchSeconds - 61);
    server->accounts.change(attacker)->guideStep = raidLesson + 1;
    EXPECT_EQ(refusalOf(firstTutorialTarget), ERROR_NO_PLAYER);
    server->accounts.change(attacker)->guideStep = raidLesson;
    EXPECT_EQ(refusalOf(firstTutorialTarget), 0);
    EXPECT_EQ(account(attacker).village.gem, gems);
    EXPECT_EQ(refusalOf(neighbourOf(2, 1)), 0);
    EXPECT_EQ(account(attacker).village.gem, gems - 2);
}

TEST_F(FightTest, ANeighbourRaidsWhoWasAwayAndCanBePaidBackOnce) {
    const auto defencesAfter = [&](int seconds) {
        client.reset();
        wait(1);
        wait(seconds);
        logIn();
        client->send(c2s_role_battle_log{});
        return client->take<s2c_role_battle_log>().value().defence_logs;
    };
    EXPECT_TRUE(defencesAfter(awayBeforeRaid).empty()) << "his first day";
    wait(secondsADay);
    EXPECT_TRUE(defencesAfter(awayBeforeRaid - 1).empty());
    const std::int64_t stranger = neighbourOf(5, 0);
    for (int which = 1; which < neighboursEachLevel; ++which)
        server->accounts.change(neighbourOf(5, which))->clan = server->accounts.change(attacker)->clan =
            p_clan_brief{2};
    const p_battle_log log = defencesAfter(awayBeforeRaid).at(0);
    EXPECT_EQ(log.enemy_id, stranger) << "clan mates leave him alone";
    EXPECT_TRUE(log.can_revenge && !log.is_read && log.damage > 0);
    client->send(c2s_replay_fight_vedio{log.vedio_log_id, log.raid_time});
    const ReplayData recording = replayOf(client->take<s2c_replay_fight_vedio>().value());
    Battle replay(battleSetupOf(recording));
    replay.addRecording(recording.op_data);
    replay.runToEnd();
    EXPECT_EQ(replay.battleBroke(), log.damage);

    const std::int64_t until = server->accounts.change(attacker)->shield_time = server->now() + 9999;
    const auto underShield = defencesAfter(awayBeforeRaid);
    ASSERT_EQ(underShield.size(), 1u);
    EXPECT_FALSE(underShield[0].is_read) << "he hasn't opened his mailbox";
    client->send(c2s_read_mail{});
    EXPECT_TRUE(defencesAfter(1).at(0).is_read);

    client->send(c2s_role_revenge{defender, log.log_id});
    EXPECT_EQ(refusal(), ERROR_NOT_FOUND);
    client->send(c2s_role_revenge{log.enemy_id, log.log_id});
    const s2c_fight_data fight = client->take<s2c_fight_data>().value();
    EXPECT_EQ(fight.battle_type, 3);
    client->send(fightResult(play(fight), fight.key));
    EXPECT_EQ(client->take<s2c_role_new_battle_log>().value().revenge_log_id, log.log_id);
    EXPECT_EQ(counted(account(attacker), MissionType::Revenge, 0), 1);
    EXPECT_EQ(account(attacker).shield_time, until);
    client->send(c2s_role_revenge{log.enemy_id, log.log_id});
    EXPECT_EQ(refusal(), ERROR_NOT_FOUND);
}

TEST_F(FightTest, ARecordingGoesWithTheLastLogThatNamesItAndAHurtHeroRests) {
    const LogCapture quiet;
    server->accounts.change(attacker)->guideStep = raidLesson;
    for (std::size_t i = 0; i < keptBattleLogs + 2; ++i) {
        allocResourse(server->accounts.change(attacker)->village, {GOLD, 1000});
        search(firstTutorialTarget);
        client->send(c2s_fight_begin{seed});
        client->send(c2s_fight_op{"0,1,1,1,1,1"});
        client->send(c2s_fight_result2{});
        server->accounts.change(attacker)->village.armyCampMgr.troopList[0].num = 5;
    }
    EXPECT_EQ(server->records<Recording>().all().size(), keptBattleLogs);

    const p_battle_hero hero = search(neighbourOf(10, 0)).attacker->hero_lst.at(0);
    client->send(c2s_fight_begin{seed});
    client->send(fightOp({PlaceHero{hero.hero_id, {1, 1}}}));
    wait(longestOpenFight);
    EXPECT_FALSE(account(attacker).village.heroes.at(hero.hero_id).full_hp);
    wait(heroHealTime(hero.level, 0, hero.hp, nullptr));
    EXPECT_TRUE(account(attacker).village.heroes.at(hero.hero_id).full_hp);
}

TEST_F(FightTest, TheDemonstrationShowsAVictory) {
    client->send(c2s_replay_fight_vedio{.is_test_replay = true});
    const ReplayData recording = replayOf(client->take<s2c_replay_fight_vedio>().value());
    Battle replay(battleSetupOf(recording));
    replay.addRecording(recording.op_data);
    replay.runToEnd();
    EXPECT_EQ(replay.battleStar(), 3);
}
