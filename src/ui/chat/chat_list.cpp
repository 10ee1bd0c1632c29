/*
 * Runs one chat channel's page: it lists the messages and sends what is typed. refresh takes the
 * items from the player's chat and gives each row to fillChatRow. The send button and the enter
 * key both end in send, which in developer mode passes text starting with $ to the console
 * instead.
 */
#include "ui/chat/chat_list.h"

#include <string>
#include <utility>

#include "core/text.h"
#include "devtools/console.h"
#include "engine/widget/button.h"
#include "engine/widget/text_field.h"
#include "game.h"
#include "player/player.h"
#include "ui/common/tips.h"

ChatList::ChatList(Game& game, ChatChannel channel, const Bind& side, const Names& names, SpeakerTapped speakerTapped)
    : game_(game),
      channel_(channel),
      speakerTapped_(std::move(speakerTapped)),
      lines_(game.host.ui, side(names.list), chatRowLayout),
      input_(side.below(names.page)("TextField_MsgEdit")),
      empty_(side.below(names.page)("Panel_Empty")) {
    // This handler and the next keep a pointer to this ChatList, so it must stay where it was
    // built for as long as they can be called.
    side.button(names.send).onTap = [this] { send(); };
    input_.onEnter = [this] {
        send();
        // Asked after send, so the field takes up writing again only if it is still on the stage.
        if (input_.shownOnStage()) input_.startWriting();
    };
}

void ChatList::refresh() {
    const ChatItems& items = itemsOf(game_.MyPlayer->of<Chat>(), channel_);
    empty_.setVisible(items.empty());
    // Copied in reverse, so the last item of the channel becomes the first row.
    lines_.show(ChatItems(items.rbegin(), items.rend()), &ChatItem::key,
                [this](const ChatItem& item, Widget& row) { fillChatRow(game_, item, row, speakerTapped_); });
}

void ChatList::send() {
    // Kept as a copy, because the field is emptied before the text is used.
    const std::string text = input_.text();
    if (trimmed(text).empty()) return;
    // Comes before the field is emptied, so the player keeps the text and can choose somebody to
    // send it to.
    if (channel_ == PRIVATE_CHANNEL && !game_.MyPlayer->of<Chat>().addressee)
        return game_.tips->showTips("未选择聊天对象");
    game_.host.ui.clicked();
    input_.setText("");
    // A single $ has no script after it and goes out as an ordinary message.
    if (game_.host.developer && text.size() > 1 && text.front() == '$') return runConsole(text.substr(1));
    sendChat(*game_.MyPlayer, channel_, text);
    lines_.view.scrollTo(0);
}

void ChatList::runConsole(std::string_view script) {
    constexpr std::size_t longestAnswer = 120;  // bytes
    const Script::Result result = runScript(game_, script);
    // An error takes precedence over the output. answer doesn't own its text, so result has to
    // stay alive until the tip is shown.
    const std::string_view answer = trimmed(result.error.empty() ? result.output : result.error);
    if (!answer.empty()) game_.tips->showTips(shortened(answer, longestAnswer));
}
