#include "ui/battle/result_screen.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/figure/figure.h"
#include "engine/node/action.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "hero/hero_config.h"
#include "item/award_cell.h"
#include "magic/effect.h"
#include "player/expedition/expedition_awards.h"
#include "player/reward/arrivals.h"
#include "sound/sound_manager.h"
#include "ui/battle/army_cells.h"
#include "ui/common/depths.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_effects.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/attack_result.json";
constexpr int heroSlots = 3;
constexpr float firstStarAfter = 0.5f, betweenStars = 0.3f, flight = 0.5f;

// A conquest or a friendly fight brings nothing: stars and banner move down into the room of the gains.
void closeGapWithoutGains(const Bind& bind) {
    Widget& gains = bind("Panel_Gains");
    if (std::ranges::any_of(gains.children(), [](const auto& panel) { return panel->visible(); })) return;
    for (Widget* above : {&bind.widget("Panel_Stars"), &bind.widget("Panel_Banner")})
        above->setPosition(above->position() - Vec2{0, gains.size().height * 0.75f});
}

// One star is a victory, but makes or frees no vassal.
const char* whatStarsLack(const BattleOutcome& outcome) {
    if (outcome.stars == 3) return "";
    if (outcome.forFriend) return "好友还没有重获自由：需要三星";
    if (outcome.type == BATTLE_TYPE::Conquest) return "还没有收他为奴：需要三星";
    return outcome.type == BATTLE_TYPE::Revolt ? "还没有重获自由：需要三星" : "";
}

}  // namespace

ResultScreen::ResultScreen(Game& game, Node& parent, const BattleOutcome& outcome, std::function<void()> backHome)
    : game_(game),
      art_{game.host.files, game.host.pictures, game.host.ui, game.host.figures},
      root_(game.host.ui.load(layout)),
      bind_(game.host.ui, *root_, layout) {
    const bool won = outcome.stars > 0;
    root_->name = "BattleResult";
    root_->tag = won;
    parent.addChild(root_, depths::hud + 1);
    bind_.label("Label_Win").setVisible(won);
    bind_.label("Label_Fail").setVisible(!won);
    bind_.label("Label_ResultValue").setText(fmt::format("{}%", outcome.destroyed));
    if (Panel& banner = bind_("Panel_Banner"); !won) banner.setBox("panel_dark");
    bind_.label("Label_StarsLack").setText(whatStarsLack(outcome));
    showLoot(outcome);
    showLeagueBonus(outcome);
    if (outcome.type == BATTLE_TYPE::Expedition) showExpedition(outcome);
    closeGapWithoutGains(bind_);
    showArmy(outcome.used);
    const std::string loss = wordsOfLoss(outcome.lost);
    bind_.label("Label_Lost").setText(loss);
    if (!loss.empty()) bind_.widget("Label_Used").setVisible(false);  // the line stands in its place
    for (int star = 1; star <= 3; ++star) {
        bind_.widget(numbered("Image_Star", star, "_on")).setVisible(false);
        if (star <= outcome.stars) throwStar(star);
    }

    if (won) shine();

    Button& back = bind_("Button_Backhome");
    back.onTap = std::move(backHome);
    if (outcome.type == BATTLE_TYPE::ClanWar) back.setTitle("返回");
    game.g_GuideLine->setKeyNode("BattleResult", targetOf(*root_));
    game.g_GuideLine->setKeyNode("ButtonAttackResultBack", targetOf(back));
    popUp(*root_, bind_.widget("Panel_Banner"));
}

ResultScreen::~ResultScreen() { root_->removeFromParent(); }

void ResultScreen::countUp(const char* label, int number) {
    RunningNumber& running = *numbers_.emplace_back(std::make_unique<RunningNumber>(bind_.label(label)));
    running.set(0);
    running.runTo(number);
}

void ResultScreen::showLoot(const BattleOutcome& outcome) {
    const bool paysLater = outcome.type == BATTLE_TYPE::ClanWar && !outcome.loot.any();
    bind_.widget("Panel_WillGet").setVisible(bringsLoot(outcome.type) && !paysLater);
    countUp("Label_GetGoldValue", outcome.loot.gold);
    countUp("Label_GetWaterValue", outcome.loot.water);
    countUp("Label_GetOilValue", outcome.loot.oil);
    Label& trophies = bind_("Label_GetCupValue");
    trophies.setNumber(outcome.trophies);
    if (outcome.trophies < 0) trophies.setTextColor(game_.host.ui.textStyle("bad").color);

    Widget &oil = bind_("Image_GetOil"), &cup = bind_("Image_GetCup");
    cup.setVisible(outcome.type != BATTLE_TYPE::ClanWar);
    oil.setVisible(outcome.loot.oil > 0);
    if (!oil.visible()) cup.setPosition(oil.position());
}

