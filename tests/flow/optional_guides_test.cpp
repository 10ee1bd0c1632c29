/*
 * Plays the optional guides to their end and checks in the server's village that each lesson has
 * had its effect. The pupil's account is prepared so that the lessons are possible but not yet
 * done. A guide that prepares is followed by the lesson itself, whose number is one higher, and
 * both are played in turn. A restart then shows which guides are remembered as finished, also for
 * a player who was already past them.
 */
#include <fmt/format.h>
#include <gtest/gtest.h>

#include "guideline/guide_line.h"
#include "hero/equipment.h"
#include "player/building/building_rules.h"
#include "player/player.h"
#include "support/played_game.h"
#include "ui/common/window_registry.h"

namespace {

using enum EnumGuildType;
constexpr std::int64_t weapon = 1;

// Gives the pupil what every lesson needs, but nothing that the lessons teach.
void makePupil(server::Account& account) {
    Village& village = account.village;
    for (const EquipRow& row : g_CSVConfig.equip)
        if (!isPiece(row.id)) AddItemByID(village.items, row.id, 500);
    // Needs an account prepared with heroes, since the first one is used without a check.
    Hero& hero = village.heroes.begin()->second;
    hero.level = 30;
    AddEquip(village.equips, {.id = weapon, .type_id = 4011, .type = WEAPON, .color = 1, .hero_id = hero.id});
    village.labMgr.technologyList.front().level = 0;
    // Takes one barracks away, so that the village has room for the one that the lesson builds.
    village.buildModel.buildList.erase(village.buildModel.firstOf(BARRACK)->serverId);
}

class OptionalGuides : public testing::Test, protected PlayedGame {
protected:
    OptionalGuides() : PlayedGame({.account = PreparedAccount{.townHall = 6, .heroes = true, .then = makePupil}}) {
        play("log in\nwin expeditions 101 to 108\nwait 2");
    }

    // Plays the guide to its end. It must never let the player go.
    void playGuide(EnumGuildType type) {
        play(fmt::format("console guide({})", static_cast<int>(type)));
        // Each round follows the guide for one tap. A guide that pauses, or still runs after 20
        // taps, fails; the assertion leaves only this function, and the test goes on.
        for (int taps = 0; guide().isRunning(); ++taps) {
            ASSERT_TRUE(taps < 20 && !guide().isSuspended()) << "guide " << static_cast<int>(type) << ", tap " << taps;
            play("follow the guide for 1");
        }
        play("wait 1");
    }
    GuideLine& guide() { return *tour.game().g_GuideLine; }
    Village& village() { return tour.play.accountOf(*tour.client).village; }
};

TEST_F(OptionalGuides, EachIsAnnouncedWhenThePlayerIsReadyAndTeachesItsLesson) {
    const int barracks = getBuildCountAndMax(village().buildModel, BARRACK).count;
    // The conditions run after the lessons and fetch the server's village anew, so they see the
    // state at that time.
    const std::pair<EnumGuildType, std::function<bool()>> lessons[] = {
        {ArmyActivePrepare, [&] { return getBuildCountAndMax(village().buildModel, BARRACK).count == barracks + 1; }},
        {ArmyUpgradePrepare, [&] { return village().labMgr.upgradeType == 1; }},
        {HeroEvolvePrepare, [&] { return village().heroes.begin()->second.color == 2; }},
        {EquipEvolvePrepare, [&] { return village().equips.at(weapon).color == 2; }},
        {EquipUpgradePrepare, [&] { return village().equips.at(weapon).grade + village().equips.at(weapon).exp > 0; }},
    };
    for (const auto& [preparation, isLearned] : lessons) {
        const int type = static_cast<int>(preparation);
        // The guides must be announced in the order of the list, each one only after those before
        // it are finished.
        ASSERT_EQ(guide().checkOptionalGuild(), preparation);
        playGuide(preparation);
        playGuide(static_cast<EnumGuildType>(type + 1));
        EXPECT_TRUE(isLearned()) << "guide " << type + 1;
    }
    EXPECT_FALSE(guide().checkOptionalGuild());
    // This pair is not announced here, so it is started directly.
    playGuide(EquipDungeonPrepare);
    playGuide(EquipDungeon);

    play("restart\nlog in\nwait 1");
    // The numbers 2 to 13 are the six pairs played above. Their last stored step is 2, except for
    // 3 and 13, which end with step 3.
    for (int type = 2; type <= 13; ++type) {
        EXPECT_TRUE(guide().IsFinish(static_cast<EnumGuildType>(type))) << type;
        EXPECT_EQ(guide().GetGuildStep(static_cast<EnumGuildType>(type)), type == 3 || type == 13 ? 3 : 2) << type;
    }
}

TEST_F(OptionalGuides, WhatThePlayerHasOutgrownIsMarkedWithItsLesson) {
    village().labMgr.technologyList.front().level = 2;
    village().heroes.begin()->second.color = 2;
    village().heroes.begin()->second.type_id = 60;
    village().equips.at(weapon).color = 2;
    village().equips.at(weapon).grade = 2;
    play("restart\nlog in\nwait 1");
    EXPECT_FALSE(guide().checkOptionalGuild());
    // The second restart shows that the marks were stored and not merely worked out for the
    // session before. Numbers 12 and 13, the equipment dungeon, stay open.
    play("wait 1\nrestart\nlog in\nwait 1");
    for (int type = 2; type <= 13; ++type)
        EXPECT_EQ(guide().IsFinish(static_cast<EnumGuildType>(type)), type <= 11) << type;
}

}  // namespace
