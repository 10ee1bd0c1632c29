/*
 * Runs the friends window: the list of friends and the views for search, unread messages, chat,
 * rescue calls and profiles, of which one shows at a time. turnTo records the view, shows its
 * panel and marks the window stale; refresh then fills just that view from Friends. Taps mostly
 * send requests, and the window follows Topic::Friends to show what has changed. The chat depends
 * on targetChatId, which has to be set before its view is filled. The page is opened from here
 * only after the server has answered send_friend_online.
 */
#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <string>
#include <tuple>
#include <vector>

#include "common/constants_texts.h"
#include "config/tables.h"
#include "core/text.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/text_field.h"
#include "game.h"
#include "game_manager.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/social/conquest.h"
#include "ui/clan/clan_frame.h"
#include "ui/clan/pages.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/popup_menu.h"
#include "ui/common/pieces/steady_list.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/social/friend_rows.h"
#include "ui/social/pages.h"

namespace {

// A longer result is cut to this many rows, and the player gets a tip about it.
constexpr std::size_t mostHitsShown = 10;
constexpr double timeLabelSeconds = 10;

// The order must match panelNames, as turnTo uses the number of the view as an index into it.
enum class View { List, Search, Messages, Talk, Rescue, Profile };
constexpr std::array panelNames{"Panel_Friends", "Panel_Search", "Panel_Messages",
                                "Panel_Talk",    "Panel_Rescue", "Panel_Profile"};

// The list of friends, and the panels that take its place one at a time.
class FriendClass : public Window {
public:
    explicit FriendClass(const WindowSetup& setup);
    void opened();
    bool back() override;

private:
    void refresh() override;
    void closed() override;
    void turnTo(View view);
    std::string title() const;
    // Common end of the functions that fill a view: shows the sign for an empty list or hides it,
    // then hands the items to the rows. Key gives the identity of an item, and fill writes one
    // into its row.
    template <class Item, class Key, class Fill>
    void list(SteadyList& rows, std::string_view emptySign, std::vector<Item> items, Key key, Fill fill);

    void listFriends();
    void openMenu(const FriendInfo& chosen, Vec2 place);
    void openPlayerInfo(const FriendInfo& chosen);
    void openGuildPanel(const FriendInfo& chosen);
    void askToRemove(std::int64_t id);

    void listHits();
    void search(std::string name);
    void add(std::int64_t id);

    void listUnreadThreads();
    void listCalls();
    void rescue(const RescueCall& call);

    void openFriendChatPanel(std::int64_t partner);
    std::string partnersName() const;
    void listMessages();
    void send();

    const Friends& friends() const { return player().of<Friends>(); }
    std::int64_t now() const { return player().clock.unixSeconds(); }