void ResultScreen::showLeagueBonus(const BattleOutcome& outcome) {
    bind_.widget("Panel_RootReward").setVisible(outcome.bonus.any());
    countUp("Label_RewardGold", outcome.bonus.gold);
    countUp("Label_RewardWater", outcome.bonus.water);
    countUp("Label_RewardOil", outcome.bonus.oil);
    showLeague(bind_("Panel_League"), outcome.leagueTrophies);
}

void ResultScreen::showExpedition(const BattleOutcome& outcome) {
    const s2c_dungeon_result& rewards = outcome.rewards;
    bind_.widget("Panel_DungeonHeroes").setVisible(!outcome.heroes.empty());
    const p_id_num money = moneyIn(rewards.money);
    countUp("Label_DungeonGoldValue", money.num);
    bind_.image("Image_DungeonGold").setPicture(getResourceIcon(money.id));
    for (int slot = 1; slot <= heroSlots; ++slot) {
        const bool isFilled = slot <= std::ssize(outcome.heroes);
        bind_.widget(numbered("Panel_HeroExp", slot)).setVisible(isFilled);
        if (isFilled) showHero(slot, outcome.heroes[static_cast<std::size_t>(slot - 1)], rewards.exp);
    }

    ListView& items = bind_("ListView_ItemReward_List");
    for (const int hero : rewards.heros)
        setInfo(game_, items.append(makeAwardCell(game_.host.ui)), {.id = hero, .isHero = true});
    for (const auto& [item, count] : rewards.item)
        setItemInfo(game_, items.append(makeAwardCell(game_.host.ui)), item, count);
    bind_.widget("Label_NoItems").setVisible(items.count() == 0);

    // The panel is as wide as what was found.
    Widget& found = bind_("Panel_DugeonReward");
    constexpr float narrowest = 350;  // the money beside its heading
    found.setSize({std::max(narrowest, found.size().width - items.emptyLength()), found.size().height});
    found.setVisible(true);
}

void ResultScreen::showHero(int slot, const Hero& hero, int experience) {
    const HeroRow* row = g_CSVHashConfig.hero.find(hero.type_id);
    const bool rises = experience > 0 && hero.exp + experience >= GetUpgradeExperience(hero.level, hero.color);
    bind_.image(numbered("Image_HeroGround", slot)).setPicture(GetHeroColorImage(hero.color));
    bind_.image(numbered("Image_HeroIcon", slot)).setPicture(row ? row->icon : "");
    bind_.image(numbered("Image_Rim", slot)).setPicture(GetHeroFrameImage(hero.color));
    bind_.label(numbered("Label_GetExp", slot)).setText(fmt::format("Exp: +{}", experience));
    bind_.widget(numbered("Image_LevelUP", slot)).setVisible(rises);
}

// The cells stand in the middle as long as they fit side by side.
void ResultScreen::showArmy(const Troops& used) {
    constexpr float gap = 4;
    ListView& list = bind_("ListView_LostArmyList");
    float width = 0;
    for (const p_troop_info& kind : used)
        width += list.append(getSoldierItemUI(game_.host.ui, kind)).size().width + gap;
    list.setPosition(list.position() + Vec2{std::max(0.0f, (list.size().width - width + gap) / 2), 0});
    bind_.widget("Label_Used").setVisible(!used.empty());
}

void ResultScreen::shine() {
    Widget& stars = bind_("Panel_Stars");
    const Vec2 middle{stars.size().width / 2, stars.size().height / 2};
    const auto rays =
        addEffect(art_, "res/effect/lottery/ts_wuping/ts_wuping", {stars, middle, -1, 0.1f, "gongxinihuode"});
    rays->run(sequence({delay(firstStarAfter), scaleTo(0.8f, 1.9f).eased(Ease::Out)}));
}

void ResultScreen::throwStar(int number) {
    Widget& star = bind_(numbered("Image_Star", number, "_on"));
    const Vec2 place = star.position();
    const auto land = [this, &star] {
        star.setGlobalDepth(0);
        const Vec2 middle = star.parent()->toOwn(star.worldBox().centre());
        for (const float scale : {0.5f, 1.0f})
            playEffect(art_, "res/build/scene_animation/uitx_jsjm", {*star.parent(), middle, 1, scale});
        game_.sounds->PlayEffect_Game(FightSound::Star);
        star.parent()->run(sequence({moveBy(0.05f, {0, -8}), moveBy(0.1f, {0, 8})}));
    };
    star.setPosition(place - Vec2{100, 700});
    star.setScale(0.3f);
    star.setGlobalDepth(1);  // it flies before the plates
    star.run(sequence({delay(firstStarAfter + betweenStars * static_cast<float>(number - 1)), show(),
                       together({sequence({scaleTo(0.3f, 1.3f), scaleTo(0.2f, 1)}), rotateBy(flight, -360),
                                 jumpTo(flight, place, 350)}),
                       call(land)}));
}
