/*
 * Plays a list of guide actions one after another: it shows their talks, lights the control to
 * tap, presses it on the player's behalf and waits until the game has reached the desired state.
 * action_sequence() starts the list; after that the caller has to call poll() every pollSeconds,
 * as waiting times are counted by calls. Touches and refusals in between only leave marks in now_,
 * which poll() judges and action() resets. Released means that the guide gave up, Finished that
 * the list is done.
 */
#include "guideline/action_player.h"

#include "core/log.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "guideline/guide_mask.h"
#include "item/gained_items.h"
#include "messages/account.h"
#include "messages/base.h"
#include "net/net_mgr.h"
#include "net/requests.h"
#include "platform/platform_data.h"
#include "player/social/chat.h"
#include "ui/common/dialogs.h"

namespace {

constexpr std::string_view hintLayout = "res/ui/newui/newbie_hint.json";
constexpr double targetMayLack = 3;  // seconds in which a window or a bar may still be on its way
constexpr double silentWait = 0.7;   // seconds; a longer wait is explained

}  // namespace

GuideLineAction::GuideLineAction(Game& game)
    : game_(game),
      layer_(makeLayer()),
      mask_(layer_->make<GuideMask>(game.host.ui)),
      hint_(layer_->add(game.host.ui.load(hintLayout))),
      talk_(game, *layer_) {
    hint_.setVisible(false);
    layer_->touch().began = [this](const Touch& touch) { return takeTouch(touch); };
    layer_->touch().letsThrough = [this] { return !guards(); };
    listening_ += game.timers.eachFrame([this](double) { follow(); });
    // The player hasn't asked for a comparison of the accounts, which not every server knows.
    listening_ += game.net->received.connect([this](std::string_view key) {
        // The mark stays until the next action or press clears it, since the refusal comes once
        // and is judged only at a later poll.
        now_.refused |= key == keyOf<s2c_message_err>() && game_.requests->refusedBy({}) != keyOf<c2s_heart_beat>();
    });
    follow();
}

// The scene shares the layer, whose touch handlers hold this object, so it must not stay there.
GuideLineAction::~GuideLineAction() { layer_->removeFromParent(); }

void GuideLineAction::action_sequence(GuideActions descs, std::size_t heardUpTo) {
    stop();
    descs_ = std::move(descs);
    heardUpTo_ = heardUpTo;
    action(0);
}

void GuideLineAction::stop() {
    descs_.clear();
    holding_ = false;
    talk_.talk_sequence({});
    showHint("");
    backKey_.disconnect();
}

// Begins the first action from `index` on that isn't skipped.
void GuideLineAction::action(std::size_t index) {
    const auto isSkipped = [this](const GuideActionDesc& desc) {
        // With heardUpTo_ at 3, talks at index 0 to 2 are skipped, while actions without lines
        // there still run unless their skipfunc objects.
        return (index_ < heardUpTo_ && !desc.lines.empty()) || (desc.skipfunc && desc.skipfunc(game_));
    };
    for (index_ = index; playing() && isSkipped(*playing());) ++index_;
    // Cleared before onBegin, so that a click, refusal or waiting time of the last action doesn't
    // count for this one.
    now_ = {};
    showHint("");
    const GuideActionDesc* desc = playing();
    if (!desc) return;
    if (guards()) showChatSide(*game_.MyPlayer, false);  // the chat would hide what the guide points at
    if (desc->onBegin) desc->onBegin(game_);
    std::vector<GuideTalkEntry> entries;
    for (const int line : desc->lines) entries.push_back(newbieTalk(line));
    talk_.talk_sequence(entries);
    if (desc->keynode) {
        mask_.begin(*desc);
        findTarget(*desc);
    }
    follow();
}

GuideLineAction::Result GuideLineAction::poll() {
    const Result result = playing() ? test(*playing()) : Result::Finished;
    if (result == Result::Finished && playing()) {
        if (playing()->onEnd) playing()->onEnd(game_);
        // The next action begins now but is first tested at the next poll. After the last one
        // playing() is null, and the Finished result goes to the caller below.
        action(index_ + 1);
    }
    if (result == Result::Released || !playing()) {
        stop();
        return result;
    }
    // Asked for at every poll: the Back key goes to whoever asked last, and every window that opens asks.
    backKey_ = game_.host.stage.onBack([this] { return takeBackKey(); });
    return Result::Playing;
}

GuideLineAction::Result GuideLineAction::test(const GuideActionDesc& desc) {
    if (!desc.lines.empty()) return talk_.ended() ? Result::Finished : Result::Playing;
    if (desc.endsAnyway && desc.endsAnyway(game_)) return Result::Finished;
    // Without a control, or once it has been pressed, the state of the game alone decides.
    if (!desc.keynode || now_.pressed) return awaitState(desc);
    return awaitTap(desc);
}

bool GuideLineAction::findTarget(const GuideActionDesc& desc) {
    now_.target = desc.keynode(game_);
    return now_.target && now_.target->box();
}

