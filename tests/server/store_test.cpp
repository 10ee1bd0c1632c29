/*
 * Checks that what the server's world keeps in its folder comes back after a restart: accounts,
 * records of a test's own type, account files in JSON that are taken over at a start, and stored
 * accounts that can't be read. The tests change the world through clients, record tables or
 * accounts, then restart it and compare what was loaded with what was there before. Where a test
 * opens world.sqlite itself, it resets the world first.
 */
#include <gmock/gmock.h>

#include "core/io/whole_file.h"
#include "hero/hero_store.h"
#include "player/army/spells.h"
#include "player/army/training.h"
#include "player/building/building_deeds.h"
#include "player/expedition/expedition_state.h"
#include "server/clan/war/war.h"
#include "server/neighbour/neighbours.h"
#include "server/reward/grants.h"
#include "server/role/role_info.h"
#include "server/social/friendships.h"
#include "server/social/vassals.h"
#include "server/store/village_fields.h"
#include "server/village/start_village.h"
#include "support/served_world.h"

using namespace server;
namespace fs = std::filesystem;

namespace {

// Takes the entries of the saved layout away from the fields that the struct really has. Parcel,
// with id and bytes both named in `each`, would give 0.
template <class T>
int unsavedFieldsOf() {
    return static_cast<int>(fieldsOf<T>() - layoutOf<T>().fields.size());
}

// The tests leave the id at 0, and add() hands out the real one, counting from 1.
struct Parcel {
    static constexpr const char* savedAs = "parcel in a test";
    std::int64_t id = 0;
    std::string bytes;
    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("bytes", self.bytes);
    }
};

class StoreTest : public ServedWorld {
protected:
    // The account is furnished but not adopted: the world doesn't know it, so a test can alter its
    // text before the server reads it.
    Account newcomer(std::int64_t id, const std::string& device) {
        Account made{.id = id, .account = device, .name = device};
        furnish(made, clock.unixSeconds());
        return made;
    }
    // If no logout message came, a default one stands in, so that the empty optional doesn't
    // throw.
    int logoutReasonOf(const std::string& device) {
        ServerClient client(*world);
        client.logIn(device);
        return client.take<s2c_account_logout>().value_or(s2c_account_logout{}).reason;
    }
};

// Changes the first occurrence only. The old text must occur: otherwise find gives npos and
// replace throws std::out_of_range, so a pattern that no longer fits can't pass unnoticed.
std::string replaced(std::string text, const std::string& old, const std::string& with) {
    return text.replace(text.find(old), old.size(), with);
}

}  // namespace

// A new field of what records and subjects hold must be named in `each`, or be counted here if it needn't outlast a
// restart.
TEST(SavedFields, NoneIsForgotten) {
    EXPECT_EQ(unsavedFieldsOf<Account>(), 1);  // the subjects save themselves
    EXPECT_EQ(unsavedFieldsOf<ActivityState>(), 0);
    EXPECT_EQ(unsavedFieldsOf<SignMgr>(), 0);
    EXPECT_EQ(unsavedFieldsOf<DungeonMgr>(), 0);
    EXPECT_EQ(unsavedFieldsOf<BuildRecord>(), 0);
    EXPECT_EQ(unsavedFieldsOf<Boost>(), 0);
    EXPECT_EQ(unsavedFieldsOf<Barrack>(), 0);
    EXPECT_EQ(unsavedFieldsOf<ProductionQueue>(), 0);
    EXPECT_EQ(unsavedFieldsOf<Hero>(), 2);  // proposal, isNew
    EXPECT_EQ(unsavedFieldsOf<ClanMember>(), 0);
    EXPECT_EQ(unsavedFieldsOf<WarParty>(), 0);
    EXPECT_EQ(unsavedFieldsOf<PlannedAttack>(), 0);
}

TEST_F(StoreTest, AFullAccountComesBackEqual) {
    Account full = account(neighbourOf(8, 0));
    full.id = firstPlayer;
    // A quote, a backslash and letters outside ASCII, which the saved text must escape or carry
    // unchanged.
    full.name = "引\"号\\";
    Village& village = full.village;
    Build_Model& model = village.buildModel;
    // The new factory takes the next free id and moves the counter on. The counter is compared
    // below as well, since a lost one would give the same id to a later building.
    const int barracks = model.firstOf(BARRACK)->serverId, factory = model.nextBuildServerId++;
    model.buildList[factory] = {.serverId = factory, .bId = SPELL_FACTORY, .pos = 1600, .lev = 1};
    queueSoldiers(village, barracks, 1, 3);
    village.spellFactory.spellCreatingList.add(firstSpell, 1, village.milliseconds());
    addTroops(village.spellFactory.spellCompletedList, firstSpell, 1, 1);
    ASSERT_FALSE(startBoosts(village, std::vector{barracks}));
    village.labMgr.upgradeType = 1;
    village.labMgr.startTime = static_cast<double>(village.serverTick - 5);
    // Research is under way: it began 5 seconds ago and ends 95.25 seconds from now. The quarter
    // is exact in binary, so the comparison needs no tolerance.
    village.labMgr.endTime = village.labMgr.startTime + 100.25;
    model.tombList = {{1, 2, 3}};
    grant(full, std::vector<p_goods>{{10050, 3}, {4023, 1}});
    world->accounts.adopt(full);

    restart();
    const Account& back = *world->accounts.find(firstPlayer);
    EXPECT_EQ(roleInfo(back), roleInfo(full));
    EXPECT_EQ(roleVisit(back), roleVisit(full));
    EXPECT_EQ(back.village.items, village.items);
    EXPECT_EQ(back.village.equips, village.equips);
    EXPECT_EQ(back.village.gold, village.gold);
    EXPECT_EQ(back.village.buildModel.nextBuildServerId, model.nextBuildServerId);
    // The text holds all that is saved, and so covers fields that the comparisons above don't
    // name.
    EXPECT_EQ(toJson(back), toJson(full));
}

