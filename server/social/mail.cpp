/*
 * Keeps a mailbox for each player and hands out the goods that lie in it. Both public senders
 * build a mail and pass it to deliver, which numbers and dates it, announces it and keeps the box
 * within its limit. The player's requests then list the box, mark it as read or take the goods out
 * of one mail, which removes that mail. Nothing is granted to the account before he takes it.
 */
#include "server/social/mail.h"

#include <algorithm>

#include "messages/mail.h"
#include "player/social/mail.h"
#include "server/fight/battle_logs.h"
#include "server/reward/grants.h"

namespace server {
namespace {

struct Mails {
    static constexpr const char* savedAs = "mails";

    std::int64_t id = 0;  // the player's
    // Only ever counts up, even when mails are removed, so an old request can't hit a newer mail
    // that took over its id.
    std::int64_t lastMailId = 0;
    std::vector<p_mail> list;  // the oldest first

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("lastMailId", self.lastMailId);
        field("list", self.list);
    }
};

// Makes the record at first use and returns a reference into the store, so that changes to it
// last.
Mails& mailsOf(World& world, std::int64_t roleId) {
    auto records = world.records<Mails>();
    Mails* mails = records.change(roleId);
    return mails ? *mails : records.put({.id = roleId});
}

// Mails without goods go first, so that a talkative clan can't push a gift out of the box.
void dropOldest(std::vector<p_mail>& list) {
    // If every mail carries goods, the oldest of them has to go. With a gift, a plain mail and
    // another plain mail in this order, the second is dropped.
    const auto plain = std::ranges::find_if(list, [](const p_mail& mail) { return mail.attach_lst.empty(); });
    list.erase(plain == list.end() ? list.begin() : plain);
}

void deliver(World& world, std::int64_t roleId, p_mail mail) {
    // Mail to somebody without a mailbox is dropped silently; the sender hears nothing of it.
    if (isNeighbour(roleId) || isTutorialTarget(roleId) || !world.accounts.find(roleId)) return;
    Mails& mails = mailsOf(world, roleId);
    mail.id = ++mails.lastMailId;
    mail.timestamp = world.now();
    // The push needs the finished mail, with its id and time, and has to come before the move
    // below, which empties it.
    world.push(roleId, s2c_notify_new_mail{mail});
    mails.list.push_back(std::move(mail));
    if (mails.list.size() > keptMails) dropOldest(mails.list);
}

void sendList(Session& session, const c2s_fetch_mailbox&) {
    // Only looks the box up, so that a player who never got mail doesn't get a record just by
    // asking.
    const Mails* mails = session.world.records<Mails>().find(session.account->id);
    session.reply(mails ? s2c_fetch_mailbox{mails->list} : s2c_fetch_mailbox{});
}

void markRead(Session& session, const c2s_read_mail&) {
    // The request names no single mail: opening the box marks everything in it, the battle logs
    // included.
    if (Mails* mails = session.world.records<Mails>().change(session.account->id))
        for (p_mail& mail : mails->list) mail.is_read = true;
    markBattleLogsRead(session.world, session.account->id);
    session.reply(s2c_read_mail{});
}

// The reply names no goods: the player hears his new totals, items and pieces right after it.
void handOut(Session& session, const c2s_get_attach& request) {
    std::vector<p_mail>& list = mailsOf(session.world, session.account->id).list;
    const auto mail = std::ranges::find(list, request.id, &p_mail::id);
    // Goods come from system mails only. A mail that is already gone gives the same refusal, so
    // asking twice grants nothing twice.
    if (mail == list.end() || mail->type != SYSTEM_MAIL) return session.refuse(request, ERROR_NOT_FOUND);
    for (const p_attachment& attachment : mail->attach_lst)
        grant(*session.account, p_goods{attachment.type_id, attachment.num});
    // Comes after the loop, which still reads the attachments through this iterator.
    list.erase(mail);
    session.reply(s2c_get_attach{.id = request.id});
}

void welcome(Session& session) {
    sendSystemMail(session.world, session.account->id, "欢迎来到黑铁王国",
                   "首领，这片土地从今天起就归你了！乡亲们凑了一份薄礼，愿你的村庄早日兴旺。",
                   {{GOLD, welcomeResources}, {WATER, welcomeResources}, {GEM, welcomeGems}});
}

}  // namespace

void sendSystemMail(World& world, std::int64_t roleId, std::string title, std::string text,
                    const std::vector<p_goods>& goods) {
    p_mail mail{.type = SYSTEM_MAIL, .title = std::move(title), .content = std::move(text)};
    // Each kind of goods becomes an attachment of its own, in the order given; without goods the
    // mail counts as plain when the box is full.
    for (const auto& [item, count] : goods) mail.attach_lst.push_back({ATTACHED_ITEM, item, count});
    deliver(world, roleId, std::move(mail));
}

void sendPlayerMail(World& world, std::int64_t roleId, const Account& sender, std::string text) {
    const p_clan_brief clan = sender.clan.value_or(p_clan_brief{});
    deliver(world, roleId,
            {.type = PLAYER_MAIL,
             .sender_name = sender.name,
             .sender_clan_name = clan.clan_name,
             .sender_clan_flag = clan.clan_flag,
             .content = std::move(text)});
}

void serveMail(Desk& desk) {
    desk.whenAccountIsMade(welcome);
    desk.on<c2s_fetch_mailbox>(sendList);
    desk.on<c2s_read_mail>(markRead);
    desk.on<c2s_get_attach>(handOut);
}

}  // namespace server
