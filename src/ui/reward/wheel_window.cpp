/*
 * Turns a wheel of prizes and shows what has been won. A tap on a spin button asks for the draw
 * through goLottery() and starts a Spin. From then on turn() moves the wheel and the light in
 * every frame, while the server's answer comes in through stopped() and tells the run where to
 * halt. The end of the run, a failure and the closing of the window all lead to endSpin(). Whether
 * spin_ holds a value tells the other methods if a spin is under way, and blocks a second one.
 */
#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "config/tables.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "item/award_cell.h"
#include "item/item_icon.h"
#include "player/player.h"
#include "player/reward/wheel.h"
#include "sound/sound_manager.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/remedy.h"
#include "ui/common/ticker.h"
#include "ui/common/window_registry.h"
#include "ui/reward/claims.h"
#include "ui/reward/pages.h"

namespace {

// Each count is also part of a button's name, so a new one needs its own btn_spin_ widget in the
// layout.
constexpr int spinCounts[] = {1, 10, 50};

// Shows two units at most: 3725 seconds give 1 hour and 2 minutes, 150 give 2 minutes, and seconds
// appear only below one minute.
std::string freeSpinText(std::int64_t seconds) {
    const auto hours = seconds / 3600, minutes = seconds / 60 % 60;
    if (hours) return fmt::format("{}小时{}分钟后获得免费机会", hours, minutes);
    return minutes ? fmt::format("{}分钟后获得免费机会", minutes) : fmt::format("{}秒后获得免费机会", seconds);
}

void showFace(Widget& face, SpinPrice price, const Player& player) {
    if (price.kind == SpinPrice::Free) return showPriceWord(face, "免费");
    if (price.kind == SpinPrice::Gems) return showPrice(face, {GEM, price.amount}, player);
    showPrice(face, getItemIcon(wheelTicket), price.amount, true);
    // Comes after showPrice() so that this form of the amount, such as 10x, is the one that stays.
    inner::setText(face, "amount", fmt::format("{}x", price.amount));
}

void showWin(const WheelWin& win, Widget& row) {
    constexpr Color words{255, 243, 214};
    const EquipRow* item = GetItem(win.item);
    Label* winner = inner::named<Label>(row, "Label_Winner");
    Label* prize = inner::named<Label>(row, "Label_Prize");
    if (!item || !winner || !prize) return;
    winner->setPieces({{"恭喜 ", words}, {win.player, playerColor}, {" 在抽奖中获得: ", words}});
    prize->setPieces({{item->name, qualityColor(item->color)}, {fmt::format("x{}", win.count), words}});
}

// Sixteen prizes around a light that stops on the one that is won, and who has won what.
class WheelWindow : public Window {
public:
    explicit WheelWindow(const WindowSetup& setup);
    void opened() { prize_.setVisible(false); }
    bool back() override { return spin_.has_value(); }  // a spin is seen to its end

private:
    struct Spin {
        WheelRun run;
        double time = 0;                    // not yet spent in ticks
        std::optional<WheelStopped> drawn;  // by the server
    };

    void refresh() override;
    void closed() override { endSpin(); }
    void fillSlots();
    void spin(int times);
    void stopped(const WheelStopped& drawn);
    void turn(double seconds);
    void endSpin();
    void showPrize(const WheelStopped& drawn);

