#include <gmock/gmock.h>

#include "core/text.h"
#include "server/expedition/expeditions.h"
#include "server/neighbour/neighbours.h"
#include "server/social/friendships.h"
#include "support/social_players.h"

namespace {

using testing::ElementsAre;
using testing::IsEmpty;

class FriendsFlowTest : public SocialPlayers {
protected:
    int add(Device& who, std::int64_t whom) { return ask(who, c2s_friend_operation{whom, FRIEND_ADD}); }
    void write(Device& writer, const Device& reader, const std::string& text) {
        send_to_friend_msg(writer.player(), reader.id, text);
        settle();
    }
    static std::vector<std::string> threadOf(Device& reader, const Device& partner) {
        std::vector<std::string> texts;
        for (const FriendMessage& message : reader.of<Friends>().friendMsgList[partner.id].msgList)
            texts.push_back((message.sent ? ">" : "<") + message.text);
        return texts;
    }
    std::string historyKey() const { return "chatmemory" + std::to_string(ann.id); }

    Device &ann = newPlayer("ann"), &ben = newPlayer("ben");
};

TEST_F(FriendsFlowTest, TwoPlayersSeeEachOthersDeedsAtOnce) {
    EXPECT_EQ(ask(ann, c2s_friend_operation{ben.id, FRIEND_GIVE_ENERGY}), ERROR_RIGHT);
    EXPECT_EQ(ask(ann, c2s_friend_operation{ben.id, FRIEND_SPAR}), ERROR_RIGHT);
    EXPECT_EQ(add(ann, ann.id), ERROR_NO_PLAYER);
    ask(ann, beginFriendSearch(ann.player(), "be"));
    ASSERT_EQ(ann.of<Friends>().sreachFriendList.size(), 1);
    ASSERT_EQ(add(ann, ben.id), 0);
    EXPECT_TRUE(isFriend(ben.player(), ann.id));
    EXPECT_THAT(ann.of<Friends>().sreachFriendList, IsEmpty());

    write(ann, ben, "one");
    write(ann, ben, "two");
    EXPECT_THAT(threadOf(ben, ann), ElementsAre("<one", "<two"));
    EXPECT_EQ(getUnReadFriendMsg(ben.player()), 1);
    EXPECT_NE(ask(ann, c2s_friend_chat{ben.id, FRIEND_RESCUE_CALL, "2001;forged"}), 0);

    DungeonMgr &shown = ben.of<DungeonMgr>(), &kept = server.accounts.change(ben.id)->of<server::Expeditions>();
    const int full = kept.curEnergy;
    shown.curEnergy = kept.curEnergy = full - energyOfAGift;
    giveEnergy(ann.player(), ben.id);
    server.step();
    clock.advance(3600);  // while ben's device sleeps
    playerTick(ben.player());
    settle();
    EXPECT_EQ(ben.of<Friends>().getVitTimes, 1);
    EXPECT_EQ(kept.curEnergy, full) << "time adds nothing to it";
    EXPECT_EQ(shown.curEnergy, full);
    removeFriend(ann.player(), ben.id);
    add(ann, ben.id);
    EXPECT_EQ(ask(ann, c2s_friend_operation{ben.id, FRIEND_GIVE_ENERGY}), ERROR_COUNT) << "once a day";
    settle(24 * 3600);
    EXPECT_EQ(ben.of<Friends>().getVitTimes, 0);
    EXPECT_THAT(threadOf(ben, ann), ElementsAre("<one", "<two"));

    server.accounts.change(ben.id)->of<server::Friendships>().giftsReceivedToday = mostEnergyGiftsADay;
    giveEnergy(ann.player(), ben.id);
    settle();
    EXPECT_FALSE(ann.of<Friends>().friendList.at(ben.id).friendSendVit) << "he has had his ten";

    const Troops army = ann.player().armyCampMgr.troopList;
    ASSERT_EQ(ask(ann, c2s_friend_operation{ben.id, FRIEND_SPAR}), 0);
    fight(ann);
    EXPECT_EQ(server.accounts.find(ann.id)->village.armyCampMgr.troopList, army) << "sparring is free";
}

TEST_F(FriendsFlowTest, NobodyHasMoreThanFiftyFriends) {
    for (std::size_t i = 0; i < mostFriends; ++i) ASSERT_EQ(add(ann, server::firstNeighbour + i), 0);
    EXPECT_FALSE(hasRoomForFriend(ann.player()));
    EXPECT_EQ(add(ann, ben.id), ERROR_COUNT);
    EXPECT_EQ(add(ben, ann.id), ERROR_FRIENDS_FULL);
    EXPECT_FALSE(isFriend(ben.player(), ann.id));
}

TEST_F(FriendsFlowTest, EveryTextIsReadBackAfterARestart) {
    add(ann, ben.id);
    const std::string forged = "x#1$" + std::to_string(ben.id) + "#5#forged#2";
    write(ben, ann, forged);
    write(ann, ben,
          "\x1b"
          "d$#");
    write(ann, ben, "#");
    logOut(ann);
    settle(5);
    write(ben, ann, "first");
    settle(5);
    write(ben, ann, "second");
    logIn(ann);
    EXPECT_EQ(ann.of<Friends>().friendMsgList[ben.id].lastMsg.value().text, "first");
    logIn(ann);
    EXPECT_THAT(threadOf(ann, ben), ElementsAre("<second", "<first", "<" + forged,
                                                ">\x1b"
                                                "d$#",
                                                ">#"));
    EXPECT_EQ(getUnReadFriendMsg(ann.player()), 0);
}

TEST_F(FriendsFlowTest, AStoredHistoryKeepsOnlyWhatIsSoundAndNew) {
    add(ann, ben.id);
    const auto afterALogin = [&](const std::string& history) {
        ann.settings.setString(historyKey(), history);
        logIn(ann);
        return ann.settings.getString(historyKey());
    };
    const std::string id = std::to_string(ben.id), sound = id + "#100#hi#1$" + id + "#90#yo#2";
    EXPECT_EQ(afterALogin(sound + "$6#80#stranger#1$" + id + "#x#no time#1$" + id + "#70#no way#3"), sound);
    EXPECT_EQ(afterALogin(sound + "$" + id + "#80#1"), "");

    std::string many;
    for (int time = 1; time <= 600; ++time) many += id + "#" + std::to_string(time) + "#m#1$";
    const std::string kept = afterALogin(many);
    EXPECT_EQ(split(kept, "$").size(), 501);
    EXPECT_TRUE(kept.ends_with("#100#m#1"));
}

TEST_F(FriendsFlowTest, AFloodOfMessagesIsStoredOnceASecond) {
    add(ann, ben.id);
    const auto hear = [&](int messages) {
        for (; messages > 0; --messages)
            recv_getto_friend_msg(ann.player(), {.id = ben.id, .msg_type = FRIEND_TEXT, .msg = "hi"});
    };
    const auto stored = [&] { return split(ann.settings.getString(historyKey()), "$").size(); };
    const auto afterASecond = [&] {
        clock.advance(1);
        playerTick(ann.player());
        return stored();
    };
    hear(3);
    EXPECT_EQ(stored(), 0);
    EXPECT_EQ(afterASecond(), 3);
    hear(600);
    EXPECT_EQ(afterASecond(), 501);
}

TEST_F(FriendsFlowTest, StrangersDontPushOutWhatFriendsHaveWritten) {
    add(ann, ben.id);
    logOut(ann);
    write(ben, ann, "first");
    for (std::size_t i = 0; i <= server::keptSenders; ++i)
        server.act(server::firstNeighbour + i, c2s_friend_chat{ann.id, FRIEND_TEXT, "me, too"});
    logIn(ann);
    EXPECT_THAT(threadOf(ann, ben), ElementsAre("<first"));
    EXPECT_EQ(getUnReadFriendMsg(ann.player()), server::keptSenders);
}

TEST_F(FriendsFlowTest, AMessageThatComesBeforeTheListOfFriendsIsKeptOnce) {
    add(ann, ben.id);
    ann.of<Friends>() = {};
    write(ben, ann, "early");
    ann.player().requests.request(c2s_friend_info{});
    settle();
    EXPECT_THAT(threadOf(ann, ben), ElementsAre("<early"));
    logIn(ann);
    EXPECT_THAT(threadOf(ann, ben), ElementsAre("<early"));
}

TEST_F(FriendsFlowTest, ANewDayKeepsWhatIsUnreadAndTheGiftThatIsOnItsWay) {
    add(ann, ben.id);
    write(ben, ann, "unread");
    int told = 0;
    const auto listening =
        ann.player().events.connect([&](const Event& event) { on<FriendGotEnergy>(event, [&](auto&) { ++told; }); });
    ann.client->link->stalled = true;
    giveEnergy(ann.player(), ben.id);
    settle(24 * 3600);
    EXPECT_EQ(told, 0) << "the server hasn't agreed yet";
    const FriendInfo& shown = ann.of<Friends>().friendList.at(ben.id);
    EXPECT_EQ(shown.friendMsgCount, 1);
    EXPECT_TRUE(shown.friendSendVit);
    ann.client->link->stalled = false;
    settle();
    EXPECT_TRUE(shown.friendSendVit);
    EXPECT_EQ(told, 1);
    EXPECT_EQ(server.accounts.find(ann.id)->of<server::Friendships>().giftedToday, std::vector{ben.id});
}

TEST_F(FriendsFlowTest, ACallForRescueNamesAnotherMasterByHisId) {
    for (const std::string& text :
         std::vector<std::string>{"", ";x", "1.5;x", "-3;x", "0", std::to_string(ann.id) + ";me"})
        recv_getto_friend_msg(ann.player(), {.id = 7, .msg_type = FRIEND_RESCUE_CALL, .msg = text});
    EXPECT_EQ(newsOfFriends(ann.player()), 0);
    recv_getto_friend_msg(ann.player(), {.id = 7, .msg_type = FRIEND_RESCUE_CALL, .msg = "12"});
    EXPECT_EQ(ann.of<Friends>().friendSlaveHelpList.at(7).masterId, 12);
}

TEST_F(FriendsFlowTest, ANeighbourAnswersReturnsEnergyAndIsRescued) {
    const std::int64_t neighbour = server::neighbourOf(4, 2);
    add(ann, neighbour);
    giveEnergy(ann.player(), neighbour);
    send_to_friend_msg(ann.player(), neighbour, "hello");
    settle();
    settle(neighboursPace);
    EXPECT_EQ(ann.of<Friends>().getVitTimes, 1);
    EXPECT_EQ(getUnReadFriendMsg(ann.player()), 1);
    logIn(ann);
    const RescueCall call = ann.of<Friends>().friendSlaveHelpList.at(neighbour);
    EXPECT_EQ(ask(ben, c2s_slave_against{call.masterId, neighbour}), ERROR_RIGHT) << "he wasn't called";
    ASSERT_EQ(ask(ann, c2s_slave_against{call.masterId, neighbour}), 0);
    EXPECT_THAT(ann.of<Friends>().friendSlaveHelpList, IsEmpty());
}

TEST_F(FriendsFlowTest, NeighboursCallNobodyWhoIsTooWeakForTheirMaster) {
    Device& cid = newPlayer("cid", 3);
    const std::int64_t shared = server::neighbourOf(4, 2), other = server::neighbourOf(5, 2);
    add(ann, shared);
    settle(neighboursPace);
    for (const std::int64_t neighbour : {shared, other}) add(cid, neighbour);
    settle(neighboursPace);
    EXPECT_TRUE(ann.of<Friends>().friendSlaveHelpList.contains(shared));
    EXPECT_FALSE(cid.of<Friends>().friendSlaveHelpList.contains(shared));
    EXPECT_TRUE(cid.of<Friends>().friendSlaveHelpList.contains(other));
}

TEST(Shortened, EndsAtAWholeCharacter) {
    EXPECT_EQ(shortened("a你好", 7), "a你好");
    EXPECT_EQ(shortened("a你好", 6), "a你...");
}

}  // namespace
