/*
 * Runs several complete clients against one server on a shared manual clock and checks founding,
 * joining, ranks, donations, mail and the cached clan records. A request goes out through ask(),
 * which settles so that answers and news reach every client, and the tests then compare what the
 * clients show with what the server holds. clan() reaches into the server's record to set up
 * states directly; the clients hear of such changes only with a later message. Neighbours, whom
 * the server plays, act as time passes, so their tests settle for some seconds.
 */
#include <gmock/gmock.h>

#include <algorithm>
#include <list>

#include "common/constants_rules.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "devtools/tours/prepared_account.h"
#include "guild/clan_records.h"
#include "guild/clan_requests.h"
#include "guild/donations.h"
#include "messages/mail.h"
#include "server/clan/clan.h"
#include "server/neighbour/neighbours.h"
#include "server/village/start_village.h"
#include "support/played_account.h"

namespace {

constexpr int warrior = 1, giant = 4;
constexpr std::int64_t openClan = 1, choosyClan = 5;  // clans of neighbours
constexpr int neighboursPace = 10;                    // seconds until they have answered

class ClanFlowTest : public testing::Test {
protected:
    // The account is furnished before the login, so that client and server start from the same
    // village. The reference stays valid when more players are added, because clients is a list.
    // Town hall 0 gives a beginner without troops.
    PlayedAccount& newPlayer(int townHall = 6) {
        PlayedAccount& client = clients.emplace_back(server, clock);
        const std::string device = "device" + std::to_string(clients.size());
        server::Account& account = server.accounts.create(device);
        server::furnish(account, clock.unixSeconds());
        prepare(account, {.townHall = townHall, .gems = 100});
        if (townHall) account.village.armyCampMgr.troopList = {{warrior, 20, 2}, {giant, 1, 2}};
        allocResourse(account.village, {GOLD, 200'000});
        client.logIn(device);
        return client;
    }
    // Needs at least one client, since the first one passes the time for all. Three rounds of
    // exchange let a request, its answer and the news it causes get through, whichever client
    // stands first in the list.
    void settle(int seconds = 0) {
        clients.front().pass(seconds);
        for (PlayedAccount& client : clients) playerTick(client.player);
        for (int round = 0; round < 3; ++round)
            for (PlayedAccount& client : clients) client.exchange();
    }
    // The error code; 0 when the server agrees.
    int ask(PlayedAccount& client, auto request) {
        // The callback writes to this local variable, so the answer has to come during settle(). A
        // request left open would look like consent, which is why tests with a stalled link do not
        // use ask().
        int error = 0;
        client.requests.request(std::move(request)).refused(client.player.life, [&](int code) { error = code; });
        settle();
        return error;
    }
    static c2s_clan_create founding(std::string name, int joinType = ANYONE) {
        return {.name = std::move(name), .flag = 2, .join_type = joinType, .war_freq = 1, .location = 3};
    }
    std::int64_t found(PlayedAccount& founder, std::string name, int joinType = ANYONE) {
        EXPECT_EQ(ask(founder, founding(std::move(name), joinType)), 0);
        // After a refused founding this is the id of an empty brief; the expectation above has
        // then already failed.
        return founder.player.clanData.value_or(p_clan_brief{}).clan_id;
    }
    // The clan must exist, as the result is dereferenced unchecked. No client is told of what is
    // changed through it.
    server::Clan& clan(std::int64_t id) { return *server.records<server::Clan>().change(id); }
    // Reads the viewer's cached record and not the server's, so it shows whether news has arrived.
    // NO_JOB stands for a missing record as well as for a player who is not in it.
    static int jobSeenBy(const PlayedAccount& viewer, const PlayedAccount& whom) {
        const QorGuildData* record = GetMyClanData(viewer.player);
        const p_clan_member* member = record ? record->FindMemberInfo(whom.player.pId) : nullptr;
        return member ? member->clan_job : NO_JOB;
    }
    // The level of 99 is a false claim, so that a server which believed the client would be
    // noticed.
    static c2s_clan_donate_troops gift(const PlayedAccount& to, int type, int count = 1) {
        return {HOME_CASTLE, to.player.pId, {.type = type, .num = count, .level = 99}};
    }

    LogCapture log;
    ScratchFolder scratch;
    ManualClock clock;
    server::GameServer server{clock, Random(1), scratch.path};
    // Declared after the server and the clock that each client is built on, so the clients are
    // destroyed before them.
    std::list<PlayedAccount> clients;
};

TEST_F(ClanFlowTest, TwoPlayersSeeEachOthersDeedsWithinASecond) {
    PlayedAccount &ann = newPlayer(), &ben = newPlayer();
    const int gold = ann.player.gold;
    const std::int64_t id = found(ann, "两个人", ON_APPROVAL);
    EXPECT_EQ(ann.player.gold, gold - 40000);

    // The clan admits on approval, so consent here means that the application is noted, not that
    // ben has joined.
    ASSERT_EQ(ask(ben, c2s_clan_join_request{id, "带我一个"}), 0);
    EXPECT_FALSE(IsJoinGuild(ben.player));
    EXPECT_EQ(ask(ben, c2s_clan_join_request{id}), ERROR_APPLIED);
    EXPECT_EQ(ask(ben, c2s_clan_approve{ben.player.pId, true}), ERROR_NO_CLAN);
    ASSERT_EQ(ask(ann, c2s_clan_approve{ben.player.pId, true}), 0);
    EXPECT_EQ(jobSeenBy(ann, ben), MEMBER);
    EXPECT_EQ(ben.player.clanData, (p_clan_brief{id, "两个人", 2}));

    const c2s_clan_modify_info edit{7, "%s$#\n😀" + std::string(500, 'a'), NOBODY, 300, 2, 4};
    EXPECT_EQ(ask(ben, edit), ERROR_RIGHT);
    ASSERT_EQ(ask(ann, edit), 0);
    EXPECT_EQ(ben.player.clanData->clan_flag, 7);
    // The line break becomes a space, and "%s$# 😀" then counts six characters. That leaves
    // longestAnnouncement - 6 for the letters.
    EXPECT_EQ(GetMyClanData(ben.player)->info.Description, "%s$# 😀" + std::string(longestAnnouncement - 6, 'a'));

    // There is one leader: handing the post over makes ann co-leader, so that ben may then remove
    // her.
    ASSERT_EQ(ask(ann, c2s_clan_deal{DEAL_PROMOTE, ben.player.pId, LEADER}), 0);
    settle(1);
    EXPECT_EQ(jobSeenBy(ben, ann), CO_LEADER);
    ASSERT_EQ(ask(ben, c2s_clan_deal{DEAL_KICK, ann.player.pId}), 0);
    EXPECT_FALSE(IsJoinGuild(ann.player) || ann.player.clanData || ann.account().clan);
    // The edit above has set the join type to NOBODY.
    EXPECT_EQ(ask(ann, c2s_clan_join_request{id}), ERROR_CLAN_CLOSED);

    ASSERT_EQ(ask(ben, c2s_clan_resign{}), 0);
    EXPECT_EQ(ask(ann, c2s_clan_basic_info{id}), ERROR_NOT_FOUND) << "it ends with its last member";
}

TEST_F(ClanFlowTest, OfAFloodOfNewsTheRecordIsFetchedTwiceAndEndsUpRight) {
    PlayedAccount &ann = newPlayer(), &ben = newPlayer();
    const std::int64_t id = found(ann, "人来人往");
    // Lets the fetches caused by the founding pass before counting begins.
    settle(1);
    int fetched = 0;
    const Connection sent =
        ann.net.sent.connect([&](std::string_view key) { fetched += key == keyOf<c2s_clan_basic_info>(); });
    // All 41 joinings and leavings fall into the same second. Ann's client may ask for the record
    // once at first and once more for all the rest, which makes two.
    for (int visit = 0; visit < 20; ++visit) {
        ASSERT_EQ(ask(ben, c2s_clan_join_request{id}), 0);
        EXPECT_TRUE(IsJoinGuild(ben.player)) << "he doesn't wait for his own clan";
        EXPECT_TRUE(GetGuildData(ann.player, id)) << "the old record stays until the new one comes";
        ASSERT_EQ(ask(ben, c2s_clan_resign{}), 0);
    }
    ASSERT_EQ(ask(ben, c2s_clan_join_request{id}), 0);
    settle(1);
    EXPECT_EQ(fetched, 2);
    EXPECT_EQ(jobSeenBy(ann, ben), MEMBER);
    ASSERT_EQ(ask(ben, c2s_clan_resign{}), 0);
    // Ben's last leaving would call for another fetch, but ann goes within the same second, and no
    // request may follow for a clan that is no longer hers.
    ASSERT_EQ(ask(ann, c2s_clan_resign{}), 0);
    settle(1);
    EXPECT_EQ(fetched, 2) << "of a clan that she has left";
}

TEST_F(ClanFlowTest, JobsAreCheckedWhateverAClientSends) {
    PlayedAccount &ann = newPlayer(), &ben = newPlayer();
    const std::int64_t id = found(ann, "规矩");
    ASSERT_EQ(ask(ben, c2s_clan_join_request{id}), 0);
    struct Case {
        int actor, target, deal, job;
        bool allowed;
    };
    for (const Case& each : std::vector<Case>{{ELDER, MEMBER, DEAL_PROMOTE, ELDER, true},
                                              {ELDER, MEMBER, DEAL_PROMOTE, CO_LEADER, false},
                                              {CO_LEADER, ELDER, DEAL_PROMOTE, LEADER, false},
                                              {LEADER, MEMBER, DEAL_PROMOTE, 0, false},
                                              {LEADER, CO_LEADER, DEAL_DEMOTE, ELDER, true},
                                              {LEADER, MEMBER, DEAL_DEMOTE, 5, false},
                                              {CO_LEADER, MEMBER, DEAL_DEMOTE, LEADER, false},
                                              {CO_LEADER, LEADER, DEAL_DEMOTE, MEMBER, false},
                                              {MEMBER, MEMBER, DEAL_KICK, 0, false},
                                              {ELDER, ELDER, DEAL_KICK, 0, false}}) {
        // Both jobs are set anew for each case, because an allowed deal changes the target's.
        clan(id).members[ann.player.pId].job = each.actor;
        clan(id).members[ben.player.pId].job = each.target;
        const int error = ask(ann, c2s_clan_deal{each.deal, ben.player.pId, each.job});
        EXPECT_EQ(error, each.allowed ? 0 : ERROR_RIGHT) << each.actor << " on " << each.target << ": " << each.job;
        // A refusal must leave the job as it was. The kicks in the table are all refused, so ben
        // remains a member whose job can be read.
        EXPECT_EQ(jobOf(clan(id), ben.player.pId), each.allowed ? each.job : each.target);
    }
    EXPECT_EQ(ask(ann, c2s_clan_deal{DEAL_KICK, server::neighbourOf(1, 0)}), ERROR_NO_PLAYER) << "of another clan";
    EXPECT_EQ(ask(ann, c2s_clan_approve{server::neighbourOf(1, 5), true}), ERROR_NOT_FOUND) << "he hasn't applied";
    clan(id).members[ben.player.pId].job = MEMBER;
    // Nobody with the id 1 has applied, yet the answer is about rights: these are checked before
    // the application is looked up.
    EXPECT_EQ(ask(ben, c2s_clan_approve{1, true}), ERROR_RIGHT);

    // The last case left ann an elder, and only a leader has a post to pass on.
    clan(id).members[ann.player.pId].job = LEADER;
    ASSERT_EQ(ask(ann, c2s_clan_resign{}), 0);
    settle(1);
    EXPECT_EQ(jobSeenBy(ben, ben), LEADER) << "he inherits it";
}

TEST_F(ClanFlowTest, FoundingAndJoiningHaveTheirConditions) {
    PlayedAccount &ann = newPlayer(), &beginner = newPlayer(0);
    const int gold = ann.player.gold;
    // Besides empty and overlong names, this covers a "#" as in a clan number, a line break and
    // names that pose as the system or its staff.
    for (const char* name : {"", "六个汉字太长", "#abcd1234", "青山寨", "两\n行", "系统公告", "[系统]", "管理员"})
        EXPECT_EQ(ask(ann, founding(name)), ERROR_NAME) << name;
    EXPECT_EQ(ask(ann, founding("怪", 9)), ERROR_NOT_FOUND);
    EXPECT_EQ(ann.account().village.gold, gold);
    // Leaves 39999 gold, one less than founding costs. The name contains the same two characters
    // as a refused one but passes, so the answer is about the gold.
    ann.take({GOLD, gold - 39999});
    EXPECT_EQ(ask(ann, founding("生态系统")), ERROR_RESOURCE);
    EXPECT_EQ(ask(beginner, founding("废墟")), ERROR_NO_CASTLE);
    EXPECT_EQ(ask(beginner, c2s_clan_join_request{openClan}), ERROR_NO_CASTLE);

    // Clan 2 now asks for one trophy more than ann has. Clan 3 is filled to the limit: operator[]
    // adds a member for each unknown id, and 90000 plus the current size is a new id each time.
    clan(2).requiredTrophies = ann.player.trophy + 1;
    EXPECT_EQ(ask(ann, c2s_clan_join_request{2}), ERROR_TROPHIES);
    while (std::ssize(clan(3).members) < clanMemberLimit) clan(3).members[90000 + std::ssize(clan(3).members)];
    EXPECT_EQ(ask(ann, c2s_clan_join_request{3}), ERROR_CLAN_FULL);

    const auto search = [&](c2s_clan_search wanted) {
        std::vector<std::int64_t> ids;
        ann.requests.request(wanted).then(ann.player.life, [&](const s2c_clan_search& reply) {
            for (const p_clan_info& each : reply.clan_lst) ids.push_back(each.clan_id);
        });
        settle();
        return ids;
    };
    using testing::UnorderedElementsAre;
    EXPECT_EQ(search({}).size(), 5u);
    EXPECT_THAT(search({"桃花"}), UnorderedElementsAre(3));
    // The number shown for a clan is 10000000 plus its id, so this one means clan 4.
    EXPECT_THAT(search({"#10000004"}), UnorderedElementsAre(4));
    // The true at the end leaves out clans that would not take ann: clan 2 for its trophies and
    // clan 3 because it is full.
    EXPECT_THAT(search({"", p_clan_condition{1, 1, 1, 50, 0, true}}), UnorderedElementsAre(1, 4, 5));
    EXPECT_THAT(search({"", p_clan_condition{1, 4, 1, 50}}), UnorderedElementsAre(2));
    // Location 1 means no choice. A clan that has made none is found for any wanted place, here
    // for 2.
    clan(4).location = 1;
    EXPECT_THAT(search({"", p_clan_condition{1, 2, 1, 50}}), UnorderedElementsAre(4)) << "it has chosen none";
    // With at least 11 members asked for, only clan 3 is left, which was filled up above.
    EXPECT_THAT(search({"", p_clan_condition{1, 1, 11, 50}}), UnorderedElementsAre(3));

    ASSERT_EQ(ask(ann, c2s_clan_join_request{openClan}), 0);
    EXPECT_EQ(ask(ann, c2s_clan_join_request{4}), ERROR_IN_CLAN);
}

TEST_F(ClanFlowTest, TroopsGoFromCampToCastleWithinTheLimits) {
    PlayedAccount &ann = newPlayer(), &ben = newPlayer(), &stranger = newPlayer();
    ASSERT_EQ(ask(ben, c2s_clan_join_request{found(ann, "互助")}), 0);
    const std::int64_t asker = ann.player.pId;
    EXPECT_EQ(ask(ben, gift(ann, warrior)), ERROR_NOT_FOUND) << "she hasn't asked";
    requestTroops(ann.player, "来人", false);
    settle();
    EXPECT_EQ(getPlayerDonateInfo(ben.player, asker).room(), castleHousing(ann.player));
    EXPECT_EQ(ask(stranger, gift(ann, warrior)), ERROR_NO_CLAN);
    EXPECT_EQ(ask(ann, gift(ann, warrior)), ERROR_RIGHT);
    EXPECT_EQ(ask(ben, gift(ann, warrior, -1)), ERROR_COUNT);
    EXPECT_EQ(ask(ben, gift(ann, 106)), ERROR_NOT_FOUND) << "he has none";

    const int warriors = numOf(ben.player.armyCampMgr.troopList, warrior);
    // Six taps, but a giver may donate five per request: the client has to stop by itself, so that
    // its camp and the server's still agree afterwards.
    for (int tap = 0; tap < 6; ++tap) donateTroop(ben.player, asker, warrior);
    settle();
    EXPECT_EQ(whyNoDonation(ben.player, asker, warrior), NoDonation::LimitReached);
    EXPECT_EQ(numOf(ben.player.armyCampMgr.troopList, warrior), warriors - 5);
    EXPECT_EQ(ben.player.armyCampMgr.troopList, ben.account().village.armyCampMgr.troopList);
    // The five arrive as one entry, at the level of the giver's laboratory.
    const p_troop_info given{warrior, 5, getTechnologyLevelByType(ben.player.labMgr, warrior)};
    EXPECT_THAT(ann.account().clan_troop, testing::ElementsAre(given));
    EXPECT_EQ(ann.player.clanTroopList.begin()->second, given);

    // A value unlike a fresh cooldown, so that a wrongly started one would show. The step of 0.1 s
    // further down is too short to count it down.
    ann.player.requestCDTime = 30;
    for (int taps = 0; taps < 2; ++taps) requestTroops(ann.player, "再来", false);
    settle();
    ann.timers.step(0.1);
    EXPECT_EQ(ann.player.requestCDTime, 30) << "refused requests start no cooldown";
    requestTroops(ann.player, "再来", true);
    settle();
    // The price follows the cooldown that the server still has running, almost the whole of
    // jq_request_cd, and not the 30 set in the client.
    EXPECT_EQ(ann.player.gem, 100 - priceOfRequest(jq_request_cd - 2));
    EXPECT_EQ(whyNoDonation(ben.player, asker, warrior), NoDonation::None) << "the limit starts again";

    // Leaves two places free, too few for a giant and just enough for two warriors. Asking for the
    // chat log brings the new numbers to ben's client.
    auto& request = clan(ann.player.clanData->clan_id).troopRequests.at(asker);
    request.recv_num = request.require_num - 2;
    ASSERT_EQ(ask(ben, c2s_clan_chat_log{}), 0);
    EXPECT_EQ(whyNoDonation(ben.player, asker, giant), NoDonation::TooLarge);
    EXPECT_EQ(ask(ben, gift(ann, giant)), ERROR_PLACE);
    EXPECT_EQ(ask(ben, gift(ann, warrior, 2)), 0);
    EXPECT_EQ(whyNoDonation(ben.player, asker, warrior), NoDonation::RequestFilled);
    EXPECT_EQ(ben.player.armyCampMgr.troopList, ben.account().village.armyCampMgr.troopList);
}

TEST_F(ClanFlowTest, AMatesRequestIsNoAnswerToTheOwnOne) {
    PlayedAccount &ann = newPlayer(), &ben = newPlayer();
    ASSERT_EQ(ask(ben, c2s_clan_join_request{found(ann, "互助")}), 0);
    requestTroops(ann.player, "来人", false);
    settle();
    ann.player.requestCDTime = 30;
    ann.link->stalled = true;
    requestTroops(ann.player, "再来", false);
    requestTroops(ben.player, "来人", false);
    settle();
    // Ann's client has heard of ben's request while her own is still unanswered. It must not take
    // his for the answer to hers and start a cooldown.
    ASSERT_GT(getPlayerDonateInfo(ann.player, ben.player.pId).room(), 0);
    EXPECT_TRUE(ann.requests.isPending<c2s_clan_request_troops>());
    ann.link->stalled = false;
    settle();
    EXPECT_EQ(ann.player.requestCDTime, 30) << "hers was refused";
}

TEST_F(ClanFlowTest, ASecondEditKeepsWhatTheFirstHasChanged) {
    PlayedAccount& ann = newPlayer();
    found(ann, "两次");
    // A reference to the cached record, so each use reads what the client shows at that moment.
    const GuildInfo& shown = GetMyClanData(ann.player)->info;
    const auto edit = [&](int flag, const std::string& words) {  // the form sends all that it shows
        editClan(ann.player, {flag, words, shown.JoinType, shown.JoinTrophies, shown.WarFrequency, shown.Location});
    };
    request_guild_baseinfo(ann.player, shown.ID);  // its answer still tells of the old settings
    ann.link->stalled = true;
    edit(7, shown.Description);
    // Sends the flag as shown, which must already be 7 although the server has not answered. If
    // the first edit showed only after its answer, this one would send the old flag 2 and undo it.
    edit(shown.Flag, "欢迎");
    settle();
    ann.link->stalled = false;
    settle();
    EXPECT_EQ(std::pair(shown.Flag, shown.Description), std::pair(7, std::string("欢迎")));
    EXPECT_EQ(clan(shown.ID).flag, 7);

    // Refuses just the edit sent in between. The form then has to fall back to the last accepted
    // flag, 7.
    ann.link->refusing = true;
    edit(8, "");
    ann.link->refusing = false;
    settle();
    EXPECT_EQ(shown.Flag, 7);
}

TEST_F(ClanFlowTest, AnElderWritesToAllMembers) {
    PlayedAccount &ann = newPlayer(), &ben = newPlayer();
    const c2s_send_mail mail{mailToClan, "今晚开战\n%s"};
    EXPECT_EQ(ask(ben, mail), ERROR_NO_CLAN);
    ASSERT_EQ(ask(ben, c2s_clan_join_request{found(ann, "通告")}), 0);
    EXPECT_EQ(ask(ben, mail), ERROR_RIGHT);
    ASSERT_EQ(ask(ann, c2s_clan_deal{DEAL_PROMOTE, ben.player.pId, ELDER}), 0);
    ASSERT_EQ(ask(ben, mail), 0);

    // Ann's mailbox is read directly from the server. The line break has become a space and "%s"
    // is kept as plain text.
    const auto box = server.act(ann.player.pId, c2s_fetch_mailbox{}).find<s2c_fetch_mailbox>().value();
    EXPECT_EQ(std::ranges::count(box.mail_lst, "今晚开战 %s", &p_mail::content), 1);
}

TEST_F(ClanFlowTest, NeighboursAdmitPromoteGiveAndAsk) {
    PlayedAccount& ann = newPlayer();
    // This clan decides on applications: the neighbours first have to admit ann, and by the next
    // check they have made her co-leader as well.
    ASSERT_EQ(ask(ann, c2s_clan_join_request{choosyClan}), 0);
    settle(neighboursPace);
    ASSERT_EQ(jobSeenBy(ann, ann), CO_LEADER);

    requestTroops(ann.player, "来人", false);
    settle(neighboursPace);
    EXPECT_EQ(getPlayerDonateInfo(ann.player, ann.player.pId).armyCurrent, castleHousing(ann.player));

    // neighbourOf counts clans from 0 while ids start at 1, so clan 5 is number 4 here.
    const std::int64_t mate = server::neighbourOf(10, choosyClan - 1);
    for (int round = 0; round < 2; ++round) {
        ASSERT_EQ(whyNoDonation(ann.player, mate, warrior), NoDonation::None) << round;
        // Five gifts use up what one giver may donate. The second round works only because the
        // mate has asked again in the meantime, which starts the count anew.
        for (int tap = 0; tap < 5; ++tap) donateTroop(ann.player, mate, warrior);
        settle();
        EXPECT_EQ(whyNoDonation(ann.player, mate, warrior), NoDonation::LimitReached);
        settle(server::secondsUntilMateAsksAgain + 1);
    }
}

TEST_F(ClanFlowTest, NeighboursLeaveAPlayerWhoIsHereTimeToGiveTroops) {
    PlayedAccount &ann = newPlayer(), &ben = newPlayer();
    for (PlayedAccount* each : {&ann, &ben}) ASSERT_EQ(ask(*each, c2s_clan_join_request{openClan}), 0);
    requestTroops(ann.player, "来人", false);
    // With a player in the clan who could give, the neighbours hold back longer than their usual
    // pace. Once secondsLeftToPlayers have passed they fill what ben's single warrior left open.
    settle(neighboursPace);
    EXPECT_EQ(getPlayerDonateInfo(ben.player, ann.player.pId).armyCurrent, 0);
    EXPECT_EQ(ask(ben, gift(ann, warrior)), 0);
    settle(server::secondsLeftToPlayers);
    EXPECT_EQ(getPlayerDonateInfo(ben.player, ann.player.pId).room(), 0);
}

TEST_F(ClanFlowTest, EveryNewClanFindsFourNeighbours) {
    PlayedAccount& ann = newPlayer();
    for (int number = 1; number <= 12;
         ++number) {  // more than the neighbours suffice for, unless they leave the old ones
        // Twelve foundings cost 480000 gold, more than the 200000 a new player has. Each copy of
        // the village gets the same sum, so that client and server agree.
        for (Village* village : ann.villages()) allocResourse(*village, {GOLD, 40'000});
        const std::string name = "第" + std::to_string(number);
        found(ann, name);
        settle(neighboursPace);
        EXPECT_EQ(GetMyClanData(ann.player)->info.MemberNum, 5) << name;
        ASSERT_EQ(ask(ann, c2s_clan_resign{}), 0);
    }
}

TEST_F(ClanFlowTest, PlayersKeepClansOfFiveAndInheritThem) {
    for (const char* name : {"第一个", "第二个", "第三个", "第四个", "第五个", "第六个"}) {
        PlayedAccount& founder = newPlayer();
        found(founder, name);
        settle(neighboursPace);
        EXPECT_EQ(GetMyClanData(founder.player)->info.MemberNum, 5) << name;
    }
    for (PlayedAccount& founder : clients) {
        // The first entry must be a neighbour, or the founder would be trying to remove himself.
        const std::int64_t neighbour = clan(founder.player.clanData->clan_id).members.begin()->first;
        ASSERT_EQ(ask(founder, c2s_clan_deal{DEAL_KICK, neighbour}), 0);
    }
    // A day later the neighbours have filled the gap, and each clan counts five again.
    clock.advance(secondsADay);
    settle(neighboursPace);
    for (PlayedAccount& founder : clients)
        EXPECT_EQ(clan(founder.player.clanData->clan_id).members.size(), 5u) << founder.player.clanData->clan_name;

    // Ben gives up his own clan and joins ann's as its newest member. When she leaves, he must
    // come before the neighbours, who have been there longer.
    PlayedAccount &ann = clients.front(), &ben = clients.back();
    ASSERT_EQ(ask(ben, c2s_clan_resign{}), 0);
    ASSERT_EQ(ask(ben, c2s_clan_join_request{ann.player.clanData->clan_id}), 0);
    ASSERT_EQ(ask(ann, c2s_clan_resign{}), 0);
    settle(2);
    EXPECT_EQ(jobSeenBy(ben, ben), LEADER) << "though the neighbours were there first";
}

TEST_F(ClanFlowTest, WhoLeavesReadsSoOnceHoweverAServerTellsIt) {
    PlayedAccount& ann = newPlayer();
    std::vector<bool> kicked;
    const Connection listening = ann.player.events.connect(
        [&](const Event& event) { on<LeftClan>(event, [&](const LeftClan& how) { kicked.push_back(how.kicked); }); });
    // Goes straight to the handler with an empty message, which tells the client that it has no
    // clan. The server's own state is not touched.
    const auto tellAgain = [&] {
        ann.net.handlers.handle(keyOf<s2c_notify_role_clan_msg>(), encode(s2c_notify_role_clan_msg{}));
    };
    ASSERT_EQ(ask(ann, c2s_clan_join_request{openClan}), 0);
    request_guild_resign(ann.player);
    // Arrives between her request to leave and the server's answer. It must count as her own
    // leaving, and neither that answer nor the next repetition may raise a second event.
    tellAgain();
    settle();
    tellAgain();
    EXPECT_THAT(kicked, testing::ElementsAre(false));

    ASSERT_EQ(ask(ann, c2s_clan_join_request{openClan}), 0);
    // This time she has not asked to leave, so the same message means that she was removed.
    tellAgain();
    EXPECT_THAT(kicked, testing::ElementsAre(false, true));
}

TEST_F(ClanFlowTest, AClanThatOpensLaterStillGetsMatesAndTheyFillAnEarlierRequest) {
    PlayedAccount& ann = newPlayer();
    found(ann, "闭门", NOBODY);
    requestTroops(ann.player, "来人", false);
    settle(neighboursPace);
    ASSERT_EQ(GetMyClanData(ann.player)->info.MemberNum, 1);

    // The first edit opens the clan; twice the pace leaves the neighbours time to join and then to
    // give. The second sends the same settings again and must not bring more than four of them.
    for (int edit = 0; edit < 2; ++edit) {
        ASSERT_EQ(ask(ann, c2s_clan_modify_info{2, "", ANYONE, 0, 1, 3}), 0);
        settle(2 * neighboursPace);
        EXPECT_EQ(GetMyClanData(ann.player)->info.MemberNum, 5) << edit;
    }
    EXPECT_EQ(getPlayerDonateInfo(ann.player, ann.player.pId).room(), 0);
}

TEST_F(ClanFlowTest, RecordsLeaveTheCacheButTheOwnOneStays) {
    PlayedAccount& ann = newPlayer();
    ASSERT_EQ(ask(ann, c2s_clan_join_request{openClan}), 0);
    settle(neighboursPace);
    // Set in the client alone, to show that fetching the record again does not wipe it.
    GetMyClanData(ann.player)->SetClanWarInfo(2, 10);
    for (const std::int64_t id : {openClan, choosyClan}) request_guild_baseinfo(ann.player, id);
    // After 119 seconds the fetched record is still there, after 121 it is gone: the cache keeps
    // it for about two minutes. The own clan's cached copy goes as well, but GetMyClanData still
    // finds her record.
    settle(119);
    EXPECT_TRUE(GetGuildData(ann.player, choosyClan));
    settle(2);
    EXPECT_FALSE(GetGuildData(ann.player, choosyClan) || GetGuildData(ann.player, openClan));
    EXPECT_EQ(GetMyClanData(ann.player)->info.ID, openClan);
    EXPECT_EQ(GetMyClanData(ann.player)->GetClanWarInfo().value().join_num, 10);

    // This record lists ann as a member but names no clan. It has to be rejected, or it could
    // replace her own record and with it her job.
    QorGuildData nameless;
    nameless.AddMemberInfo({.role_id = ann.player.pId});
    EXPECT_FALSE(AddGuildData(ann.player, nameless));
    EXPECT_EQ(jobIn(ann.player, openClan), CO_LEADER);
}

}  // namespace
