/*
 * Draws one building on a layer and changes only what differs when it is given a new look. A root
 * node at the foot of the plot carries the wall or figure, the guard, fence, lights and flag,
 * while signs, selection marks and the placing menu are given the layer and are moved along by
 * setPosition. show stores the new look before it calls the helpers, because they read look_ and
 * not an argument. The wall or figure is made anew when type or drawn level changes; smaller
 * changes just play another movement or frame.
 */
#include "build/build_view.h"

#include <fmt/format.h>

#include <tuple>

#include "build/build_bed.h"
#include "build/build_movements.h"
#include "build/build_signs.h"
#include "build/placing_menu.h"
#include "build/selection_marks.h"
#include "common/constants_files.h"
#include "common/constants_map.h"
#include "common/game_types.h"
#include "common/level_row.h"
#include "config/tables.h"
#include "engine/figure/figure.h"
#include "engine/figure/particles.h"
#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/widget/label.h"
#include "magic/effect.h"

namespace {

// Depths of the children of a building's node.
constexpr int figureDepth = 2, guardDepth = 3, fenceDepth = 3, effectDepth = 10;
constexpr int numberDepth = 8003;  // on the layer

constexpr Color sprung{255, 0, 0}, dimmed{155, 155, 155}, foundGems{103, 161, 240};
constexpr float pulse = 1;        // seconds each way
constexpr float holdHeight = 16;  // above the tiles, while a finger holds it

const BuildPositionRow* placeOf(const BuildLook& look) {
    const auto* row = g_CSVHashConfig.buildposition.find(levelRow(look.type, std::max(1, look.level)));
    // A wall without a row of its own yields null, and makeFigure then puts it right at the foot.
    // Other types borrow row 101.
    return row || look.type == WALL ? row : g_CSVHashConfig.buildposition.find(101);
}

bool fillsUp(int type) { return resourceOfStorage(type) != 0; }

// The goods that a building holds, for its particles.
std::vector<const char*> goodsOf(int type) {
    constexpr const char *gold = "p_gold.plist", *water = "p_water.plist", *oil = "p_oil.plist";
    if (type == TOWN_HALL) return {gold, water};
    if (type == CLAN_CASTLE) return {gold, water, oil};
    // The sum names one resource as long as a type is not both producer and storage, as the other
    // term then adds 0.
    switch (resourceOfProducer(type) + resourceOfStorage(type)) {
        case GOLD: return {gold};
        case WATER: return {water};
        case OIL: return {oil};
        default: return {};
    }
}

Vec2 goodsPlace(int type) {
    const int place = type == TOWN_HALL         ? 0
                      : type == CLAN_CASTLE     ? 1
                      : type == WATER_COLLECTOR ? 3
                      : type == OIL_DRILL       ? 4
                                                : 2;
    return toVec(jq_gather_particle_pos[place]);
}

}  // namespace

BuildView::BuildView(MapArt& art, Node& layer, const BuildLook& look, std::string_view land)
    : art_(art), layer_(layer), look_(look), root_(std::make_shared<Node>()) {
    layer_.addChild(root_);
    bed_ = std::make_unique<BuildBed>(art_.pictures, layer_, *root_, sideOf(look_));
    const BuildRow* row = buildRowOf(look_);
    if (row && row->meadow) bed_->growGrass(land);
    signs_ = std::make_unique<BuildSigns>(art_, layer_);
    // Reads gather only when the bubble is tapped, so the owner may set it after construction.
    signs_->gather = [this] {
        if (const auto act = gather) act();
    };
    // Comes before showLights, which needs the figure's height and shows nothing without a figure.
    makeFigure();
    signs_->show(look_);
    showFence(look_.job.kind == BuildJob::Upgrade);
    showLights();
    showClan();
}

// Removes what hangs on the root. The signs take their own board off the layer when the members
// are destroyed afterwards.
BuildView::~BuildView() { root_->removeFromParent(); }

std::shared_ptr<Node> BuildView::body() const {
    if (wall_) return wall_;
    return figure_;
}

void BuildView::makeFigure() {
    const BuildPositionRow* place = placeOf(look_);
    const Vec2 offset = place ? Vec2{static_cast<float>(place->x), static_cast<float>(place->y)} : Vec2{};
    if (const auto old = body()) old->removeFromParent();
    // The new body starts at its plain offset, not raised, so the next showBuildBed has to lift it
    // again if it is still held.
    held_ = false;
    if (look_.type == WALL) {
        wall_ = std::make_shared<Sprite>(art_.pictures.get(wallPicture(look_.level, joint_)));
        wall_->setAnchor({0.5f, 0});
        wall_->setPosition(offset);
        root_->addChild(wall_, figureDepth);
        return;
    }
    const std::string file = figureFileOf(look_.type);
    // Some types have nothing to show, so figure_ can be null and the other methods check for it.
    if (file.empty()) return;
    figure_ = art_.figures.makeFrom(file);
    figure_->setPosition(offset);
    root_->addChild(figure_, figureDepth);
    playFigure();
    // Needs the figure in its place, because the guard is positioned from the figure's position
    // and size.
    standOnTower();
}