    std::optional<Spin> spin_;
    Widget &light_ = bind("Panel_Light"), &prize_ = bind("Panel_Prize");
    ListView& log_ = bind("ListView_Wins");
};

WheelWindow::WheelWindow(const WindowSetup& setup) : Window(setup, "res/ui/newui/shop_luck2.json") {
    closeWith({"btn_close"});
    fillSlots();
    for (const int times : spinCounts) bind.widget(numbered("btn_spin_", times)).onTap = [this, times] { spin(times); };
    root().eachFrame([this](double seconds) { turn(seconds); });
    follow({Topic::Wheel, Topic::Items, Topic::Account});
    followSeconds();
    hear<WheelStopped>([this](const WheelStopped& drawn) { stopped(drawn); });
    hear<SpinFailed>([this](const auto&) { endSpin(); });
}

void WheelWindow::fillSlots() {
    int slot = 0;
    for (const RouletteIconRow& row : g_CSVConfig.roulette_icon) {
        // Slots are numbered from 1 in the order of the rows; rows beyond wheelSlots have no panel
        // to go into.
        if (++slot > wheelSlots) break;
        const Bind cell = bind.below(numbered("Panel_Slot_", slot));
        cell.image("icon").setPicture(row.icon);
        const auto& wins = g_CSVConfig.roulette_lottery;
        // view_type is the number of the slot, the same number that stopped() hands to the run. An
        // amount is written only above 1.
        const auto win = std::ranges::find(wins, slot, &RouletteLotteryRow::view_type);
        if (win != wins.end() && win->item_num > 1) cell.label("amount").setNumber(win->item_num);
    }
    light_.setPosition(bind.widget("Panel_Slot_1").position());
}

void WheelWindow::refresh() {
    for (const int times : spinCounts) {
        const std::string name = numbered("btn_spin_", times);
        showFace(bind.below(name)("price"), spinPrice(player(), times), player());
        setUsable(bind(name), !spin_);
    }
    setUsable(bind("btn_close"), !spin_);
    bind.widget("Image_Wheel").setVisible(!prize_.visible());
    // Held back only between the answer and the end of the spin; endSpin() marks the window stale,
    // and the figures then catch up.
    if (!spin_ || !spin_->drawn) {  // figures that rise would tell of the prize before the wheel does
        bind.label("Label_Tickets").setText(fmt::format("抽奖券还剩：{}", GetItemNum(player().items, wheelTicket)));
        bind.label("Label_Gem").setNumber(player().gem);
    }
    Label& countdown = bind("Label_Free");
    countdown.setVisible(player().of<Wheel>().dialFreeTimer != 0);
    countdown.setText(freeSpinText(secondsToFreeSpin(player())));

    const auto& wins = player().of<Wheel>().dial_all_list;
    log_.show(std::vector(wins.begin(), wins.end()), &WheelWin::number, showWin);
    bind.widget("Label_NoWins").setVisible(wins.empty());
}

void WheelWindow::spin(int times) {
    if (spin_) return;
    // If something is missing, no Spin is made, so the wheel stays at rest and the buttons stay
    // usable.
    if (const Missing missing = goLottery(player(), times)) return remedy(game, missing, {});
    spin_ = Spin{};
    prize_.setVisible(false);
}

// An answer that comes after its spin has been given up only goes into the log.
void WheelWindow::stopped(const WheelStopped& drawn) {
    // Also catches a second answer to the same spin, which must not move a halt that is already
    // set.
    if (!spin_ || spin_->drawn) return noteOwnWins(player(), drawn.arrival);
    spin_->drawn = drawn;
    spin_->run.stopAt(shownWin(drawn.wins)->view_type);
}

void WheelWindow::turn(double seconds) {
    if (!spin_) return;
    constexpr float degreesASecond = 720;
    Widget& wheel = bind("Image_Wheel");
    wheel.setRotation(wheel.rotation() + degreesASecond * static_cast<float>(seconds));
    // Keeps the pace of the light apart from the frame rate: after a frame that brings the time to
    // 2.5 ticks, two are run and half a tick is kept for the next frame.
    for (spin_->time += seconds; spin_->time >= WheelRun::tickSeconds; spin_->time -= WheelRun::tickSeconds)
        spin_->run.tick();
    light_.setPosition(bind.widget(numbered("Panel_Slot_", spin_->run.slot())).position());
    // Has to stay last, since endSpin() empties spin_ and the lines above read it.
    if (spin_->run.isOver()) endSpin();
}

void WheelWindow::endSpin() {
    if (!spin_) return;
    // Empties spin_ before anything else, so that a second call returns at once. The draw is
    // missing if the spin failed or the window closed before the answer.
    const auto drawn = std::exchange(spin_, std::nullopt)->drawn;
    markStale();
    bind.widget("Image_Wheel").setRotation(0);
    if (drawn) noteOwnWins(player(), drawn->arrival);
    wheelRests(player());
    // The wins have been noted above in either case; only the showing depends on the window still
    // being open.
    if (drawn && isOpen()) showPrize(*drawn);
}

void WheelWindow::showPrize(const WheelStopped& drawn) {
    const int item = shownWin(drawn.wins)->item_id;
    int count = 0;
    // Takes the largest single entry of the item and doesn't add them up: 2 and 5 give 5. With no
    // entry the count stays 0 and no prize is shown.
    for (const p_goods& came : drawn.arrival.came)
        if (came.type_id == item) count = std::max(count, came.num);
    if (!count) return;
    setInfo(game, bind("Button_Prize"), {item, count}, AWARD_ITEM_COLOR_LEVEL::BLUE);
    stampIn(prize_);
    log_.scrollTo(0);
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
}

}  // namespace

void registerWheelWindow(WindowRegistry& windows) { windows.add<WheelWindow>(wheel_ui); }
