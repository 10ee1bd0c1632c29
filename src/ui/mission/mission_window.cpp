#include <fmt/format.h>

#include <algorithm>

#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "game_manager.h"
#include "player/army/training.h"
#include "player/player.h"
#include "player/reward/achievements.h"
#include "player/reward/awards.h"
#include "player/reward/daily_tasks.h"
#include "player/reward/main_missions.h"
#include "scene/scenes.h"
#include "ui/army/pages.h"
#include "ui/common/pieces/tab_group.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/hero/pages.h"
#include "ui/hud/hud.h"
#include "ui/mail/pages.h"
#include "ui/mission/goal_rows.h"
#include "ui/mission/main_mission_list.h"
#include "ui/mission/pages.h"
#include "ui/reward/pages.h"

namespace {

enum MissionPageType : std::size_t { AchievePage, DailyPage, MainMissionPage };

// `func` of a daily task.
enum MissionGoToFunc {
    GotoExpedition = 1,
    GotoPlunder,
    GotoRevenge,
    GotoUseArmy,
    GotoCollection,
    GotoDevelopHero,
    GotoEvolveEquip,
    GotoLottery
};

// Achievements, daily tasks and main missions. It opens on the page that was chosen last.
class QoRAchieve : public Window {
public:
    explicit QoRAchieve(const WindowSetup& setup);
    void opened() { sendAllAchieveReq(player()); }

private:
    void refresh() override;
    void refreshAchieve();
    void refreshDailyTask();
    void refreshMainMission();
    void refreshUntakeAward();
    void goTo(const DailyTaskRow& task);

    TabGroup tabs_{{{bind("btn_achieve"), bind("Panel_Achieve")},
                    {bind("btn_daily"), bind("Panel_Daily")},
                    {bind("btn_main"), bind("Panel_Main")}}};
    ListView &achievements_ = bind("ListView_Achieve"), &tasks_ = bind("ListView_Daily");
    QoRMainMissionUI missions_{game, bind("ScrollView_Main")};
    Label &summary_ = bind("Label_Summary"), &allDone_ = bind("Label_AllDone");
};

QoRAchieve::QoRAchieve(const WindowSetup& setup) : Window(setup, "res/ui/newui/achieve_main.json") {
    closeWith({"btn_close", "Panel_close"});
    nameForGuide("CloseAchieveUI", bind.widget("btn_close"));
    tabs_.choose(DailyPage);
    for (std::size_t page = 0; page < tabs_.size(); ++page)
        tabs_.button(page).onTouch = [this, page](const Touch&, TouchPhase phase) {
            if (phase != TouchPhase::Began) return;
            tabs_.choose(page);
            markStale();
        };
    follow({Topic::Achievements, Topic::DailyTasks, Topic::Missions});
    hear<GoalRewarded>([this](const GoalRewarded& reward) {
        if (isOpen()) celebrateGains(game, root(), reward.goods);
    });
}

void QoRAchieve::refresh() {
    if (tabs_.chosen() == AchievePage) refreshAchieve();
    if (tabs_.chosen() == DailyPage) refreshDailyTask();
    if (tabs_.chosen() == MainMissionPage) refreshMainMission();
    refreshUntakeAward();
}

void QoRAchieve::refreshAchieve() {
    const auto all = sortedAchievements(player());
    summary_.setText(fmt::format("已达成 {}/{}", std::ranges::count_if(all, isComplete), all.size()));
    achievements_.show(all, &p_achieve::type,
                       [this](const p_achieve& achieve, Widget& row) { showAchievement(game, row, achieve); });
}

void QoRAchieve::refreshDailyTask() {
    summary_.setText("每天0点重置");
    tasks_.show(sortedDailyTasks(player()), &p_task::id, [this](const p_task& task, Widget& row) {
        showDailyTask(game, row, task, [this](const DailyTaskRow& chosen) { goTo(chosen); });
    });
}

void QoRAchieve::refreshMainMission() {
    summary_.setText("领取奖励后开启下一个任务");
    allDone_.setVisible(player().of<MainMission>().missionList.empty());
    missions_.refresh();
}

void QoRAchieve::refreshUntakeAward() {
    tabs_.setNews(AchievePage, getUntakeAchieveAwardNum(player()));
    tabs_.setNews(DailyPage, getDailyMissionTipsNum(player()));
    tabs_.setNews(MainMissionPage, getUntakeMainMissionAward(player()));
}

void QoRAchieve::goTo(const DailyTaskRow& task) {
    leave();
    root().setVisible(false);  // without the closing effect
    const bool isInVillage = task.func == GotoExpedition || task.func == GotoPlunder || task.func == GotoCollection;
    if (isInVillage && !windows.village()) game.Manager->runScene(village_scene);  // from the town's notice board
    WarPanel& war = game.hud->qorMain->war;
    switch (task.func) {
        case GotoExpedition: return war.showDungeonButtonTips(true);
        case GotoPlunder: return war.showLootButtonTips(true);
        case GotoRevenge: return windows.openPage(message_ui, MailPage::Defences);
        case GotoUseArmy:
            for (const int building : getAllArmyBuildList(player()))
                if (player().buildModel.find(building)->bId == BARRACK) return windows.openPage(barrack_ui, {building});
            return game.tips->showTips("训练营完工后才能训练");
        case GotoDevelopHero: return windows.openPage(ui_HeroDevelop, {});
        case GotoEvolveEquip:
            return windows.openPage(ui_Equip, task.param1 == "2" ? EquipMode::Strengthen : EquipMode::Evolve);
        case GotoLottery: return windows.openPage(wheel_ui);
        default: return;  // the mines stand in the village
    }
}

}  // namespace

void registerMissionWindow(WindowRegistry& windows) { windows.add<QoRAchieve>(achieve_ui); }
