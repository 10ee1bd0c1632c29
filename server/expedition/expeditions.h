#pragma once

#include "config/design_config.h"
#include "messages/dungeon.h"
#include "player/expedition/expedition_rules.h"
#include "server/session.h"

namespace server {

// account.of<Expeditions>(). A new account has a full bar of energy.
struct Expeditions : DungeonMgr {
    static constexpr const char* savedAs = "expeditions";
    Expeditions() { curEnergy = g_DesignConfig.max_energy_count; }
};

ExpeditionRules expeditionsOf(const Account& account);
void tellExpeditions(Session& session);  // all of it, for a client that has booked a guess of its own

ErrorCode errorOf(CAN_ENTER_DUNGEON refusal);

// Books a victory, and hands out its drops. The first one also brings its award, and the hero who waits there.
// The heroes who fought gain experience.
s2c_dungeon_result winExpedition(Session& session, int id, int stars, const std::vector<std::int64_t>& heroes);

}  // namespace server
