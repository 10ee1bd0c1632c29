// What the gem chests held: a chest that opens, then its one good, or the goods of ten one after the other.
#include "engine/figure/figure.h"
#include "engine/figure/figure_art.h"
#include "game.h"
#include "item/award_cell.h"
#include "player/reward/lottery.h"
#include "ui/common/window_registry.h"
#include "ui/lottery/pages.h"

namespace {

constexpr int columns = 5;
constexpr double pace = 0.2, singleGoodSeconds = 5;
constexpr double longestOpening = 2;  // for a chest without its art, which never reports its end
// Names the timers that lead to a window's next step, so that closed() can stop them.
constexpr std::string_view next = "next";

Vec2 middleOf(const Node& node) { return {node.size().width / 2, node.size().height / 2}; }

// The third value tells setInfo that type_id is a hero's and not an item's.
void showGood(Game& game, Widget& cell, const p_lottery_good& good) {
    setInfo(game, cell, {good.type_id, good.num, good.type == heroGood}, AWARD_ITEM_COLOR_LEVEL::BLUE);
}

s2c_lottery tenGoods() { return {std::vector<p_lottery_good>(10, {1, 4014, 1, 4}), 4}; }

// opened plays the chest, and its end leads to showSpecialItem. A single good is then shown with a
// glow until the time is up; with several, hide hands the reply on to the list window. A tap or
// the back key calls hide at once, whichever step is running.
class VynLotteryShowOneUI : public Window {
public:
    explicit VynLotteryShowOneUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/lottery_show_one_item.json") {
        root().onTap = [this] { hide(); };
    }
    static std::vector<s2c_lottery> examples(Game&) { return {{{{1, 4014, 1, 4}}}, tenGoods()}; }

    void opened(const s2c_lottery& reply) {
        data_ = reply;
        item_.setVisible(false);
        Figure& chest = showEffect("res/effect/lottery/baoxiang_dakai/baoxiang_dakai", 1.5f);
        chest.setPosition(middleOf(effects_) - Vec2{0, 120});
        // The end of the animation and the timer below lead to the same step, so a missing event
        // cannot hold the window at the chest.
        chest.onEvent = [this](std::string_view event) {
            if (event == "RunEnd") showSpecialItem();
        };
        chest.play("baoxiang", false);
        root().after(longestOpening, [this] { showSpecialItem(); }, next);
    }
    bool back() override {
        hide();
        return true;
    }

private:
    // The panel holds one effect at a time. The figure belongs to it, so the returned reference is
    // good only until the next call or closed().
    Figure& showEffect(std::string_view file, float scale) {
        effects_.removeAllChildren();
        Figure& figure = effects_.add(game.host.figures.makeFrom(file));
        figure.setScale(scale);
        return figure;
    }
    void showSpecialItem() {
        // Ten goods go on to the list; an empty reply just leaves, so front() is not called on an
        // empty list.
        if (data_.goods_lst.size() != 1) return hide();
        showGood(game, item_, data_.goods_lst.front());
        Figure& glow = showEffect("res/effect/lottery/ts_wuping/ts_wuping", 1.2f);
        glow.setPosition(middleOf(effects_));
        glow.play("gongxinihuode", true);
        root().after(singleGoodSeconds, [this] { hide(); }, next);
    }
    void hide() {
        if (data_.goods_lst.size() > 1) return windows.replaceTop(lottery_ret_ui.with(data_));
        leave();
    }
    // Without the stop, a pending step would still run on the closed window.
    void closed() override {
        root().stop(next);
        effects_.removeAllChildren();
    }

    Widget &effects_ = bind("Panel_Effects"), &item_ = bind("Panel_item");
    s2c_lottery data_;
};

// Reveals the goods in turn. The number of cells in the grid is the only counter: it gives the
// index of the next good and tells when all are out, so nothing else may be added to the grid.
class VynLotteryRetUI : public Window {
public:
    explicit VynLotteryRetUI(const WindowSetup& setup) : Window(setup, "res/ui/newui/shop_luck_item.json") {
        shrinksOnClose = true;
        closeWith({"Button_close", "Button_confirm"});
    }
    static std::vector<s2c_lottery> examples(Game&) { return {tenGoods()}; }

    void opened(const s2c_lottery& reply) {
        data_ = reply;
        // This also sets the count back to zero for the new reply.
        grid_.removeAllChildren();
        showItemOneByOne();
    }

private:
    void showItemOneByOne() {
        if (isRevealed()) return;
        root().after(pace, [this] { addAwardItem(); }, next);
    }
    bool isRevealed() const { return grid_.children().size() >= data_.goods_lst.size(); }
    void addAwardItem() {
        const int index = static_cast<int>(grid_.children().size());
        Widget& cell = grid_.add(makeAwardCell(ui()));
        showGood(game, cell, data_.goods_lst[index]);
        // lucky_turn counts from 1: with 4, the cell at index 3 comes as a chest. The next good
        // then waits for the chest's callback, which closed() does not stop by name, hence the
        // isOpen test.
        if (index + 1 == data_.lucky_turn)
            return showAsChest(game, cell, middleOf(grid_), getAwardItemPos(index), [this] {
                if (isOpen()) showItemOneByOne();
            });
        cell.setPosition(getAwardItemPos(index));
        showItemOneByOne();
    }
    // Cells are square, five to a row, filled from the top, with y counted upwards. In a grid 500
    // wide and 300 high, index 7 is column 2 of row 1, and its middle lies at 250, 150.
    Vec2 getAwardItemPos(int index) const {
        const float side = grid_.size().width / columns;
        return {side * (static_cast<float>(index % columns) + 0.5f),
                grid_.size().height - side * (static_cast<float>(index / columns) + 0.5f)};
    }
    void closed() override { root().stop(next); }

    Widget& grid_ = bind("Panel_Item");
    s2c_lottery data_;
};

}  // namespace

void registerChestWindows(WindowRegistry& windows) {
    windows.add<VynLotteryShowOneUI>(lottery_show_one_ui);
    windows.add<VynLotteryRetUI>(lottery_ret_ui);
}
