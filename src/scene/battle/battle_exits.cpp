#include "scene/battle/battle_exits.h"

#include "common/constants_rules.h"
#include "common/text_ids.h"
#include "game.h"
#include "game_manager.h"
#include "messages/slave.h"
#include "net/requests.h"
#include "player/player.h"
#include "scene/scenes.h"
#include "ui/common/dialogs.h"

namespace {

void backToClanWar(Game& game) { game.Manager->runScene(clan_war_scene); }

void findNextVassal(Game& game, int targetsSeen) {
    const Player& player = *game.MyPlayer;
    if (jq_config_search_cast[player.buildModel.townHallLevel()] > player.gold)
        return game.dialogs->showMBox(popupText::noResource, popupText::noGold);
    game.requests->request(c2s_slave_search{.cnt = targetsSeen + 1})
        .answeredBy<s2c_fight_data>()
        .holds(game.dialogs->busy.during(*game.Manager->currentScene()->root()));
}

}  // namespace

void leaveBattle(Game& game, BATTLE_TYPE type) {
    if (type == BATTLE_TYPE::ClanWar)
        backToClanWar(game);
    else
        game.Manager->runScene(village_scene);
}

void findNextTarget(Game& game, BATTLE_TYPE type, int targetsSeen) {
    if (type == BATTLE_TYPE::Conquest)
        findNextVassal(game, targetsSeen);
    else
        game.Manager->entries.findMatch();
}
