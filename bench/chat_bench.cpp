// A frame of the village while the chat's hundred lines scroll, beside one with the chat shut.
#include <benchmark/benchmark.h>

#include <stdexcept>
#include <string>

#include "devtools/tours/local_play.h"
#include "engine/draw/renderer.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "player/player.h"
#include "player/social/chat.h"

namespace {

// Both variants receive the same hundred messages and differ in whether the chat is shown, so the
// gap between their times is the cost of the open chat.
void chatFrame(benchmark::State& state, bool shown) {
    constexpr int lines = 100;
    constexpr float pace = 30;  // points a frame, as in a brisk fling
    LocalPlay play;
    if (!play.logIn()) throw std::runtime_error("no village after the login");
    Player& player = *play.client.game->MyPlayer;
    for (int line = 0; line < lines; ++line) {
        std::string text = std::to_string(line);
        for (int words = line % 5; words >= 0; --words) text += "今天的矿收了吗？";
        receive_chat_msg(player, {.channel = WORLD_CHANNEL, .role_name = "阿木", .clan_name = "青山寨", .msg = text});
    }
    showChatSide(player, shown);
    play.pass(1);
    // The cast gives null when the widget found is no ListView, and the loop then steps and draws
    // without scrolling.
    auto* list = dynamic_cast<ListView*>(shownWidget(play.client.stage, "ListView_MsgList_O"));
    Renderer renderer(nullptr);
    for (auto _ : state) {
        // At the far end the list jumps back to the top, so that frames keep scrolling however
        // many passes are run.
        if (list) list->scrollTo(list->scrolled() < list->furthest() ? list->scrolled() + pace : 0);
        play.step();
        renderer.begin(designSize);
        play.client.stage.draw(renderer);
        renderer.end();
    }
}

}  // namespace

BENCHMARK_CAPTURE(chatFrame, shut, false)->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(chatFrame, scrolling, true)->Unit(benchmark::kMillisecond);