    SteadyList friendRows_{ui(), bind("ListView_Friends"), friendLayouts::player};
    SteadyList hitRows_{ui(), bind("ListView_Search"), friendLayouts::player};
    SteadyList threadRows_{ui(), bind("ListView_Messages"), friendLayouts::thread};
    SteadyList messageRows_{ui(), bind("ListView_Talk"), friendLayouts::message};
    SteadyList callRows_{ui(), bind("ListView_Rescue"), friendLayouts::call};
    TextField &searchField_ = bind("TextField_Search"), &talkField_ = bind("TextField_Talk");
    // A frame with pages of its own inside Panel_Profile. It is resumed by refresh in the Profile
    // view and suspended in every other.
    ClanFrame profile_;
    PopupMenu friend_main_menu{ui(), root()};
    View view_ = View::List;
    // The partner of the chat. It keeps its value after the chat is left and is 0 until the first
    // one is opened.
    std::int64_t targetChatId = 0;
};

FriendClass::FriendClass(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/friend.json"), profile_(setup, bind("Panel_Profile")) {
    closeWith({"btn_close", "Panel_close"});
    follow({Topic::Friends});
    // The rows tell how long ago something happened, which grows old without any change in the
    // data, so the window is refilled at this interval.
    root().every(timeLabelSeconds, [this] { markStale(); });
    friend_main_menu.letTouchesPass();
    profile_.onLeave = [this] { turnTo(View::List); };

    // The result can be ignored: the button is hidden in the List view, the only one in which
    // back() returns false.
    bind.button("btn_back").onTap = [this] { back(); };
    bind.button("Button_AddFriend").onTap = [this] { turnTo(View::Search); };
    bind.button("Button_Messages").onTap = [this] { turnTo(View::Messages); };
    bind.button("Button_Rescue").onTap = [this] { turnTo(View::Rescue); };
    bind.button("Button_ClearAll").onTap = [this] { resetFriendUnReadCount(player()); };
    bind.button("Button_AddStranger").onTap = [this] { add(targetChatId); };
    // One assignment gives the button and the Enter key the same handler.
    bind.button("Button_Search").onTap = searchField_.onEnter = [this] { search(searchField_.text()); };
    bind.button("Button_Send").onTap = [this] { send(); };
    // After Enter the field is made ready for the next message at once; Button_Send leaves that to
    // the player.
    talkField_.onEnter = [this] {
        send();
        talkField_.startWriting();
    };
}

// The window can be reopened after closing in another view, so it is put back to the list. The
// empty search comes after turnTo, as search shows the busy sign if the view is still Search.
void FriendClass::opened() {
    friendRows_.startAnew();
    searchField_.setText("");
    turnTo(View::List);
    search("");
}

// Returns true if the step back was handled within the window, and false in the list, where
// nothing is left to go back to. A profile can have several pages, so there the frame goes back by
// itself and reaches the list through onLeave.
bool FriendClass::back() {
    if (view_ == View::List) return false;
    if (view_ == View::Profile)
        profile_.BackPage();
    else
        turnTo(View::List);
    return true;
}

// The menu and the profile frame don't end with a change of view here, so both are stopped by
// hand.
void FriendClass::closed() {
    friend_main_menu.hide();
    profile_.suspend();
}

void FriendClass::turnTo(View view) {
    view_ = view;
    // Makes the panel of the view visible and hides the other five in the same pass.
    for (std::size_t i = 0; i < panelNames.size(); ++i)
        bind.widget(panelNames[i]).setVisible(i == static_cast<std::size_t>(view));
    bind.button("btn_back").setVisible(view != View::List);
    if (view != View::Profile) profile_.suspend();
    // The panel may still hold the rows of its last use; refresh fills it anew.
    markStale();
}

std::string FriendClass::title() const {
    switch (view_) {
        case View::Search: return jq_friend_text(friendText::search);
        case View::Messages: return jq_friend_text(friendText::newMessage);
        case View::Rescue: return jq_friend_text(friendText::rescue);
        case View::Talk: return fmt::format("与 {} 聊天", partnersName());
        case View::Profile: return jq_friend_text(friendText::viewProfile);
        default: return jq_friend_text(friendText::list);
    }
}

void FriendClass::refresh() {
    bind.label("Label_Title").setText(title());
    switch (view_) {
        case View::List: return listFriends();
        case View::Search: return listHits();
        case View::Messages: return listUnreadThreads();
        case View::Talk: return listMessages();
        case View::Rescue: return listCalls();
        // Resuming here, and not in turnTo, also covers refreshes that come while the profile is
        // open.
        case View::Profile: return profile_.resume();
    }
}

template <class Item, class Key, class Fill>
void FriendClass::list(SteadyList& rows, std::string_view emptySign, std::vector<Item> items, Key key, Fill fill) {
    // Has to come first, since the next line moves the items away.
    bind.widget(emptySign).setVisible(items.empty());
    rows.show(std::move(items), key, fill);
}

void FriendClass::listFriends() {
    bind.label("Label_Vit").setText(fmt::format("{}/{}", friends().getVitTimes, mostEnergyGiftsADay));
    showBadge(bind("Panel_MessageNews"), getUnReadFriendMsg(player()));
    showBadge(bind("Panel_RescueNews"), static_cast<int>(friends().friendSlaveHelpList.size()));
    const auto fill = [this](const FriendInfo& each, Widget& row) {
        const Bind cells(ui(), row, friendLayouts::player);
        showFriend(cells, each);
        // The friend is copied, but the row is captured by reference, so that its place is worked
        // out at the tap. The list may have been scrolled since the row was filled.
        row.onTap = [this, each, &row] { openMenu(each, row.worldBox().centre()); };
        cells.button("Button_Talk").onTap = [this, id = each.friendId] { openFriendChatPanel(id); };
        cells.button("Button_Spar").onTap = [this, id = each.friendId] { game.Manager->entries.sparWith(id); };
        cells.button("Button_Energy").onTap = [this, id = each.friendId] { giveEnergy(player(), id); };
    };
    list(friendRows_, "Panel_NoFriends", friendsInOrder(friends()), &FriendInfo::friendId, fill);
}

// Each action holds its own copy of what it needs, as the menu stays open after this call and
// chosen belongs to the row's handler.
void FriendClass::openMenu(const FriendInfo& chosen, Vec2 place) {
    friend_main_menu.open(
        chosen.friendNick,
        {{jq_friend_text(friendText::viewProfile), [this, chosen] { openPlayerInfo(chosen); }},
         {jq_friend_text(friendText::viewClan), [this, chosen] { openGuildPanel(chosen); }},
         {jq_friend_text(friendText::remove), [this, id = chosen.friendId] { askToRemove(id); }, true, true}},
        place);
}

// Shows the profile inside this window and not as a page on top, so Back leads through profile_ to
// the list of friends.
void FriendClass::openPlayerInfo(const FriendInfo& chosen) {
    turnTo(View::Profile);
    profile_.startWith(pageOtherRoleInfo.with({chosen.friendId, chosen.friendNick}));
}

void FriendClass::openGuildPanel(const FriendInfo& chosen) {
    // An id of 0 means that the friend is in no clan, and there is no page to open.
    if (!chosen.friendClanId) return game.tips->showTips(jq_friend_text(friendText::friendHasNoClan));
    windows.openPage(lookAtClan(chosen.friendClanId));
}

// The removal is only passed on as a callback for the popup. It holds the id alone, so a refresh
// of the list meanwhile doesn't matter.
void FriendClass::askToRemove(std::int64_t id) {
    game.dialogs->showPopup({.title = popupText::removeFriendTitle, .text = popupText::removeFriend},
                            whileAlive(life, [this, id] { removeFriend(player(), id); }));
}

void FriendClass::listHits() {
    std::vector<FriendInfo> hits = friends().sreachFriendList;
    // The minimum matters: 14 hits are cut to 10, but 4 stay 4, where a plain resize to 10 would
    // add six blank rows.
    hits.resize(std::min(hits.size(), mostHitsShown));
    list(hitRows_, "Panel_NoHits", std::move(hits), &FriendInfo::friendId, [this](const FriendInfo& hit, Widget& row) {
        const Bind cells(ui(), row, friendLayouts::player);
        showSearchHit(cells, hit, isFriend(player(), hit.friendId));
        cells.button("Button_Add").onTap = [this, id = hit.friendId] {
            // add() makes the same check and answers with a message box. Testing here first gives
            // a short tip instead.
            if (!hasRoomForFriend(player())) return game.tips->showTips(tipText::tooManyFriends);
            add(id);
        };
    });
    // Replaces what list() has just set for the same sign, so it must stay after that call.
    bind.widget("Panel_NoHits").setVisible(friends().searchFoundNobody);  // the list is also empty once all are added
}

// Suggestions are fetched behind the list of friends, which needn't wait for them.
void FriendClass::search(std::string name) {
    // New results should start at the top and not where the last ones were left.
    hitRows_.startAnew();
    auto request = game.requests->request(beginFriendSearch(player(), name));
    // Only a player who is looking at the results has to wait for them; the fetch from opened()
    // runs unseen.
    if (view_ == View::Search) request.holds(busy());
    // An empty name asks for suggestions, and the tips below make sense only for a name that was
    // typed.
    if (name.empty()) return;
    request.then(life, [this](const s2c_friend_search& found) {
        if (found.friends.size() > mostHitsShown) game.tips->showTips(jq_friend_text(friendText::tooManyFound));
        if (found.friends.empty()) game.tips->showTips(jq_friend_text(friendText::noneFound));
    });
}

// Used for search hits and for the stranger in a chat, so the limit on friends is tested here for
// both.
void FriendClass::add(std::int64_t id) {
    if (!hasRoomForFriend(player())) return game.dialogs->showMBox(popupText::hint, popupText::tooManyFriends);
    // The busy sign stays until s2c_friend_new_friend arrives, the message named as the answer to
    // this request.
    game.requests->request(c2s_friend_operation{id, FRIEND_ADD}).answeredBy<s2c_friend_new_friend>().holds(busy());
}

void FriendClass::listUnreadThreads() {
    std::vector<FriendMsgInfo> unread;
    for (const auto& [id, thread] : friends().friendMsgList)
        if (thread.lastMsg) unread.push_back(thread);
    bind.button("Button_ClearAll").setVisible(!unread.empty());
    const auto fill = [this](const FriendMsgInfo& thread, Widget& row) {
        showUnreadThread({ui(), row, friendLayouts::thread}, thread, now());
        row.onTap = [this, id = thread.friendId] { openFriendChatPanel(id); };
    };
    list(threadRows_, "Panel_NoMessages", std::move(unread), &FriendMsgInfo::friendId, fill);
}

void FriendClass::listCalls() {
    std::vector<RescueCall> calls;
    // The key of the map can be dropped, as each call carries its friendId, which serves as the
    // key of the rows.
    for (const auto& [id, call] : friends().friendSlaveHelpList) calls.push_back(call);
    const auto fill = [this](const RescueCall& call, Widget& row) {
        const Bind cells(ui(), row, friendLayouts::call);
        showRescueCall(cells, call, now());
        cells.button("Button_Fight").onTap = [this, call] { rescue(call); };
    };
    list(callRows_, "Panel_NoCalls", std::move(calls), &RescueCall::friendId, fill);
}

// The fight is against the friend's master, so the friend's id is passed as the one to be freed.
// The town hall needs the same level as for the player's own conquests.
void FriendClass::rescue(const RescueCall& call) {
    if (player().buildModel.townHallLevel() < townHallForConquest)
        return game.tips->showTips(tipText::rescueNeedsTownHall3);
    game.Manager->entries.send_against_master(call.masterId, call.friendId);
}

void FriendClass::openFriendChatPanel(std::int64_t partner) {
    // Must be set before turnTo, because the title and the messages of the Talk view are looked up
    // by it.
    targetChatId = partner;
    messageRows_.startAnew();
    talkField_.setText("");
    turnTo(View::Talk);
}

// A friend's name comes from the friend list and a stranger's from his thread; with neither, it is
// empty. at() relies on isFriend being true only for ids in friendList, and would throw otherwise.
std::string FriendClass::partnersName() const {
    if (isFriend(player(), targetChatId)) return friends().friendList.at(targetChatId).friendNick;
    const auto thread = friends().friendMsgList.find(targetChatId);
    return thread == friends().friendMsgList.end() ? "" : thread->second.friendNick;
}

// What is shown counts as read.
void FriendClass::listMessages() {
    bind.widget("Panel_Stranger").setVisible(!isFriend(player(), targetChatId));
    std::vector<FriendMessage> messages;
    if (const auto thread = friends().friendMsgList.find(targetChatId); thread != friends().friendMsgList.end()) {
        messages = thread->second.msgList;
        // Asked for only while something is unread. Without the test, each refresh of an open chat
        // would reset the count again.
        if (thread->second.lastMsg) resetFriendUnReadCount(player(), targetChatId);
    }
    // Newest first, and the number decides between messages of the same second: time and number
    // 90/5, 100/1, 100/2 become 100/2, 100/1, 90/5.
    std::ranges::sort(messages, std::greater{}, [](const auto& each) { return std::tuple(each.time, each.number); });
    // The name is looked up once for all rows and kept by the filler as a copy.
    const auto fill = [this, partner = partnersName()](const FriendMessage& message, Widget& row) {
        showMessage(ui(), row, message, partner, now());
    };
    list(messageRows_, "Panel_NoTalk", std::move(messages), &FriendMessage::number, fill);
}

// A message that is refused stays in the field for the player to change; only a sent one clears
// it.
void FriendClass::send() {
    const std::string text = talkField_.text();
    // Trimming serves this test alone. The text goes on with its blanks, so " hi " is sent with
    // both.
    if (trimmed(text).empty()) return game.tips->showTips(tipText::messageEmpty);
    // Compared through utf8_strlen and not size(), since a Chinese character takes three bytes in
    // UTF-8.
    if (utf8_strlen(text) > longestFriendMessage) return game.tips->showTips(tipText::messageTooLong);
    send_to_friend_msg(player(), targetChatId, g_WordFilter.checkWord(text).text);
    talkField_.setText("");
    // The newest message is at the top, so this brings the one just sent into view.
    messageRows_.view.scrollTo(0);
}

}  // namespace

// Asks the server for the friends who are online and opens the window when the answer is there.
// The busy sign covers the wait.
void send_friend_online(Game& game) {
    game.requests->request(c2s_friend_online_info{})
        .holds(game.dialogs->busy.during(game.g_UIMgr->layer()))
        .then(game.life, [&game](const s2c_friend_online_info&) {
            const GameManager& manager = *game.Manager;
            // The player may have left the village, or be about to, by the time the answer comes;
            // the window is then not opened.
            if (manager.currentSceneType() == ENUM_SCENE_TYPE::Village && !manager.changingScene())
                game.g_UIMgr->openPage(friend_ui);
        });
}

void registerFriendWindow(WindowRegistry& windows) { windows.add<FriendClass>(friend_ui); }
