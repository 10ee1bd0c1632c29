/*
 * Sends the player's requests for fights, replays, visits and scouting to the server and turns the
 * answers into scenes. An entry method sends its request and ties it to the root of the scene on
 * the screen; the handler registered for the answer opens or refills a scene only if the asking
 * one still wants it. Requests answered by s2c_fight_data or s2c_dungeon_fight must first pass
 * mayAskForFight. Messages for a card battle that come before its scene exists are kept in
 * waiting_ until sceneShown passes them on or drops them.
 */
#include "scene_entries.h"

#include <utility>

#include "common/constants_rules.h"
#include "common/constants_texts.h"
#include "common/direct_search.h"
#include "common/game_types.h"
#include "core/log.h"
#include "engine/node/node.h"
#include "game.h"
#include "game_manager.h"
#include "messages/cardpvp.h"
#include "messages/clan.h"
#include "messages/dungeon.h"
#include "messages/fight.h"
#include "messages/slave.h"
#include "net/net_mgr.h"
#include "net/requests.h"
#include "player/building/building_rules.h"
#include "player/card/arena.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expeditions.h"
#include "player/login_data.h"
#include "player/player.h"
#include "player/shields.h"
#include "player/social/conquest.h"
#include "player/social/friends.h"
#include "player/user_steps.h"
#include "resource_manager.h"
#include "scene/scenes.h"
#include "ui/common/dialogs.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/search/pages.h"

namespace {

// Types 1, 5, 6 and 7 may take over a battle scene that is already shown, through openOrRefill.
// Types 2, 3 and 4 get a new scene, through open.
bool replacesOpenBattle(int battleType) { return battleType == 1 || (battleType >= 5 && battleType <= 7); }

}  // namespace

// The handlers keep a bare this, so this object must still exist whenever one of them runs.
SceneEntries::SceneEntries(Game& game, GameManager& manager) : game_(game), manager_(manager) {
    Handlers& handlers = game.net->handlers;
    handlers.on<s2c_fight_data>([this](const auto& fight) { recvFightData(fight); });
    handlers.on<s2c_replay_fight_vedio>([this](const auto& replay) { recvBattleVedio(replay); });
    handlers.on<s2c_role_visit>([this](const auto& visit) { recv_watch_person(visit); });
    handlers.on<s2c_clan_war_scout>([this](const auto& scouted) { recv_watch_guild(scouted); });
    handlers.on<s2c_dungeon_fight>([this](const auto& fight) { recvQORFBBattle(fight); });
    handlers.on<s2c_card_pvp_battle>([this](const auto& battle) { recvPvpBattleData(battle); });
    handlers.on<s2c_dungeon_battle>([this](const auto& wave) { recv_card_battle_data(wave); });
    handlers.on<s2c_dungeon_chest>([this](const auto& chest) { recv_treasure_pos(chest); });
    handlers.on<s2c_dungeon_result>([this](const auto& result) { recv_battle_result(result); });
}

// The answer opens another scene only while the scene that asked is still shown.
template <class M>
void SceneEntries::waitFor(Request<M>& request) {
    // With no scene on the screen the request goes out without an owner and without a busy sign.
    if (SceneView* shown = manager_.currentScene())
        request.wantedBy(shown->root()).holds(game_.dialogs->busy.during(*shown->root()));
}

template <class M>
void SceneEntries::ask(M message) {
    auto request = game_.requests->request(std::move(message));
    waitFor(request);
}

// Only one request for a fight runs at a time: what a second one would replace, and cost, depends on the first answer.
template <class M>
void SceneEntries::askForFight(M message) {
    if (!mayAskForFight()) return;
    auto request = game_.requests->request(std::move(message));
    waitFor(request.template answeredBy<s2c_fight_data>());
}

bool SceneEntries::mayAskForFight() {
    // The check goes by the type of the answer, not of the question: a revenge that still waits
    // for its s2c_fight_data also holds back a search, a sparring or an expedition.
    const bool waits = game_.requests->isAwaited<s2c_fight_data>() || game_.requests->isAwaited<s2c_dungeon_fight>();
    if (waits) game_.tips->showTips(tipText::unanswered);
    return !waits;
}

template <class Answer>
bool SceneEntries::isWanted() const {
    // While the next scene is awaited an answer counts as unwanted, even if the scene that asked
    // is still on the screen: another entry has come first, and a second runScene would compete
    // with it.
    return game_.requests->isWanted<Answer>() && !manager_.awaitsScene();
}

