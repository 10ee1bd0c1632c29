#include "ui/expedition/map_points.h"

#include <fmt/format.h>

#include <algorithm>

#include "config/design_config.h"
#include "engine/figure/figure.h"
#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "magic/effect.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/one_by_one.h"
#include "ui/common/window_effects.h"
#include "ui/expedition/expedition_looks.h"

namespace {

constexpr std::string_view pointLayout = "res/ui/newui/expedition_point.json";
constexpr int roadDepth = 1, pointDepth = 2, markedDepth = 3, speakingDepth = 4;
constexpr Color lockedTint{190, 190, 195};

Vec2 placeOf(const std::array<int, 2>& place) { return {static_cast<float>(place[0]), static_cast<float>(place[1])}; }

MapArt artOf(Game& game) { return {game.host.files, game.host.pictures, game.host.ui, game.host.figures}; }

int chiefOf(int chapter) { return chapter * 1000 + 5; }  // a row of monster.csv

}  // namespace

ExpeditionPointUI::ExpeditionPointUI(Game& game, Node& map, const ExpeditionRow& row, const ExpeditionRow* from,
                                     bool isChief)
    : game_(game),
      row_(row),
      isChief_(isChief),
      root_(map.add(game.host.ui.load(pointLayout), pointDepth)),
      bind_(game.host.ui, root_, pointLayout),
      road_(map.add(std::make_shared<Node>(), roadDepth)) {
    root_.name = numbered("Point_", row.id);
    root_.setPosition(placeOf(row.map_pos));
    bind_.label("Label_name").setText(row.name);
    // Large pictures are files of their own, while a small one in grey would have its whole sheet decoded again.
    bind_.image("Image_village").setPicture(largePictureOf(row));
    if (isChief) {
        constexpr float larger = 1.55f;
        const Vec2 rise{0, button().size().height * (larger - 1) / 2};
        button().setScale(larger);
        button().setPosition(button().position() + rise);
        Widget &arrow = bind_("Image_arrow"), &head = bind_("Panel_head");
        arrow.setPosition(arrow.position() + rise * 2);
        head.setPosition(head.position() + Vec2{30, 0});
    }
    if (from) layRoad(game.host.ui, road_, placeOf(from->map_pos), placeOf(row.map_pos));
}

Target ExpeditionPointUI::target() const {
    Target village = targetOf(button());
    village.box = [picture = village.box, plate = targetOf(bind_.widget("Panel_name")).box]() -> std::optional<Rect> {
        const auto above = picture(), below = plate();
        if (!above || !below) return std::nullopt;
        const float left = std::min(above->origin.x, below->origin.x), bottom = below->origin.y;
        const Vec2 middle = above->centre();
        return Rect{{left, bottom}, {2 * (middle.x - left), above->origin.y + above->size.height - bottom}};
    };
    return village;
}

void ExpeditionPointUI::setLock(bool unlocked) {
    button().setEnabled(unlocked);
    button().setGray(!unlocked);
    bind_.label("Label_name").setColor(unlocked ? Color{} : lockedTint);
    road_.setOpacity(unlocked ? 1 : 0.45f);
}

void ExpeditionPointUI::setStarCount(int stars) {
    const int before = std::exchange(stars_, stars).value_or(stars);
    Widget& row = bind_("Panel_stars");
    row.setVisible(stars > 0);
    if (stars == before && isRevealing(row)) return;
    showStars(row, std::min(before, stars));
    if (stars <= before) return;
    const auto light = [&row, before](std::size_t i) { lightStar(row, before + 1 + static_cast<int>(i)); };
    revealOneByOne(row, {.count = static_cast<std::size_t>(stars - before), .pace = 0.35, .reveal = light});
}

void ExpeditionPointUI::setMarked(bool marked) {
    Panel& plate = bind_("Panel_name");
    plate.setBox(marked ? "title" : "hud");
    Widget& arrow = bind_("Image_arrow");
    arrow.setVisible(marked);
    if (marked && !marker_) {
        MapArt art = artOf(game_);
        const Vec2 foot{root_.size().width / 2, root_.size().height / 2 - roadBelowMiddle};
        marker_ = addEffect(art, "res/effect/dungeon/fbdt_icon",
                            {.parent = root_, .at = foot, .depth = -1, .scale = isChief_ ? 2.0f : 1.4f})
                      .get();
        arrow.run(repeatForever(sequence({moveBy(0.45f, {0, 14}), moveBy(0.45f, {0, -14})}).eased(Ease::SineInOut)));
    }
    if (marker_) marker_->setVisible(marked);
    arrange();
}

void ExpeditionPointUI::setRequirement(const std::string& text) {
    bind_.widget("Panel_require").setVisible(!text.empty());
    bind_.label("Label_require").setText(text);
    arrange();
}

// Arrow and words reach over the neighbours, and must lie before them.
void ExpeditionPointUI::arrange() {
    const int quietDepth = bind_.widget("Image_arrow").visible() ? markedDepth : pointDepth;
    root_.setDepth(bind_.widget("Panel_require").visible() ? speakingDepth : quietDepth);
}

void ExpeditionPointUI::refresh(const ExpeditionRules& rules) {
    bind_.widget("Panel_count").setVisible(row_.type == DungeonType::Elite && rules.isDungeonUnlock(row_.id));
    bind_.label("Label_count").setText(fmt::format("{}/{}", rules.getEnterDungeonCount(row_.id), row_.max_count));

    const HeroRow* captive = rules.isDungeonPassed(row_.id) ? nullptr : heroWonAt(row_.id);
    bind_.widget("Panel_head").setVisible(captive || isChief_);
    if (captive || isChief_)
        bind_.image("Image_head").setPicture(captive ? captive->icon : getMonsterIcon(chiefOf(chapterOf(row_))));
}

ChapterChest::ChapterChest(Game& game, const Bind& map, int number)
    : game_(game),
      root_(map(numbered("Panel_chapter_", number))),
      button_(map(numbered("Button_chapter_", number))),
      picture_(map(numbered("Image_chapter_", number))),
      stars_(map(numbered("Label_chapter_", number))),
      glow_(highlight(game, button_, HighlightKind::Gift, 2.2f)) {
    root_.setDepth(pointDepth);
}

void ChapterChest::show(const ExpeditionRules& rules, const ExpeditionPageRow* page) {
    root_.setVisible(page);
    chapterId_ = page ? page->chapter_id : 0;
    if (!page) return;
    root_.setPosition(placeOf(page->award_pos));
    const auto [gathered, total] = rules.starsOf(*page);
    stars_.setText(fmt::format("{}/{}", gathered, total));
    picture_.setPicture(rules.isSectionAwardTaken(chapterId_) ? g_DesignConfig.expedition_chest_open
                                                              : g_DesignConfig.expedition_chest_close);
    glow_.setVisible(rules.canTakenSectionAward(chapterId_));
}

void ChapterChest::showOpening() {
    MapArt art = artOf(game_);
    playEffect(art, "res/effect/common/ty_tx1/ty_tx1", {.parent = root_, .at = button_.position()});
    picture_.run(sequence({scaleTo(0.15f, 1.35f).eased(Ease::Out), scaleTo(0.5f, 1.0f).eased(Ease::BounceOut)}), "pop");
}
