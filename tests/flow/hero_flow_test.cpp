/*
 * Sends hero and equipment requests from one client to a game server in the same process and
 * checks that both hold the same village afterwards. A request function either returns at once
 * what is missing or sends the request, and client.exchange() then brings the answers. Between
 * requests, tests change the account on the server through a message whose handler is replaced by
 * the fixture. The clock is manual and the random numbers are seeded, so the outcomes repeat.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <functional>

#include "core/scratch_folder.h"
#include "hero/equip_requests.h"
#include "hero/equipment.h"
#include "hero/hero_attributes.h"
#include "hero/hero_requests.h"
#include "messages/all.h"
#include "server/reward/grants.h"
#include "support/played_account.h"

using testing::ElementsAre;
using testing::IsEmpty;

class HeroFlow : public testing::Test {
protected:
    // Takes over the handler of one message to run whatever gift holds, then logs in. The first
    // hero must come with the account; the second is written into it by hand, after the grant.
    void SetUp() override {
        server.desk.on<c2s_role_social_open>([this](server::Session& session, const auto&) { gift(*session.account); });
        // Replaces the generator given at construction, so the tests' rolls start from this seed.
        server.random = Random(3);
        client.logIn();
        ASSERT_TRUE(player.heroes.contains(first));
        add(WATER_STORAGE, 10);
        give([](server::Account& account) {
            grant(account, std::vector<p_goods>{{GOLD, 2500},
                                                {WATER, 200'000},
                                                {OIL, 1000},
                                                {GEM, 5000},
                                                {4011, 2},
                                                {4021, 1},
                                                {4014, 1},
                                                {10050, 90},
                                                {10070, 90},
                                                {10080, 90},
                                                {10150, 90},
                                                {10201, 90},
                                                {10211, 90},
                                                {10214, 90},
                                                {10301, 90}});
            account.village.heroes[second] = {.id = second, .type_id = 52, .level = 20};
        });
    }
    // Changes the account on the server, which tells the client of it.
    void give(std::function<void(server::Account&)> what) {
        gift = std::move(what);
        client.net.SendMsg(c2s_role_social_open{});
        client.exchange();
    }
    void win(int item) {
        give([item](server::Account& account) { grant(account, p_goods{item, 1}); });
    }
    int hall() { return add(HERO_HALL); }
    // Returns the building's id, which the guard requests take as their hall.
    int add(int building, int level = 1) { return client.add({.bId = building, .pos = 1, .lev = level}); }
    // The leading colons reach the free function; without them the name would find this member.
    void expectSame() { ::expectSame(player, client.account().village); }

    static constexpr std::int64_t first = 1, second = 9;
    // The order of these members matters: the server takes the clock and the folder's path, the
    // client takes the server, and player refers into the client.
    ScratchFolder scratch;
    ManualClock clock;
    server::GameServer server{clock, Random(1), scratch.path};
    std::function<void(server::Account&)> gift;
    PlayedAccount client{server, clock};
    Player& player = client.player;
};

TEST_F(HeroFlow, AHeroRisesByColourStarsAndAptitude) {
    expectSame();
    // A reference, so the checks below read the record as each exchange leaves it.
    const Hero& hero = player.heroes[first];
    int evolved = 0, stars = 0;
    const auto listening = player.events.connect([&](const Event& event) {
        on<HeroEvolved>(event, [&](const auto&) { ++evolved; });
        // Counts only tries that succeeded; a failed one has an outcome of 0 or less.
        on<StarTried>(event, [&](const StarTried& tried) { stars += tried.outcome > 0; });
    });
    // The fixture grants no 10152, so this is refused before anything is exchanged, with the item
    // and the amount that are lacking. The first hero's promotion goes through.
    EXPECT_EQ(request_hero_promote(player, second), (Missing{Missing::Item, 10152, 5}));
    EXPECT_FALSE(request_hero_promote(player, first));
    client.exchange();
    EXPECT_EQ(hero.type_id, 60);
    EXPECT_EQ(hero.color, 2);
    EXPECT_EQ(evolved, 1);

    EXPECT_FALSE(request_hero_promote_star(player, first));
    client.exchange();
    EXPECT_EQ(stars, 1);
    EXPECT_EQ(hero.grade, 1);

    EXPECT_FALSE(request_hero_promote_potential(player, first, FEED_GEM));
    client.exchange();
    EXPECT_GE(hero.potentials.total, 6);
    // Feeding raises only the total. The points stay unassigned until a split is proposed and
    // saved.
    EXPECT_EQ(hero.potentials.assigned(), 0);
    EXPECT_THAT(client.refusals, IsEmpty());
    expectSame();
}

TEST_F(HeroFlow, TheSplitThatThePlayerSawIsTheOneHeGets) {
    // Gives the proposal forty points to split.
    give([](server::Account& account) { account.village.heroes[first].potentials.total = 40; });
    Hero& hero = player.heroes[first];
    // Without a proposal there is nothing to save, which is reported as TopLevel.
    EXPECT_EQ(request_hero_save_potential(player, first).what, Missing::TopLevel);
    EXPECT_FALSE(request_hero_wash_potential(player, first));
    client.exchange();
    ASSERT_TRUE(hero.proposal);
    // A copy, because the hero's proposal is overwritten further down.
    const Potentials seen = *hero.proposal;
    EXPECT_EQ(seen.assigned(), 40);
    EXPECT_EQ(hero.potentials.assigned(), 0);
    EXPECT_FALSE(request_hero_promote_star(player, first));  // the hero's new record doesn't drop the proposal
    client.exchange();
    EXPECT_FALSE(request_hero_save_potential(player, first));
    // Also a valid split, as 1, 1 and 38 make 40. It is set after the request was made but before
    // the answer, so the saved split must be the one held at the time of the request.
    hero.proposal = Potentials{40, 1, 1, 38};  // by now, a window could show another one
    client.exchange();
    EXPECT_EQ(hero.potentials, seen);
    expectSame();
    EXPECT_FALSE(request_hero_wash_potential(player, first));
    client.exchange();
    EXPECT_FALSE(request_hero_wash_potential(player, first));
    // A new split has been asked for and not yet answered, so the old proposal can't be saved any
    // more.
    EXPECT_EQ(request_hero_save_potential(player, first).what, Missing::Unanswered);
    client.exchange();
    expectSame();
}

TEST_F(HeroFlow, HallsAreGuardedSwappedAndLeft) {
    const int north = hall(), south = hall();
    request_hero_guard(player, first, north);
    request_hero_guard(player, second, south);
    client.exchange();
    // Both heroes are on guard here, so asking for the other's hall swaps them: north gets the
    // second hero and south the first.
    request_hero_guard(player, second, north);
    client.exchange();
    EXPECT_THAT(player.defendHero, ElementsAre(testing::Pair(north, second), testing::Pair(south, first)));
    // Hall 0 means leaving: the south hall stays listed, with hero 0.
    request_hero_guard(player, first, 0);
    client.exchange();
    EXPECT_EQ(player.defendHero[south], 0);
    // The first hero comes from no hall this time, so there is nothing to swap and the second is
    // left without one.
    request_hero_guard(player, first, north);
    client.exchange();
    EXPECT_EQ(player.heroes[second].build_idx, 0);
    expectSame();

    give([](server::Account& account) { account.village.heroes[second].full_hp = false; });
    request_hero_heal(player, second);
    // Sent before the first heal is answered, so it reaches the server when the hero is already
    // healed and is refused. The guard request for building 1 is refused too, which gives the two
    // names expected below.
    request_hero_heal(player, second);
    request_hero_guard(player, second, 1);
    client.exchange();
    EXPECT_TRUE(player.heroes[second].full_hp);
    EXPECT_THAT(client.refusals, ElementsAre("hero_heal", "hero_guard"));
    expectSame();
}

TEST_F(HeroFlow, PiecesAreWornStrengthenedAndEvolved) {
    EXPECT_EQ(GetEvolvableEquip(player), 2);
    // The exchange waits until after the loop, since the answers change the pieces it walks
    // through.
    for (const auto& [id, piece] : player.equips)
        if (piece.hero_id) request_equip_unload(player, piece.hero_id, id);
    client.exchange();
    EXPECT_EQ(GetEvolvableEquip(player) + GetUpgradableEquip(player), 0) << "the smithy offers none of the bag";
    // Ids grouped by kind, the best first: the single 4014 comes before the two of 4011. The stack
    // of two supplies plain and other.
    const auto weapons = equipStacks(player.equips, false);
    const std::int64_t fine = weapons[0][0], plain = weapons[1][0], other = weapons[1][1];
    EXPECT_EQ(request_equip_load(player, first, fine).what, Missing::Level);
    EXPECT_FALSE(request_equip_load(player, second, fine));
    EXPECT_FALSE(request_equip_load(player, first, plain));
    client.exchange();
    // Loading a second weapon needs no unloading: it takes the place of the one worn, which goes
    // back to the bag with hero 0.
    EXPECT_FALSE(request_equip_load(player, first, other));
    client.exchange();
    EXPECT_EQ(player.equips[plain].hero_id, 0);
    EXPECT_EQ(wornPiece(player.equips, first, WEAPON)->id, other);

    for (int attempt = 0; attempt < 3; ++attempt) {
        EXPECT_FALSE(request_equip_strengthen(player, other));
        // The strengthening is still unanswered, so the client refuses to evolve the same piece.
        // After the loop, with all answers in, the same request passes.
        EXPECT_EQ(request_equip_promote(player, other, false).what, Missing::Unanswered);
        client.exchange();
    }
    EXPECT_FALSE(request_equip_promote(player, other, false));
    client.exchange();
    EXPECT_EQ(player.equips[other].grade, 2);
    EXPECT_EQ(player.equips[other].type_id, 4012);
    EXPECT_EQ(wornPiece(player.equips, first, WEAPON)->id, other);
    request_equip_unload(player, first, other);
    client.exchange();
    Broadcast news;
    // Connected only now, so news can't hold a broadcast from the steps above. The 4014 becomes
    // 4015, and that new type is what the message names.
    const auto listening = player.events.connect(
        [&](const Event& event) { on<Broadcast>(event, [&](const auto& heard) { news = heard; }); });
    EXPECT_FALSE(request_equip_promote(player, fine, true));
    client.exchange();
    EXPECT_THAT(news.params, ElementsAre(player.name, "4015", "1"));
    // The weapon taken off above has not been put back on by itself.
    EXPECT_EQ(wornPiece(player.equips, first, WEAPON), nullptr);
    EXPECT_THAT(client.refusals, IsEmpty());
    expectSame();
}

TEST_F(HeroFlow, EveryBetterSetIsWornAndTakesOverWhatWasImproved) {
    // Type and grade of the hero's weapon, or two zeros if he wears none.
    const auto weaponOf = [&](std::int64_t hero) {
        const p_equip* piece = wornPiece(player.equips, hero, WEAPON);
        return piece ? std::pair(piece->type_id, piece->grade) : std::pair(0, 0);
    };
    // Makes the second hero's weapon as good as it gets on the server: the given grade, then one
    // colour after the other until PromoteEquip refuses.
    const auto improve = [&](int grade) {
        give([grade](server::Account& account) {
            for (auto& [id, piece] : account.village.equips)
                if (piece.hero_id == second && piece.type == WEAPON) {
                    piece.grade = grade;
                    while (PromoteEquip(piece)) {
                    }
                }
        });
    };
    EXPECT_EQ(weaponOf(first), std::pair(4011, 0)) << "the better one asks for level 7";
    // The second hero joined after the fixture's grant, and this further one leaves him wearing
    // the 4014.
    win(4031);
    EXPECT_EQ(weaponOf(second), std::pair(4014, 0));
    // Strengthens the first weapon that nobody wears, which is the spare 4011. One must exist, as
    // the result is used unchecked. With the next grant its grade 3 passes to the worn 4014.
    give([](server::Account& account) {
        std::ranges::find_if(account.village.equips, [](const auto& entry) {
            return entry.second.type == WEAPON && !entry.second.hero_id;
        })->second.grade = 3;
    });
    win(4031);
    EXPECT_EQ(weaponOf(second), std::pair(4014, 3)) << "an older account's bag holds what it has strengthened";
    improve(9);
    // The new piece comes as 4111 but is worn as 4113: it takes over the grade 9 and is evolved
    // twice, as far as needed to beat the old one.
    win(4111);
    EXPECT_EQ(weaponOf(second), std::pair(4113, 9)) << "the first colour that beats the former piece";
    win(4014);
    win(4311);
    EXPECT_EQ(weaponOf(second), std::pair(4113, 9)) << "a lesser set, and one that asks for level 30";
    win(4112);
    EXPECT_EQ(weaponOf(second), std::pair(4113, 9)) << "a lesser colour";
    win(4114);
    EXPECT_EQ(weaponOf(second), std::pair(4114, 9));
    EXPECT_EQ(weaponOf(first), std::pair(4011, 0));
    expectSame();

    const auto damage = [&] { return GetHeroAttributeData(player.equips, player.heroes[second]).damage; };
    // High enough that no level requirement keeps him from the sets below.
    give([](server::Account& account) { account.village.heroes[second].level = 99; });
    for (const int plain : {4311, 4411, 4511}) {
        // Improves the worn piece fully before each win, so the new set has to beat the old one at
        // its best.
        improve(9);
        const int before = damage();
        win(plain);
        // Dividing by 100 leaves the set, 43 for 4311, whatever colour the piece has been evolved
        // to on the way.
        EXPECT_EQ(weaponOf(second).first / 100, plain / 100);
        EXPECT_GT(damage(), before) << plain;
    }
}

// Whoever improves one sword must not have improved those of all heroes.
TEST_F(HeroFlow, AFormerPiecePaysForTheBetterOneWithItsOwnColors) {
    // Adds up the colour steps of all pieces, so a piece of colour 3 counts as 2. Steps that were
    // copied to a new piece rather than moved would raise the sum.
    const auto evolutions = [&] {
        int all = 0;
        for (const auto& [id, piece] : player.equips) all += piece.color - 1;
        return all;
    };
    win(4031);
    // Both heroes may wear anything, but only the second one's pieces are evolved.
    give([](server::Account& account) {
        for (const std::int64_t hero : {first, second}) account.village.heroes[hero].level = 99;
        for (auto& [id, piece] : account.village.equips)
            while (piece.hero_id == second && PromoteEquip(piece)) {
            }
    });
    const int paid = evolutions();
    // Two of each, one for either hero. Both must end up in the last set with the sum of colour
    // steps unchanged.
    for (const int plain : {4111, 4111, 4211, 4211, 4511, 4511}) win(plain);
    EXPECT_EQ(evolutions(), paid);
    EXPECT_EQ(wornPiece(player.equips, first, WEAPON)->type_id / 100, 45);
    EXPECT_EQ(wornPiece(player.equips, second, WEAPON)->type_id / 100, 45);
}

TEST_F(HeroFlow, WhatThePlayerHasTakenOffStaysOffUntilHePutsItOn) {
    // Makes sure that the second hero wears a weapon too, as wornPiece() is dereferenced for both.
    win(4031);
    const std::int64_t own = wornPiece(player.equips, first, WEAPON)->id;
    const std::int64_t fine = wornPiece(player.equips, second, WEAPON)->id;
    EXPECT_FALSE(request_equip_promote(player, own, true));
    client.exchange();
    request_equip_unload(player, first, own);
    request_equip_unload(player, second, fine);
    client.exchange();
    // Grants no better than what was taken off. They must not dress the heroes again.
    for (const int lesserOrOther : {4011, 4021}) win(lesserOrOther);
    // A second client on the same account starts from what the server sends, so this also checks
    // that the server remembers what was taken off.
    PlayedAccount later{server, clock};
    later.logIn(client.account().account);
    const EquipMgr& equips = later.player.equips;
    for (const std::int64_t hero : {first, second}) EXPECT_EQ(wornPiece(equips, hero, WEAPON), nullptr) << hero;

    EXPECT_FALSE(request_equip_load(later.player, first, own)) << "evolved, it asks for a higher level than his";
    later.exchange();
    EXPECT_EQ(wornPiece(equips, first, WEAPON), GetEquip(equips, own));
    // Given on the server's record directly and read from there, with no exchange. The new piece
    // beats the 4014 he took off, so he puts it on, while the old one stays as it was.
    grant(later.account(), p_goods{4111, 1});
    EXPECT_EQ(wornPiece(later.account().village.equips, second, WEAPON)->type_id, 4111) << "better than what he had";
    EXPECT_EQ(later.account().village.equips[fine].type_id, 4014);
}

TEST_F(HeroFlow, AHeroWhoJoinsIsNewUntilHeIsLookedAt) {
    // Cleared so that only the hero who joins next is counted.
    player.heroes[second].isNew = false;
    give([](server::Account& account) { account.village.heroes[20] = {.id = 20, .type_id = 55}; });
    EXPECT_EQ(GetCanActiveHeroCount(player.heroes), 1);
    EXPECT_TRUE(player.heroes[20].isNew);
    expectSame();
}

// Whatever is asked, allowed or not, several at once: both sides hold the same afterwards.
TEST_F(HeroFlow, AnyRequestsLeaveBothSidesAlike) {
    // No hall, two real ones, a building that takes no guard and an id below zero.
    const std::vector halls{0, hall(), hall(), 1, -5};
    Random random(7);
    // Sends the message without the checks of the request functions, so that requests which aren't
    // allowed reach the server as well.
    const auto ask = [&](auto message) { player.requests.request(message); };
    // Neither 0 nor 77 is a hero of this account.
    const auto anyHero = [&] { return std::array<std::int64_t, 4>{first, second, 0, 77}[random() % 4]; };
    const auto anyPiece = [&] { return std::int64_t{random.between(0, 5)}; };
    for (int i = 0; i < 1500; ++i) {
        switch (random.between(1, 11)) {
            case 1: ask(c2s_hero_promote{anyHero()}); break;
            case 2: ask(c2s_hero_promote_star{anyHero()}); break;
            case 3: ask(c2s_hero_promote_potential{anyHero(), random.between(0, 4)}); break;
            case 4: ask(c2s_hero_wash_potential{anyHero()}); break;
            // The only kind here that goes through its request function, which takes the split
            // from the hero's current proposal.
            case 5: request_hero_save_potential(player, anyHero()); break;
            case 6: ask(c2s_hero_guard{anyHero(), halls[random() % halls.size()]}); break;
            case 7: ask(c2s_hero_heal{anyHero()}); break;
            case 8: ask(c2s_equip_load{anyHero(), anyPiece()}); break;
            case 9: ask(c2s_equip_unload{anyHero(), anyPiece()}); break;
            case 10: ask(c2s_equip_promote{anyHero(), anyPiece(), random.chance(0.5)}); break;
            case 11: ask(c2s_equip_strengthen{anyHero(), anyPiece()}); break;
        }
        // Leaves requests to pile up, so an exchange carries two or three on average (1 / 0.4 =
        // 2.5).
        if (random.chance(0.6)) continue;
        client.exchange();
        ASSERT_NO_FATAL_FAILURE(expectSame()) << "after request " << i;
        // The line above stops only on fatal failures. This one catches the others too, so the run
        // ends at the first difference and names the request.
        if (HasFailure()) FAIL() << "after request " << i;
        // Tops up now and then, so that requests don't all end up failing for want of goods.
        if (random.chance(0.1))
            give([](server::Account& account) {
                grant(account, std::vector<p_goods>{{WATER, 200'000}, {OIL, 1000}, {10050, 9}, {10301, 9}});
            });
    }
    // Shows that the run did something: if nearly all requests were refused, both sides would
    // agree as well.
    EXPECT_GT(player.heroes[first].grade + player.heroes[second].grade, 5);
}
