#include "scene/battle/battle_exits.h"

#include "game.h"
#include "game_manager.h"
#include "scene/scenes.h"
#include "ui/clan_war/war_ways.h"

void leaveBattle(Game& game, BATTLE_TYPE type) {
    if (type == BATTLE_TYPE::ClanWar)
        backToClanWar(game);
    else
        game.Manager->runScene(village_scene);
}

void findNextTarget(Game& game, BATTLE_TYPE type) {
    if (type == BATTLE_TYPE::Conquest)
        game.Manager->entries.findSlave();
    else
        game.Manager->entries.findMatch();
}