template <class Data>
void SceneEntries::open(SceneKey<Data> scene, Data data) {
    game_.dialogs->dismisProgress();
    manager_.runScene(scene, std::move(data));
}

template <class Data>
void SceneEntries::openOrRefill(SceneKey<Data> scene, Data data) {
    game_.dialogs->dismisProgress();
    // A scene that is about to be replaced may still have the right type, but data filled into it
    // would vanish with it.
    const bool isShown = manager_.currentSceneType() == scene.type && !manager_.changingScene();
    Refills<Data>* shown = isShown ? manager_.sceneAs<Refills<Data>>() : nullptr;
    // A refill that returns false must leave the data intact, because the same object then goes to
    // the new scene.
    if (!shown || !shown->refill(data)) manager_.runScene(scene, std::move(data));
}

// With a running shield the first call only shows the question. The player's consent calls the
// method again with shieldMayGo set, so gold and id are checked after the answer, as they are
// then. The id is captured by copy because the popup outlives this call.
void SceneEntries::findMatch(const std::string& searchId, bool shieldMayGo) {
    Player& player = *game_.MyPlayer;
    if (shieldSecondsLeft(player) > 0 && !shieldMayGo)
        return game_.dialogs->showPopup({.title = DialogText::None, .text = popupText::attackEndsShield},
                                        [this, searchId] { findMatch(searchId, true); });
    if (maySearch(searchId)) search(playerIdOf(searchId), shieldMayGo);
}

void SceneEntries::findSlave(const std::string& searchId) {
    if (maySearch(searchId))
        askForFight(c2s_slave_search{game_.MyPlayer->of<Conquest>().slaveFindTimes++, playerIdOf(searchId)});
}

// An empty id stands for no particular opponent and passes; a typed one must translate to a player
// id other than 0. Gold equal to the cost is enough. If both checks fail, only the lack of gold is
// reported.
bool SceneEntries::maySearch(const std::string& searchId) {
    const Player& player = *game_.MyPlayer;
    const bool canPay = jq_config_search_cast[player.buildModel.townHallLevel()] <= player.gold;
    const bool namesSomebody = searchId.empty() || playerIdOf(searchId);
    if (!canPay)
        game_.dialogs->showMBox(popupText::noResource, popupText::noGold);
    else if (!namesSomebody)
        game_.dialogs->showMBox(popupText::hint, popupText::noSuchPlayerId);
    return canPay && namesSomebody;
}

void SceneEntries::search(std::int64_t id, bool withoutShield) {
    if (!mayAskForFight()) return;
    fightsForFriend_ = false;
    const auto scene = manager_.currentSceneType();
    const bool known = scene == ENUM_SCENE_TYPE::Village || scene == ENUM_SCENE_TYPE::Battle;
    // From a scene other than these two the typed id is not sent: a search for player 42 goes out
    // with search_id 0, and the step is recorded with the number of the scene. Only a search out
    // of a battle sends is_start as false.
    if (!known) game_.steps->pushUserStep(EnumUserStep::SearchElsewhere, std::to_string(static_cast<int>(scene)));
    auto request = game_.requests->request(
        c2s_role_find_match{.is_start = scene != ENUM_SCENE_TYPE::Battle, .search_id = known ? id : 0});
    if (withoutShield) {
        // The shield falls before the server has answered, so the request gets a way back. The old
        // time must be copied here, ahead of resetShieldTime below; in the other order the undo
        // would put back the time that was already reset.
        request.undo([shield = game_.MyPlayer->of<Shields>().shield_time](Player& player) {
            player.of<Shields>().shield_time = shield;
            changed(player, Topic::Account);
        });
        resetShieldTime(*game_.MyPlayer);
    }
    waitFor(request.answeredBy<s2c_fight_data>());
}

// Nobody is told when a friend has been freed by somebody else: his call for help leaves the list when the player
// answers it too late.
void SceneEntries::send_against_master(std::int64_t master, std::int64_t vassal) {
    if (!mayAskForFight()) return;
    // Set only after the check above, so a refused tap leaves the flag to the fight that is still
    // awaited. If the vassal is the player himself, it is his own revolt and the flag becomes
    // false.
    fightsForFriend_ = vassal != game_.MyPlayer->pId;
    auto request = game_.requests->request(c2s_slave_against{master, vassal});
    // Bound to the life of the game and not to the scene, since the list of calls belongs to the
    // player. Only these two errors drop the call; after another one it stays, and he can try
    // again.
    request.refused(game_.life, [=, this](int error) {
        if (error == ERROR_NOT_FOUND || error == ERROR_RIGHT) dropRescueCall(*game_.MyPlayer, vassal, master);
    });
    waitFor(request.answeredBy<s2c_fight_data>());
}