TEST_F(StoreTest, AnyBytesAreKeptAndNoIdComesTwice) {
    // The length 7 is given because the string would otherwise end at the zero byte, after one
    // character.
    const std::string bytes("\xff\0\x80\"\xed\xa0\x80", 7), surrogate = "\xed\xa0\x80";
    auto parcels = world->records<Parcel>();
    parcels.add({.bytes = bytes});
    parcels.add({.bytes = surrogate});
    // This one gets id 3. Once it is erased and the world restarted, the next must get 4, although
    // 3 is free again.
    const auto erased = parcels.add().id;
    pass(1);
    parcels.erase(erased);
    restart();
    EXPECT_EQ(world->records<Parcel>().find(1)->bytes, bytes);
    EXPECT_EQ(world->records<Parcel>().find(2)->bytes, surrogate);
    EXPECT_EQ(world->records<Parcel>().find(erased), nullptr);
    EXPECT_EQ(world->records<Parcel>().add().id, erased + 1);
}

TEST_F(StoreTest, TheOwnerOfADamagedAccountIsToldAndNothingIsOverwritten) {
    const auto id = ServerClient(*world).logIn("owner").base.id;
    const std::string good = toJson(account(id)), tick = "\"serverTick\":" + std::to_string(clock.unixSeconds());
    const auto stored = [&] { return Database(folder / "world.sqlite").readAll()["account"][id]; };
    // Five kinds of damage: bytes that aren't JSON, text cut in half, an object without fields, a
    // time of -2^62, which still fits in 64 bits, and a number where a list belongs.
    for (const std::string& damaged : {std::string("\1\2"), good.substr(0, good.size() / 2), std::string("{}"),
                                       replaced(good, tick, "\"serverTick\":-4611686018427387904"),
                                       replaced(good, "\"guides\":[]", "\"guides\":7")}) {
        SCOPED_TRACE(damaged.substr(0, 20));
        world.reset();
        Database(folder / "world.sqlite").write({{{"account", id}, damaged}});
        restart();
        EXPECT_EQ(logoutReasonOf("owner"), DAMAGED);
        // Others can still log in, and the id of the damaged account counts as taken.
        EXPECT_GT(ServerClient(*world).logIn().base.id, id);
        // The world has ended, with whatever it saves by then, before the row is read: it must
        // still hold the damaged bytes.
        world.reset();
        EXPECT_EQ(stored(), damaged);
    }
}

TEST_F(StoreTest, AccountFilesAreTakenOverOnce) {
    const std::string cut = toJson(newcomer(10008, "unlucky")).substr(0, 200);
    // Puts a field that no struct names behind the first brace. It must survive being loaded and
    // saved again.
    const std::string withMore = replaced(toJson(newcomer(10007, "old")), "{", R"({"+of another version":[1],)");
    writeWholeFile(folder / "accounts/10007.json", withMore);
    writeWholeFile(folder / "accounts/10008.json", cut);
    restart();
    EXPECT_EQ(ServerClient(*world).logIn("old").base.id, 10007);
    EXPECT_EQ(logoutReasonOf("unlucky"), DAMAGED);
    // Also the id of the unreadable file is taken: after 10007 and 10008 comes 10009.
    EXPECT_EQ(ServerClient(*world).logIn().base.id, 10009);
    // If the second start took the old file over again, this 5 would be lost.
    account(10007).trophy = 5;

    restart();
    EXPECT_EQ(account(10007).trophy, 5);
    EXPECT_THAT(toJson(account(10007)), testing::HasSubstr(R"("+of another version":[1])"));
    EXPECT_EQ(logoutReasonOf("unlucky"), DAMAGED);
    EXPECT_EQ(readWholeFile(folder / "accounts/10008.json"), cut);
}

TEST_F(StoreTest, BelongsToOneServerAndOneUser) {
    // The fixture's world still has the folder, so a second server on it must refuse to start.
    EXPECT_THROW(GameServer(clock, Random(1), folder), std::runtime_error);
    ServerClient(*world).logIn();
    pass(1);
    // Equality also fails on any right for the group or others, so each file is its owner's alone.
    for (const auto& file : fs::directory_iterator(folder))
        EXPECT_EQ(file.status().permissions(), fs::perms::owner_read | fs::perms::owner_write) << file;
}