GuideLineAction::Result GuideLineAction::awaitTap(const GuideActionDesc& desc) {
    const bool pressesItself = desc.touch == GuideTouch::noInteraction;
    // If the game is already where the action leads, no tap is needed. An action with a control
    // but without a testfunc therefore ends at its first test, except with noInteraction, which
    // skips this line and the next.
    if (!pressesItself && (!desc.testfunc || desc.testfunc(game_))) return Result::Finished;
    if (!pressesItself && (now_.refused || standsAside())) return Result::Released;
    if (!findTarget(desc)) {
        // The time a control may lack stands still while scenes change, and starts anew once the
        // control has been found.
        if (!game_.Manager->changingScene()) now_.missing += pollSeconds;
        if (now_.missing <= targetMayLack) return Result::Playing;
        devLog("the guide lets go: the control of its action {} is missing", index_ + 1);
        return Result::Released;
    }
    now_.missing = 0;
    if (!now_.clicked) return Result::Playing;

    now_.pressed = true;
    // From here on only refusals that come after this press count.
    now_.refused = false;
    if (desc.press)
        desc.press(game_);
    else if (!now_.target->press())
        return Result::Released;
    if (desc.onPressed) desc.onPressed(game_);
    return awaitState(desc);  // at once: no finger may come between an awaited dialog and the action about it
}

GuideLineAction::Result GuideLineAction::awaitState(const GuideActionDesc& desc) {
    if (now_.settling)
        *now_.settling += pollSeconds;
    else if (!desc.testfunc || desc.testfunc(game_))
        now_.settling = 0;
    // The optional counts as set even when it holds 0, so with a settle of 0 the action ends in
    // the poll that finds the state. With a longer one, testfunc, refusals and dialogs are no
    // longer looked at while the time runs.
    if (now_.settling) return *now_.settling >= desc.settle ? Result::Finished : Result::Playing;

    const bool isFree = desc.touch == GuideTouch::fullInteraction;
    if (!isFree && (now_.refused || (game_.dialogs->anyOpen() && !desc.overDialog))) return Result::Released;
    if (desc.stillCanEnd && !desc.stillCanEnd(game_)) return Result::Released;
    if (!game_.Manager->changingScene()) now_.waited += pollSeconds;
    if (desc.timeLimit && now_.waited > *desc.timeLimit) return Result::Released;

    const bool explainsItself = isFree || game_.dialogs->busy.shown() || game_.Manager->changingScene();
    // The action's own hint shows from the first poll. The general words appear after 0.7 s, and
    // only if no busy overlay, scene change or free play accounts for the wait.
    showHint(desc.hint.empty() && !explainsItself && now_.waited > silentWait ? "请稍等，消息还在路上……" : desc.hint);
    return Result::Playing;
}

// Whether the guide makes way for a dialog of the game, or for the display of what has just been won.
bool GuideLineAction::standsAside() const {
    if (playing() && playing()->overDialog) return false;
    return game_.dialogs->anyOpen() || game_.gain_item_ui->getVisible();
}

bool GuideLineAction::guards() const {
    // While this holds, the layer keeps touches and the Back key from the game. holding_ does so
    // even when no action plays.
    return holding_ || (playing() && playing()->touch != GuideTouch::fullInteraction && !standsAside());
}

bool GuideLineAction::takeTouch(const Touch& touch) {
    if (!guards()) return false;
    const bool hit = playing() && now_.target && mask_.lit() && mask_.lit()->contains(touch.place);
    // With multiTouch the finger reaches the control itself, so clicked stays false and awaitTap()
    // ends the action by its testfunc. A touch on the lit place but outside the control's box is
    // swallowed.
    if (hit && playing()->touch == GuideTouch::multiTouch)
        return !now_.target->box().value_or(Rect{}).contains(touch.place);
    // Only marked here; awaitTap() presses at the next poll. A touch beside the lit place is
    // swallowed too, and doesn't undo an earlier hit.
    now_.clicked |= hit;
    return true;
}

// Under the guide's hands the Back key closes no window, but the player may still leave the game.
bool GuideLineAction::takeBackKey() {
    if (!guards()) return false;
    if (!game_.dialogs->anyOpen()) game_.platform->RequestExitGame();
    return true;
}

void GuideLineAction::follow() {
    Node* scene = game_.host.stage.scene();
    // After a scene change the layer still hangs in the old scene and has to move to the one on
    // stage.
    if (scene && layer_->parent() != scene) {
        layer_->removeFromParent();
        scene->add(layer_);
    }
    layer_->setDepth(playing() && playing()->overDialog ? depths::guideOverDialog : depths::guide);
    const bool points = playing() && now_.target && !now_.clicked && !standsAside();
    mask_.pointAt(points ? now_.target->box() : std::nullopt);
}

void GuideLineAction::showHint(const std::string& words) {
    Label& label = Bind(game_.host.ui, hint_, hintLayout)("Label_Hint");
    // awaitState() calls this at every poll; without this line the fade would begin again each
    // time. Visibility is tested too, because hiding leaves the old words in the label.
    if (hint_.visible() && label.text() == words) return;
    hint_.setVisible(!words.empty());
    if (words.empty()) return;
    label.setText(words);
    hint_.setOpacity(0);
    hint_.run(fadeIn(0.25f), "appear");
}

std::optional<Rect> GuideLineAction::pointsAt() const {
    if (!playing() || standsAside()) return std::nullopt;
    if (!playing()->lines.empty()) return talk_.box();
    return now_.clicked ? std::nullopt : mask_.lit();
}
