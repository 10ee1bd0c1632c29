#include <gmock/gmock.h>

#include "common/constants_card.h"
#include "engine/figure/iso_map.h"
#include "messages/cardpvp.h"
#include "scene/card/card_playback.h"
#include "support/design_tables.h"

using testing::ElementsAre;
using testing::ElementsAreArray;
using Phase = CardPlayback::Phase;

namespace {

constexpr IsoGrid grid{80, 80, {32, 16}};
constexpr int strike = 5010, shot = 5012, healing = 5005;
constexpr CardIds twoCards{50001, 51007};

CardField fieldOf(std::vector<std::array<int, 3>> waves = {{570, 1, 0}, {575, 2, 0}, {580, 2, 0}}) {
    CardFieldRow row;
    row.jq_start_pos = 290;
    row.jq_card_battle_pos = std::move(waves);
    const auto cellAt = [](Vec2 point) { return MapPoint{grid.cellAt(point).x, grid.cellAt(point).y}; };
    return {row, {[](MapPoint cell) { return grid.centre({cell.x, cell.y}); }, cellAt}};
}

DungeonRow dungeonOf(int type) {
    DungeonRow dungeon;
    dungeon.type = type;
    dungeon.m.fill({1001, 1002});
    return dungeon;
}

// Side and slot as one number: 21 is the first slot of the opposing side.
p_card_action action(int actor, int skill, int target, int amount) {
    return {actor % 10, actor / 10, skill, 1, {{target % 10, target / 10, 0, amount}}};
}

class CardPlaybackTest : public testing::Test {
protected:
    static void SetUpTestSuite() { loadDesignTables(); }

    // Steps until nothing goes on by itself; what happened is in `events`, with the steps at which it did.
    Phase playOut() {
        events.clear();
        for (int step = 0; step < 3000; ++step) {
            playback.step();
            for (CardEvent& event : playback.takeEvents()) events.emplace_back(step, std::move(event));
            if (playback.phase() > Phase::Ending && playback.phase() != Phase::Opening) break;
        }
        return playback.phase();
    }
    Phase playWave(s2c_dungeon_battle record) {
        playback.nextWave();
        playback.recvBattleData(record);
        return playOut();
    }
    template <class Kind>
    std::vector<std::pair<int, Kind>> all() const {
        std::vector<std::pair<int, Kind>> found;
        for (const auto& [step, event] : events)
            if (const auto* kind = std::get_if<Kind>(&event)) found.emplace_back(step, *kind);
        return found;
    }

