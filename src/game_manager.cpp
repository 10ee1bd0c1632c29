/*
 * Leads from one scene to the next and connects the player's data with tips, sounds and guide. A
 * request from runScene() ends in want(); timers and the mist's callbacks then carry it on: the
 * mist rolls in, an empty scene replaces the old one, the wanted scene is built and the mist
 * lifts. change_ tells how far this has come, wanted_ holds the latest request. initPlayer() has
 * to run before recvPlayerInfo(), which uses the player made there.
 */
#include "game_manager.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/constants_texts.h"
#include "common/text_ids.h"
#include "config/tables.h"
#include "core/log.h"
#include "engine/node/node.h"
#include "engine/node/stage.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "guild/war/war_messages.h"
#include "item/gained_items.h"
#include "login/login_road.h"
#include "messages/account.h"
#include "messages/role.h"
#include "net/net_mgr.h"
#include "net/requests.h"
#include "player/login_data.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "player/social/chat.h"
#include "player/social/device_memory.h"
#include "player/social/friend_history.h"
#include "player/social/friends.h"
#include "player/user_steps.h"
#include "resource_manager.h"
#include "scene/village/village_commands.h"
#include "scene_list.h"
#include "sound/sound_manager.h"
#include "ui/common/tips.h"
#include "ui/dungeon/dungeon_ways.h"

namespace {

// Counted from the closed mist: the old scene goes at 0.5 s, the new one is built at 1.0 s and the
// mist begins to lift at 1.5 s, loading time aside.
constexpr double kEmptySeconds = 0.5;  // between two steps of a change
constexpr int kChangingScene = 1234;   // tag of the empty scene in between

std::shared_ptr<Node> getEmptyScene() {
    auto scene = makeLayer();
    scene->tag = kChangingScene;
    return scene;
}

// In other scenes the band would cover names, lives and buttons. What comes meanwhile waits.
bool hasBroadcasts(ENUM_SCENE_TYPE type) {
    // Relies on the order of ENUM_SCENE_TYPE: a new type placed before ClanWarScouting gets the
    // band too.
    return type <= ENUM_SCENE_TYPE::ClanWarScouting || type == ENUM_SCENE_TYPE::Expedition;
}

void tellSocialNews(Tips& tips, const Event& event) {
    on<AddresseeIsAway>(event, [&](const auto& who) { tips.showTips("玩家" + who.name + "不在线"); });
    on<FriendAdded>(event, [&](const auto& who) { tips.showTips("成功将 " + who.name + " 添加为好友!"); });
    on<FriendGotEnergy>(event, [&](const auto& who) {
        tips.showTips(fmt::format("{} {} {}", jq_tipsTest(tipText::energyGivenStart), who.name,
                                  jq_tipsTest(tipText::energyGivenEnd)));
    });
    on<FriendGaveEnergy>(event, [&](const auto& who) { tips.showTips("收到好友 " + who.name + " 赠送的体力!"); });
}

}  // namespace

GameManager::GameManager(Game& game)
    : entries(game, *this), game_(game), reports_(game), mist_(game.host.stage, game.host.pictures) {
    registerScenes(*this);
    Handlers& handlers = game.net->handlers;
    handlers.on<s2c_role_info>([this](const auto& info) { recvPlayerInfo(info); });
    handlers.on<s2c_role_new_guilde>([this](const auto& reply) { recvRoleGuideStep(reply); });
    handlers.on<s2c_guide_info>([this](const auto& reply) { receiveOptionalGuildData(reply); });
}

GameManager::~GameManager() {
    // The player still exists here, as Game resets its Manager before its other members go.
    if (game_.MyPlayer) saveMemoryChat(*game_.MyPlayer);
}

// Outside a visit the own player is meant. Before initPlayer() there is neither, so this must not
// be called yet.
Player& GameManager::getCurrentPlayer() { return currentPlayer ? *currentPlayer : *game_.MyPlayer; }

void GameManager::initPlayer(const s2c_account_login& reply) {
    game_.MyPlayer = std::make_unique<Player>(game_.host.clock, *game_.requests);
    setSystemTime(*game_.MyPlayer, reply.tick);
    // The player gets mere pointers, so the host's files and settings must outlive it.
    game_.MyPlayer->of<DeviceMemory>() = {&game_.host.files, &game_.host.settings};
    registerPlayerHandlers(game_.net->handlers, *game_.MyPlayer);
    listening_ += rememberWarTimes(*game_.MyPlayer, game_.host.settings);
    listening_ += game_.MyPlayer->events.connect([this](const Event& event) {
        on<Notice>(event, [this](const Notice& notice) { game_.tips->showTips(notice.tipId); });
        on<Spilled>(event, [this](const Spilled& spilled) { game_.tips->showTips(wordsOfLoss(spilled.lost)); });
        tellSocialNews(*game_.tips, event);
        tellDungeonNews(game_, event);
        on<Gained>(event, [this](const Gained& gained) { game_.gain_item_ui->openWindow(gained.goods); });
        on<Broadcast>(event, [this](const Broadcast& news) { game_.tips->ticker.sys_msg_pushData(news); });
    });
}

