#include "ui/mission/goal_rows.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "item/item_icon.h"
#include "player/player.h"
#include "player/reward/achievements.h"
#include "player/reward/daily_tasks.h"
#include "player/reward/main_missions.h"
#include "sound/sound_manager.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"
#include "ui/reward/claims.h"

namespace {

Bind widgetsOf(Game& game, Widget& row) { return {game.host.ui, row, "a row of res/ui/newui/achieve_main.json"}; }

void showAmount(Widget& price, IdCount award) {
    const auto [item, amount] = award;
    price.setVisible(item != 0 && amount > 0);
    showPrice(price, getItemIcon(item), amount, true);
}

void showGoal(const Bind& bind, const auto& row, bool waits) {
    bind.label("Label_Name").setText(row.name);
    bind.label("Label_Desc").setText(row.desc);
    bind.widget("Panel_Waits").setVisible(waits);
}

}  // namespace

void showAchievement(Game& game, Widget& row, const p_achieve& achieve) {
    const AchieveRow* level = getInfo(achieve);
    row.setVisible(level != nullptr);
    if (!level) return;
    const Bind bind = widgetsOf(game, row);
    const bool waits = canTakeAward(achieve), complete = isComplete(achieve);
    showGoal(bind, *level, waits);
    bind.image("Image_Sign").setPicture(fmt::format("achievement_{}.png", achieve.type));
    showStars(bind("Panel_Stars"), achieve.award_cnt + (waits ? 1 : 0));
    showAmount(bind("Panel_Money"), {GEM, level->diamondreward});
    showAmount(bind("Panel_Exp"), {experienceItem, level->expreward});
    bind.widget("Panel_Reward").setVisible(!complete);
    bind.widget("Label_Completed").setVisible(complete);

    ProgressBar& bar = bind("PBar_Progress");
    showCount(bar, achieve.counter, level->actioncount);
    bar.setVisible(!complete && !waits);
    Button& take = bind("btn_take");
    take.setVisible(waits);
    take.onTap = [&game, type = achieve.type] { sendTakeAchieveAward(*game.MyPlayer, type); };
}

void showDailyTask(Game& game, Widget& row, const p_task& task, std::function<void(const DailyTaskRow&)> goTo) {
    const DailyTaskRow* config = g_CSVHashConfig.dailyTask.find(task.id);
    if (!config) return;
    const Bind bind = widgetsOf(game, row);
    const bool waits = task.state == MISSION_AWARD_WAITS, taken = task.state == MISSION_AWARD_TAKEN;
    showGoal(bind, *config, waits);
    showCount(bind("PBar_Progress"), task.counter, config->trig_cnt);
    showAmount(bind("Panel_Money"), config->money_award);
    showAmount(bind("Panel_Exp"), {experienceItem, config->exp_award});
    showAwards(game, bind("Panel_Items"), goodsOf(config->item_award));

    Button& button = bind("btn_take");
    showClaim(button, taken ? Claim::Taken : Claim::Ready);
    button.setBoxes(waits || taken ? "btn_green" : "btn_blue");
    button.onTap = [&game, config] {
        claimGoods(game, awardOf(*config), [&game, config] { sendTakeDailyAward(*game.MyPlayer, config->id); });
    };
    if (waits || taken) return;
    button.setVisible(config->func != 0);
    button.setTitle("前往");
    button.onTap = [config, goTo = std::move(goTo)] { goTo(*config); };
}

void showMainMission(Game& game, Widget& row, const p_mission& mission) {
    const MainMissionRow* config = g_CSVHashConfig.mainMission.find(mission.id);
    if (!config) return;
    const Bind bind = widgetsOf(game, row);
    const bool waits = mission.state == MISSION_AWARD_WAITS;
    showGoal(bind, *config, waits);
    ProgressBar& bar = bind("PBar_Progress");
    showCount(bar, std::min(mission.counter, config->count), config->count);
    bar.setVisible(config->count > 0);
    const auto& money = config->money_award;
    showAmount(bind("Panel_Money"), money.empty() ? IdCount{} : money[0]);
    showAmount(bind("Panel_Exp"), money.size() < 2 ? IdCount{} : money[1]);
    showAwards(game, bind("Panel_Items"), goodsOf(config->item_award));
    bind.widget("Panel_Items").pauseTouches(true);

    Button& take = bind("btn_take");
    take.setVisible(waits);
    take.onTap = [&game, config] {
        claimGoods(game, awardOf(*config), [&game, config] { requireTakeAward(*game.MyPlayer, config->id); });
    };
}

void celebrateGains(Game& game, Node& window, std::span<const p_goods> goods) {
    constexpr float apart = 230, pace = 0.08f, rise = 70;
    game.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    Vec2 place{(window.size().width - apart * (std::ssize(goods) - 1)) / 2, window.size().height / 2};
    float wait = 0;
    for (const p_goods& gain : goods) {
        Widget& plate = window.add(game.host.ui.load("res/ui/newui/goal_gain.json"));
        inner::setPicture(plate, "Image_Gain", getItemIcon(gain.type_id));
        inner::setText(plate, "Label_Gain", fmt::format("+{}", gain.num));
        plate.setAnchor({0.5f, 0.5f});
        plate.setPosition(place);
        plate.setScale(0);
        plate.run(sequence({delay(wait), scaleTo(0.2f, 1.0f).eased(Ease::BackOut), moveBy(0.9f, {0, rise / 3}),
                            together({moveBy(0.3f, {0, rise}), fadeOut(0.3f)}), removeSelf()}));
        place.x += apart;
        wait += pace;
    }
}
