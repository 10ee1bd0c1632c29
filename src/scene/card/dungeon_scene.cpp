/*
 * Connects a dungeon battle with the server, the windows and the buttons. Events of the playback
 * arrive in `follow`, which requests the next wave or ends one; the server's answers arrive in the
 * `receive` overloads and go to the playback or are kept for the result. The result may come
 * before or after the battle is done, so `resultData` and `wantsResult_` wait for each other.
 * `frameShown` derives the visible buttons from the phase on every frame, and `isStuck_` opens the
 * way out when an answer fails to come.
 */
#include "scene/card/dungeon_scene.h"

#include <algorithm>

#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "game.h"
#include "game_manager.h"
#include "guideline/guide_line.h"
#include "net/requests.h"
#include "player/card/card_dungeons.h"
#include "player/player.h"
#include "player/reward/arrivals.h"
#include "scene/card/card_scenes.h"
#include "scene/scenes.h"
#include "sound/sound_manager.h"
#include "ui/common/dialogs.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/pages.h"
#include "ui/hud/hud.h"

namespace {

using Phase = CardPlayback::Phase;

constexpr double treasureNewsSeconds = 1.5;

}  // namespace

// The lambda looks the row up again because the base is built before `dungeon_` is.
DungeonScene::DungeonScene(Game& theGame, const CardBattleData& data)
    : CardBattleView(
          theGame, dungeonRowOf(data.dungeonId),
          [&](CardField field) { return CardPlayback(std::move(field), dungeonRowOf(data.dungeonId), data.cards); }),
      dungeon_(dungeonRowOf(data.dungeonId)),
      server_(theGame) {
    hud_init(game).attachWindows(*root_);
    wireButtons();
    map_.tapped = [this](MapPoint cell) { playback_.steerTo(cell); };
    listening_ = game.MyPlayer->events.connect([this](const Event& event) {
        // May come at any time; the playback takes it only between waves or after the boss has
        // won.
        on<CardsRearranged>(event, [this](const CardsRearranged& now) { playback_.changeFormation(now.cards); });
    });
    if (isWorldBoss(dungeon_))
        awaitServer();  // the boss's battle has been entered already, and its record follows by itself
    else
        sendBattleData(c2s_dungeon_enter{.dungeon_id = dungeon_.id, .with_cards = true});
}

// Sent however the scene ends, so no button has to do it.
DungeonScene::~DungeonScene() { game.requests->request(c2s_dungeon_exit{}); }

void DungeonScene::wireButtons() {
    // The buttons don't check the phase themselves: `frameShown` hides those that don't fit, and
    // the playback ignores a call at the wrong time.
    panel_.attack.onTap = [this] { playback_.nextWave(); };
    panel_.formation.onTap = [this] { game.g_UIMgr->openPage(dungeon_formation_change_ui, {dungeon_.id}); };
    panel_.waiver.onTap = [this] { giveup(); };
    panel_.exit.onTap = [this] { closeResultPanel(game); };
    game.g_GuideLine->setKeyNode("FBLaunchNextRound", targetOf(panel_.attack));
    game.g_GuideLine->setKeyNode("FBExit", targetOf(panel_.exit));
}

template <class Request>
void DungeonScene::sendBattleData(Request request) {
    // Comes first, so that the room is noted and the time limit runs before an answer can arrive.
    awaitServer();
    auto wave = game.requests->request(std::move(request));
    wave.template answeredBy<s2c_dungeon_battle>().wantedBy(life_).refused(life_, refused());
}

std::function<void(int)> DungeonScene::refused() {
    return [this](int errorCode) { server_.refuse(errorCode); };
}

// Starts a new wait. If no record ends it within the time limit, the exit button appears. The room
// noted here is what the rewards are measured against when the result comes.
void DungeonScene::awaitServer() {
    isStuck_ = false;
    roomBeforeWave_ = roomIn(*game.MyPlayer);
    patience_ = game.timers.after(Requests::timeLimit, [this] { isStuck_ = true; });
}

void DungeonScene::receive(const s2c_dungeon_battle& record) {
    // Has to be asked before `recvBattleData`, which clears the flag. A record that nobody awaits
    // leaves the time limit running, and the playback drops it.
    if (playback_.awaitsRecord()) {
        patience_ = {};
        isStuck_ = false;
    }
    playback_.recvBattleData(record);
}

void DungeonScene::receive(const s2c_dungeon_chest& chest) {
    const MapPoint cell{chest.pos.pos_x, chest.pos.pos_y};
    // The same limit as in `hideTreasure`, so the code and the place are taken together or not at
    // all.
    if (!onGrid(cell) || playback_.phase() >= Phase::Search) return;
    // The code is the sum of the coordinates: the cell 12, 7 gives 19. It goes back to the server
    // when the chest is opened.
    chestCode_ = cell.x + cell.y;
    playback_.hideTreasure(map_.view().footOf(cell));
}

// What found no room is told at once, even if the battle still runs; the window waits until the
// battle wants it.
void DungeonScene::receive(const s2c_dungeon_result& result) {
    resultData = result;
    tellLoss(*game.MyPlayer, takeIn(roomBeforeWave_, resultData->money, resultData->item));
    if (wantsResult_) showVictory();
}

