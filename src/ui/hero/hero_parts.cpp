#include "ui/hero/hero_parts.h"

#include <fmt/format.h>

#include "config/design_config.h"
#include "engine/node/action.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "engine/widget/progress_bar.h"
#include "game.h"
#include "hero/hero_config.h"
#include "player/player.h"
#include "sound/sound_manager.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/unit_cells.h"
#include "ui/hero/hero_motion.h"

namespace {

constexpr int backdrops = 6;
constexpr float swellSeconds = 0.1f;

const char* stateOf(const Hero* hero) {
    if (!hero) return "未激活";
    if (hero->isNew) return "点击激活";
    return hero->build_idx > 0 ? "驻守中" : "";
}

std::string backdropOf(const HeroRow* row) {
    const int number = row ? (std::max(row->hero_type, 1) - 1) % backdrops + 1 : 1;
    return fmt::format("res/ui/painted/backdrop_{}.jpg", number);
}

}  // namespace

void showHeroPicture(const Bind& picture, const Village& village, HeroLine line) {
    const Hero* hero = GetHeroData(village, line.id);
    const HeroRow* row = g_CSVHashConfig.hero.find(line.type);
    const std::string_view frame = GetHeroFrameBackgroud(hero ? hero->color : 1);
    picture.image("Image_HeroBG").setPicture(frame.empty() ? GetHeroFrameBackgroud(1) : frame);
    picture.image("Image_Backdrop").setPicture(backdropOf(row));
    picture.image("Image_Hero").setPicture(row ? "res/ui/newui/" + row->image : "");
    picture.widget("Panel_UnSet").setVisible(!row);
    picture.label("Label_Name").setText(row ? row->name : "");
    showStars(picture("Panel_Star"), hero ? hero->grade : 0, g_DesignConfig.hero_max_star_num);

    picture.widget("label_require").setVisible(row && !hero);
    picture.label("label_require").setText(row ? row->active_desc : "");
    picture.widget("Panel_Level").setVisible(hero != nullptr);
    if (!hero) return;
    picture.label("Label_LvlNum").setText(fmt::format("{}级", hero->level));
    fillBar(picture("PBar_MyExp"), percentOf(hero->exp, GetUpgradeExperience(hero->level, hero->color)));
}

void showHeroBar(const Bind& bar, const FigureBar& figure) {
    if (!figure.icon.empty()) bar.image("tile").setPicture(figure.icon);
    bar.label("Label_Content").setText(figure.desc);
    fillBar(bar("ProgressBar_Current"), figure.progress);
    fillBar(bar("ProgressBar_Future"), figure.nextProgress.value_or(0));
}

Widget& loadInto(Ui& ui, Widget& place, std::string_view layout) {
    Widget& loaded = place.add(ui.load(layout));
    loaded.setAnchor({0.5f, 0.5f});
    loaded.setPosition({place.size().width / 2, place.size().height / 2});
    return loaded;
}

HeroLine lineOf(const Village& village, std::int64_t id) {
    const Hero* hero = GetHeroData(village, id);
    return hero ? HeroLine{hero->type_id, id} : HeroLine{};
}

HeroList::HeroList(Game& game, ListView& view) : game_(game), view_(view) {
    view_.onRow = [this](std::size_t index) { tapped(index); };
}

void HeroList::show(HeroLine chosen) {
    lines_ = SortHero(game_.MyPlayer->heroes);
    const auto key = [](HeroLine line) { return line.id ? line.id : -line.type; };
    view_.show(lines_, key, [this, chosen](HeroLine line, Widget& cell) {
        Update(cell, line, unlocking_ ? line.id == unlocking_ : line == chosen);
    });
}

void HeroList::Update(Widget& cell, HeroLine line, bool chosen) const {
    const Hero* hero = GetHeroData(*game_.MyPlayer, line.id);
    HeroLook look = hero ? heroLook(*hero) : HeroLook{.type = line.type};
    look.state = stateOf(hero);
    look.news = hero && !hero->isNew && newsOf ? newsOf(hero->id) : 0;  // a new one's lock stands in that corner
    look.chosen = chosen;
    if (Widget* head = inner::named(cell, "Panel_Head")) showHero(*head, look);
    inner::show(cell, "Image_lock", !hero || hero->isNew);
}

void HeroList::tapped(std::size_t index) {
    if (unlocking_ || index >= lines_.size()) return;
    const HeroLine line = lines_[index];
    const Hero* hero = GetHeroData(*game_.MyPlayer, line.id);
    if (hero && hero->isNew) return unlock(*view_.row(index), line.id);
    onChoose(line);
}

// The list runs the timer, as time stands still for a cell that is scrolled away.
void HeroList::unlock(Widget& cell, std::int64_t id) {
    unlocking_ = id;
    onChoose({});
    playOver(game_, cell, g_DesignConfig.ui_hero_effect_path_2);
    game_.sounds->PlayEffect_UI(EnumSoundEffectUI::reward);
    if (Node* head = cell.find("Panel_Head"))
        head->run(sequence({scaleTo(swellSeconds, 1.2f), scaleTo(swellSeconds, 1.0f)}));
    view_.after(2 * swellSeconds, [this, id] {
        unlocking_ = 0;
        if (Hero* hero = GetHeroData(*game_.MyPlayer, id)) hero->isNew = false;
        changed(*game_.MyPlayer, Topic::Heroes);
        onUnlocked(id);
    });
}
