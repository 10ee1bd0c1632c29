#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "messages/fight.h"
#include "messages/mail.h"

class Handlers;
class Player;

// The mailbox: letters with their attachments, and the logs of raids.

enum MailType { PLAYER_MAIL = 1, SYSTEM_MAIL };
enum AttachmentType { ATTACHED_ITEM = 1, ATTACHED_HERO };
enum BattleLogType { ATTACK_LOG = 1, DEFENCE_LOG };

struct ListedLog {
    p_battle_log log;
    // The time to show: that of the raid, but never later than the log's arrival. A replay is asked for with the log's
    // own.
    std::int64_t timestamp = 0;
};

// The lists are fetched once; after that, the server pushes new mails and the player's own attacks. The newest stands
// first.
struct Mailbox {
    std::vector<p_mail> mails;
    std::vector<ListedLog> attacks, defences;
};

// A system mail is unread until it is claimed.
struct Unread {
    int mails = 0, attacks = 0, defences = 0;
    int total() const { return mails + attacks + defences; }
};
Unread getNumUnread(const Player& player);

void clearUnread(Player& player);  // the mailbox was opened. Mails keep their marks until the next login.

void claimAttachments(Player& player, std::int64_t mailId);
void shareBattleLog(Player& player, BattleLogType type, std::int64_t logId, std::string words);  // in the clan's chat

void registerMailHandlers(Handlers& handlers, Player& player);
