#pragma once

#include <cstddef>
#include <cstdint>
#include <functional>

#include "messages/local.h"

class Files;
class Settings;

// The clan's chat as the device keeps it, so that the server is asked only for what is newer. The file is one
// s2c_local_chat_msg and nothing else.
class QoRChatLog {
public:
    void clear() { log_ = {}; }
    void addChatItem(s2c_chat_msg record, int unread);
    void dropApplicationsOf(std::int64_t applicant);
    void dropOldest(std::size_t mostOfAKind);
    bool holds(const s2c_chat_msg& record) const;
    int getUnread() const;
    std::int64_t getLatestTime() const;  // 0 for an empty one
    const s2c_local_chat_msg& getLog() const { return log_; }

    bool load(const Files& files);  // false for a damaged file; like a missing one, it leaves the log empty
    bool save(const Files& files) const;
    static void remove(const Files& files);

private:
    void keepOnly(const std::function<bool(const s2c_chat_msg&)>& isWanted);

    s2c_local_chat_msg log_;
};

// The device keeps the clan's chat, and the times of its wars, for one player in one clan. A claim by another player or
// clan deletes them, and so does a claim for no clan (0).
void claimClanMemory(const Files& files, Settings& settings, std::int64_t roleId, std::int64_t clanId);
// False once another running game on this device has claimed them: saving now would hand this clan's chat to that
// player.
bool holdsClanMemory(const Settings& settings, std::int64_t roleId, std::int64_t clanId);
