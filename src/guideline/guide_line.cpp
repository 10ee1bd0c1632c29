/*
 * Plays the lists of a guide one after another, on a timer. `start` picks the guide and sets
 * `poll` going; each poll drives `action_`, or goes to `awaitRest` while `suspension_` is set. A
 * finished list leads to `playList`, which looks the step up again: a list that committed itself
 * has raised it, so the next one plays, and otherwise the same one plays once more. Running out of
 * lists leads to `end`, which takes down what `start` set up.
 */
#include "guideline/guide_line.h"

#include <algorithm>

#include "core/log.h"
#include "engine/node/stage.h"
#include "game.h"
#include "game_manager.h"
#include "guideline/action_player.h"
#include "guideline/battle_finger.h"
#include "guideline/scene_checks.h"
#include "player/player.h"

namespace {

// Seconds of rest before a list is offered again. They grow with each release, so that a player whom the guide can't
// help gets the time to help himself.
constexpr double restEachRelease = 3, longestRest = 30, restAfterObstacle = 1;
constexpr double obstacleOverWindows = 5;  // seconds; after them an obstacle is named only in the village

}  // namespace

GuideLine::GuideLine(Game& game) : game_(game), finger_(std::make_unique<BattleFinger>(game)) {}

GuideLine::~GuideLine() = default;

void GuideLine::run() {
    showName(false);
    if (step >= 1) start(EnumGuildType::beginner);
}

void GuideLine::runAsNextStep(StepList list) {
    std::vector<StepList>& row = g_GuideLineData1[EnumGuildType::beginner];
    // With `step` at 3, two entries stay ahead and the list becomes the third, the one that
    // `listNow` looks up. Whatever followed is cut off, so the guide ends once this list has
    // committed.
    row.resize(static_cast<std::size_t>(std::max(step - 1, 0)));
    row.push_back(std::move(list));
    start(EnumGuildType::beginner);
}

void GuideLine::runOptional(EnumGuildType type) {
    if (IsFinish(type)) return;
    // Set before `start`, which calls `end` at once when the row holds no list for the step; `end`
    // then saves this type as finished.
    currentGuildType = type;
    start(type);
}

// The first list begins at the first poll, when the answers that follow a login have come.
void GuideLine::start(EnumGuildType type) {
    // `merge` leaves a row that exists untouched, so the one made by `runAsNextStep` survives.
    g_GuideLineData1.merge(guideRows());
    running_ = type;
    // No list has step 0, so `playList` takes the first one for new and clears what an earlier run
    // left behind.
    playedStep_ = 0;
    suspension_.reset();
    if (!listNow()) return end();
    action_ = std::make_unique<GuideLineAction>(game_);
    action_->holdTouches();
    polling_ = game_.timers.every(GuideLineAction::pollSeconds, [this] { poll(); });
}

int GuideLine::stepNow() { return running_ == EnumGuildType::beginner ? step : GetGuildStep(running_); }

// Null when the step lies outside the row: with three lists, steps 1 to 3 find one and step 4 ends
// the guide. `running_` must be set, as it is dereferenced.
const StepList* GuideLine::listNow() {
    const std::vector<StepList>& row = g_GuideLineData1[*running_];
    const int number = stepNow();
    return number >= 1 && number <= std::ssize(row) ? &row[static_cast<std::size_t>(number) - 1] : nullptr;
}

void GuideLine::poll() {
    if (suspension_) return awaitRest();
    const auto result = action_->poll();
    if (result == GuideLineAction::Result::Released) release();
    if (result != GuideLineAction::Result::Finished) return;
    // A list that ended uncommitted keeps its step, so `playList` wouldn't clear this for the
    // repeat.
    heardUpTo_ = 0;
    playList();
}

void GuideLine::playList() {
    while (listNow() && listNow()->needless && listNow()->needless(game_)) {
        if (running_ == EnumGuildType::beginner)
            updateStep();
        else
            UpdateGuideStep();
    }
    const StepList* list = listNow();
    if (!list) return end();
    // The releases and `retry` belong to one list: they outlast its repeats and go only when the
    // step has changed.
    if (std::exchange(playedStep_, stepNow()) != stepNow()) {
        heardUpTo_ = 0;
        releases_ = 0;
        retry = false;
    }
    if (list->obstacle && !list->obstacle(game_).empty())
        suspension_ = Suspension{restAfterObstacle};
    else
        action_->action_sequence(list->actions, heardUpTo_);
}

