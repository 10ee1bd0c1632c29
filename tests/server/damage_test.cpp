// A damaged row of the store costs only what it held: the server runs, and every player whose account is whole can do
// everything.
#include <gmock/gmock.h>

#include <regex>
#include <utility>

#include "common/calendar.h"
#include "guild/clan_rules.h"
#include "messages/chat.h"
#include "messages/clan.h"
#include "messages/dungeon.h"
#include "messages/fight.h"
#include "messages/friend.h"
#include "messages/mail.h"
#include "messages/rank.h"
#include "messages/slave.h"
#include "player/social/conquest.h"
#include "player/social/friends.h"
#include "server/neighbour/neighbours.h"
#include "server/social/vassals.h"
#include "support/served_world.h"

using namespace server;
namespace fs = std::filesystem;

namespace {

using Kinds = std::map<std::string, Database::Rows>;

class DamageTest : public ServedWorld {
protected:
    std::int64_t settle(const std::string& device) {
        Account made = *world->accounts.find(neighbourOf(8, 0));
        made.id = ServerClient(*world).logIn(device).base.id;
        made.account = made.name = device;
        made.clan.reset();
        pass(1);
        return world->accounts.adopt(std::move(made)).id;
    }
    void fight(ServerClient& player) {
        account(ann).village.armyCampMgr.troopList = {{.type = 1, .num = 20, .level = 1}};
        player.send(c2s_role_find_match{.is_start = true});
        EXPECT_TRUE(player.take<s2c_fight_data>());
        player.send(c2s_fight_begin{1});
        player.send(c2s_fight_op{"0,1,1,1,1,1"});
    }
    // Leaves at least one row of every kind behind, and a fight that is still open.
    void liveFully() {
        clock.advance(static_cast<double>(nextMidnight(clock.unixSeconds()) - clock.unixSeconds()) - 60);
        ann = settle("ann");
        ben = settle("ben");
        ServerClient player(*world);
        player.logIn("ann");
        player.send(c2s_clan_join_request{.clan_id = 1});
        player.send(c2s_friend_chat{ben, FRIEND_TEXT, "早"});
        player.send(c2s_dungeon_world_boss{boss});
        const std::int64_t vassal = neighbourOf(3, 0);
        enthral(*world, ann, vassal, 0);
        recordEvent(*world, {.event_type = RELEASE_EVENT, .role_id = ann, .slave_id = vassal, .master_id = ann});
        pass(1);
        player.send(c2s_clan_deal{.operation = DEAL_SEARCH_WAR});
        pass(secondsOfWarSearch);
        fight(player);
        player.send(c2s_fight_result2{});
        fight(player);
        EXPECT_THAT(player.keys(), testing::Not(testing::Contains("message_err")));
        pass(1);
        world->store.waitUntilSaved();
        const fs::path copy = scratch.path / "copy";
        fs::copy(folder, copy, fs::copy_options::recursive);
        whole = Database(copy / "world.sqlite").readAll();
        savedAt = clock.unixSeconds();
    }
    void playOverMidnight() {
        ServerClient player(*world);
        ASSERT_EQ(player.logIn("ann").base.id, ann);
        fight(player);
        player.send(c2s_fight_result2{});
        player.send(c2s_role_battle_log{});
        EXPECT_THAT(player.take<s2c_role_battle_log>().value().attack_logs, testing::Not(testing::IsEmpty()));
        player.send(c2s_clan_basic_info{account(ann).clan.value().clan_id});
        EXPECT_THAT(player.take<s2c_clan_basic_info>().value().member_lst,
                    testing::Contains(testing::Field(&p_clan_member::role_id, ann)));
        player.send(c2s_clan_war_info{});
        player.send(c2s_clan_chat_log{});
        player.send(c2s_clan_request_troops{.op_type = HOME_CASTLE, .msg = "来点弓手", .cool_cd = true});
        player.send(c2s_fetch_mailbox{});
        player.send(c2s_friend_info{});
        player.send(c2s_friend_chat{neighbourOf(1, 0), FRIEND_TEXT, "晚"});
        player.send(c2s_slave_base_info{});
        player.send(c2s_slave_search{.cnt = 1});
        player.send(c2s_dungeon_world_boss{boss});
        player.send(c2s_rank_list{"type_rank_clan_trophy", 1});
        player.send(c2s_daily_sign_info{});
        pass(60);
        pass(1);
        player.step();
        EXPECT_THAT(player.keys(), testing::Not(testing::Contains("message_err")));
        EXPECT_EQ(player.link->state(), Link::State::Open);
    }
    // Starts the server with these rows in a new folder, a minute before midnight.
    void restartWith(const Kinds& rows) {
        world.reset();
        clock.ahead -= clock.unixSeconds() - savedAt;
        folder = scratch.path / std::to_string(++folders);
        Database::Changes changes;
        for (const auto& [kind, entries] : rows)
            for (const auto& [id, text] : entries) changes[{kind, id}] = text;
        Database(folder / "world.sqlite").write(changes);
        restart();
    }
    Kinds rowsNow() { return Database(folder / "world.sqlite").readAll(); }

    static constexpr int boss = 4001;
    std::int64_t ann = 0, ben = 0, savedAt = 0;
    int folders = 0;
    Kinds whole;
};

std::string cut(const std::string& text) { return text.substr(0, text.size() / 2) + "?"; }

}  // namespace

// When a clock is set back, the server finds the dates to move by their size.
TEST_F(DamageTest, NoSavedNumberButADateIsAsLargeAsOne) {
    liveFully();
    const std::regex large(R"([:,\[]-?(\d{10,}))");
    int dates = 0;
    for (const auto& [kind, entries] : whole)
        for (const auto& [id, text] : entries)
            for (std::sregex_iterator found(text.begin(), text.end(), large), end; found != end; ++found, ++dates) {
                const std::int64_t number = std::stoll((*found)[1]);
                const std::int64_t second = number / 1000 < earliestDate ? number : number / 1000;
                EXPECT_LT(std::abs(second - savedAt), 30 * secondsADay) << kind << ' ' << found->str();
            }
    EXPECT_GT(dates, 20);
}

TEST_F(DamageTest, CostsNobodyElseAnything) {
    liveFully();
    int told = 0;
    for (const RecordType* type : recordTypes()) {
        const std::string kind = type->kind;
        EXPECT_TRUE(kind.ends_with("in a test") || whole.contains(kind)) << "no row of " << kind << " to damage";
    }

    for (const auto& [kind, entries] : whole)
        for (const bool isGone : {false, true}) {
            SCOPED_TRACE((isGone ? "gone: " : "damaged: ") + kind);
            Kinds rows = whole;
            for (const auto& [id, text] : entries) {
                if (kind == "account" && id == ann) continue;
                if (isGone)
                    rows[kind].erase(id);
                else
                    rows[kind][id] = cut(text);
            }
            restartWith(rows);
            playOverMidnight();
            world.reset();
            if (isGone) continue;
            const Kinds after = rowsNow();
            for (const auto& [id, text] : entries) {
                if (rows[kind][id] == text) continue;
                const std::string place = fmt::format("damaged {} {}", kind, id);
                const bool isKept =
                    after.contains(place) ? after.at(place).at(1) == cut(text) : after.at(kind).at(id) == cut(text);
                EXPECT_TRUE(isKept) << id;
            }
            EXPECT_GT(log.count("is damaged and is kept aside"),
                      std::exchange(told, log.count("is damaged and is kept aside")));
        }
}
