/*
 * Trains and cancels troops in one barracks by tapping or holding a card or a queue slot. The
 * start of a press acts at once and fills held_; each hold tick then counts a further troop or
 * cancels one, and release sends what was counted. held_ is shared by the touch handlers, the
 * ticks and showTraining, which adds the troops not yet sent to the queue on show. A press must
 * therefore end in release, also when another begins or the window closes.
 */
#include <fmt/format.h>

#include <utility>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "player/army/army_requests.h"
#include "player/player.h"
#include "sound/sound_manager.h"
#include "ui/army/workshop_window.h"
#include "ui/common/remedy.h"
#include "ui/common/window_registry.h"

namespace {

constexpr int cardsShown = 10;
constexpr double addingPace = 0.05, cancellingPace = 0.1;

// Trains troops in a barracks or a dark barracks. A press adds or cancels one at once; while the finger stays, more are
// counted or cancelled, and they go to the server as one request when it lifts.
class QoRBarrackTrainUI : public WorkshopWindow {
public:
    explicit QoRBarrackTrainUI(const WindowSetup& setup);
    void opened(const Workshop& workshop) { serverId = workshop.serverId; }
    static std::vector<Workshop> examples(Game& game) { return standing(game, {BARRACK, DARK_BARRACKS}); }

private:
    // The press that is going on; `on` is null when there is none. Barracks and type are copied at
    // its start, so that the rest goes to the same place even if the page or the cell changes
    // under the finger.
    struct Hold {
        const Widget* on = nullptr;
        int barracks = 0, type = 0;
        int most = 0;   // had room and could be paid when the press began, with the one that it added at once
        int count = 0;  // to be added
    };

    void refresh() override;
    // Troops counted by a finger that is still down are sent before the window goes.
    void closed() override { release(); }
    void showTroops(const BuildRecord& building, const Barrack& barrack);
    void showTraining(const Barrack& barrack);

    void holdable(Widget& widget, int direction, double pace);
    void countOneMore(int direction);
    void release();

    Hold held_;
};

QoRBarrackTrainUI::QoRBarrackTrainUI(const WindowSetup& setup)
    : WorkshopWindow(setup, {"res/ui/newui/train.json", "btn_page_up", "btn_page_down", "btn_trainarmy_",
                             "btn_soldier_", cardsShown}) {
    closeWith({"btn_close", "Panel_close"});
    // Cards add and queue slots cancel; the direction is all that tells the two apart in the
    // handlers.
    for (int number = 1; number <= cardsShown; ++number) holdable(card(number), 1, addingPace);
    for (int number = 1; number <= slotsShown; ++number) holdable(slot(number), -1, cancellingPace);
    bind.button("btn_complete").onTap = [this] { remedy(game, quickCompleted(player(), serverId), {}); };
    nameForGuide("ButtonTrainArmy1", card(1));
}

void QoRBarrackTrainUI::holdable(Widget& widget, int direction, double pace) {
    widget.holdPace = pace;
    widget.onHold = [this, &widget, direction] {
        // Ticks of a widget that has lost the press, for instance to a second finger, are ignored.
        if (held_.on == &widget) countOneMore(direction);
    };
    widget.onTouch = [this, &widget, direction](const Touch&, TouchPhase phase) {
        if (phase == TouchPhase::Moved) return;
        // A new press first settles the one before it, whatever widget that was on. The end of a
        // touch counts only on the widget that holds the press.
        if (phase == TouchPhase::Began || held_.on == &widget) release();
        if (phase != TouchPhase::Began) return;
        game.sounds->PlayEffect_UI(EnumSoundEffectUI::btnClick);  // a hold never becomes a tap
        // `most` is found by asking for one more until mayTrain reports an obstacle: if 3 fit, the
        // question for 4 ends the loop and `most` is 3. This has to precede the offer below, which
        // takes up room and resources itself. When cancelling, the loop doesn't run.
        held_ = {.on = &widget, .barracks = serverId, .type = widget.tag};
        while (direction > 0 && !mayTrain(player(), serverId, widget.tag, held_.most + 1)) ++held_.most;
        if (direction > 0)
            offer("生产士兵", trainSoldiers(player(), serverId, widget.tag, 1));
        else
            offer("生产士兵", cancelTraining(player(), serverId, widget.tag, 1));
    };
}

// The troop trained at the start of the press takes one place of `most`, hence the + 1: with
// `most` at 3, `count` stops at 2, three in all. Cancelling acts on each tick and leaves `count`
// alone.
void QoRBarrackTrainUI::countOneMore(int direction) {
    if (direction < 0)
        cancelOneMore(player(), held_.barracks, held_.type);
    else if (held_.count + 1 < held_.most)
        ++held_.count;
    markStale();
}

void QoRBarrackTrainUI::release() {
    // held_ is emptied before anything is sent, so a second call finds nothing and can't send the
    // same troops twice. A short tap leaves `count` at 0 and adds no further request.
    const Hold hold = std::exchange(held_, {});
    if (hold.count) offer("生产士兵", trainSoldiers(player(), hold.barracks, hold.type, hold.count));
    tellCancelled(player());
    markStale();
}

void QoRBarrackTrainUI::refresh() {
    const BuildRecord* building = player().buildModel.find(serverId);
    const Barrack* known = player().barrackMgr.getBarrack(serverId);
    // A barracks without a record is drawn as one with an empty queue.
    const Barrack barrack = known ? *known : Barrack{serverId};
    if (building) showTroops(*building, barrack);
    showTraining(barrack);
}

void QoRBarrackTrainUI::showTroops(const BuildRecord& building, const Barrack& barrack) {
    if (const BuildRow* row = building.configData())
        bind.label("Label_Title").setText(fmt::format("{}({}级)", row->Name, building.lev));
    std::vector<Card> cards;
    for (const int type : researchable(building.bId)) {
        const int count = barrack.troopQueue.numOf(type);
        cards.push_back({type, canAddSoldier(player(), serverId, type, 1), count ? numbered("X", count) : ""});
    }
    showCards(cards);
}

void QoRBarrackTrainUI::showTraining(const Barrack& barrack) {
    const Player& own = player();
    std::vector<Slot> slots;
    for (const auto& entry : barrack.troopQueue.entries) {
        // Troops counted but not yet sent are added here: 4 in the queue and 3 held show "X7". A
        // single troop gets no number.
        const int count = entry.num + (entry.type == held_.type ? held_.count : 0);
        slots.push_back({entry.type, count == 1 ? "" : numbered("X", count)});
    }
    showQueue(slots, getCurTrainSoldier(own, barrack));

    const int seconds = trainingSeconds(own, barrack);
    // canFinishQueue yields true when something prevents finishing, so its negation means that the
    // troops fit; otherwise the no-room label appears.
    const bool fits = !canFinishQueue(own, barrack);
    bind.widget("panel_quick_complete").setVisible(seconds > 0);
    showFinish(seconds, fits);
    bind.label("lable_base_info")
        .setText(fmt::format("训练 {}/{}", getCurTrainingNum(own, barrack), getBarrackTotalCapacity(own, serverId)));
    bind.widget("panel_total_soldier_num").setVisible(!slots.empty());
    // Troops in training and those already there count together against the total capacity.
    bind.label("label_total_num")
        .setText(fmt::format("{}/{}", getTotalTrainingHouseSpace(own) + getCurTroopCapacity(own),
                             getTotalTroopCapacity(own)));
    bind.widget("Label_noRoom").setVisible(!fits);
}

}  // namespace

void registerBarracksWindow(WindowRegistry& windows) { windows.add<QoRBarrackTrainUI>(barrack_ui); }