void GameManager::recvPlayerInfo(const s2c_role_info& info) {
    Player& player = *game_.MyPlayer;
    ::recvPlayerInfo(player, info);
    reports_.accountCame(info);
    listening_ +=
        game_.host.stage.enteredBackground.connect([this] { game_.steps->pushUserStep(EnumUserStep::Background); });
    listening_ +=
        game_.host.stage.leftBackground.connect([this] { game_.steps->pushUserStep(EnumUserStep::Foreground); });
    // Builds the village at once, so it is already the current scene when the login road and the
    // guide go on below.
    backHome();
    game_.steps->pushUserStep(EnumUserStep::Entered);
    game_.road->arrived();
    game_.g_GuideLine->run();
}

void GameManager::gameTick() {
    if (game_.MyPlayer) playerTick(*game_.MyPlayer);
    if (currentPlayer) playerTick(*currentPlayer);
}

void GameManager::want(Wanted wanted) {
    endSelection(game_);
    wanted_ = std::move(wanted);
    // A change under way finds the new request by itself, in buildWanted() or in cleared(); a
    // second start would roll the mist in again.
    if (change_ == Change::None) runTransitionScene();
}

void GameManager::runTransitionScene() {
    change_ = Change::Covering;
    mist_.rollIn([this] { next_ = game_.timers.after(kEmptySeconds, [this] { releaseScene(); }); });
}

void GameManager::releaseScene() {
    change_ = Change::Covered;
    loadPictures(wanted_->type);  // early, so that decoding goes on while the screen is covered
    game_.host.stage.runScene(getEmptyScene());
    // The old view goes only now, after the stage has left its root for the empty scene.
    shown_ = {};
    next_ = game_.timers.after(kEmptySeconds, [this] { buildWanted(); });
}

void GameManager::loadPictures(ENUM_SCENE_TYPE next) {
    using enum ENUM_SCENE_TYPE;
    if (next == Village || next == Layouts)
        game_.ResManager->resEndBattle(*game_.MyPlayer);
    else
        game_.ResManager->makeRoom(next == Battle || next == Replay || next == Expedition);
}

void GameManager::buildWanted() {
    change_ = Change::Clearing;
    // wanted_ is emptied before build() runs, and change_ is already Clearing. A request made by
    // the new scene while it is being built is therefore neither lost nor started too early: it
    // waits for cleared().
    build(*std::exchange(wanted_, {}));
    next_ = game_.timers.after(kEmptySeconds, [this] { mist_.lift([this] { cleared(); }); });
}

void GameManager::cleared() {
    change_ = Change::None;
    if (wanted_) runTransitionScene();
}

void GameManager::backHome() { build({ENUM_SCENE_TYPE::Village, NoSceneData{}}); }

void GameManager::build(Wanted wanted) {
    // Needed again although releaseScene() did it: the request may have changed since, and
    // backHome() doesn't pass through there.
    loadPictures(wanted.type);
    // The pointer form of any_cast gives null for other data instead of throwing. Data that is a
    // shared_ptr<Player> marks a visit, and currentPlayer is set before the factory runs, so that
    // getCurrentPlayer() already names the host of the visit.
    const auto* visited = std::any_cast<std::shared_ptr<Player>>(&wanted.data);
    currentPlayer = visited ? *visited : nullptr;
    // at() throws for a scene that wasn't registered, and the factory throws when the data has
    // another type than its SceneKey promised.
    show(wanted.type, factories_.at(wanted.type)(game_, wanted.data));
}

void GameManager::show(ENUM_SCENE_TYPE type, std::unique_ptr<SceneView> view) {
    game_.host.stage.runScene(view->root());
    shown_ = {type, std::move(view)};
    // view has been moved from, so the root is taken from shown_. Scenes without the band pass
    // null.
    game_.tips->ticker.sys_msg_reset_parent(hasBroadcasts(type) ? shown_.view->root().get() : nullptr);
    game_.tips->resetAllTips();
    playGameMusic(type);
    entries.sceneShown(type);
}

void GameManager::playGameMusic(ENUM_SCENE_TYPE type, int variant) {
    const SoundSceneRow* row = g_CSVHashConfig.soundscene.find(static_cast<int>(type));
    if (!row) return game_.sounds->stopBackgroundMusic();
    const int music[] = {row->bgid1, row->bgid2, row->bgid3, row->bgid4};
    // victoryMusic is 3 and picks bgid4. A variant outside 0 to 3 leaves the present music
    // playing, while a scene without a row stops it above.
    if (variant >= 0 && variant < 4) game_.sounds->playBackgroundMusic(music[variant]);
}

void GameManager::sendRoleGuideStep(int step) { game_.net->SendMsg(c2s_role_new_guilde{{step}}); }

void GameManager::recvRoleGuideStep(const s2c_role_new_guilde& reply) {
    int& step = game_.g_GuideLine->step;
    // At step 6 an answer of 4 changes nothing, but an empty one sets the step to 1.
    step = reply.step.empty() ? 1 : std::max(step, reply.step.front());  // an answer may be older than the last commit
}

void GameManager::sendRoleOptionalGuildStep(int key, int value, bool finished) {
    game_.net->SendMsg(c2s_finish_new_guide{p_guide_step{key, value, finished}});
}

void GameManager::receiveOptionalGuildData(const s2c_guide_info& reply) {
    // Writes the keys of the reply and leaves the progress under other keys as it is.
    for (const auto& [key, value, finished] : reply.steps) {
        GuideProgress& progress = game_.g_GuideLine->g_GuildLineStep[key];
        progress.step = value;
        progress.isFinish = finished;
    }
}
