/*
 * Fills the rows of the friends window from plain data and keeps no state between calls. Friends
 * and search hits share one layout and one helper, which switches between their buttons; unread
 * threads and rescue calls share only the name and the VIP mark. A chat message is the special
 * case, as it measures its text, places its parts by hand and sets the height of its row. Times
 * are shown relative to the now that the caller passes in.
 */
#include "ui/social/friend_rows.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/constants_texts.h"
#include "common/text_ids.h"
#include "core/text.h"
#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "ui/common/pieces/marks.h"

namespace {

constexpr std::size_t longestPreview = 60;  // bytes
constexpr Color onlineColor{44, 106, 20}, offlineColor{128, 96, 60};

void showName(const Bind& row, std::string_view name, int vip) {
    row.label("Label_Name").setText(name);
    // A vip of 0 hides the whole mark; the label is still written but not seen.
    row.widget("Panel_Vip").setVisible(vip > 0);
    row.label("Label_Vip").setText(fmt::format("VIP{}", vip));
}

// asHit chooses between the two faces of the layout: a hit gets Button_Add, a friend gets the
// panel with his buttons. Both are set on each call, so a row can be filled again.
void showPlayer(const Bind& row, const FriendInfo& shown, bool asHit) {
    showName(row, shown.friendNick, shown.friendVip);
    row.label("Label_Level").setNumber(shown.friendLev);
    row.label("Label_Trophy").setNumber(shown.friendTrophy);
    showClanFlag(row("Panel_Clan"), shown.friendClanFlag, shown.friendClanId ? shown.friendClanName : "");
    Label& online = row("Label_Online");
    online.setText(shown.friendOnLine ? "在线" : "离线");
    online.setTextColor(shown.friendOnLine ? onlineColor : offlineColor);
    row.widget("Panel_Offline").setVisible(!shown.friendOnLine);
    row.widget("Panel_Buttons").setVisible(!asHit);
    row.button("Button_Add").setVisible(asHit);
}

// setPosition places the anchor and not the corner, so the anchor's share of the size is added.
// For a node of 100 by 40 with its anchor at 0.5, 0.5, the corner 10, 0 becomes the position 60,
// 20.
void placeAt(Node& node, Vec2 lowerLeft) {
    node.setPosition(lowerLeft + Vec2{node.anchor().x * node.size().width, node.anchor().y * node.size().height});
}

}  // namespace

void showFriend(const Bind& row, const FriendInfo& shown) {
    showPlayer(row, shown, false);
    showBadge(row("Panel_News"), shown.friendMsgCount);
    row.button("Button_Energy").setVisible(!shown.friendSendVit);
}

void showSearchHit(const Bind& row, const FriendInfo& hit, bool isFriend) {
    showPlayer(row, hit, true);
    Button& add = row("Button_Add");
    add.setTitle(isFriend ? jq_friend_text(friendText::alreadyFriends) : "加为好友");
    add.setGray(isFriend);
    add.setEnabled(!isFriend);
}

// thread.lastMsg must be set, as it is dereferenced unchecked; the friends window lists only
// threads that have one.
void showUnreadThread(const Bind& row, const FriendMsgInfo& thread, std::int64_t now) {
    showName(row, thread.friendNick, thread.friendVip);
    row.label("Label_Time").setText(getTimeElapsedString(now, thread.lastMsg->time));
    row.label("Label_Text").setText(shortened(thread.lastMsg->text, longestPreview));
}

void showRescueCall(const Bind& row, const RescueCall& call, std::int64_t now) {
    showName(row, call.friendNick, call.friendVip);
    row.label("Label_Time").setText(getTimeElapsedString(now, call.time));
    row.label("Label_Text").setText(fillText(jq_friend_text(friendText::callForRescue), call.masterName));
}

// Puts the player's own messages on the right and the partner's on the left, the bubble at the
// bottom and name and time above it. Texts are set first, since all places follow from their
// sizes.
void showMessage(Ui& ui, Widget& row, const FriendMessage& message, std::string_view partner, std::int64_t now) {
    constexpr float edge = 12, gap = 12, padX = 16, padY = 10;
    const Bind bind(ui, row, friendLayouts::message);
    Label &name = bind("Label_Name"), &time = bind("Label_Time"), &text = bind("Label_Text");
    Panel& bubble = bind("Panel_Bubble");
    name.setText(fmt::format("{}:", message.sent ? jq_friend_text(friendText::me) : partner));
    time.setText(getTimeElapsedString(now, message.time));
    text.setText(message.text);

    // A wrapped text has the width of its room; one that fits a line is measured without it.
    const TextRoom room = text.room();
    text.setRoom({});
    // In a room of 300, a text that measures 80 on one line gets a bubble for 80, and one that
    // measures 500 gets 300.
    const float width = std::min(text.size().width, room.width);
    // Must be restored before the height is read below, because the height depends on how the text
    // wraps.
    text.setRoom(room);
    bubble.setBox(message.sent ? "row_on" : "bubble");
    bubble.setSize({width + 2 * padX, text.size().height + 2 * padY});
    placeAt(text, {padX, padY});

    // Left edge of something that is wide units across. In a row of 400, a bubble of 132 starts at
    // 256 when sent by the player and at 12 otherwise.
    const auto leftOf = [&](float wide) { return message.sent ? row.size().width - edge - wide : edge; };
    const float heading = leftOf(name.size().width + gap + time.size().width), above = bubble.size().height + 4;
    placeAt(bubble, {leftOf(bubble.size().width), 0});
    placeAt(name, {heading, above});
    placeAt(time, {heading + name.size().width + gap, above});
    row.setSize({row.size().width, above + name.size().height + 4});
}
