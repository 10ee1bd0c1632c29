#include "ui/battle/battle_panel.h"

#include <fmt/format.h>

#include "core/random.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "guideline/guide_line.h"
#include "player/battle_record.h"
#include "sound/sound_manager.h"
#include "ui/common/depths.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"

namespace {

constexpr Color unwon{0, 0, 0, 180}, hurry{255, 106, 77};
constexpr double betweenCoins = 0.11;  // seconds, for each resource

void bump(Node& node) { node.run(sequence({scaleTo(0.06f, 1.2f), scaleTo(0.14f, 1)}), "bump"); }

ImageView& addPicture(Ui& ui, Node& parent, std::string_view picture, float side, Vec2 at) {
    ImageView& image = parent.make<ImageView>(ui);
    image.setPicture(picture);
    image.setSize({side, side});
    image.setAnchor({0.5f, 0.5f});
    image.setPosition(at);
    return image;
}

}  // namespace

BattlePanel::BattlePanel(Game& theGame, Node& parent, const Plan& plan)
    : game(theGame),
      plan_(plan),
      root_(game.host.ui.load(plan.layout)),
      bind(game.host.ui, *root_, plan.layout),
      time_(bind("Label_Time")),
      broke_(bind("Label_DestroyPro")),
      purses_{&bind.widget(plan.purses[0]), &bind.widget(plan.purses[1]), &bind.widget(plan.purses[2])} {
    parent.addChild(root_, depths::hud);
    for (const char* star : plan.stars) bind.widget(star).setColor(unwon);
    broke_.setText("0%");
}

BattlePanel::~BattlePanel() { root_->removeFromParent(); }

void BattlePanel::showTime(int seconds, bool urgent) {
    if (std::exchange(seconds_, seconds) == seconds) return;
    time_.setText(fmt::format("{}秒", seconds));
    time_.setTextColor(urgent ? hurry : Color{});
    if (urgent) bump(time_);
}

void BattlePanel::resetStarState(int stars) {
    for (; stars_ < stars; ++stars_) lightStar(bind(plan_.stars[static_cast<std::size_t>(stars_)]));
}

void BattlePanel::lightStar(Widget& star) {
    constexpr float side = 150;
    game.sounds->PlayEffect_Game(FightSound::Star);
    ImageView& flying = addPicture(game.host.ui, *root_, "star", side, {designSize.width / 2, 500});
    const auto arrive = [&star] {
        star.setColor({});
        bump(star);
    };
    flying.setScale(0);
    flying.run(sequence({scaleTo(0.3f, 1).eased(Ease::BackOut), delay(0.45f),
                         together({moveTo(0.4f, star.worldBox().centre()), scaleTo(0.4f, star.size().width / side),
                                   rotateBy(0.4f, 360)})
                             .eased(Ease::In),
                         call(arrive), removeSelf()}));
}

void BattlePanel::setStarAndBroke(int percent) {
    if (std::exchange(percent_, percent) == percent) return;
    broke_.setText(fmt::format("{}%", percent));
    bump(broke_);
}

void BattlePanel::flyLoot(const Loot& loot, Vec2 from) {
    if (loot.gold > 0) flyToPurse(GOLD, from);
    if (loot.water > 0) flyToPurse(WATER, from);
    if (loot.oil > 0) flyToPurse(OIL, from);
}

void BattlePanel::flyToPurse(int resource, Vec2 from) {
    Widget& purse = *purses_[static_cast<std::size_t>(resource - GOLD)];
    if (!purse.shownOnStage() || purse.running("rest")) return;
    purse.run(delay(betweenCoins), "rest");
    const Vec2 aside{static_cast<float>(game.host.random.between(-40, 40)), 10};
    ImageView& coin = addPicture(game.host.ui, *root_, getResourceIcon(resource), 30, from);
    coin.run(sequence({jumpTo(0.3f, from + aside, 36), moveTo(0.55f, purse.worldBox().centre()).eased(Ease::In),
                       call([&purse] { bump(purse); }), removeSelf()}));
}

void BattlePanel::showSide(const BattleRecord& side, const char* panel, const char* name) {
    const Bind inside = bind.below(panel);
    showLeague(inside("Panel_League"), side.trophies);
    showClanFlag(inside("Panel_Clan"), side.clan.clan_flag, side.clan.clan_id ? side.clan.clan_name : "");
    inside.label(name).setText(side.role_name);
}

void BattlePanel::showLoot(const Loot& loot, const Names& labels) {
    bind.label(labels[0]).setNumber(loot.gold);
    bind.label(labels[1]).setNumber(loot.water);
    bind.label(labels[2]).setNumber(loot.oil);
}

void BattlePanel::nameForGuide(const char* keyNode, const char* control) {
    game.g_GuideLine->setKeyNode(keyNode, targetOf(bind.widget(control)));
}
