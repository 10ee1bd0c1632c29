/*
 * Runs the mailbox window with its three tabs, and the popup that shares a battle log. opened
 * chooses the tab and takes over the unread numbers; refresh then fills the lists from the
 * player's Mailbox, and fillMail and fillLog wire the buttons of the rows. Claims go out through
 * claimAttachments, replays, revenge and visits through the game's Manager, and sharing opens the
 * second window. A change of tab marks the window stale, so that the numbers on the tabs are
 * worked out again.
 */
#include <vector>

#include "engine/widget/button.h"
#include "engine/widget/list_view.h"
#include "engine/widget/text_field.h"
#include "game.h"
#include "game_manager.h"
#include "player/player.h"
#include "ui/clan/pages.h"
#include "ui/common/pieces/popup_menu.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/common/pieces/text_popup.h"
#include "ui/common/window_registry.h"
#include "ui/mail/mail_rows.h"
#include "ui/mail/pages.h"
#include "ui/reward/claims.h"

namespace {

// Pages count from 1 and tabs from 0, in the same order. MailPage::Unread has no tab and must be
// resolved before the call.
constexpr std::size_t tabOf(MailPage page) { return static_cast<std::size_t>(page) - 1; }

// Mails go before attacks and attacks before defences. With nothing new the answer stays Unread,
// and opened then keeps the tab as it was.
MailPage firstWithNews(const Unread& unread) {
    if (unread.mails > 0) return MailPage::Mails;
    if (unread.attacks > 0) return MailPage::Attacks;
    return unread.defences > 0 ? MailPage::Defences : MailPage::Unread;
}

// Mail, the player's attacks, and the attacks on his village.
class QoRUIMessage : public Window {
public:
    explicit QoRUIMessage(const WindowSetup& setup) : Window(setup, "res/ui/newui/mail.json") {
        closeWith({"Button_Close", "Panel_close"});
        follow({Topic::Mail});
        // Chosen before onChoose is set, so this first choice does not mark the window stale.
        tabs_.choose(tabOf(MailPage::Defences));
        tabs_.onChoose = [this](std::size_t) { markStale(); };
    }

    void opened(MailPage page) {
        // The numbers must be taken before clearUnread at the end, or neither the choice of the
        // tab nor showNews would have anything to go by.
        news_ = getNumUnread(player());
        if (page == MailPage::Unread) page = firstWithNews(news_);
        if (page != MailPage::Unread) tabs_.choose(tabOf(page));
        for (ListView* list : {&mails_, &attacks_, &defences_}) list->scrollTo(0);
        clearUnread(player());
    }
    static std::vector<MailPage> examples(Game&) { return {MailPage::Mails, MailPage::Attacks, MailPage::Defences}; }

private:
    void closed() override { warMenu_.hide(); }

    void refresh() override {
        const Mailbox& box = player().of<Mailbox>();
        showNews();
        mails_.show(box.mails, &p_mail::id, [this](const p_mail& mail, Widget& row) { fillMail(mail, row); });
        showLogs(attacks_, box.attacks, ATTACK_LOG);
        showLogs(defences_, box.defences, DEFENCE_LOG);
        bind.widget("Panel_NoMail").setVisible(box.mails.empty());
        bind.widget("Panel_NoAttack").setVisible(box.attacks.empty());
        bind.widget("Panel_NoDefence").setVisible(box.defences.empty());
    }

    // Opened with no new mails, 2 attacks and 3 defences, the window starts on the attacks and
    // shows 0 and 3; the 3 goes once the defences are chosen. The number of mails is read from the
    // player each time instead.
    void showNews() {
        if (tabs_.chosen() == tabOf(MailPage::Attacks)) news_.attacks = 0;
        if (tabs_.chosen() == tabOf(MailPage::Defences)) news_.defences = 0;
        tabs_.setNews(tabOf(MailPage::Mails), getNumUnread(player()).mails);
        tabs_.setNews(tabOf(MailPage::Attacks), news_.attacks);
        tabs_.setNews(tabOf(MailPage::Defences), news_.defences);
    }

    void fillMail(const p_mail& mail, Widget& row) {
        const Bind parts = showMail(game, row, mail);
        // The button keeps its own copy of the mail, as the Mailbox may have changed by the time
        // of the tap. Only the system layout has this button wired.
        if (mail.type == SYSTEM_MAIL) parts.button("Button_Get").onTap = [this, mail] { claim(mail); };
    }

