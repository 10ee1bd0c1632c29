#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "core/connection.h"
#include "ui/chat/chat_list.h"
#include "ui/common/pieces/popup_menu.h"
#include "ui/common/pieces/tab_group.h"

class Player;

// The chat of the HUD: a panel with three channels that slides in from the left. It shows the account's `Chat`, so
// others work it through `showChatSide` and `selectChatChannel`.
class ChatSide {
public:
    ChatSide(Game& game, Node& hud, Widget& plates);  // the plates make room for the open chat

private:
    ChatList listOf(ChatChannel channel, const ChatList::Names& names);
    void refresh();
    void slide(bool in);
    void refreshClanPage();
    void refreshPrivatePage();
    void openPlayerMenu(const s2c_chat_msg& line, Vec2 place);
    void jumpToFirstUnread();

    Game& game_;
    Player& player_;
    std::shared_ptr<Widget> root_;
    const Bind bind_;
    Widget &panel_ = bind_("Panel_ChatSide"), &switch_ = bind_("Btn_SideSwitch");
    Widget& plates_;
    const float switchAtRest_ = switch_.position().x, platesAtRest_ = plates_.position().x;
    TabGroup tabs_;
    ChatList world_, clan_, secret_;
    PopupMenu menu_;
    bool isIn_ = false, stale_ = true;
    Connection listening_, backKey_;
};

// Leads from any window or scene to the private channel at home, ready to write to this player.
void openPrivateChat(Game& game, std::int64_t roleId, std::string name);
