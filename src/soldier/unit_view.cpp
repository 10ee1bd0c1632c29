#include "soldier/unit_view.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/constants_files.h"
#include "common/constants_map.h"
#include "config/tables.h"
#include "engine/figure/figure.h"
#include "engine/node/sprite.h"
#include "soldier/unit_rows.h"

namespace {

constexpr int shadowDepth = 11, flyingDepth = 9000, lifeDepth = 500;
constexpr double lifeShown = 3;  // seconds

}  // namespace

UnitView::UnitView(MapArt& art, Node& layer, int type, int level) : art_(art), layer_(layer), type_(type) {
    shadow_ = std::make_shared<Sprite>(art_.pictures.get("res/soldier/jsyy1.png"));
    shadow_->setScale(static_cast<float>(SoldierShadeScale));
    layer_.addChild(shadow_, shadowDepth);
    makeFigure(level);
}

UnitView::~UnitView() {
    figure_->removeFromParent();
    shadow_->removeFromParent();
}

void UnitView::makeFigure(int level) {
    const SoldierRow* row = soldierRow(type_, level);
    flies_ = row && row->type == 2;
    figure_ = art_.figures.makeFrom(jq_solder_animation_path + unitFigure(type_, level));
    layer_.addChild(figure_, flyingDepth);
    lifeBar_.reset();
}

void UnitView::setLevel(int level) {
    const auto before = figure_;
    makeFigure(level);
    figure_->setPosition(before->position());
    figure_->setDepth(before->depth());
    figure_->setVisible(before->visible());
    if (!before->movement().empty()) figure_->play(before->movement());
    before->removeFromParent();
}

void UnitView::setPosition(Vec2 feet, float height) {
    figure_->setPosition(feet + Vec2{0, height});
    shadow_->setPosition(feet);
    if (!flies_) figure_->setDepth(jq_config_max_zorder - static_cast<int>(feet.y));
}

void UnitView::setVisible(bool visible) {
    figure_->setVisible(visible);
    shadow_->setVisible(visible);
}

void UnitView::setShadowVisible(bool visible) { shadow_->setVisible(visible); }

void UnitView::play(std::string_view movement, int facing, bool again) {
    char name[16];  // asked for in every step
    const auto end = fmt::format_to_n(name, sizeof name, "{}{}", movement, facing).out;
    const std::string_view wanted(name, static_cast<std::size_t>(end - name));
    if (again || figure_->movement() != wanted) figure_->play(wanted);
}

void UnitView::makeLifeBar() {
    const auto picture = [&](const char* name) { return art_.pictures.get(fmt::format("{}{}", buildUIPath, name)); };
    auto back = std::make_shared<Sprite>(picture("blood_1.png"));
    auto life = std::make_shared<Progress>(picture("blood_2.png"));
    life->setPosition({back->size().width / 2, back->size().height / 2});
    back->addChild(life);
    back->setScale(static_cast<float>(isHeroType(type_) ? jq_hero_blood_scale : jq_soldier_blood_scale));
    back->setPosition({figure_->size().width / 2, figure_->size().height + 4});
    figure_->addChild(back, lifeDepth);
    lifeBar_ = back;
}

void UnitView::showLife(double share) {
    if (!lifeBar_) makeLifeBar();
    lifeBar_->setVisible(true);
    static_cast<Progress&>(*lifeBar_->children().front()).setShare(static_cast<float>(std::clamp(share, 0.0, 1.0)));
    lifeBar_->after(
        lifeShown, [bar = lifeBar_.get()] { bar->setVisible(false); }, "hide");
}
