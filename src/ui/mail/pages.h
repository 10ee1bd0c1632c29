#pragma once

#include <cstdint>

#include "player/social/mail.h"
#include "ui/common/page.h"

class WindowRegistry;

// The mailbox with its battle logs, and what its windows are opened with.

// `Unread` is the first page with something new on it; without news, the one that was shown last.
enum class MailPage { Unread, Mails, Attacks, Defences };

struct SharedLog {
    BattleLogType type = ATTACK_LOG;
    std::int64_t logId = 0;
};

inline constexpr Page<MailPage> message_ui{"message_ui"};  // mail and battle logs
inline constexpr Page<SharedLog> share_log_ui{"share_log_ui", Lies::Above};

void registerMailWindows(WindowRegistry& windows);