void BuildView::playFigure() {
    const auto [movement, runs] = movementOf(look_);
    if (!figure_ || movement.empty()) return;
    // A movement that is already playing is left alone, so that a change of state doesn't start it
    // over.
    if (figure_->movement() != movement) figure_->play(movement);
    // For a storage the frames are not an animation but its stages of filling: a fill of 3 shows
    // frame 3. This goes before runs, or a working storage would play through them.
    if (fillsUp(look_.type))
        figure_->showFrame(look_.fill);
    else if (runs)
        figure_->resume();
    else
        figure_->showFrame(0);
    // The ruined castle has a movement of its own and needs no red. Every other broken type is
    // told apart by colour alone.
    const bool trap = look_.type != CLAN_CASTLE;
    figure_->setColor(look_.broken && trap ? sprung : Color{});
}

// Puts the archer or the mage on top of his tower.
void BuildView::standOnTower() {
    if (guard_) guard_->removeFromParent();
    guard_.reset();
    if (look_.type != ARROW_TOWER && look_.type != MAGE_TOWER) return;
    const bool archer = look_.type == ARROW_TOWER;
    // The rows begin at 201 for the archer and 701 for the mage, six of each in use: an archer's
    // tower of level 8 takes 206, and one of level 0 takes 201. The offset further down goes by
    // the level itself, not by this clamped one.
    const auto* row = g_CSVHashConfig.soldierAction.find((archer ? 200 : 700) + std::clamp(look_.level, 1, 6));
    if (!row) return;
    guard_ = art_.figures.makeFrom(jq_solder_animation_path + row->ExportJson);
    const Offset offset = archer ? jq_build_gjt_soldier[look_.level] : jq_build_fst_soldier[look_.level];
    guard_->setPosition(figure_->position() + toVec(offset) + Vec2{0, figure_->size().height / 2});
    guard_->play("gua6");
    root_->addChild(guard_, guardDepth);
}

void BuildView::show(const BuildLook& look) {
    if (look == look_) return;
    // From here on look_ is the new look for all helpers, and before serves only for comparing.
    const BuildLook before = std::exchange(look_, look);
    if (look.level != before.level) root_->run(sequence({scaleTo(0.1f, 1.2f), scaleTo(0.1f, 1)}), "pop");
    // Levels 0 and 1 look the same, so a building that is finished for the first time pops but
    // keeps its figure.
    if (look.type != before.type || std::max(1, look.level) != std::max(1, before.level)) {
        makeFigure();
        // The pulse ran on the body that was just replaced, so a selected building needs a new
        // one.
        if (marks_) startPulse();
    } else if (look.working != before.working || look.fill != before.fill || look.broken != before.broken) {
        playFigure();
    }
    signs_->show(look_);
    // What the marks depend on. The seconds and percent of the job are left out, so a running
    // clock doesn't refresh them every second.
    const auto marked = [](const BuildLook& each) {
        return std::tuple{each.level, each.held, each.room, each.job.kind, each.weaponType};
    };
    if (marks_ && marked(look) != marked(before)) marks_->show(look_);
    const auto isBuilt = [](const BuildLook& each) { return each.job.kind == BuildJob::Upgrade; };
    // Acts only when an upgrade begins or ends. A fence set from outside through showFence thus
    // survives other changes of the look.
    if (isBuilt(look) != isBuilt(before)) showFence(isBuilt(look));
    if (look.boosted != before.boosted || look.vacant != before.vacant) showLights();
    if (look.clanFlag != before.clanFlag || look.clanName != before.clanName) showClan();
}

void BuildView::showFence(bool shown) {
    if (fence_) fence_->removeFromParent();
    fence_.reset();
    if (!shown) return;
    constexpr const char* bySide[] = {"ty_w1", "ty_w22", "ty_w33", "ty_w44"};
    // Both tables are read with this number, but bySide counts from 0 and the rail data is indexed
    // by the side itself: side 3 takes ty_w33 and entry 3.
    const int side = std::clamp(sideOf(look_), 1, 4);
    const auto& place = jq_build_rail_data[side];
    const Vec2 at{static_cast<float>(place.x), static_cast<float>(place.y)};
    fence_ = addEffect(art_, "res/build/b_animation/ty_w",
                       {*root_, at, fenceDepth, static_cast<float>(place.scale), bySide[side - 1]});
}

