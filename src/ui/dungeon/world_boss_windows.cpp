/*
 * Leads the player into an attack on the world boss and, after a lost wave, offers to go on for a
 * price. Both windows draw from the one boss record in the player's card dungeons and read it
 * afresh at each refresh or tap, so they keep no copy that could age. The launch window asks to
 * enter with the record's dungeon and wave. The recovery window asks for a revival and then either
 * lets the fight go on or notes the attack for later, if the fight has been left meanwhile.
 */
#include <fmt/format.h>

#include "config/design_config.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "game_manager.h"
#include "net/requests.h"
#include "player/card/card_dungeons.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "scene/card/card_scenes.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/dungeon_formation.h"
#include "ui/dungeon/dungeon_ways.h"
#include "ui/dungeon/pages.h"
#include "ui/hero/pages.h"

namespace {

const DungeonWorldBoss& bossOf(const Player& player) { return player.of<CardDungeons>().worldBossDungeon; }

// Waves count from 1, so wave 2 takes boss_image[1]. Wave 0, a wave past the end of the list and
// an empty entry all fall back to the common image. The range is tested before the entry is read.
// The result refers into the row, which must outlive it.
const std::string& pictureOf(const ActiveDungeonRow& boss, int wave) {
    const bool hasOwn = wave >= 1 && wave <= std::ssize(boss.boss_image) && !boss.boss_image[wave - 1].empty();
    return hasOwn ? boss.boss_image[wave - 1] : boss.image;
}

// Serves the ranking and the player's own line alike. A rank of 0 or less means no place and is
// shown as a dash.
void setItemInfo(Widget& row, const p_damage_rank& entry) {
    inner::setText(row, "Label_rank", entry.rank > 0 ? std::to_string(entry.rank) : "-");
    inner::setText(row, "Label_name", entry.name);
    inner::setText(row, "Label_damage", std::to_string(entry.damage));
}

// The boss as all players have left it, who has hurt it most, and the way into an attack.
class WorldBossDungeonLaunchUI : public Window {
public:
    explicit WorldBossDungeonLaunchUI(const WindowSetup& setup);

private:
    void refresh() override;

    DungeonFormationUI formationUI{bind.widget("Panel_formation"), player()};
    ListView& rankItemList = bind("ListView_rank");
    ProgressBar& progress_ = bind("ProgressBar_boss");
};

WorldBossDungeonLaunchUI::WorldBossDungeonLaunchUI(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/dungeon_world_boss.json") {
    closeWith({"Btn_Close", "Button_back"});
    bind.widget("Button_heroes").onTap = [this] { formationUI.chooseHeroes(windows); };
    bind.widget("Button_launch").onTap = [this] {
        // Read at the tap and not when the window is built, because dungeon and wave can move on
        // while it is open.
        const DungeonWorldBoss& boss = bossOf(player());
        if (RequireDungeonWorldBossEnter(game, boss.curDungeonId, boss.curWave)) leave();
    };
    follow({Topic::Cards, Topic::Heroes, Topic::Expeditions});
}

void WorldBossDungeonLaunchUI::refresh() {
    // Comes before the early return, so the formation is drawn even when the boss has no row.
    formationUI.refresh();
    const DungeonWorldBoss& boss = bossOf(player());
    const ExpeditionRow* row = getDungeonCSVConfig(boss.curDungeonId);
    if (!row) return;
    // A boss without a row of looks keeps the picture that is there already.
    if (const ActiveDungeonRow* looks = g_CSVHashConfig.activeDungeon.find(row->id))
        bind.image("Image_boss_icon").setPicture(pictureOf(*looks, boss.curWave));
    const int waves = g_DesignConfig.world_boss_wave_num;
    const int attacksLeft = expeditions(player()).getRemainEnterDungeonCount(row->id);
    bind.label("Label_wave_count").setText(fmt::format("正在挑战: {}/{}波", boss.curWave, waves));
    bind.label("Label_boss_hp_percent").setText(fmt::format("进度: {}%", boss.curBossProgress));
    progress_.setPercent(static_cast<float>(boss.curBossProgress));
    // A max_count of 0 stands for no limit, so the words for that replace the number.
    bind.label("Label_remain_count")
        .setText("剩余进攻次数: " + (row->max_count ? std::to_string(attacksLeft) : "无限制"));

    // The rank serves as the key of a row, so it has to differ between the entries.
    rankItemList.show(boss.rankList, &p_damage_rank::rank,
                      [](const auto& entry, Widget& at) { setItemInfo(at, entry); });
    bind.widget("Label_no_ranks").setVisible(boss.rankList.empty());
    setItemInfo(bind("Panel_self_rank"), {.rank = boss.myRank, .damage = boss.myDamage});
    Widget& launch = bind("Button_launch");
    setUsable(launch, boss.curWave < waves);
    // Only adds grey and never takes it away, so it has to follow setUsable. The button still
    // answers, unlike after the last wave.
    if (attacksLeft == 0 || !expeditions(player()).isDungeonUnlock(row->id)) launch.setGray(true);  // a tap says why
    // The exact opposite of the test for the launch button: of 10 waves, wave 9 can still be
    // launched, while at wave 10 the button is off and this label shows.
    bind.widget("Label_last_wave").setVisible(boss.curWave >= waves);
}

// After a lost wave: go on for coins or gems, or leave.
class WorldBossDungeonRecoverSetUI : public Window {
public:
    explicit WorldBossDungeonRecoverSetUI(const WindowSetup& setup);
    void opened(const DungeonPage& page) { dungeonId = page.dungeonId; }
    static std::vector<DungeonPage> examples(Game&) { return {{4001}}; }

private:
    void refresh() override;
    bool back() override;
    void RequireDungeonWorldBossRevive(int moneyType);

