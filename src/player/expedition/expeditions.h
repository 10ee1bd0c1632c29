#pragma once

#include <cstdint>
#include <functional>

#include "messages/dungeon.h"
#include "player/expedition/expedition_rules.h"

class Handlers;
class Player;

// The client's side of the expeditions. The record is `player.of<DungeonMgr>()`; a change raises Topic::Expeditions.

ExpeditionRules expeditions(const Player& player);
int newsOfExpeditions(const Player& player);  // fights that the energy pays, and elite entries left

void addCurEnergy(Player& player, int amount);               // not held to the maximum
void addEnterExpedition(Player& player, int id, int stars);  // right after the fight's result was sent
void EnterDungeonSucceed(Player& player, int id, int times, RunKind kind);
void expeditionTick(Player& player);

void RequireDungeonInfo(Player& player);
// Both do nothing while the same request is unanswered.
void RequireDungeonTrust(
    Player& player, int id, int count, TrustType type,
    std::function<void(const s2c_dungeon_trust&)> swept = [](const auto&) {});
void RequireDungeonShopEnergy(Player& player, std::function<void()> bought = [] {});

// A garrisoned hero as he was when the sweep was asked for.
struct TrustHeroInfo {
    std::int64_t id = 0;
    int type_id = 0;
    int nextExp = 0, curExp = 0;  // what his level asks for, and how much of it he had
};
const TrustHeroInfo* getTrustHeroInfo(const Player& player, std::int64_t hero);

// An event, after the reply has been booked.
struct ChestTaken {
    int chapterId = 0;
};

void registerExpeditionHandlers(Handlers& handlers, Player& player);
