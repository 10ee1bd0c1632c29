/*
 * Turns one chat record into a list row: a plain message, a clan event, an application, a request
 * for troops or a shared battle. fill picks the kind by the record's op, the show methods put the
 * needed parts into parts_ from the top down, and stack then places them and sets the row's
 * height. Rows are used again for other records, so whatever one kind sets must be reset or hidden
 * for the next.
 */
#include "ui/chat/chat_row.h"

#include <fmt/format.h>

#include <vector>

#include "config/design_config.h"
#include "core/text.h"
#include "core/time_text.h"
#include "engine/layout/bind.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "game_manager.h"
#include "guild/clan_rules.h"
#include "guild/donations.h"
#include "player/player.h"
#include "ui/clan/pages.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_registry.h"

namespace {

constexpr float margin = 8, gap = 4;
constexpr Color ownNameColor{123, 224, 74}, nameColor{255, 212, 92};

// Whatever matches none of the codes gets the text for a lowered rank, so call it only for an op
// that isClanEvent accepts.
const char* eventTextOf(int op) {
    const auto& design = g_DesignConfig;
    if (op == design.chat_type_accepted) return design.chat_prompt_clan_accepted;
    if (op == design.chat_type_refused) return design.chat_prompt_clan_refused;
    if (op == design.chat_type_joined) return design.chat_prompt_clan_joined;
    if (op == design.chat_type_leaved) return design.chat_prompt_clan_leaved;
    if (op == design.chat_type_kicked) return design.chat_prompt_clan_kicked;
    return op == design.chat_type_raised ? design.chat_prompt_clan_raised : design.chat_prompt_clan_lowered;
}

// One row while it is filled: its parts are chosen from the top down, and what isn't chosen stays hidden.
class ChatRow {
public:
    ChatRow(Game& game, const ChatItem& item, Widget& row)
        : game_(game), player_(*game.MyPlayer), item_(item), line_(item.record), row_(row) {}

    void fill(const SpeakerTapped& speakerTapped);

private:
    void showChat(const SpeakerTapped& speakerTapped);
    void showClanEvent();
    void showApplication();
    void showTroopsRequest();
    void showReplay(const p_shared_battle& battle);

    void addName(bool withJob);
    void addSpeakersClan();
    void addText(std::string_view label, std::string_view text);
    void addApplicantsText();
    Bind addBody(std::string_view layout);
    void stack();

