#pragma once

#include <functional>
#include <string_view>

#include "engine/draw/geometry.h"
#include "player/social/chat.h"

class Game;
class Widget;

inline constexpr std::string_view chatRowLayout = "res/ui/newui/chat_item.json";

using SpeakerTapped = std::function<void(const s2c_chat_msg& line, Vec2 place)>;

// Makes a row of that layout show an entry of any kind, and as tall as it needs to be.
void fillChatRow(Game& game, const ChatItem& item, Widget& row, const SpeakerTapped& speakerTapped);