// The world boss has a request of its own for the next wave.
void DungeonScene::follow(const CardEvent& event) {
    if (const auto* ended = std::get_if<WaveEnded>(&event)) endWave(ended->outcome);
    if (std::holds_alternative<ChestOpened>(event)) send_treasure_result();
    if (!std::holds_alternative<WaveWanted>(event)) return;
    if (isWorldBoss(dungeon_))
        sendBattleData(c2s_dungeon_world_next{});
    else
        sendBattleData(c2s_dungeon_next{});
}

// Only Won needs nothing more, since the playback rests by itself. After MayRevive the battle can
// still go on, so the music of defeat isn't played.
void DungeonScene::endWave(WaveEnded::Outcome outcome) {
    switch (outcome) {
        case WaveEnded::Won: return game.tips->showTips("开始下一关卡");
        case WaveEnded::Victory:
            game.tips->showTips("胜利");
            game.Manager->playGameMusic(ENUM_SCENE_TYPE::CardBattle, victoryMusic);
            return initTreasure();
        case WaveEnded::Defeat:
            game.tips->showTips("失败");
            game.Manager->playGameMusic(ENUM_SCENE_TYPE::CardBattle, defeatMusic);
            return openWindow(dungeon_ret_failed_ui.with({dungeon_.id}));
        case WaveEnded::MayRevive:
            game.tips->showTips("失败");
            return openWindow(world_boss_recover_ui.with({dungeon_.id}));
    }
}

void DungeonScene::initTreasure() {
    map_.removeFog();
    // By now the playback is in Search if there is a chest and in Over if not, so without one the
    // result is due.
    if (!playback_.treasure()) return showResultePanel();
    panel_.announce(CardBattlePanel::Treasure, treasureNewsSeconds);
    chest_.emplace(map_, *root_, *playback_.treasure());
}

// The playback sends no event for this, so the chest and the result are dealt with here.
void DungeonScene::giveup() {
    if (playback_.phase() != Phase::Search) return;
    playback_.giveUp();
    chest_.reset();
    showResultePanel();
}

void DungeonScene::send_treasure_result() {
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    // Goes out before the result is asked for.
    game.requests->request(c2s_dungeon_chest_result{chestCode_});
    showResultePanel();
}

void DungeonScene::showResultePanel() {
    // Set before the request, so that `receive` shows the result as soon as it comes.
    wantsResult_ = true;
    if (resultData) return showVictory();
    // Runs when the request is late and again when it is done. If the result has been shown by
    // then, `wantsResult_` is false and the player isn't taken for stuck.
    const auto giveWay = [this] { isStuck_ = wantsResult_; };
    game.requests->request(c2s_dungeon_result{})
        .wantedBy(life_)
        .holds(game.dialogs->busy.during(*root_))
        .refused(life_, refused())
        .overdue(life_, giveWay)
        .finally(life_, giveWay);
}

// Needs `resultData`, which both callers have made sure of. Clearing `wantsResult_` keeps a second
// result from opening the window again.
void DungeonScene::showVictory() {
    wantsResult_ = false;
    isStuck_ = false;
    server_.decide();
    recvDungeonResult(*game.MyPlayer, *resultData);
    openWindow(dungeon_ret_succeed_ui.with(*resultData));
}

void DungeonScene::openWindow(const Opening& window) {
    // A window that isn't registered is left out. No page is then on top, and `frameShown` offers
    // the exit instead.
    if (game.g_UIMgr->find(window.key)) game.g_UIMgr->openPage(window);
}

// Whenever the battle stands still and no window leads on, the player may leave.
void DungeonScene::frameShown() {
    if (server_.endsNow()) {
        game.g_UIMgr->closeAll();
        closeResultPanel(game);
    }
    const Phase phase = playback_.phase();
    const bool rests = phase == Phase::Resting && !playback_.autoBattle;
    // Over doesn't count as an end while the result is awaited; until then only `isStuck_` brings
    // up the exit.
    const bool hasEnded = (phase == Phase::Over && !wantsResult_) || phase == Phase::Fallen;
    const bool isAlone = game.g_UIMgr->topPage().empty() && !game.Manager->changingScene();
    panel_.attack.setVisible(rests);
    panel_.formation.setVisible(rests);
    panel_.exit.setVisible(rests || isStuck_ || (hasEnded && isAlone));
    panel_.showSearch(phase == Phase::Search);
    panel_.showAutomatic(phase < Phase::Fallen);
    // Before the first record the wave is 0 and is shown as 1.
    panel_.showPlace(dungeon_.name, std::max(playback_.wave(), 1), static_cast<int>(playback_.waves().size()));
    if (!chest_) return;
    // Every phase that can follow the search opens the chest; giving up has removed it already.
    if (phase != Phase::Search) chest_->open();
    chest_->point();
}

// Answers only during the search, when `treasure` is sure to hold a place.
std::optional<Target> DungeonScene::targetNamed(const std::string& name) {
    if (name != "chest" || playback_.phase() != Phase::Search) return std::nullopt;
    const Vec2 chest = map_.view().buildLayer().toWorld(*playback_.treasure());
    constexpr float margin = 140;  // clear of the buttons
    // A chest outside the view is replaced by the nearest point within the margin: an x of -300
    // becomes 140. Pressing then steers the cards towards the chest and not straight to it.
    const Vec2 near{std::clamp(chest.x, margin, designSize.width - margin),
                    std::clamp(chest.y, margin, designSize.height - margin)};
    const auto steer = [this, near] {
        playback_.steerTo(map_.view().pathCellAt(near));
        return true;
    };
    return Target{.box = [near] { return Rect{near, {1, 1}}; }, .press = steer};
}
