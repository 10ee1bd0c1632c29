/*
 * Lets the player write one mail for the whole clan: the popup opens with the configured default
 * text and sends what the word filter makes of the final text as a single request.
 */
#include <string>

#include "config/design_config.h"
#include "config/tables.h"
#include "game.h"
#include "guild/clan_rules.h"
#include "messages/mail.h"
#include "net/requests.h"
#include "ui/clan/pages.h"
#include "ui/common/pieces/text_popup.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"

namespace {

// One mail to all members.
class ClanMailPopup : public TextPopup {
public:
    explicit ClanMailPopup(const WindowSetup& setup) : TextPopup(setup, "联盟邮件", g_DesignConfig.mail_default_text) {}

private:
    bool send(const std::string& text) override {
        // The tip belongs to the accepted callback, so a mail that is merely sent isn't reported
        // as delivered.
        game.requests->request(c2s_send_mail{mailToClan, g_WordFilter.checkWord(text).text}).accepted(life, [this] {
            game.tips->showTips("邮件已发给全体成员");
        });
        // Doesn't depend on the server's answer.
        return true;
    }
};

}  // namespace

void registerClanMailWindow(WindowRegistry& windows) { windows.add<ClanMailPopup>(clan_mail_ui); }
