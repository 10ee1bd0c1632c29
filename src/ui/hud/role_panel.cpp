/*
 * Implements the page with the player's profile, the settings and the server's news, and the
 * window for developer commands. The constructor of the page wires the switches and builds the
 * news rows once from the notice held by the game. opened() then brings the parts that may have
 * changed up to date: the switches, the chosen tab and the profile. Switches act on the sound
 * manager directly, which is also where their state is read from, so the page keeps no setting
 * itself.
 */
#include <memory>

#include "devtools/console.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/text_field.h"
#include "game.h"
#include "messages/role.h"
#include "net/net_mgr.h"
#include "platform/platform_data.h"
#include "player/player.h"
#include "sound/sound_manager.h"
#include "ui/clan/profile_page.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/common/window_registry.h"
#include "ui/hud/pages.h"
#include "ui/hud/quick_panel.h"
#include "ui/login/notice.h"

namespace {

constexpr std::string_view newsRow = "res/ui/newui/system_news.json";

// Both switches use the same child names, so the sound box needs a Label_MusicOn and a
// Label_MusicOff of its own. The results of find() are used unchecked: the layout must contain
// them.
void showSwitch(CheckBox& box, bool on) {
    box.setChecked(on);
    box.find("Label_MusicOn")->setVisible(on);
    box.find("Label_MusicOff")->setVisible(!on);
}

// Fits a row to its text. If the body label grows from 20 to 80, the row becomes 60 higher, the
// panel of words takes the row's size and centre, and both labels move by 60, so their distance to
// the row's upper end stays as laid out. A body shorter than the layout's shrinks the row in the
// same way.
std::shared_ptr<Widget> makeNews(Ui& ui, const NewsSection& section) {
    auto row = ui.load(newsRow);
    const Bind bind(ui, *row, newsRow);
    Label &title = bind("Label_Title"), &body = bind("Label_Desc");
    Widget& words = bind("Panel_Words");
    TextStyle style = title.textStyle();
    // Titles are at least 20 in size: 18 becomes 20, while 26 stays. The rest of the style is kept
    // from the layout.
    style.size = std::max(section.titleSize, 20);
    title.setTextStyle(style);
    title.setText(section.title);
    // Has to be measured before the text is set, as the difference is what the row must grow by.
    const float before = body.size().height;
    body.setText(section.body);
    const float more = body.size().height - before;
    row->setSize({row->size().width, row->size().height + more});
    words.setSize(row->size());
    words.setPosition({row->size().width / 2, row->size().height / 2});
    for (Label* label : {&title, &body}) label->setPosition(label->position() + Vec2{0, more});
    return row;
}

// Who I am, the settings, the news of the server.
class RolePanel : public Window {
public:
    explicit RolePanel(const WindowSetup& setup);
    void opened();

private:
    void wireSettings();
    void showNews();

    TabGroup tabs_;
    ProfilePage profile_;
    CheckBox &music_, &sound_;
    ListView& news_;
};

// For developers: sends one command to the server as it was typed.
class GMCmdUI : public Window {
public:
    explicit GMCmdUI(const WindowSetup& setup);
};

RolePanel::RolePanel(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/system.json"),
      tabs_({{bind("Button_CheckPlayerInfo"), bind("Panel_PlayerInfo")},
             {bind("Button_CheckSetup"), bind("Panel_SystemSetup")},
             {bind("Button_CheckNew"), bind("Panel_News")}}),
      profile_(game, windows, bind("Panel_PlayerInfo")),
      music_(bind("CheckBox_MusicSwitch")),
      sound_(bind("CheckBox_SoundSwitch")),
      news_(bind("ListView_News")) {
    closeWith({"Btn_Cls"});
    root().onTap = [this] { leave(); };
    wireSettings();
    showNews();
}

void RolePanel::opened() {
    // The manager answers whether it is muted, the switch shows whether it is on, hence the
    // negation.
    showSwitch(music_, !game.sounds->IsMuteBGMusic());
    showSwitch(sound_, !game.sounds->IsMuteEffect());
    tabs_.choose(0);
    profile_.Refresh(game.MyPlayer->pId, game.MyPlayer->name);
}

void RolePanel::wireSettings() {
    // CloseMute lifts the mute and OpenMute sets it, so switching on calls the former.
    music_.onChange = [this](bool on) {
        showSwitch(music_, on);
        if (on)
            game.sounds->CloseMuteBGMusic();
        else
            game.sounds->OpenMuteBGMusic();
    };
    sound_.onChange = [this](bool on) {
        showSwitch(sound_, on);
        if (on)
            game.sounds->CloseMuteEffect();
        else
            game.sounds->OpenMuteEffect();
        // Comes after the mute is lifted; played earlier, it would stay silent when the sound is
        // switched on.
        game.sounds->PlayEffect_UI(EnumSoundEffectUI::btnClick);  // proof that it can be heard
    };
    Button& logout = bind("Button_LoginOut");
    logout.onTap = [this] { game.platform->RequestLogout(); };
    Button& commands = bind("Button_Help");
    commands.setVisible(game.host.developer);
    commands.onTap = [this] { windows.openPage(gm_cmd_ui); };
    Button& console = bind("Button_Console");
    console.setVisible(game.host.developer);
    console.onTap = [this] { windows.openPage(debug_ui); };
}

void RolePanel::showNews() {
    const auto sections = newsSections(game.g_LstNoticeContent);
    for (const NewsSection& section : sections) news_.append(makeNews(ui(), section));
    Widget& none = bind("Label_NoNews");
    // Titles without a text are already left out, so a notice made only of those shows this label
    // too.
    none.setVisible(sections.empty());
}

GMCmdUI::GMCmdUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/gm_cmd.json") {
    closeWith({"Button_close"});
    TextField& command = bind("TextField_gm");
    // The text is read at the tap and sent unchanged. The window stays open, so further commands
    // can follow.
    bind.button("Button_send").onTap = [this, &command] { game.net->SendMsg(c2s_gm_cmd{command.text()}); };
}

}  // namespace

void registerHudWindows(WindowRegistry& windows) {
    windows.add<RolePanel>(role_ui);
    registerQuickPanels(windows);
}

// Kept apart from registerHudWindows(), which doesn't add this page although Button_Help opens it.
void registerGMCmdWindow(WindowRegistry& windows) { windows.add<GMCmdUI>(gm_cmd_ui); }