    int dungeonId = 0;
    DungeonFormationUI formationUI{bind.widget("Panel_formation"), player()};
};

WorldBossDungeonRecoverSetUI::WorldBossDungeonRecoverSetUI(const WindowSetup& setup)
    : Window(setup, "res/ui/newui/dungeon_world_boss_recover_set.json") {
    for (const char* name : {"Btn_Close", "Button_exit"}) bind.widget(name).onTap = [this] { back(); };
    bind.widget("Button_gold_challenge").onTap = [this] { RequireDungeonWorldBossRevive(WATER); };
    bind.widget("Button_gem_challenge").onTap = [this] { RequireDungeonWorldBossRevive(GEM); };
    bind.widget("Button_change_formation").onTap = [this] { windows.openPage(ui_HeroFramework); };
    follow({Topic::Cards, Topic::Heroes, Topic::Account});
}

// Giving up closes the result panel as well. A revival only leaves this window.
bool WorldBossDungeonRecoverSetUI::back() {
    leave();
    closeResultPanel(game);
    return true;
}

void WorldBossDungeonRecoverSetUI::refresh() {
    const DungeonWorldBoss& boss = bossOf(player());
    formationUI.refresh();
    bind.label("Label_value_cur_damage").setNumber(boss.curDamage);
    bind.label("Label_value_total_damage").setNumber(boss.myDamage);
    // The count is optional, and a dash stands for one that is not there.
    bind.label("Label_value_remain_recover_count")
        .setText(boss.recoverCount ? std::to_string(*boss.recoverCount) : "-");
    if (const DungeonRow* row = g_CSVHashConfig.dungeon.find(dungeonId)) {
        // Two pairs of kind and amount. The first belongs to the coin button and the second to the
        // gem button, which send WATER and GEM whatever the row says, so the row has to list them
        // in that order.
        const auto [kindA, amountA, kindB, amountB] = row->revive_cost;
        bind.label("Label_recover_tip")
            .setText(fmt::format("是否花费{}{}或者{}{}继续挑战?", amountA, getResNameByType(kindA), amountB,
                                 getResNameByType(kindB)));
        showPrice(bind("Button_gold_challenge"), {kindA, amountA}, player());
        showPrice(bind("Button_gem_challenge"), {kindB, amountB}, player());
    }
    // Has to come after the question about the price, because it overwrites the same label.
    if (!boss.mayRevive()) bind.label("Label_recover_tip").setText("已不能继续复活");
    // The buttons are only greyed: a tap still reaches RequireDungeonWorldBossRevive, which says
    // that no revival is left.
    for (const char* name : {"Button_gold_challenge", "Button_gem_challenge"})
        bind.widget(name).setGray(!boss.mayRevive());
}

void WorldBossDungeonRecoverSetUI::RequireDungeonWorldBossRevive(int moneyType) {
    if (!bossOf(player()).mayRevive()) return game.tips->showTips("复活次数已用完");
    // Remembers the scene that is running when the revival is asked for, without keeping it alive.
    // That is how the reply can tell whether the fight is still there.
    const std::weak_ptr<Node> fight = game.Manager->currentScene()->root();
    player()
        .requests.request(c2s_dungeon_boss_revive{moneyType})
        .holds(busy())
        .accepted(life, [=, this, id = dungeonId] {
            leave();
            // The fight counts as left if its scene is gone or if a change of scene is already
            // awaited. The revival has been accepted all the same, so the attack is noted as begun
            // under its dungeon.
            const bool hasLeft = fight.expired() || game.Manager->awaitsScene();
            if (hasLeft) player().of<CardDungeons>().begunAttack = {id, {}};
        });
}

}  // namespace

void registerWorldBossWindows(WindowRegistry& windows) {
    windows.add<WorldBossDungeonLaunchUI>(world_boss_launch_ui);
    windows.add<WorldBossDungeonRecoverSetUI>(world_boss_recover_ui);
}
