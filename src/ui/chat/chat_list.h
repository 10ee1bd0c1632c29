#pragma once

#include <string_view>

#include "engine/layout/bind.h"
#include "ui/chat/chat_row.h"
#include "ui/common/pieces/steady_list.h"

class TextField;

// One channel's page of the side panel: its lines, the newest on top, and the field in which the player answers.
class ChatList {
public:
    struct Names {
        std::string_view page, list, send;
    };
    ChatList(Game& game, ChatChannel channel, const Bind& side, const Names& names, SpeakerTapped speakerTapped);

    void refresh();
    ListView& view() const { return lines_.view; }

private:
    void send();
    void runConsole(std::string_view script);

    Game& game_;
    ChatChannel channel_;
    SpeakerTapped speakerTapped_;
    SteadyList lines_;
    TextField& input_;
    Widget& empty_;
};