void SceneEntries::sparWith(std::int64_t friendId) {
    fightsForFriend_ = false;
    askForFight(c2s_friend_operation{friendId, FRIEND_SPAR});
}

void SceneEntries::revengePerson(std::int64_t enemy, std::int64_t battleLog) {
    askForFight(c2s_role_revenge{enemy, battleLog});
}

void SceneEntries::send_clan_war(std::int64_t enemy) { askForFight(c2s_clan_war_attack{enemy}); }

void SceneEntries::sendQORFBBattle(int expedition) {
    // The answer has its own type, so askForFight does not fit, but the same check applies: a
    // waiting search blocks an expedition and the other way round.
    if (!mayAskForFight()) return;
    auto request = game_.requests->request(c2s_dungeon_enter{expedition});
    waitFor(request.answeredBy<s2c_dungeon_fight>());
}

void SceneEntries::sendBattleVedio(std::int64_t log, std::int64_t time, bool demonstration) {
    ask(c2s_replay_fight_vedio{log, time, demonstration});
}

void SceneEntries::send_watch_person(std::int64_t player, const std::string& name) {
    ask(c2s_role_visit{player, name});
}

void SceneEntries::send_watch_guild(std::int64_t member, ScoutContext context) {
    // Kept for recv_watch_guild, which adds it to the data of the scene. After the move the
    // parameter is used up, so battle_id is read from the member.
    scouting_ = std::move(context);
    ask(c2s_clan_war_scout{member, scouting_.battle_id});
}

// Asks for an opponent, and then for the fight, unless the player has left the scene meanwhile. On a slow line he
// may tap again after the time limit: both taps mean the same fight, and spend one of the day's attempts.
void SceneEntries::playPvp() {
    SceneView* shown = manager_.currentScene();
    if (!shown) return;
    game_.requests->request(c2s_card_pvp_match{})
        .holds(game_.dialogs->busy.during(*shown->root()))
        .then(std::weak_ptr<const void>(shown->root()), [this](const auto&) {
            // With two taps, the first match answer sends the request for the battle; the second
            // finds that request pending, or the scene already changing, and sends nothing.
            const bool hasItsFight = game_.requests->isPending<c2s_card_pvp_battle>() || manager_.changingScene();
            if (!hasItsFight) ask(c2s_card_pvp_battle{});
        });
}

// If the player has left the scene that asked, the server closes the fight again: nothing was deployed, so it costs
// nothing.
void SceneEntries::recvFightData(const s2c_fight_data& fight) {
    if (!isWanted<s2c_fight_data>()) return game_.net->SendMsg(c2s_fight_result2{fight.key});
    if (game_.g_UIMgr) game_.g_UIMgr->closePage(search_ui.key);
    BattleData battle = battleOf(fight);
    // Has to run before the battle is moved into the scene below. A fight without an attacker
    // passes a null pointer.
    game_.ResManager->resStartBattle(battle.attacker ? &*battle.attacker : nullptr, battle.defender);
    // Types 0 or 8, for instance, have no scene. The progress sign is taken away here because open
    // and openOrRefill, which otherwise do it, are not reached.
    if (battle.battle_type < 1 || battle.battle_type > 7) {
        game_.dialogs->dismisProgress();
        return devLog("there is no battle of type {}", battle.battle_type);
    }
    if (replacesOpenBattle(battle.battle_type))
        openOrRefill(battle_scene, std::move(battle));
    else
        open(battle_scene, std::move(battle));
}

void SceneEntries::recvBattleVedio(const s2c_replay_fight_vedio& replay) {
    if (!isWanted<s2c_replay_fight_vedio>()) return;
    ReplayData data = replayOf(replay);
    game_.ResManager->resStartBattle(&data.attacker, data.defender);
    open(replay_scene, std::move(data));
}

void SceneEntries::recv_watch_person(const s2c_role_visit& visit) {
    if (!isWanted<s2c_role_visit>()) return;
    // The visited village gets a Player of its own, so the data of the visit does not mix with
    // that of the player. Its system time is set before the message is read into it.
    auto visited = std::make_shared<Player>(game_.host.clock, *game_.requests);
    setSystemTime(*visited, game_.MyPlayer->serverTick);
    recvWatchPlayerInfo(*visited, visit);
    open(visit_scene, std::move(visited));
}

