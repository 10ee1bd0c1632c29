#pragma once

#include <string_view>

#include "engine/layout/bind.h"
#include "player/social/friends.h"

// What the rows of the friends window show. The window gives their buttons something to do.

void showFriend(const Bind& row, const FriendInfo& shown);
void showSearchHit(const Bind& row, const FriendInfo& hit, bool isFriend);
void showUnreadThread(const Bind& row, const FriendMsgInfo& thread, std::int64_t now);
void showRescueCall(const Bind& row, const RescueCall& call, std::int64_t now);
// Makes the row as tall as the message needs.
void showMessage(Ui& ui, Widget& row, const FriendMessage& message, std::string_view partner, std::int64_t now);

namespace friendLayouts {
inline constexpr std::string_view player = "res/ui/newui/friend_item.json";
inline constexpr std::string_view thread = "res/ui/newui/friend_newmsg.json";
inline constexpr std::string_view call = "res/ui/newui/friend_battle_item.json";
inline constexpr std::string_view message = "res/ui/newui/friend_talking.json";
}  // namespace friendLayouts
