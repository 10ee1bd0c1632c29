/*
 * Draws the overlay of a card battle from the values passed with each call. Because calls may come
 * in every frame, texts and life bars are compared with what is already there before widgets are
 * touched. A list is rebuilt only when its figures change; a mere loss of life updates the rows in
 * place. Both lists share one routine, which takes the layout and widget names of its side from a
 * Bars entry.
 */
#include "ui/arena/card_battle_panel.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/constants_card.h"
#include "common/constants_files.h"
#include "config/tables.h"
#include "engine/figure/figure.h"
#include "engine/node/action.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "hero/hero_config.h"
#include "player/card/card_formation.h"
#include "ui/common/depths.h"
#include "ui/common/pieces/inner.h"

namespace {

constexpr const char* layout = "res/ui/newui/attack_dungeon.json";

struct Face {
    std::string icon, name, ground;
};

// Monsters are looked up first, so an id found in both tables shows the monster. Monsters have no
// ground picture, and an unknown card gives empty strings instead of failing.
Face faceOf(int cardId) {
    if (const MonsterRow* monster = g_CSVHashConfig.monster.find(cardId)) return {monster->icon, monster->name, ""};
    const HeroRow* hero = g_CSVHashConfig.hero.find(heroTypeOfCard(cardId));
    return hero ? Face{hero->icon, hero->name, GetHeroColorImage(hero->color)} : Face{};
}

bool showsSameCards(const std::vector<BloodBar>& a, const std::vector<BloodBar>& b) {
    // Only the figures and their order count. Figures 1, 2 with less life than before are the same
    // cards; 2, 1 or a third figure are not. The card id is not compared, so a figure is taken to
    // keep its card.
    return std::ranges::equal(a, b, {}, &BloodBar::figure, &BloodBar::figure);
}

}  // namespace

CardBattlePanel::CardBattlePanel(Game& game, Node& scene)
    : game_(game),
      root_(game.host.ui.load(layout)),
      bind_(game.host.ui, *root_, layout),
      own_{bind_("ListView_Our"), "res/ui/newui/attack_dungeon_hero.json", "Panel_HeroHead", "Label_HeroName", {}},
      opposing_{
          bind_("ListView_Enemy"), "res/ui/newui/attack_dungeon_enemy.json", "Panel_EnemyHead", "Label_EnemyName", {}},
      attack(bind_("Button_AttackNow")),
      formation(bind_("Button_Formation")),
      waiver(bind_("Button_Waiver")),
      exit(bind_("Button_Exit")),
      speed(bind_("Button_PlayMode")),
      automatic(bind_("CheckBox_Auto")) {
    // The panel keeps root_ as well as giving it to the scene, since its lists and buttons are
    // references into that tree.
    scene.addChild(root_, depths::buildMenu);
    for (Button* button : {&attack, &formation, &waiver, &exit}) button->setVisible(false);
    for (Bars* bars : {&own_, &opposing_}) bars->list.pauseTouches(true);
    showSearch(false);
    hideFight();
}

void CardBattlePanel::setText(std::string_view name, std::string_view text) {
    Label& label = bind_(name);
    if (label.text() != text) label.setText(text);
}

void CardBattlePanel::showFight(int round, std::vector<BloodBar> own, std::vector<BloodBar> opposing) {
    bind_.widget("Panel_Round").setVisible(true);
    setText("Label_Round", fmt::format("{}/{}", round, mostCardRounds));
    show(own_, std::move(own));
    show(opposing_, std::move(opposing));
}

void CardBattlePanel::hideFight() {
    bind_.widget("Panel_Round").setVisible(false);
    own_.list.setVisible(false);
    opposing_.list.setVisible(false);
}

void CardBattlePanel::show(Bars& bars, std::vector<BloodBar> wanted) {
    // Comes before the early return, because hideFight hides the list but leaves shown as it was;
    // the same bars shown again would otherwise stay hidden.
    bars.list.setVisible(true);
    if (wanted == bars.shown) return;
    if (!showsSameCards(wanted, bars.shown)) {
        bars.list.clear();
        for (const BloodBar& bar : wanted) {
            Widget& row = bars.list.append(game_.host.ui.load(bars.layout));
            const Face face = faceOf(bar.cardId);
            inner::setPicture(row, "Image_Ground", face.ground);
            inner::setPicture(row, bars.head, face.icon);
            inner::setText(row, bars.name, face.name);
        }
    }
    // Replaced only now, since the test above needs the previous bars. From here on row i belongs
    // to shown[i].
    bars.shown = std::move(wanted);
    for (std::size_t i = 0; i < bars.shown.size(); ++i) {
        Widget& row = *bars.list.row(i);
        inner::named<ProgressBar>(row, "ProgressBar_HP")->setShare(bars.shown[i].life, bars.shown[i].allLife);
        // A fallen card keeps its row and is merely faded, so rows and bars still match by index.
        row.setOpacity(bars.shown[i].life > 0 ? 1 : 0.45f);
    }
}

// Uses the same two labels as showSides, so whichever of the two was called last is what is seen.
void CardBattlePanel::showPlace(std::string_view dungeon, int wave, int waves) {
    setText("Label_Left", dungeon);
    setText("Label_Right", fmt::format("第{}/{}波", wave, waves));
}

void CardBattlePanel::showSides(std::string_view attacker, std::string_view defender) {
    setText("Label_Left", attacker);
    setText("Label_Right", defender);
}

void CardBattlePanel::showPace(bool shown, int step) {
    constexpr const char* captions[] = {"1x", "2x", "4x"};
    speed.setVisible(shown);
    // Steps count from 1: step 1 gives 1x and step 3 gives 4x. The caption is looked up even when
    // shown is false, so step must be from 1 to 3 in either case.
    setText("Label_PlayMode", captions[step - 1]);
}

void CardBattlePanel::showAutomatic(bool shown) { bind_.widget("Panel_Auto").setVisible(shown); }

void CardBattlePanel::showSearch(bool shown) {
    waiver.setVisible(shown);
    bind_.widget("Panel_SearchHint").setVisible(shown);
}

// A strip of painting opens across the screen, and the words are stamped onto it.
void CardBattlePanel::announce(News news, double seconds) {
    constexpr float turn = 0.2f;
    Widget& strip = root_->add(game_.host.ui.load("res/ui/newui/card_announcement.json"));
    strip.setAnchor({0.5f, 0.5f});
    strip.setPosition({root_->size().width / 2, root_->size().height * 0.78f});
    strip.setScale(Vec2{1, 0.01f});
    // The given time covers opening, waiting and fading: 2 seconds are split into 0.2, 1.6 and
    // 0.2. It should be at least 0.4, or the wait becomes negative. Removing the strip at the end
    // takes the words with it, as they are its child.
    strip.run(sequence({scaleTo(turn, 1).eased(Ease::Out), delay(static_cast<float>(seconds) - 2 * turn), fadeOut(turn),
                        removeSelf()}));

    const char* words = news == Start ? "zhandoukaishi" : "faxianbaozang";
    Figure& figure = strip.add(game_.host.figures.makeFrom(std::string(jq_scene_fb_tx_path) + words));
    figure.play("run");
    figure.setPosition({strip.size().width / 2, strip.size().height / 2});
    figure.setScale(2);
    // Twice as long as the opening, so the words are still settling from double size for 0.2
    // seconds after the strip is fully open. The easing carries them slightly past their final
    // size and back.
    figure.run(scaleTo(2 * turn, 1).eased(Ease::BackOut));
}