    void claim(const p_mail& mail) {
        std::vector<p_goods> goods;
        for (const p_attachment& attachment : mail.attach_lst) goods.push_back({attachment.type_id, attachment.num});
        // The request is handed over as a callback and may run later; whileAlive ties it to the
        // window's life, as it uses this.
        claimGoods(game, goods, whileAlive(life, [this, id = mail.id] { claimAttachments(player(), id); }));
    }

    void showLogs(ListView& list, const std::vector<ListedLog>& logs, BattleLogType type) {
        // Rows go by the log's id, which lies one level down in the listed entry, hence a function
        // in place of a member pointer.
        list.show(
            logs, [](const ListedLog& listed) { return listed.log.log_id; },
            [this, type](const ListedLog& listed, Widget& row) { fillLog(listed, type, row); });
    }

    // After a defence's replay or a revenge the mailbox is still open, for the next log.
    void fillLog(const ListedLog& listed, BattleLogType type, Widget& row) {
        const p_battle_log& log = listed.log;
        const Bind parts = showBattleLog(game, row, listed, type);
        // The handlers copy the few values they need from the log and hold no reference to it.
        // Only the replay of an attack closes the mailbox first.
        parts.button("Button_Replay").onTap = [this, type, recording = log.vedio_log_id, time = log.raid_time] {
            if (type == ATTACK_LOG) leave();
            game.Manager->entries.sendBattleVedio(recording, time);
        };
        parts.button("Button_Share").onTap = [this, shared = SharedLog{type, log.log_id}] {
            windows.openPage(share_log_ui, shared);
        };
        parts.button("Button_Revenge").onTap = [this, enemy = log.enemy_id, id = log.log_id] {
            game.Manager->entries.revengePerson(enemy, id);
        };
        // A tap brings no place with it, so the touch before it is noted here for the menu to open
        // at.
        row.onTouch = [this](const Touch& touch, TouchPhase) { finger_ = touch.place; };
        row.onTap = [this, id = log.enemy_id, name = log.enemy_name] { showWarLogMenu(id, name); };
    }

    // Looking at the profile replaces the mailbox, and a visit leaves it before the request is
    // sent. The third entry is shown but cannot be chosen.
    void showWarLogMenu(std::int64_t id, const std::string& name) {
        const auto showProfile = [this, id, name] { windows.replaceTop(lookAtPlayer(id, name)); };
        const auto visit = [this, id, name] {
            leave();
            game.Manager->entries.send_watch_person(id, name);
        };
        warMenu_.open(name, {{"更多信息", showProfile}, {"参观", visit}, {.text = "查看联盟", .enabled = false}},
                      finger_);
    }

    ListView& mails_ = bind("ListView_Mails");
    ListView& attacks_ = bind("ListView_Attacks");
    ListView& defences_ = bind("ListView_Defences");
    // The order must match MailPage, as tabOf turns a page straight into an index.
    TabGroup tabs_{{{bind("btn_mails"), bind("Panel_Mails")},
                    {bind("btn_attacks"), bind("Panel_Attacks")},
                    {bind("btn_defences"), bind("Panel_Defences")}}};
    PopupMenu warMenu_{ui(), root()};
    Vec2 finger_;
    Unread news_;  // at the opening; a tab of logs keeps its number until the player has been there
};

// Asks for a few words to go with a shared log. opened notes which log it is, and send passes it
// on with the text.
class ShareWindow : public TextPopup {
public:
    explicit ShareWindow(const WindowSetup& setup) : TextPopup(setup, "分享战斗视频", "") { field.setMaxLength(0); }

    void opened(const SharedLog& log) {
        log_ = log;
        // The window is used again for other logs, so the words written for the last one are
        // cleared.
        field.setText("");
    }
    static std::vector<SharedLog> examples(Game&) { return {{}}; }

private:
    bool send(const std::string& text) override {
        shareBattleLog(player(), log_.type, log_.logId, text);
        return true;
    }

    SharedLog log_;
};

}  // namespace

void registerMailWindows(WindowRegistry& windows) {
    windows.add<QoRUIMessage>(message_ui);
    windows.add<ShareWindow>(share_log_ui);
}