void SceneEntries::recv_watch_guild(const s2c_clan_war_scout& scouted) {
    if (!isWanted<s2c_clan_war_scout>()) return;
    ScoutData data{.role_id = scouted.role_id, .buildings = {}, .heroes = scouted.hero_lst, .context = scouting_};
    // Hidden buildings are left out of the data altogether, so the scene cannot show them. The map
    // goes by index: of two buildings with the same index the later one stays.
    for (const auto& building : scouted.layout)
        if (!isHidden(building.type)) data.buildings[building.index] = x_cf_decode_p_building_info(building);
    openOrRefill(scouting_scene, std::move(data));
}

// Hands a message to the fight on the screen, unless an earlier fight has asked for it. A message that comes before the
// next scene is built waits for that scene.
template <class Message>
void SceneEntries::tellFight(ENUM_SCENE_TYPE type, const Message& message) {
    if (!game_.requests->isWanted<Message>()) return;
    // The closure owns a copy of the message, because it may run long after the handler has
    // returned and the reference has ended. The scene is looked up only when the closure runs, so
    // a waiting message reaches the new scene and not the old one.
    const auto tell = [this, message] {
        if (auto* fight = manager_.sceneAs<Receives<Message>>()) fight->receive(message);
    };
    // Asked before the type is compared: during a change the current scene is still the old one,
    // which may even have the same type. If no change is awaited and another type is shown, the
    // message is dropped.
    if (manager_.awaitsScene())
        waiting_.push_back(tell);
    else if (manager_.currentSceneType() == type)
        tell();
}

void SceneEntries::recvQORFBBattle(const s2c_dungeon_fight& fight) {
    if (!isWanted<s2c_dungeon_fight>()) return game_.net->SendMsg(c2s_dungeon_exit{fight.key});
    game_.ResManager->resStartBattle(fight);
    open(expedition_scene, fight);
}

void SceneEntries::recvPvpBattleData(const s2c_card_pvp_battle& battle) {
    // Booked ahead of the check, so the fight is entered for the player even if he has left and no
    // scene opens.
    bookArenaFight(*game_.MyPlayer, battle);
    if (isWanted<s2c_card_pvp_battle>()) open(card_arena_scene, battle);
}

void SceneEntries::recv_card_battle_data(const s2c_dungeon_battle& wave) {
    // The first wave of an attack that has just begun is stored with the attack instead of being
    // told to a scene. Once firstRecord is filled, later waves take the path below.
    if (auto& begun = game_.MyPlayer->of<CardDungeons>().begunAttack; begun && !begun->firstRecord) {
        begun->firstRecord = wave;
        return;
    }
    // Noted for recv_treasure_pos, which passes a chest on only if this wave was wanted.
    waveIsWanted_ = game_.requests->isWanted<s2c_dungeon_battle>();
    tellFight(ENUM_SCENE_TYPE::CardBattle, wave);
}

// The chest is hidden in the battle whose wave came just before it.
void SceneEntries::recv_treasure_pos(const s2c_dungeon_chest& chest) {
    if (waveIsWanted_) tellFight(ENUM_SCENE_TYPE::CardBattle, chest);
}

void SceneEntries::recv_battle_result(const s2c_dungeon_result& result) {
    // An awaited scene means different things here. In an expedition the player is on his way out,
    // so the state is asked for anew; otherwise it may be the card battle itself, still being
    // built, and tellFight keeps the result for it.
    const bool expedition = manager_.currentSceneType() == ENUM_SCENE_TYPE::Expedition;
    // The player leaves or has left before it came: only the server knows what he has conquered.
    if (!game_.requests->isWanted<s2c_dungeon_result>() || (expedition && manager_.awaitsScene()))
        return RequireDungeonInfo(*game_.MyPlayer);
    tellFight(expedition ? ENUM_SCENE_TYPE::Expedition : ENUM_SCENE_TYPE::CardBattle, result);
}

void SceneEntries::sceneShown(ENUM_SCENE_TYPE type) {
    // The list is emptied before anything runs, so a message queued meanwhile cannot disturb the
    // loop. If another scene than a card battle was shown, the old messages are dropped, since the
    // fight they belong to did not come.
    const auto waiting = std::exchange(waiting_, {});
    if (type == ENUM_SCENE_TYPE::CardBattle)
        for (const auto& tell : waiting) tell();
}
