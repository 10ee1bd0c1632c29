/*
 * Shows one base of a clan at war and lets the player step through the others in the roster.
 * Buildings are copied into a model of the view's own, from which the map draws them, and the
 * guards are put beside their buildings. The context arrives with each base and is handed on with
 * the request for the next, so the roster, the battle and the way back survive the change. A new
 * base may refill the same view, which then repeats the two steps of the constructor: base first,
 * panel second.
 */
#include "scene/visit/scouting_view.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/layout/bind.h"
#include "engine/node/stage.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "player/building/storage_rules.h"
#include "player/player.h"
#include "scene/map/map_targets.h"
#include "soldier/unit_rows.h"
#include "ui/clan_war/war_ways.h"
#include "ui/common/depths.h"
#include "ui/common/icons.h"
#include "ui/hud/hud.h"

namespace {

constexpr std::string_view layout = "res/ui/newui/attack_guilddetect.json";
constexpr int towardsTheViewer = 6;  // facing
constexpr int mostStars = 3;

BuildLook lookAtRest(const BuildRecord& record) { return lookOf(record); }

}  // namespace

ScoutingView::ScoutingView(Game& game, const ScoutData& data)
    : game_(game),
      root_(makeLayer()),
      map_(game, base_, lookAtRest, mapPlanOf(ENUM_SCENE_TYPE::ClanWarScouting), VillageMap::Use::Looking) {
    root_->add(map_.view(), depths::map);
    hud_init(game).attachWindows(*root_);
    initGuildBuild(data);
    initCreateMenu_guild();
}

std::optional<Target> ScoutingView::targetNamed(const std::string& name) { return villageTarget(*game_.Manager, name); }

bool ScoutingView::refill(const ScoutData& data) {
    initGuildBuild(data);
    initCreateMenu_guild();
    return true;
}

// The selection ends while the old buildings are still there. Heroes come last, because showHero()
// looks up their building in the new list; clearing the sprites drops the guards of the base
// before.
void ScoutingView::initGuildBuild(const ScoutData& data) {
    map_.endChooseBuild();
    roleId_ = data.role_id;
    context_ = data.context;
    base_.buildList = data.buildings;
    map_.initBuild();
    heroSpriteList_.clear();
    for (const p_guard_hero& hero : data.heroes) showHero(hero);
}

void ScoutingView::showHero(const p_guard_hero& hero) {
    const BuildRecord* hall = base_.find(hero.build_idx);
    // A guard whose building is not in the list, or whose type and level are no known unit, is
    // left out.
    if (!hall || !isUnit(hero.hero_typeid, hero.level)) return;
    MapView& view = *map_.view();
    const MapPoint anchor = placeOf(*hall).anchor;
    auto guard = std::make_unique<UnitView>(map_.art(), view.buildLayer(), hero.hero_typeid, hero.level);
    // Tile points are counted at twice the anchor's scale: an anchor at (10, 12) puts the guard at
    // (18, 22).
    guard->setPosition(view.convertPointToTilePoint({2 * anchor.x - 2, 2 * anchor.y - 2}));
    guard->play("gua", towardsTheViewer);
    heroSpriteList_.push_back(std::move(guard));
}

// Makes the panel anew for each member, so that nothing of the last one stays where the war's record tells nothing.
void ScoutingView::initCreateMenu_guild() {
    if (panel_) panel_->removeFromParent();
    panel_ = game_.host.ui.load(layout);
    root_->addChild(panel_, depths::hud - 1);
    const Bind panel(game_.host.ui, *panel_, layout);
    panel.widget("Button_Forword").onTap = [this] { scoutNeighbour(-1); };
    panel.widget("Button_Next").onTap = [this] { scoutNeighbour(1); };
    panel.widget("Button_BacktoWarMap").onTap = [this] { backToWarMap(); };

    const auto& roster = context_.roster;
    Widget& attack = panel("Button_AttackNow");
    attack.onTap = [this] { attackWarBase(game_, context_.battle_id, roleId_); };
    // Even when an attack is allowed, the button stays hidden if the player's own id is in the
    // scouted roster.
    attack.setVisible(context_.mayAttack && std::ranges::find(roster, game_.MyPlayer->pId) == roster.end());
    // The third of 15 members reads "3/15".
    if (!roster.empty()) panel.label("Label_EnemyNum").setText(fmt::format("{}/{}", countNowNum(0), roster.size()));

    // Both an unset function and an unknown member end up as no value; the names, rewards and best
    // attack then stay as the layout has them.
    const auto member = context_.member ? context_.member(roleId_) : std::nullopt;
    if (!member) return devLog("war data read faild");
    initMenuData(panel, *member);
}

void ScoutingView::initMenuData(const Bind& panel, const ScoutedMember& member) const {
    panel.label("Label_TargetName").setText(member.name);
    panel.label("Label_TargetGuildName").setText(member.clanName);
    panel.image("Image_TargetGuildLogo").setPicture(getClanFlagIcon(member.clanFlag));

    const auto [gold, water, oil] = member.reward;
    // The storage array starts at GOLD, hence the offset. A player without room for oil sees 0 as
    // the oil reward.
    const bool storesOil = getAllRam(game_.MyPlayer->buildModel.buildList)[OIL - GOLD] > 0;
    panel.label("Label_GoldNum").setNumber(gold);
    panel.label("Label_WaterNum").setNumber(water);
    panel.label("Label_OilNum").setNumber(storesOil ? oil : 0);

    panel.widget("Panel_BestBattle").setVisible(member.bestAttack.has_value());
    if (!member.bestAttack) return;
    panel.label("Label_BestAttackerName").setText(member.bestAttack->attacker_name);
    panel.label("Label_DestroyPro").setText(fmt::format("{}%", member.bestAttack->damage));
    // Two stars light the first and second picture and hide the third.
    for (int star = 1; star <= mostStars; ++star)
        panel.widget(numbered("Image_BattleStar", star, "_On")).setVisible(star <= member.bestAttack->star);
}

// A member who isn't in the roster counts as standing before the first one.
int ScoutingView::countNowNum(int step) const {
    const auto& roster = context_.roster;
    const int last = static_cast<int>(roster.size());
    const auto found = std::ranges::find(roster, roleId_);
    const int place = (found == roster.end() ? 0 : static_cast<int>(found - roster.begin()) + 1) + step;
    // The roster is a ring. Among 5 members, a step of 1 from place 5 gives 6 and wraps to 1, and
    // a step of -1 from place 1 gives 0 and wraps to 5. An empty roster gives 0, whatever the
    // step.
    if (place < 1 || last == 0) return last;
    return place > last ? 1 : place;
}

void ScoutingView::scoutNeighbour(int step) {
    const int place = countNowNum(step);
    // Zero means an empty roster. Other places count from 1, so the index below is one less.
    if (place == 0) return;
    map_.endChooseBuild();
    game_.Manager->entries.send_watch_guild(context_.roster[place - 1], context_);
}

void ScoutingView::backToWarMap() {
    // A context that brings no way back leads to the player's own village instead.
    if (!context_.backToWarMap) return game_.Manager->runScene(village_scene);
    context_.backToWarMap();
}

void registerScoutingScene(GameManager& manager) {
    manager.registerScene(scouting_scene,
                          [](Game& game, const ScoutData& data) { return std::make_unique<ScoutingView>(game, data); });
}
