#pragma once

#include <cstdint>

#include "ui/common/page.h"

class Game;
class WindowRegistry;

// The windows of friends, master and vassals, and what each is opened with.

struct ShownVassal {
    std::int64_t id = 0;
};

inline constexpr Page<> friend_ui{"friend_ui"};
inline constexpr Page<> slave_ui{"slave_ui"};  // master and vassals
inline constexpr Page<ShownVassal> slave_troops_ui{"slave_troops_ui", Lies::Above};
inline constexpr Page<> slave_message_ui{"slave_message_ui", Lies::Above};

void send_friend_online(Game& game);  // opens the friends window, once the server has said who is online
void openSlavePanel(Game& game);      // or says that the town hall is too low

void registerFriendWindow(WindowRegistry& windows);
void registerConquestWindows(WindowRegistry& windows);
