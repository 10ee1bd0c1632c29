/*
 * Fills the Mailbox with mails and battle logs, counts the unread ones and hands out what a
 * claimed mail brought. At login both lists are requested, and their replies replace the old
 * contents; later pushes add single entries. Lists and pushes alike pass through addMessage or
 * addLog, which insert at the front, so a list is sorted oldest first and ends up with the newest
 * on top.
 */
#include "player/social/mail.h"

#include <algorithm>

#include "hero/equipment.h"
#include "hero/hero_store.h"
#include "hero/items.h"
#include "messages/chat.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "player/social/chat.h"

namespace {

// Of two records with the same time, the one that the server lists later is the newer.
template <class Record>
std::vector<Record> oldestFirst(std::vector<Record> records, std::int64_t Record::* time) {
    // The sort must be stable: A and B with the same time stay in this order, and inserting each
    // at the front then puts B, the later one, above A.
    std::ranges::stable_sort(records, {}, time);
    return records;
}

void addMessage(Player& player, p_mail mail) {
    // Mails of other types are dropped and appear neither in the list nor in the count.
    if (mail.type != PLAYER_MAIL && mail.type != SYSTEM_MAIL) return;
    // Overrides the server's mark, since a system mail counts as unread for as long as it is in
    // the list.
    if (mail.type == SYSTEM_MAIL) mail.is_read = false;
    // A mail stamped 1005 that arrives at tick 1000 is shown with 1000, so no mail lies in the
    // future.
    mail.timestamp = std::min<std::int64_t>(mail.timestamp, player.serverTick);
    std::vector<p_mail>& mails = player.of<Mailbox>().mails;
    mails.insert(mails.begin(), std::move(mail));
}

void addLog(std::vector<ListedLog>& list, const p_battle_log& log, std::int64_t now) {
    // Only the time to show is limited; the log inside keeps its own raid_time.
    list.insert(list.begin(), {log, std::min(log.raid_time, now)});
}

std::vector<ListedLog> listOf(const std::vector<p_battle_log>& logs, std::int64_t now) {
    std::vector<ListedLog> list;
    for (const p_battle_log& log : oldestFirst(logs, &p_battle_log::raid_time)) addLog(list, log, now);
    return list;
}

void receive_mailbox(Player& player, const s2c_fetch_mailbox& reply) {
    // Without this, a list fetched again at another login would double the mails.
    player.of<Mailbox>().mails.clear();
    for (const p_mail& mail : oldestFirst(reply.mail_lst, &p_mail::timestamp)) addMessage(player, mail);
    changed(player, Topic::Mail);
}

void receive_new_mail_notification(Player& player, p_mail mail) {
    mail.is_read = false;
    addMessage(player, std::move(mail));
    changed(player, Topic::Mail);
}

void showAttachItem(Player& player, const p_mail& mail) {
    std::vector<p_goods> goods;
    // Takes the goods from the mail, because the reply lacks resources and gems. Entries with type
    // 0 are left out.
    for (const p_attachment& attachment : mail.attach_lst)
        if (attachment.type_id != 0) goods.push_back({attachment.type_id, attachment.num});
    gain(player, goods);
}

// The reply leaves out resources and gems: the server names their new totals by itself.
void receive_mail_attachments(Player& player, const s2c_get_attach& reply) {
    for (const p_hero& hero : reply.hero_lst) AddHeroData(player, hero);
    for (const p_equip& piece : reply.equip_lst) AddEquip(player.equips, piece);
    for (const auto& [item, count] : reply.goods_lst)
        if (item != 0) AddItemByID(player.items, item, count);
    std::vector<p_mail>& mails = player.of<Mailbox>().mails;
    if (const auto mail = std::ranges::find(mails, reply.id, &p_mail::id); mail != mails.end()) {
        // Moved out before the erase destroys the entry, as its attachments are still needed for
        // the display. If the mail isn't in the list, the goods are added all the same, but
        // nothing is shown.
        const p_mail claimed = std::move(*mail);
        mails.erase(mail);
        showAttachItem(player, claimed);
    }
    changed(player, Topic::Mail, Topic::Heroes, Topic::Equips, Topic::Items);
}

void receive_battle_log(Player& player, const s2c_role_battle_log& reply) {
    Mailbox& box = player.of<Mailbox>();
    box.attacks = listOf(reply.attack_logs, player.serverTick);
    box.defences = listOf(reply.defence_logs, player.serverTick);
    changed(player, Topic::Mail);
}

void receive_new_battle_log(Player& player, const s2c_role_new_battle_log& push) {
    Mailbox& box = player.of<Mailbox>();
    addLog(box.attacks, push.attack_log, player.serverTick);
    // addLog has just put the new attack at the front, so front() exists and is this log.
    box.attacks.front().log.is_read = false;
    for (ListedLog& defence : box.defences)
        if (push.revenge_log_id != 0 && defence.log.log_id == push.revenge_log_id) defence.log.can_revenge = false;
    changed(player, Topic::Mail);
}

int unreadOf(const std::vector<ListedLog>& list) {
    return static_cast<int>(std::ranges::count_if(list, [](const ListedLog& each) { return !each.log.is_read; }));
}

}  // namespace

Unread getNumUnread(const Player& player) {
    const Mailbox& box = player.of<Mailbox>();
    return {static_cast<int>(std::ranges::count(box.mails, false, &p_mail::is_read)), unreadOf(box.attacks),
            unreadOf(box.defences)};
}

void clearUnread(Player& player) {
    player.requests.request(c2s_read_mail{});
    Mailbox& box = player.of<Mailbox>();
    // The list holds pointers, because vectors in it would be copied and only the copies marked as
    // read.
    for (auto* list : {&box.attacks, &box.defences})
        for (ListedLog& each : *list) each.log.is_read = true;
    changed(player, Topic::Mail);
}

void claimAttachments(Player& player, std::int64_t mailId) {
    // The change is reported as the request goes out and again when it is over. The mail itself
    // stays until receive_mail_attachments removes it.
    player.requests.request(c2s_get_attach{mailId}).finally(player.life, [&player] { changed(player, Topic::Mail); });
    changed(player, Topic::Mail);
}

void shareBattleLog(Player& player, BattleLogType type, std::int64_t logId, std::string words) {
    // The log itself isn't sent, only its type and id beside the words.
    player.requests.request(
        c2s_chat_msg{.channel = CLAN_CHANNEL, .msg = std::move(words), .log_type = type, .battle_log_id = logId});
}

void registerMailHandlers(Handlers& handlers, Player& player) {
    // Either reply may come first, as one fills only the mails and the other only the two lists of
    // logs.
    player.atLogin.push_back([&] {
        player.requests.request(c2s_fetch_mailbox{});
        player.requests.request(c2s_role_battle_log{});
    });
    handlers.on<s2c_fetch_mailbox>([&](const auto& reply) { receive_mailbox(player, reply); });
    handlers.on<s2c_notify_new_mail>([&](const auto& push) { receive_new_mail_notification(player, push.new_mail); });
    handlers.on<s2c_get_attach>([&](const auto& reply) { receive_mail_attachments(player, reply); });
    handlers.on<s2c_role_battle_log>([&](const auto& reply) { receive_battle_log(player, reply); });
    handlers.on<s2c_role_new_battle_log>([&](const auto& push) { receive_new_battle_log(player, push); });
}
