#include "guideline/naming_window.h"

#include "common/constants_rules.h"
#include "config/tables.h"
#include "core/text.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/text_field.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "messages/role.h"
#include "net/requests.h"
#include "platform/platform_data.h"
#include "player/player.h"
#include "ui/common/dialogs.h"
#include "ui/common/window_registry.h"

namespace {

// Where the player names his village. It stays until the server has taken the name, so a refused one can be mended.
class NamingWindow : public Window {
public:
    explicit NamingWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/createname.json") {
        field_.onChange = [this] {
            refused_ = false;
            refresh();
        };
        field_.onEnter = [this] { confirm_.press(); };
        field_.onWriting = [this](bool writing) {
            // The field would take the Back key to stop writing.
            if (writing)
                backKey_ = game.host.stage.onBack([this] { return back(); });
            else
                takeKeys();
        };
        confirm_.onTap = [this] { confirm(); };
    }
    void opened() {
        field_.setText("");
        refused_ = false;
        takeKeys();
    }
    // Until the village has a name, the player can only leave the game.
    bool back() override {
        field_.stopWriting();
        game.platform->RequestExitGame();
        return true;
    }

private:
    std::string name() const { return std::string(trimmed(field_.text())); }
    void closed() override {
        field_.stopWriting();
        backKey_.disconnect();
    }
    void refresh() override;
    void takeKeys();
    void confirm();

    TextField& field_ = bind("TextField_Create Name");
    Button& confirm_ = bind("Button_Confirm");
    bool refused_ = false;
    Connection backKey_;
};

void NamingWindow::refresh() {
    const int width = utf8_strlen(name());
    const bool mayConfirm =
        width >= shortestName && width <= longestName && !player().requests.isPending<c2s_role_change_name>();
    confirm_.setEnabled(mayConfirm);
    confirm_.setGray(!mayConfirm);
    const char* fault = refused_ ? "这个名字不能用，换一个吧" : width > longestName ? "名字太长了" : "";
    bind.label("Label_Fault").setText(fault);
}

// Writing is all there is to do here, so the field has the keyboard whenever no dialog covers it.
void NamingWindow::takeKeys() {
    root().after(0.3, [this] {
        if (!isOpen()) return;
        if (game.dialogs->anyOpen()) return takeKeys();
        field_.startWriting();
    });
}

void NamingWindow::confirm() {
    if (!g_WordFilter.isClean(name())) return game.dialogs->showMBox(popupText::hint, popupText::forbiddenWords);
    game.g_GuideLine->sentName = name();
    player()
        .requests.request(c2s_role_change_name{name()})
        .holds(busy())
        .then(life, [this](const auto&) { leave(); })
        .refused(life, [this](int) { refused_ = true; })
        .finally(life, [this] { markStale(); });
    refresh();
}

}  // namespace

void showRenameUI(Game& game) { game.g_UIMgr->openPage(naming_ui); }

void registerNamingWindow(WindowRegistry& windows) { windows.add<NamingWindow>(naming_ui); }