void GuideLine::release() {
    finger_->removeBattleHelpFinger();
    heardUpTo_ = std::max(heardUpTo_, action_->reached());
    // The first release rests 3 seconds, the second 6, and from the tenth on it stays at 30.
    suspension_ = Suspension{std::min(restEachRelease * ++releases_, longestRest)};
}

void GuideLine::awaitRest() {
    const StepList* list = listNow();
    if (!list) return end();
    const bool isNeeded = !list->needless || !list->needless(game_);
    const std::string obstacle = isNeeded && list->obstacle ? list->obstacle(game_) : "";
    const bool atRest = isVillageAtRest(game_);
    const bool isReady = atRest && obstacle.empty() && game_.host.stage.touches().empty();
    suspension_->lasted += GuideLineAction::pollSeconds;
    // One poll with a finger down, an obstacle or a busy village sets the count back to 0: the
    // rest must be unbroken.
    suspension_->rested = isReady ? suspension_->rested + GuideLineAction::pollSeconds : 0;
    if (!obstacle.empty())
        action_->showHint(atRest || suspension_->lasted < obstacleOverWindows ? obstacle : "");
    else
        action_->showHint(atRest ? "您先忙，阿银一会儿再来带路。" : "");
    if (suspension_->rested < suspension_->restNeeded) return;
    // Cleared first, since `playList` may suspend again.
    suspension_.reset();
    playList();
}

void GuideLine::end() {
    // In this class only `runOptional` sets the type, so the beginner's guide saves nothing here.
    // It must still be set when `FinishStep` runs, which falls back on it.
    if (currentGuildType && !IsFinish()) FinishStep();
    currentGuildType.reset();
    running_.reset();
    suspension_.reset();
    polling_.disconnect();
    action_.reset();
    showName(true);
}

void GuideLine::abandon() {
    finger_->removeBattleHelpFinger();
    g_GuideLineData1.erase(EnumGuildType::beginner);  // the next start fills it again, without that of `runAsNextStep`
    currentGuildType.reset();                         // `end` would save it as finished
    end();
}

void GuideLine::showName(bool shown) {
    hidesName_ = !shown;
    changed(*game_.MyPlayer, Topic::Account);
}

void GuideLine::updateStep() { game_.Manager->sendRoleGuideStep(++step); }

std::optional<Rect> GuideLine::pointsAt() const {
    const auto lit = action_ ? action_->pointsAt() : std::nullopt;
    return lit ? lit : finger_->pointsAt();
}

GuideLine::Type GuideLine::checkOptionalGuild() {
    for (const auto& [type, progress] : g_GuildLineStep)
        if (!progress.isFinish && progress.fun && progress.fun(game_)) return static_cast<EnumGuildType>(type);
    return std::nullopt;
}

int GuideLine::GetGuildStep(Type type) {
    return typeMeant(type) ? g_GuildLineStep[static_cast<int>(*typeMeant(type))].step : 1;
}

bool GuideLine::IsFinish(Type type) {
    return typeMeant(type) && g_GuildLineStep[static_cast<int>(*typeMeant(type))].isFinish;
}

void GuideLine::UpdateGuideStep(std::optional<int> next, Type type) {
    const Type meant = typeMeant(type);
    if (!meant) return devLog("Error: [func VynGuideLine:UpdateGuideStep] self.currentGuildType undefine!");
    GuideProgress& progress = g_GuildLineStep[static_cast<int>(*meant)];
    progress.step = next.value_or(progress.step + 1);
    saveProgress(*meant);
}

void GuideLine::FinishStep(bool finished, Type type) {
    const Type meant = typeMeant(type);
    if (!meant) return;
    g_GuildLineStep[static_cast<int>(*meant)].isFinish = finished;
    saveProgress(*meant);
}

void GuideLine::saveProgress(EnumGuildType type) {
    const GuideProgress& progress = g_GuildLineStep[static_cast<int>(type)];
    game_.Manager->sendRoleOptionalGuildStep(static_cast<int>(type), progress.step, progress.isFinish);
}
