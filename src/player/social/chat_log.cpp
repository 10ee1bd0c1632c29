/*
 * Holds the clan's chat as two parallel vectors, lines and their flags, and stores both in one
 * file. The functions at the end note in the settings whose chat it is. The class does not check
 * this itself: its user has to call claimClanMemory before loading and holdsClanMemory before
 * saving.
 */
#include "player/social/chat_log.h"

#include <algorithm>
#include <map>
#include <numeric>
#include <utility>

#include "common/user_config.h"
#include "config/design_config.h"
#include "core/io/files.h"
#include "core/log.h"
#include "net/codec.h"

void QoRChatLog::addChatItem(s2c_chat_msg record, int unread) {
    log_.msg.chat_logs.push_back(std::move(record));
    log_.read_flags.push_back(unread);
}

void QoRChatLog::dropApplicationsOf(std::int64_t applicant) {
    keepOnly([&](const s2c_chat_msg& record) {
        return record.op != g_DesignConfig.chat_type_guildapply || record.role_id != applicant;
    });
}

void QoRChatLog::dropOldest(std::size_t mostOfAKind) {
    std::map<int, std::size_t> left;  // of each kind, the record at hand and all later ones
    for (const s2c_chat_msg& record : log_.msg.chat_logs) ++left[record.op];
    // With three records of a kind and a limit of two, the count reads 3, 2, 1, and only the first
    // fails. This needs keepOnly to ask once for each record, from the oldest on.
    keepOnly([&](const s2c_chat_msg& record) { return left[record.op]-- <= mostOfAKind; });
}

void QoRChatLog::keepOnly(const std::function<bool(const s2c_chat_msg&)>& isWanted) {
    // Starts from an empty log, so that addChatItem can refill it with line and flag in step.
    s2c_local_chat_msg before = std::exchange(log_, {});
    for (std::size_t i = 0; i < before.msg.chat_logs.size(); ++i) {
        s2c_chat_msg& record = before.msg.chat_logs[i];
        if (isWanted(record)) addChatItem(std::move(record), before.read_flags[i]);
    }
}

bool QoRChatLog::holds(const s2c_chat_msg& record) const {
    return std::ranges::find(log_.msg.chat_logs, record) != log_.msg.chat_logs.end();
}

int QoRChatLog::getUnread() const { return std::accumulate(log_.read_flags.begin(), log_.read_flags.end(), 0); }

std::int64_t QoRChatLog::getLatestTime() const {
    std::int64_t latest = 0;
    for (const s2c_chat_msg& record : log_.msg.chat_logs) latest = std::max(latest, record.op_time);
    return latest;
}

bool QoRChatLog::load(const Files& files) {
    clear();
    const auto bytes = files.read(g_DesignConfig.chat_log_filename);
    if (!bytes) return true;
    // Flags and lines of unequal number would break the shared index in keepOnly.
    if (decode(*bytes, log_) && log_.read_flags.size() == log_.msg.chat_logs.size()) return true;
    clear();
    devLog("Error loading chat log: {} is damaged", g_DesignConfig.chat_log_filename);
    return false;
}

bool QoRChatLog::save(const Files& files) const {
    return files.writeWhole(g_DesignConfig.chat_log_filename, encode(log_));
}

void QoRChatLog::remove(const Files& files) { files.remove(g_DesignConfig.chat_log_filename); }

constexpr const char *roleKey = "ChatLogRoleId", *clanKey = "ChatLogClanId";

bool holdsClanMemory(const Settings& settings, std::int64_t roleId, std::int64_t clanId) {
    // Reads the file anew, because another process may have changed it since `settings` was
    // loaded.
    const Settings now(settings.file());
    return now.getInteger(roleKey) == roleId && now.getInteger(clanKey) == clanId;
}

void claimClanMemory(const Files& files, Settings& settings, std::int64_t roleId, std::int64_t clanId) {
    const bool isSame = holdsClanMemory(settings, roleId, clanId);
    // Clan 0 deletes the file even when the settings already name this player without a clan.
    if (!isSame || !clanId) QoRChatLog::remove(files);
    if (isSame) return;
    ClanwarConfig wars(settings);
    wars.setClanWarStartTime(0);
    wars.setLatelyLogTime(0);
    settings.setInteger(roleKey, roleId);
    settings.setInteger(clanKey, clanId);
}