// Lights that rise: a boosted building works faster, a hero hall waits for its guard.
void BuildView::showLights() {
    if (lights_) lights_->removeFromParent();
    lights_.reset();
    if (!figure_ || !(look_.boosted || look_.vacant)) return;
    const Vec2 at = toVec(jq_build_speedup_sprite_pos) + Vec2{0, figure_->size().height / 2};
    // If a building is both boosted and vacant, the boost wins.
    lights_ = addEffect(art_, fmt::format("{}{}", jq_scene_tx_path, look_.boosted ? "eb_jzjs_a0" : "eb_jgrxw_a_0"),
                        {*root_, at, effectDepth, static_cast<float>(jq_build_speedup_sprite_scale)});
}

void BuildView::setPosition(Vec2 foot) {
    // Remembered because marks, menu and rising numbers are made later and placed from it.
    foot_ = foot;
    root_->setPosition(foot);
    bed_->setPosition(foot);
    signs_->setPosition(foot);
    if (marks_) marks_->setPosition(foot);
    if (menu_) menu_->setPosition(foot);
}

// The depth follows the middle of the plot, not its foot: that also orders small buildings beside large ones.
void BuildView::resetZorder() {
    // A greater height on the map gives a lower depth and so lies further back. With a foot at 200
    // and a middle of 50, 250 is taken off the maximum; for a hero hall it is 200 + 75 = 275,
    // which puts it behind its neighbours sooner.
    const float middle = bed_->middle().y * (look_.type == HERO_HALL ? 1.5f : 1);
    setDepth(jq_config_max_zorder - static_cast<int>(foot_.y + middle));
}

void BuildView::setDepth(int depth) { root_->setDepth(depth); }

// A building that is held rises a little above the tiles, or it would hide them.
void BuildView::showBuildBed(Bed bed) {
    const bool held = bed != Normal;
    // Moves the body only when holding begins or ends. Going from Free to Taken would otherwise
    // lift it another 16 each time.
    if (const auto body = this->body(); body && held != held_)
        body->setPosition(body->position() + Vec2{0, held ? holdHeight : -holdHeight});
    held_ = held;
    bed_->mark(bed == Free ? "buildBed1.png" : bed == Taken ? "buildBed2.png" : "");
}

void BuildView::setSelected(bool selected, bool labels) {
    const auto body = this->body();
    signs_->hideTag(selected);
    // Old marks go in either case, so selecting again with another choice of labels makes fresh
    // ones.
    marks_.reset();
    if (body) body->stop("pulse");
    if (!selected) {
        // The pulse may have stopped halfway to grey, so the colour is cleared first. playFigure
        // then restores the red of a sprung trap and the movement that fits the look; it does
        // nothing for a wall, which is why the colour is cleared here.
        if (body) body->setColor({});
        playFigure();
        return;
    }
    marks_ = std::make_unique<SelectionMarks>(art_, layer_, look_, labels);
    marks_->setPosition(foot_);
    if (!body) return;
    startPulse();
    // Runs on the root, so guard, fence and flag grow along, while the pulse tints the body alone.
    root_->run(sequence({scaleTo(jq_config_select_build_scale_time1, 1 + jq_config_select_build_scale_value),
                         scaleTo(jq_config_select_build_scale_time2, 1)}),
               "pop");
}

void BuildView::startPulse() {
    const auto body = this->body();
    if (!body) return;
    body->setColor({});
    // Two seconds for a full round, from plain to grey and back, until setSelected stops it by its
    // name.
    body->run(repeatForever(sequence({tintTo(pulse, dimmed), tintTo(pulse, {})})), "pulse");
}

void BuildView::showSelectionWords(bool shown) {
    if (marks_) marks_->showWords(shown);
}

void BuildView::setJoint(int joint) {
    if (!wall_ || joint == joint_) return;
    // Kept for makeFigure too, which needs it to draw the same joint after the wall's level
    // changes. Types other than walls never get this far.
    joint_ = joint;
    wall_->setPicture(art_.pictures.get(wallPicture(look_.level, joint_)));
}

void BuildView::showMenu(std::function<void(bool confirmed)> answered) {
    // Replaces a menu that is still open, along with its answer function.
    menu_ = std::make_unique<PlacingMenu>(art_, layer_, Vec2{0, nameHeight(look_) + 20}, std::move(answered));
    menu_->setPosition(foot_);
}

