#include "server/social/mail.h"

#include <gmock/gmock.h>

#include "common/calendar.h"
#include "guild/rank_lists.h"
#include "messages/mail.h"
#include "server/clan/clan.h"
#include "support/served_world.h"

using namespace server;

namespace {

class MailTest : public ServedWorld {
protected:
    MailTest() { id = client.emplace(*world).logIn("player").base.id; }

    std::vector<p_mail> mails() {
        client->send(c2s_fetch_mailbox{});
        return client->take<s2c_fetch_mailbox>().value().mail_lst;
    }
    void sendLetters(int count) {
        world->work([&] {
            for (int i = 1; i <= count; ++i) sendPlayerMail(*world, id, account(firstNeighbour), std::to_string(i));
        });
    }

    std::optional<ServerClient> client;
    std::int64_t id = 0;
};

class RanksTest : public MailTest {
protected:
    s2c_rank_list page(EnumRankType kind, int number) {
        client->send(c2s_rank_list{std::string(nameOf(kind)), number});
        return client->take<s2c_rank_list>().value();
    }
};

}  // namespace

TEST_F(MailTest, AFloodOfLettersPushesOutTheOldestButNoGift) {
    sendLetters(60);
    const std::vector<p_mail> kept = mails();
    ASSERT_EQ(kept.size(), keptMails);
    EXPECT_FALSE(kept[0].attach_lst.empty()) << "the welcome";
    EXPECT_EQ(kept[1].content, "12");
    EXPECT_EQ(kept.back().content, "60");
    EXPECT_EQ(std::ranges::adjacent_find(kept, std::greater_equal{}, &p_mail::id), kept.end()) << "each has its own id";
}

TEST_F(MailTest, LettersWaitForAnAbsentPlayerAndAreNewUntilHeLooks) {
    client.reset();
    pass(1);
    sendLetters(1);
    restart();
    client.emplace(*world).logIn("player");
    const p_mail letter = mails().back();
    EXPECT_EQ(letter.sender_name, account(firstNeighbour).name);
    EXPECT_FALSE(letter.is_read);

    client->send(c2s_get_attach{letter.id});
    EXPECT_TRUE(client->take<s2c_message_err>()) << "a letter can't be claimed";
    client->send(c2s_read_mail{});
    EXPECT_TRUE(mails().back().is_read);
}

TEST_F(RanksTest, PagesContinueEachOtherAndArrowsCountFromTheMorning) {
    pass(1);
    const s2c_rank_list first = page(typeRoleTrophy, 1), second = page(typeRoleTrophy, 2);
    ASSERT_EQ(first.role_rank.size(), 50u);
    ASSERT_EQ(second.role_rank.size(), 11u);
    EXPECT_EQ(first.max_page, 2);
    EXPECT_TRUE(std::ranges::is_sorted(first.role_rank, std::greater{}, &p_role_rank::trophy));
    EXPECT_EQ(second.role_rank.at(first.my_rank - 51).role_id, id);
    for (const int outside : {3, -1, std::numeric_limits<int>::max()})
        EXPECT_TRUE(page(typeRoleTrophy, outside).role_rank.empty()) << outside;
    EXPECT_EQ(page(typeRoleTrophy, 0).role_rank.front().role_id, id) << "without a page, the own entry leads";
    EXPECT_FALSE(page(typeClanTrophy, 1).is_rank_list);

    pass(secondsADay);
    account(id).trophy = 99999;
    const s2c_rank_list risen = page(typeRoleTrophy, 1);
    EXPECT_EQ(risen.role_rank[0].rank_change, first.my_rank - 1);
    EXPECT_EQ(risen.role_rank[1].rank_change, -1);
}

TEST_F(RanksTest, TheLeadingClanIsPaidOnceWhenTheMonthEndsThoughTheServerWasStopped) {
    world->work([&] {
        enrol(*world->records<Clan>().change(world->records<Clan>().all().back()->id), account(id), MEMBER, 0);
        account(id).trophy = 99999;
    });
    pass(1);
    const s2c_rank_list clans = page(typeClanTrophy, 1);
    ASSERT_EQ(clans.my_rank, 1);
    client.reset();
    world.reset();
    clock.advance(static_cast<double>(clans.reward_time - clock.unixSeconds()));
    for (int start = 0; start < 2; ++start) {
        restart();
        pass(1);
        pass(secondsADay);
    }
    client.emplace(*world).logIn("player");
    const std::vector<p_mail> all = mails();
    ASSERT_EQ(all.size(), 2u) << "the welcome and the prize";
    EXPECT_EQ(all.back().attach_lst, (std::vector<p_attachment>{{1, GEM, tournamentGems[0]}}));
}
