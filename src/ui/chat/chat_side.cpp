/*
 * Keeps a sliding chat panel and its three channel pages in step with the account's `Chat`. The
 * switch, the tabs and the Back key change that state and leave the widgets alone. Events and a
 * timer only mark the panel as stale, and a callback on each frame then redraws it once, however
 * many changes came in between. The redraw starts a slide when the shown state differs from
 * `isIn_`, and fills the chosen page only while the chat is shown.
 */
#include "ui/chat/chat_side.h"

#include <utility>

#include "common/constants_texts.h"
#include "common/text_ids.h"
#include "config/design_config.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "guild/clan_records.h"
#include "guild/clan_rules.h"
#include "player/player.h"
#include "scene/scenes.h"
#include "ui/clan/pages.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_registry.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/chatside.json";
constexpr float slideSeconds = 0.25f, jumpSeconds = 0.5f;
constexpr float gapBeside = 10;  // between the open chat and the plates
constexpr double timeLabelSeconds = 10;

}  // namespace

// The order of the members matters: `panel_` and `switch_` are looked up through `bind_`, which
// needs `root_`, and the two rest positions are read before any slide has moved the widgets.
ChatSide::ChatSide(Game& game, Node& hud, Widget& plates)
    : game_(game),
      player_(*game.MyPlayer),
      root_(game.host.ui.load(layout)),
      bind_(game.host.ui, *root_, layout),
      plates_(plates),
      tabs_({{bind_("Btn_OpenChat"), bind_("Panel_OpenChatPage")},
             {bind_("Btn_ClanChat"), bind_("Panel_ClanChatPage")},
             {bind_("Btn_PrivateChat"), bind_("Panel_PrivateChat")}}),
      world_(listOf(WORLD_CHANNEL, {"Panel_OpenChatPage", "ListView_MsgList_O", "Btn_Send_O"})),
      clan_(listOf(CLAN_CHANNEL, {"Panel_ClanChatPage", "ListView_MsgList_G", "Btn_Send_G"})),
      secret_(listOf(PRIVATE_CHANNEL, {"Panel_PrivateChat", "ListView_MsgList_P", "Btn_Send_P"})),
      menu_(game.host.ui, *root_) {
    hud.addChild(root_, 1);
    // Positions are those of centres, so a panel 400 wide starts at x = -200, just beyond the left
    // edge.
    panel_.setPosition({-panel_.size().width / 2, panel_.position().y});
    bind_.image("Image_Locked").setPicture(g_DesignConfig.clan_locked_icon);
    menu_.letTouchesPass();

    switch_.onTap = [this] { showChatSide(player_, !player_.of<Chat>().shown); };
    // Tab 0 stands for the world channel, so the channels must be numbered in a row and in the
    // order of `tabs_`. `refresh` subtracts the same base to get back to the tab.
    tabs_.onChoose = [this](std::size_t tab) { selectChatChannel(player_, WORLD_CHANNEL + static_cast<int>(tab)); };
    bind_.button("Button_GuildInfo").onTap = [this] { game_.g_UIMgr->openPage(ownClanPages(player_)); };
    bind_.button("Btn_LstUnread_P").onTap = [this] { secret_.view().scrollTo(0, jumpSeconds); };
    bind_.button("Btn_FstUnread_P").onTap = [this] { jumpToFirstUnread(); };

    listening_ = player_.events.connect([this](const Event& event) {
        on<Changed>(event, [this](const Changed& change) {
            // With `|=` a later change of another topic can't wipe out a mark that is still
            // waiting for its frame.
            stale_ |= change.topic == Topic::Chat || change.topic == Topic::Clan || change.topic == Topic::ClanRecords;
        });
    });
    root_->every(timeLabelSeconds, [this] { stale_ = true; });
    root_->eachFrame([this](double) {
        // The mark is cleared before the redraw, so one that is set during `refresh` lasts until
        // the next frame.
        if (std::exchange(stale_, false)) refresh();
    });
}

// Runs while `menu_` isn't built yet. The callback may name it all the same, because it is used
// only when a speaker is tapped later.
ChatList ChatSide::listOf(ChatChannel channel, const ChatList::Names& names) {
    return {game_, channel, bind_, names, [this](const s2c_chat_msg& line, Vec2 at) { openPlayerMenu(line, at); }};
}

