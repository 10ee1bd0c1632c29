#pragma once

#include "server/fight/fight.h"

// The lists of a player's attacks and defences in his mailbox. A log's id is that of its recording.
namespace server {

enum class LogKind { Attack = 1, Defence };  // as "log_type" counts
const p_battle_log* findBattleLog(World& world, std::int64_t roleId, LogKind kind, std::int64_t logId);  // null: none

// Gives both sides their log and tells the attacker. `avengedLog` is the defence log that this fight answers, or 0.
void writeBattleLogs(Session& attacker, const FightOutcome& outcome, int trophies, std::int64_t avengedLog);
void markBattleLogsRead(World& world, std::int64_t roleId);  // he has opened his mailbox

std::vector<p_troop_info> troopsOfLog(const FightOutcome& outcome);  // all that was deployed, as a log lists it

}  // namespace server