    CardPlayback playback{fieldOf(), dungeonOf(1), twoCards};
    std::vector<std::pair<int, CardEvent>> events;
};

TEST_F(CardPlaybackTest, BothSidesFaceEachOtherAroundTheWavesCell) {
    const WavePlaces up = fieldOf({{570, 1, 0}}).wave(1), left = fieldOf({{0, 9, 9}, {570, 2, 0}}).wave(5);
    EXPECT_THAT(up.opposing.slots,
                ElementsAreArray<MapPoint>({{20, 30}, {17, 30}, {23, 30}, {20, 34}, {17, 34}, {23, 34}}));
    EXPECT_THAT(up.own.slots, ElementsAreArray<MapPoint>({{20, 25}, {17, 25}, {23, 25}, {20, 21}, {17, 21}, {23, 21}}));
    EXPECT_EQ(up.opposing.effect, (MapPoint{20, 33}));
    EXPECT_EQ(up.own.effect, (MapPoint{20, 22}));
    EXPECT_THAT(left.own.slots,
                ElementsAreArray<MapPoint>({{15, 30}, {15, 33}, {15, 27}, {11, 30}, {11, 33}, {11, 27}}));
}

TEST_F(CardPlaybackTest, OwnCardsActInTurnWhileMonstersOverlap) {
    playWave({.list = {{{action(11, shot, 21, 1), action(21, shot, 11, 2), action(22, shot, 11, 3),
                         action(22, shot, 11, 4)}}},
              .result = waveWon});
    const auto hits = all<CardHit>();
    ASSERT_EQ(hits.size(), 4u);
    const int wholeShot = (CardSoldierBase::actSeconds + CardSoldierBase::flightSeconds) / cardStep;
    EXPECT_GE(hits[1].first - hits[0].first, wholeShot);
    EXPECT_EQ(hits[2].first - hits[1].first, 1);
    EXPECT_GE(hits[3].first - hits[2].first, wholeShot);
}

TEST_F(CardPlaybackTest, LifeEndsAsTheServerCountedIt) {
    playWave({.list = {{{action(21, strike, 11, 60), action(12, healing, 11, 90)}},
                       {{action(22, strike, 11, 70), action(11, strike, 21, 40), action(22, shot, 12, 0)}}},
              .result = cardBattleLost,
              .self_info = {{1, 50, 100, 0}},
              .des_info = {{1, 1001, 40, 250}}});
    EXPECT_EQ(playback.own()[0].life, 30) << "the healing comes after the first wound, and stops at the most";
    EXPECT_EQ(playback.round(), 2);
    ASSERT_EQ(all<CardFell>().size(), 1u);
    EXPECT_FALSE(playback.opposing()[0].isShown);
    EXPECT_LT(distanceBetween(playback.own()[0].position, playback.opposing()[0].position), 102) << "he ran up to it";
}

TEST_F(CardPlaybackTest, ThoseWhoStrikeOneTargetStandAroundIt) {
    playback = CardPlayback(fieldOf(), dungeonOf(1), {50001, 0, 0, 55001});  // one behind the other
    playWave({.list = {{{action(11, strike, 21, 1), action(14, strike, 21, 1)}}}, .result = waveWon});
    for (const CardSoldierBase& hero : playback.own())
        EXPECT_NEAR(distanceBetween(hero.position, playback.opposing()[0].position), 50, 2);
    EXPECT_GT(distanceBetween(playback.own()[0].position, playback.own()[1].position), 25);
}

TEST_F(CardPlaybackTest, NoRecordHangsIt) {
    playback.recvBattleData({.list = {{},
                                      {{action(17, strike, 21, 5), action(11, strike, 20, 5), action(13, strike, 21, 5),
                                        action(11, strike, 26, 5), action(11, 1, 91, -5), action(11, strike, 11, 9)}}},
                             .result = waveWon,
                             .self_info = {{9, 0, 1, 1}, {6, 0, 1, 1}},
                             .wave = 77});
    playback.recvBattleData({.result = cardBattleLost});  // twice
    playback.changeFormation({99'000'001});               // while the wave plays
    EXPECT_EQ(playOut(), Phase::Resting);
    EXPECT_EQ(playback.wave(), 1);
    EXPECT_EQ(playback.own().size(), 2u);

    playback.recvBattleData({.result = cardBattleLost});  // early
    playback.changeFormation({0, 0, 99'000'001});
    playback.nextWave();
    EXPECT_EQ(playOut(), Phase::Approach) << "late: the cards wait at the wave";
    EXPECT_EQ(playWave({.list = {{{action(13, strike, 21, 5)}}}, .result = cardBattleWon}), Phase::Over);
    EXPECT_EQ(all<CardHit>().size(), 1u);
    EXPECT_EQ(all<WaveEnded>().at(0).second.outcome, WaveEnded::Defeat) << "only the last wave wins the battle";
}

TEST_F(CardPlaybackTest, TheChestIsFoundOnceByWalkingUpToIt) {
    playback.hideTreasure(grid.centre({60, 60}));
    playback.steerTo({60, 60});
    for (const int result : {waveWon, waveWon, cardBattleWon}) playWave({.result = result});
    ASSERT_EQ(playback.phase(), Phase::Search);
    playback.steerTo({60, 60});
    for (int step = 0; step < 1000 && playback.phase() == Phase::Search; ++step) playback.step();
    playback.giveUp();
    EXPECT_EQ(playOut(), Phase::Over);
    EXPECT_EQ(all<ChestOpened>().size(), 1u);
}

TEST_F(CardPlaybackTest, TheWorldBossGoesOnAtTheWaveThatTheRecordNames) {
    playback = {fieldOf(), dungeonOf(4), twoCards};
    EXPECT_EQ(playWave({.result = cardBattleLost, .des_info = {{2, 1002, 7, 180}}, .wave = 4}), Phase::Fallen);
    std::vector<bool> shown;
    for (const auto& wave : playback.waves()) shown.push_back(wave[0].isShown);
    EXPECT_THAT(shown, ElementsAre(false, false, false, false, true, true));
    EXPECT_TRUE(playback.opposing()[1].isShown);
    EXPECT_EQ(playWave({.result = waveWon, .wave = 4}), Phase::Resting);
    playback.autoBattle = true;
    for (int step = 0; step < 40; ++step) playback.step();
    EXPECT_TRUE(playback.awaitsRecord());
}

TEST_F(CardPlaybackTest, TheArenaPlacesCardsByTheirSlotsAndCountsOnlyWounds) {
    const s2c_card_pvp_battle battle{
        .victory = opposingCamp,
        .atk = {.card_lst = {{5, 50, 9, 0}, {2, 2'000'000'000, 9, 9}, {8, 51, 9, 9}}},
        .def = {.card_lst = {{1, 57, 50, 50}}},
        .list = {{{action(15, strike, 21, 8), action(21, healing, 21, 3), action(21, shot, 12, 9)}}}};
    playback = {fieldOf(), battle};
    EXPECT_EQ(playOut(), Phase::Over);
    ASSERT_EQ(playback.own().size(), 2u);
    EXPECT_EQ(playback.own()[1].sId, 50001);
    EXPECT_EQ(damageDealt(decodeRounds(battle.list), ownCamp), 8);
    EXPECT_EQ(damageDealt(decodeRounds(battle.list), opposingCamp), 9);
}

}  // namespace