// Only the page in sight has rows to fill.
void ChatSide::refresh() {
    const Chat& chat = player_.of<Chat>();
    // The badges come before the early return, so they count on while the chat is closed.
    showBadge(bind_("Image_msgnum"), chat.privateUnread);
    showBadge(bind_("Image_msgnum_P"), chat.privateUnread);
    if (chat.shown != isIn_) slide(chat.shown);
    if (!chat.shown) return;
    tabs_.choose(static_cast<std::size_t>(chat.page - WORLD_CHANNEL));
    if (chat.page == WORLD_CHANNEL) world_.refresh();
    if (chat.page == CLAN_CHANNEL) refreshClanPage();
    if (chat.page == PRIVATE_CHANNEL) refreshPrivatePage();
}

// The switch rides on the panel's edge, and the plates stand beside it.
void ChatSide::slide(bool in) {
    isIn_ = in;
    const float width = panel_.size().width;
    const auto moveTo = [](float x) { return moveXTo(slideSeconds, x).eased(Ease::Out); };
    // An earlier slide out ends with `hide`, so the panel has to be made visible again before it
    // moves.
    panel_.setVisible(true);
    panel_.run(in ? moveTo(width / 2) : sequence({moveTo(-width / 2), hide()}), "slide");
    // With a panel 400 wide and a switch 40 wide the switch goes to 420, its left edge on the
    // panel's right one. Plates 100 wide go to 460, which leaves the gap of 10.
    switch_.run(moveTo(in ? width + switch_.size().width / 2 : switchAtRest_), "slide");
    plates_.run(moveTo(in ? width + gapBeside + plates_.size().width / 2 : platesAtRest_), "slide");
    bind_.image("Image_dir").setFlip(in, false);
    menu_.hide();
    backKey_.disconnect();
    if (!in) return;
    // The handler exists only while the chat is in. It returns true only when it closes the chat
    // itself, which it doesn't do while a page is open or the HUD is off the stage.
    backKey_ = game_.host.stage.onBack([this] {
        const bool isInFront = root_->shownOnStage() && game_.g_UIMgr->topPage().empty();
        if (isInFront) showChatSide(player_, false);
        return isInFront;
    });
}

void ChatSide::refreshClanPage() {
    const QorGuildData* clan = GetMyClanData(player_);
    // The two panels follow different sources: when `clanData` is set but there is no clan record,
    // both are hidden.
    bind_.widget("Panel_Locked").setVisible(!player_.clanData);
    bind_.widget("Panel_InClan").setVisible(clan);
    if (hasRebuiltCastle(player_)) bind_.label("Label_Locked").setText(jq_popup_text(popupText::noClan));
    if (!clan) return;
    bind_.image("Image_GuildLogo").setPicture(getClanFlagIcon(clan->info.Flag));
    bind_.label("Label_GuildName").setText(clan->info.Name);
    clan_.refresh();
}

void ChatSide::refreshPrivatePage() {
    const Chat& chat = player_.of<Chat>();
    const Bind page = bind_.below("Panel_PrivateHead");
    page.label("Label_TargetName").setText(chat.addresseeName);
    page.label("Label_NoTarget").setVisible(!chat.addressee);
    page.button("Btn_FstUnread_P").setVisible(getlastUnreadItem(chat) > 0);
    secret_.refresh();
}

void ChatSide::openPlayerMenu(const s2c_chat_msg& line, Vec2 place) {
    // Copies, because the menu entries run after this call, when `line` may be gone.
    const std::int64_t id = line.role_id;
    const std::string name = line.role_name;
    const bool isAnother = id && id != player_.pId;
    menu_.open(name,
               {{"私聊", [=, this] { openPrivateChat(game_, id, name); }, isAnother},
                {"参观", [=, this] { game_.Manager->entries.send_watch_person(id, name); }, isAnother}},
               place);
}

void ChatSide::jumpToFirstUnread() {
    const int position = getlastUnreadItem(player_.of<Chat>());
    if (position == 0) return;
    // Positions count from 1 and 0 means none, so position 3 is row 2.
    secret_.view().scrollToRow(static_cast<std::size_t>(position) - 1, jumpSeconds);
    clearUnread(player_.of<Chat>());
    stale_ = true;
}

// The name is taken by value, so it outlasts `closeAll` even when the caller's window owned the
// original.
void openPrivateChat(Game& game, std::int64_t roleId, std::string name) {
    Player& player = *game.MyPlayer;
    selectChatChannel(player, PRIVATE_CHANNEL);
    showChatSide(player, true);
    setChatTarget(player, roleId, std::move(name));
    game.g_UIMgr->closeAll();
    if (game.Manager->currentSceneType() != ENUM_SCENE_TYPE::Village) game.Manager->runScene(village_scene);
}