    Game& game_;
    Player& player_;
    const ChatItem& item_;
    const s2c_chat_msg& line_;
    Widget& row_;
    // Must stay declared after game_ and row_, which it uses while the members are initialised in
    // this order.
    const Bind bind_{game_.host.ui, row_, chatRowLayout};
    // In the order seen from top to bottom; stack shows these and hides the row's other children,
    // apart from the separator.
    std::vector<Node*> parts_;
};

void ChatRow::fill(const SpeakerTapped& speakerTapped) {
    // A row that showed a plain message before still has its touch handler, which would otherwise
    // answer for the old speaker.
    row_.onTouch = nullptr;
    if (isClanEvent(line_.op))
        showClanEvent();
    else if (line_.op == g_DesignConfig.chat_type_guildapply)
        showApplication();
    else if (line_.op == g_DesignConfig.chat_type_troops_request)
        showTroopsRequest();
    else if (line_.op == g_DesignConfig.chat_type_share_video && line_.vedio)
        showReplay(*line_.vedio);
    else
        showChat(speakerTapped);
    // Added after the other parts, which puts the time at the bottom of the row.
    addText("Label_Time", getTimeElapsedString(player_.serverTick, item_.timestamp));
    stack();
}

void ChatRow::showChat(const SpeakerTapped& speakerTapped) {
    // The clan job is left out in private chat, and the speaker's clan is shown in the world
    // channel only.
    addName(line_.channel != PRIVATE_CHANNEL);
    if (line_.channel == WORLD_CHANNEL && !line_.clan_name.empty()) addSpeakersClan();
    addText("Label_Message", line_.msg);
    // Holds copies of the callback and the record, since the ChatRow is gone long before the row
    // is touched. It reacts when the touch ends, not when it begins.
    row_.onTouch = [speakerTapped, line = line_](const Touch& touch, TouchPhase phase) {
        if (phase == TouchPhase::Ended) speakerTapped(line, touch.place);
    };
}

void ChatRow::showClanEvent() {
    // An answer to an application repeats the applicant's words above it, so the answer itself
    // needs a label other than Label_Message.
    const bool isAnswer = line_.op == g_DesignConfig.chat_type_accepted || line_.op == g_DesignConfig.chat_type_refused;
    addName(false);
    if (isAnswer) addApplicantsText();
    addText(isAnswer ? "Label_Answer" : "Label_Event", fillText(eventTextOf(line_.op), line_.param));
}

void ChatRow::showApplication() {
    addName(false);
    addApplicantsText();
    const Bind body = addBody("res/ui/newui/chat_guildapply.json");
    // Both buttons capture the player and the applicant's id rather than this ChatRow, which
    // doesn't outlive the filling.
    body.button("Button_Approve").onTap = [&own = player_, id = line_.role_id] { answerApplication(own, id, true); };
    body.button("Button_Nagetive").onTap = [&own = player_, id = line_.role_id] { answerApplication(own, id, false); };
}

void ChatRow::showTroopsRequest() {
    addName(true);
    addText("Label_Message", line_.msg);
    const Bind body = addBody("res/ui/newui/chat_reinforce.json");
    const PlayerDonateData& request = getPlayerDonateInfo(player_, line_.role_id);
    body.label("Label_ReinforceNumber").setText(fmt::format("{}/{}", request.armyCurrent, request.armyRequest));
    ProgressBar& bar = body("ProgressBar_ReinforceNumber");
    bar.setShare(request.armyCurrent, request.armyRequest);

    // The reader's own request shows that it is waiting, and those of others show the button.
    const bool isOwn = line_.role_id == player_.pId;
    // Measured by what the reader has given, not by what has arrived: with a limit of 5 the button
    // turns gray at the fifth, even if the request stands at 12/20.
    const bool gaveAll = request.myArmy.rawcount >= g_DesignConfig.reinforce_limit;
    body.label("Label_Waiting").setVisible(isOwn);
    body.label("Label_btnword").setText(gaveAll ? "已捐满额" : "增援");
    Button& donate = body("Button_Reinforce");
    donate.setVisible(!isOwn);
    // Set in both directions, because the body may still be in the state of an earlier request.
    donate.setEnabled(!gaveAll);
    donate.setGray(gaveAll);
    donate.onTap = [&game = game_, id = line_.role_id] { game.g_UIMgr->openPage(donate_ui, {id}); };
}

void ChatRow::showReplay(const p_shared_battle& battle) {
    addName(true);
    addText("Label_Message", line_.msg);
    const Bind body = addBody("res/ui/newui/chat_replay.json");
    body.label("Label_Concern").setText(battle.log_type == 1 ? "进攻" : "防御");
    body.label("Label_TargetName").setText(battle.enemy_name);
    showClanFlag(body("Panel_TargetGuild"), battle.enemy_clan_flag, battle.enemy_clan_name);
    body.label("Label_ResultValue").setText(fmt::format("{}%", battle.damage));
    showStars(body("Panel_ResultStars"), battle.star);
    // Widened before the sign is changed. Without a star the trophies count as lost: 30 is shown
    // as -30 with no star and as +30 with one or more.
    const std::int64_t trophies = battle.trophy;
    body.label("Label_MyCupNum").setText(fmt::format("{:+}", battle.star == 0 ? -trophies : trophies));
    // The log id and the time are copied, as the battle belongs to the chat item and not to the
    // row.
    body.button("Button_Replay").onTap = [&game = game_, log = battle.vedio_log_id, time = battle.raid_time] {
        game.Manager->entries.sendBattleVedio(log, time);
    };
}

void ChatRow::addName(bool withJob) {
    const std::string_view job = withJob ? GetClanJobTitle(line_.clan_job) : "";
    // Gives "name(job)", or the bare name if no job is wanted or its title is empty.
    addText("Label_Name", job.empty() ? line_.role_name : fmt::format("{}({})", line_.role_name, job));
    bind_.label("Label_Name").setTextColor(line_.role_id == player_.pId ? ownNameColor : nameColor);
}

// A line names the clan but not its flag, so only that of the reader's own clan is known.
void ChatRow::addSpeakersClan() {
    // The clans are compared by name, and only if the reader is in one; for any other clan a
    // general picture stands in for the flag.
    const bool isOwn = player_.clanData && player_.clanData->clan_name == line_.clan_name;
    bind_.image("Image_ClanFlag").setPicture(isOwn ? getClanFlagIcon(player_.clanData->clan_flag) : "guild");
    bind_.label("Label_ClanName").setText(line_.clan_name);
    parts_.push_back(&bind_.widget("Panel_Clan"));
}

void ChatRow::addText(std::string_view label, std::string_view text) {
    // Empty text adds no part, so its label stays hidden and takes up no height.
    if (text.empty()) return;
    Label& part = bind_(label);
    part.setText(text);
    parts_.push_back(&part);
}

void ChatRow::addApplicantsText() {
    // An application without words of its own shows the standard text from the design
    // configuration.
    addText("Label_Message", line_.msg.empty() ? g_DesignConfig.chat_prompt_clan_approve : line_.msg);
}

// Most rows never need a body, so it is loaded with the first entry that does, and kept for the next one.
Bind ChatRow::addBody(std::string_view layout) {
    // Found by the name given to it below, which is the path of its layout. A row may thus gather
    // one body of each layout, and stack shows just the one chosen.
    auto* body = dynamic_cast<Widget*>(row_.find(layout));
    if (!body) {
        body = &row_.add(game_.host.ui.load(layout));
        body->name = layout;
        // Only the x is final here; stack keeps it and works out the y.
        body->setPosition({row_.size().width / 2, 0});
    }
    parts_.push_back(body);
    return {game_.host.ui, *body, layout};
}

void ChatRow::stack() {
    for (const auto& child : row_.children()) child->setVisible(false);
    Widget& separator = bind_("Panel_Separator");
    separator.setVisible(true);
    float height = separator.size().height + margin;
    // Heights grow upwards, so the parts are placed from the last to the first. With a separator
    // of 2 the start is 2 + 8 = 10. A part of 20 with its anchor at 0.5 gets y = 20 and moves the
    // height to 34; a part of 30 above it gets y = 49 and moves it to 68.
    for (auto part = parts_.rbegin(); part != parts_.rend(); ++part) {
        Node& node = **part;
        node.setVisible(true);
        node.setPosition({node.position().x, height + node.anchor().y * node.size().height});
        height += node.size().height + gap;
    }
    // Takes back the gap after the topmost part and adds the margin: 68 - 4 + 8 = 72.
    row_.setSize({row_.size().width, height - gap + margin});
}

}  // namespace

// The ChatRow lives for this call only, so a handler set on the row must not capture it.
void fillChatRow(Game& game, const ChatItem& item, Widget& row, const SpeakerTapped& speakerTapped) {
    ChatRow(game, item, row).fill(speakerTapped);
}
