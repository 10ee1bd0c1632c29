#include "soldier/unit_view.h"

#include <fmt/format.h>

#include "common/constants_files.h"
#include "common/constants_map.h"
#include "config/tables.h"
#include "engine/figure/figure.h"
#include "engine/node/sprite.h"
#include "soldier/unit_rows.h"

namespace {

constexpr int shadowDepth = 11, flyingDepth = 9000;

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
    flies_ = flies(type_, level);
    figure_ = art_.figures.makeFrom(jq_solder_animation_path + unitFigure(type_, level));
    layer_.addChild(figure_, flyingDepth);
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

void UnitView::showSide(bool attacks, float scale) {
    Sprite& ring =
        shadow_->make<Sprite>(art_.pictures.get(attacks ? "side_ring_own.png" : "side_ring_foe.png", {64, 32}));
    ring.setPosition({shadow_->size().width / 2, shadow_->size().height / 2});
    ring.setScale(scale / shadow_->scale().x);
}

void UnitView::setShadowVisible(bool visible) { shadow_->setVisible(visible); }

void UnitView::play(std::string_view movement, int facing, bool again) {
    char name[16];  // no std::string, as this runs in every step
    const auto end = fmt::format_to_n(name, sizeof name, "{}{}", movement, facing).out;
    const std::string_view wanted(name, static_cast<std::size_t>(end - name));
    if (again || figure_->movement() != wanted) figure_->play(wanted);
}
