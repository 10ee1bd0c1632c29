#pragma once

#include <cstdint>
#include <string>

#include "guild/clan_rules.h"
#include "messages/chat.h"
#include "messages/clan.h"

class Handlers;
class Player;

// What a player asks of clans. Only new settings show at once. All else changes when the server has agreed: the outcome
// comes as a line of the clan's chat, upon which the record is fetched anew.
void request_guild_baseinfo(Player& player, std::int64_t clanId);
void request_guild_resign(Player& player);
void dealWithMember(Player& player, ClanDeal deal, std::int64_t roleId, ClanJob newJob = NO_JOB);
void editClan(Player& player, const c2s_clan_modify_info& settings);
void request_guild_join(Player& player, std::int64_t clanId, std::string message = {});

struct AppliedToClan {};  // the application waits for an answer

void chat_msg_about_clan(Player& player, const s2c_chat_msg& line);  // for every line that the server pushes
void clanTick(Player& player);                                       // every second

void registerClanHandlers(Handlers& handlers, Player& player);
