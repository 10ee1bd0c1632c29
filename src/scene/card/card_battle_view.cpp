/*
 * Drives a card battle frame by frame. Frame time is saved up in unspent_ and spent in whole
 * playback steps, and the events of each step go to the figures, then the panel, then the
 * subclass's follow(). Camera, fog, pace and life bars are set afterwards from the state that the
 * playback has reached. The player's choices live in CardBattleSettings, outside the view, and are
 * read again in each frame.
 */
#include "scene/card/card_battle_view.h"

#include <algorithm>

#include "config/tables.h"
#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "game.h"
#include "game_manager.h"
#include "player/player.h"
#include "sound/sound_manager.h"

namespace {

using Phase = CardPlayback::Phase;

constexpr int fastestStep = 3;
constexpr double longestFrame = 1.5;  // time that a sleeping device has missed isn't made up for
constexpr double cameraPace = 6;      // the camera covers this many times its remaining way in a second

std::vector<BloodBar> barsOf(const CardPlayback::Team& team) {
    std::vector<BloodBar> bars;
    for (const CardSoldierBase& figure : team)
        if (figure.hasBar) bars.push_back({figure.serial, figure.sId, figure.life, figure.allLife});
    return bars;
}

}  // namespace

DungeonRow dungeonRowOf(int dungeonId) {
    if (const DungeonRow* row = g_CSVHashConfig.dungeon.find(dungeonId)) return *row;
    DungeonRow bare;
    bare.id = dungeonId;
    return bare;
}

// The order of the members matters: makePlayback needs the field of a finished map_, and figures_
// is built on the map's layer and keeps a reference to playback_.
CardBattleView::CardBattleView(Game& theGame, const DungeonRow& dungeon,
                               const std::function<CardPlayback(CardField)>& makePlayback)
    : game(theGame),
      root_(makeLayer()),
      map_(game.host, dungeon, *root_),
      playback_(makePlayback(map_.field())),
      figures_(map_.art(), map_.view().buildLayer(), *game.sounds, playback_),
      panel_(game, *root_) {
    CardBattleSettings& settings = game.MyPlayer->of<CardBattleSettings>();
    panel_.automatic.setChecked(settings.autoBattle);
    panel_.automatic.onChange = [&settings](bool checked) { settings.autoBattle = checked; };
    panel_.speed.onTap = [&settings] { settings.speedBattle = settings.speedBattle % fastestStep + 1; };
    for (int wave = 1; wave <= std::ssize(playback_.waves()); ++wave) map_.markWave(playback_.field(), wave);
    figures_.show(1);
    root_->eachFrame([this](double seconds) { battleViewTick(seconds); }, "tick");
}

CardBattleView::~CardBattleView() {
    root_->stop("tick");
    game.host.stage.setSpeed(0);
}

void CardBattleView::battleViewTick(double seconds) {
    playback_.autoBattle = game.MyPlayer->of<CardBattleSettings>().autoBattle;
    if (!game.Manager->changingScene()) unspent_ += std::min(seconds, longestFrame);  // nothing happens in the mist
    figures_.show(1);  // makes the figures of a new formation before they act
    for (; unspent_ >= cardStep; unspent_ -= cardStep) {
        playback_.step();
        // Events are handed on after each step and not after the loop, so that they meet the
        // playback in the state that belongs to them.
        handOnEvents();
    }
    figures_.show(static_cast<float>(unspent_ / cardStep));
    followFirstCard(seconds);
    revealFog();
    showPace();
    if (playback_.phase() == Phase::Rounds || playback_.phase() == Phase::Ending)
        panel_.showFight(std::max(playback_.round(), 1), barsOf(playback_.own()), barsOf(playback_.opposing()));
    else
        panel_.hideFight();
    frameShown();
}

void CardBattleView::handOnEvents() {
    for (const CardEvent& event : playback_.takeEvents()) {
        figures_.follow(event);
        if (std::holds_alternative<WaveAnnounced>(event)) {
            panel_.announce(CardBattlePanel::Start, CardPlayback::announcementSeconds);
            game.sounds->PlayEffect_Game(FightSound::Begin);
        }
        follow(event);
    }
}

// In the first frame lookedAt_ is empty, so the camera starts at its goal instead of gliding
// there. A frame of 0.05 seconds covers 0.3 of the remaining way; from a sixth of a second on, the
// cap of 1 keeps it from overshooting.
void CardBattleView::followFirstCard(double seconds) {
    const Vec2 goal = playback_.own().empty() ? playback_.getTX_pos(0) : playback_.own().front().position;
    const Vec2 from = lookedAt_.value_or(goal);
    lookedAt_ = from + (goal - from) * static_cast<float>(std::min(1.0, seconds * cameraPace));
    map_.view().lookAt(*lookedAt_);
}

void CardBattleView::revealFog() {
    for (const CardSoldierBase& hero : playback_.own()) map_.revealAround(hero.position);
    // The heroes light their own way in each phase, but the places of the monsters are uncovered
    // only while their wave is announced.
    if (playback_.phase() != Phase::Announcing) return;
    for (const MapPoint slot : playback_.field().wave(playback_.wave()).opposing.slots)
        map_.revealAround(playback_.field().pointOf(slot));
}

// The whole stage runs faster, so that figures and effects keep up; but not while the player has something to decide.
void CardBattleView::showPace() {
    const int step = game.MyPlayer->of<CardBattleSettings>().speedBattle;
    const Phase phase = playback_.phase();
    const bool rests = phase == Phase::Resting && !playback_.autoBattle;
    // Relies on the order of the enum: the phases declared before Fallen count as fight.
    const bool isFought = phase < Phase::Fallen;
    game.host.stage.setSpeed(isFought && !rests && !game.Manager->changingScene() ? step : 0);
    panel_.showPace(isFought, step);
}
