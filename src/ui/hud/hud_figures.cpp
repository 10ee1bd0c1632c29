/*
 * Copies the player's stores, gems, builders, shield, trophies, level and experience into labels
 * and bars. The widgets are looked up once, at construction; refresh() then rewrites all of them
 * but the name, which has its own call. The flag `counting` reaches only the running numbers,
 * while bars and plain labels jump to the new value at once.
 */
#include "ui/hud/hud_figures.h"

#include "config/tables.h"
#include "core/time_text.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "player/building/building_rules.h"
#include "player/building/storage_rules.h"
#include "player/player.h"
#include "player/shields.h"
#include "ui/common/pieces/marks.h"

namespace {

// The result of bind converts to the type asked for; the return type settles on Label here, which
// the constructor of RunningNumber needs.
Label& label(const Bind& bind, std::string_view name) { return bind(name); }

void showAmount(RunningNumber& number, int value, bool counting) {
    if (counting)
        number.runTo(value);
    else
        number.set(value);
}

}  // namespace

HudFigures::HudFigures(const Bind& bind)
    : gold_{bind("PBar_GoldNum"), bind("GoldMax"), bind("SimpleGoldNum"), RunningNumber(label(bind, "GoldNum"))},
      water_{bind("PBar_WaterNum"), bind("WaterMax"), bind("SimpleWaterNum"), RunningNumber(label(bind, "WaterNum"))},
      oil_{bind("PBar_OilNum"), bind("OilMax"), bind("SimpleOilNum"), RunningNumber(label(bind, "OilNum"))},
      gems_(bind("GemNum")),
      plainGems_(bind("SimpleGemNum")),
      name_(bind("Label_UserName")),
      builders_(bind("Label_Num")),
      shield_(bind("Label_Time")),
      trophies_(label(bind, "Label_CupNum")),
      level_(label(bind, "LvlNum")),
      exp_(label(bind, "Label_ExpNum")),
      expBar_(bind("PBar_MyExp")),
      league_(bind("Btn_League")) {}

void HudFigures::Store::show(int held, int room, bool counting) {
    bar.setShare(held, room);
    capacity.setNumber(room);
    plain.setNumber(held);
    showAmount(amount, held, counting);
}

void HudFigures::showName(std::string_view name) { name_.setText(name); }

void HudFigures::refresh(const Player& player, bool counting) {
    // The room is summed over all buildings; its entries 0, 1 and 2 are used for gold, water and
    // oil, in that order.
    const Purse room = getAllRam(player.buildModel.buildList);
    gold_.show(player.gold, room[0], counting);
    water_.show(player.water, room[1], counting);
    oil_.show(player.oil, room[2], counting);
    gems_.setNumber(player.gem);
    plainGems_.setNumber(player.gem);

    const WorkerCount workers = getWorkerCount(player.buildModel.buildList);
    // Free builders come first: one idle out of three reads "1/3".
    builders_.setText(std::to_string(workers.free) + "/" + std::to_string(workers.all));
    shield_.setText(getFormatTimeStrBySec(shieldSecondsLeft(player)));

    showAmount(trophies_, player.trophy, counting);
    showAmount(level_, player.lev, counting);
    showAmount(exp_, player.exp, counting);
    // The row of the current level holds the experience that fills the bar. A level without a row
    // shows a full bar.
    const ExpRow* row = g_CSVHashConfig.exp.find(player.lev);
    if (row)
        expBar_.setShare(player.exp, row->exp);
    else
        expBar_.setPercent(100);
    showLeague(league_, player.trophy);
}