void BuildView::changeNewBuildBtnState(bool mayConfirm) {
    if (menu_) menu_->enableConfirm(mayConfirm);
}

void BuildView::removeBuildCreateBtn() { menu_.reset(); }
Node* BuildView::confirmButton() { return menu_ ? menu_->confirmButton() : nullptr; }

Label& BuildView::addNumber(int number, Vec2 fromFoot) {
    TextStyle style = art_.ui.textStyle("number");
    style.size = 40;
    // Goes on the layer and not on the root, so it stays visible when the building is hidden and
    // outlives this view. Nothing here removes it later: the caller has to end its animation with
    // removeSelf. It is placed once and doesn't follow the building.
    Label& label = layer_.add(std::make_shared<Label>(art_.ui, style), numberDepth);
    label.setNumber(number);
    label.setPosition(foot_ + fromFoot);
    return label;
}

void BuildView::gatherAnimation(int amount) {
    // Rises for 1 second, stands for 0.3 and fades for 0.2, so it is gone after 1.5 seconds.
    addNumber(amount, goodsPlace(look_.type))
        .run(sequence({moveBy(1, {0, 50}), delay(0.3f), fadeTo(0.2f, 0), removeSelf()}));
}

void BuildView::playParticle() {
    // A type can have several kinds of goods, and they start from the same point: a TOWN_HALL
    // throws out gold and water.
    for (const char* goods : goodsOf(look_.type)) {
        auto particles = loadParticles(art_.files, art_.pictures, fmt::format("{}{}", buildUIPath, goods));
        particles->setPosition(goodsPlace(look_.type));
        root_->addChild(particles, effectDepth);
    }
}

void BuildView::playGuaAni(int facing) {
    // Where someone stands on the tower he turns, and the tower's own figure is left as it is.
    if (guard_)
        guard_->play(fmt::format("gua{}", facing));
    else if (figure_)
        figure_->play(weaponMovement(look_, facing));
}

void BuildView::playActAnimation(int facing) {
    // Without a guard, a facing of 0 or less plays nothing. With one, the facing is passed on
    // unchecked.
    if (guard_)
        guard_->play(fmt::format("act{}", facing));
    else if (facing > 0)
        playMovement(weaponMovement(look_, facing, "act"));
}

void BuildView::playMovement(std::string_view movement) {
    if (figure_) figure_->play(movement);
}

void BuildView::setTint(Color tint) {
    if (const auto shown = body()) shown->setColor(tint);
    // The guard is a child of the root and not of the figure, so he has to be coloured separately.
    if (guard_) guard_->setColor(tint);
}

void BuildView::hide() {
    root_->setVisible(false);
    // A new bed replaces the old one, and growGrass is not called on it, so the plot stays bare.
    // look_ is left unchanged.
    bed_ = std::make_unique<BuildBed>(art_.pictures, layer_, *root_, sideOf(look_));
    // An empty look has no job, tag or goods, which makes the signs drop their widgets.
    signs_->show({});
}

void BuildView::removeBuildEndAni(int gems, std::function<void()> gone) {
    hide();
    // Without gems, gone is called at once, otherwise after 1 second. Nothing here uses the view
    // after that call, and the number hangs on the layer, so gone may destroy the view.
    if (gems <= 0) return gone();
    Label& number = addNumber(gems, {0, figure_ ? figure_->size().height : 0});
    number.setTextColor(foundGems);
    number.run(sequence({moveBy(0.5f, {0, 50}), delay(0.5f), call(std::move(gone)), removeSelf()}));
}

void BuildView::showClan() {
    if (flag_) flag_->removeFromParent();
    flag_.reset();
    const auto* flag = g_CSVHashConfig.clanflag.find(look_.clanFlag);
    // A flag number without a row leaves the castle bare: the name isn't shown either.
    if (!flag) return;
    flag_ = std::make_shared<Node>();
    flag_->setPosition(toVec(jq_clan_icon_pos));
    // Only the picture is scaled, so the name beside it keeps its own text size. Both hang on
    // flag_ and are removed together.
    flag_->make<Sprite>(art_.pictures.get(flag->path)).setScale(static_cast<float>(jq_clan_icon_scale));
    TextStyle style = art_.ui.textStyle("small");
    style.size = jq_clan_name_size;
    flag_->add(std::make_shared<Label>(art_.ui, style)).setText(look_.clanName);
    root_->addChild(flag_, effectDepth);
}

// The arrow starts at the figure's full height, or at the foot for a wall, which has no figure.
void BuildView::showGuidePanel(float scale) { signs_->showArrow(figure_ ? figure_->size().height : 0, scale); }
void BuildView::hideGuidePanel() { signs_->hideArrow(); }
