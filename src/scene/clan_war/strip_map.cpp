/*
 * Shows one clan's side of a war as a tall strip of ground with castles on it. UpdateAllBuild
 * takes the war's data, sizes the strip by the number of members, and then places, fills or hides
 * the castles, which are kept by index for reuse. The camera moves the strip within its window and
 * reports taps, which are turned into a castle's index, or 0 for bare ground. For the owner,
 * slideTo moves the whole window in or out of view.
 */
#include "scene/clan_war/strip_map.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <ranges>

#include "config/design_config.h"
#include "config/tables.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "guild/war/war_record.h"
#include "ui/common/pieces/marks.h"

namespace {

constexpr std::string_view castleLayout = "res/ui/newui/gw_castle.json";
constexpr int castleDepth = 10, signDepth = 12;
constexpr Size cell{1280, 800};
constexpr Size quarter{cell.width / 2, cell.height / 2}, flank{cell.width / 2, cell.height};

struct GroundPiece {
    const char* suffix;
    Rect box;
};
// Boxes are measured from the lower left of a cell, so "0" is its upper left quarter. The two
// flanks lie outside the cell, from -640 to 0 and from 1280 to 1920.
constexpr std::array<GroundPiece, 6> groundPieces{{{"0", {{0, quarter.height}, quarter}},
                                                   {"1", {{quarter.width, quarter.height}, quarter}},
                                                   {"2", {{0, 0}, quarter}},
                                                   {"3", {{quarter.width, 0}, quarter}},
                                                   {"left", {{-flank.width, 0}, flank}},
                                                   {"right", {{cell.width, 0}, flank}}}};

// Serves both for a number of castles and for the cell of one index. With ten to a cell, 1 to 10
// give 1 and 11 gives 2; none at all still gives one cell.
int cellsFor(int castles) { return (std::max(castles, 1) - 1) / g_DesignConfig.clan_war_role_in_map_cell + 1; }

// An unknown town hall falls back on the row of level 1. The stars index the row unchecked, so the
// caller must have limited them.
std::string castlePicture(int townHall, int stars) {
    const ClanWarTextureRow* row = g_CSVHashConfig.clanwartexture.find(townHall);
    if (!row) row = g_CSVHashConfig.clanwartexture.find(1);
    return row ? row->destroy[static_cast<std::size_t>(stars)] : "";
}

}  // namespace

// The sign is taken out of the frame and put on the strip at a higher depth, so that no castle
// covers a name. Its place is read before that, while it is still relative to the frame, and is
// shifted by half the frame's width because the frame is then anchored at the middle of its foot.
CastleBulid::CastleBulid(Ui& ui, Node& strip)
    : frame(strip.add(ui.load(castleLayout), castleDepth)),
      bind_(ui, frame, castleLayout),
      sign_(bind_("Panel_Name")),
      signBind_(ui, sign_, castleLayout),
      signPlace_(sign_.position() - Vec2{frame.size().width / 2, 0}) {
    frame.setAnchor({0.5f, 0});
    strip.addChild(sign_.removeFromParent(), signDepth);
    hide();
}

void CastleBulid::hide() {
    frame.setVisible(false);
    sign_.setVisible(false);
}

void CastleBulid::initCastleBuild(const p_war_member& member, Vec2 point, int stars, bool own) {
    frame.tag = member.idx;
    frame.setPosition(point);
    bind_.image("Image_Castle").setPicture(castlePicture(member.house_level, stars));
    // The sign is no child of the frame any more, so it has to be moved and shown by itself.
    sign_.setPosition(point + signPlace_);
    sign_.setVisible(true);
    signBind_.label("Label_Name").setText(fmt::format("{}.{}", member.idx, member.name));
    signBind_.widget("Panel_Own").setVisible(own);
    Widget& starRow = bind_("Image_FinishedStar");
    starRow.setVisible(stars > 0);
    showStars(starRow, stars);
    // Asked before the frame is made visible, so only a castle already in view lights its new
    // stars: going from 1 to 3 lights the second and the third. One that appears with its stars
    // just shows them.
    if (frame.shownOnStage())
        for (int star = stars_ + 1; star <= stars; ++star) lightStar(starRow, star);
    stars_ = stars;
    frame.setVisible(true);
}

void CastleBulid::SetSelected(bool selected) {
    Widget& ring = bind_("Image_SelectEffect");
    ring.setVisible(selected);
    // One step above the other castles, yet still below the signs.
    frame.setDepth(castleDepth + selected);
    for (Widget* part : {&ring, &frame}) {
        // Stopping and resetting first lets each selection grow from 1 to 1.2, even if the last
        // one was still under way, and brings a deselected castle back to its size.
        part->stopAllActions();
        part->setScale(1);
        if (selected) part->run(scaleTo(0.3f, 1.2f).eased(Ease::BackOut));
    }
}

GuildWarMapView::GuildWarMapView(Ui& ui, Node& layer, TblShowClanType side, std::int64_t viewer)
    : ui_(ui), clanType(side), viewer_(viewer), window_(layer.add(makeLayer())), spriteMap(window_.make<Node>()) {
    window_.setClipping(true);
    spriteMap.setAnchor({0, 0});
    layGround();
    // onTap is called without a check, so the owner has to set it before touches arrive.
    camera_.tapped = [this](Vec2 place) { onTap(castleAt(place)); };
    window_.eachFrame([this](double) {
        // A pinch changes the strip's scale without telling the castles, so they are given it on
        // each frame.
        for (auto& [idx, castle] : buildSpriteList) castle.keepLegible(spriteMap.scale().x);
    });
}

// Lays the ground, with a spare cell at each end. It goes piece by piece, so that each picture is one draw call.
void GuildWarMapView::layGround() {
    const char* land = clanType == clanType_Allie ? "gw_war_bg" : "gw_war_bg_enemy";
    for (const auto& [suffix, box] : groundPieces) {
        const Picture picture = ui_.picture(fmt::format("res/ui/guildwar/{}.{}.png", land, suffix));
        // The ground is laid once, for the largest war: with at most 5 cells, rows -1 to 5 make 7.
        // Later only the strip's size changes, not its pieces.
        for (int row = -1; row <= g_DesignConfig.clan_war_max_map_cell; ++row) {
            Sprite& piece = spriteMap.make<Sprite>(picture);
            piece.setAnchor({0, 0});
            piece.setSize(box.size);
            piece.setPosition(box.origin + Vec2{0, static_cast<float>(row) * cell.height});
        }
    }
}

void GuildWarMapView::UpdateMapSprite(int memberCount) {
    // The same number of cells leaves the camera alone; otherwise each redraw would throw the
    // player back to the top.
    if (cellsFor(memberCount) == countSpriteMap) return;
    countSpriteMap = cellsFor(memberCount);
    spriteMap.setSize({cell.width, static_cast<float>(countSpriteMap) * cell.height});
    camera_.showTop();
}

// Indices start at 1 and run from the top cell down. With ten to a cell and three cells, index 12
// takes slot 2 of the second cell, which has one cell below it, so 800 is added to the height in
// the table.
Vec2 GuildWarMapView::basePoint(int idx) const {
    const int slot = (idx - 1) % g_DesignConfig.clan_war_role_in_map_cell + 1;
    const ClanWarPositionRow* row = g_CSVHashConfig.clanwarposition.find(slot);
    if (!row) return {};
    const auto [x, y] = clanType == clanType_Allie ? row->myclan : row->enemyclan;
    const auto cellsBelow = static_cast<float>(countSpriteMap - cellsFor(idx));
    return {static_cast<float>(x), static_cast<float>(y) + cellsBelow * cell.height};
}

// Null stands for no war: the empty side hides each castle, and the second loop, which uses war,
// has nobody to go through.
void GuildWarMapView::UpdateAllBuild(const QorGuildWarData* war) {
    const WarSide nobody;
    const WarSide& side = !war ? nobody : clanType == clanType_Allie ? war->myClan : war->enemyClan;
    // The strip is sized first, because basePoint counts cells from its new height.
    UpdateMapSprite(side.GetMemberNum());
    for (auto& [idx, each] : buildSpriteList)
        if (!side.GetMemberIdByIndex(idx)) each.hide();
    for (const auto& [idx, role] : side.GetMemberSorted()) {
        const p_war_event* best = war->GetDefenseEvent_BestAttack(role);
        // A member who hasn't been attacked gets 0 stars; the limits keep the picture lookup in
        // castlePicture within its range.
        const int stars = best ? std::clamp(best->star, 0, mostStarsOfAnAttack) : 0;
        // Builds a castle only for an index that has none yet; a hidden one is filled again.
        CastleBulid& each = buildSpriteList.try_emplace(idx, ui_, spriteMap).first->second;
        each.initCastleBuild(*side.GetMemberInfo(role), basePoint(idx), stars, role == viewer_);
    }
}

// A castle that is hidden counts as missing, so it can't be selected, scrolled to or offered as a
// target.
CastleBulid* GuildWarMapView::castle(int idx) {
    const auto found = buildSpriteList.find(idx);
    return found != buildSpriteList.end() && found->second.frame.visible() ? &found->second : nullptr;
}

// Of two castles that overlap, the lower one stands in front.
int GuildWarMapView::castleAt(Vec2 place) const {
    // Goes from the highest index down: where 4 and 7 both contain the place, 7 is the answer.
    for (const auto& [idx, each] : std::views::reverse(buildSpriteList))
        if (each.frame.visible() && each.frame.worldBox().contains(place)) return idx;
    return 0;
}

void GuildWarMapView::MoveToBuild(int idx, float seconds) {
    if (const CastleBulid* wanted = castle(idx)) camera_.centreOn(wanted->frame.position(), seconds);
}

void GuildWarMapView::SetCurrentSelectIndex(int idx) {
    // Looked up in the list and not through castle(), so that one hidden since its selection is
    // reset too.
    if (const auto former = buildSpriteList.find(curSelectBuildIndex); former != buildSpriteList.end())
        former->second.SetSelected(false);
    curSelectBuildIndex = idx;
    if (CastleBulid* wanted = castle(idx)) wanted->SetSelected(true);
}

// Both maps get the same call. The one whose side is shown goes to 0, the other ends beside the
// window, at a distance given by the difference of the two sides, and takes no touches from the
// start.
void GuildWarMapView::slideTo(TblShowClanType shown, float seconds) {
    const float x = static_cast<float>(clanType - shown) * designSize.width;
    const bool stays = clanType == shown;
    // An earlier slide may still end in hide(), which would blank a map that has been called back.
    window_.stop("slide");
    window_.pauseTouches(!stays);
    // A map that leaves stays visible while it slides and is hidden at the end of the sequence.
    window_.setVisible(stays || seconds > 0);
    if (seconds <= 0) return window_.setPosition({x, 0});
    window_.run(sequence({moveXTo(seconds, x).eased(Ease::ExpoInOut), stays ? show() : hide()}), "slide");
}

std::optional<Target> GuildWarMapView::castleTarget(int idx) {
    if (!castle(idx)) return std::nullopt;
    const auto box = [this, idx]() -> std::optional<Rect> {
        // Runs whenever the box is asked for, and jumps there without a slide, so that the box is
        // measured at the castle's final place.
        MoveToBuild(idx, 0);
        return castle(idx)->frame.worldBox();
    };
    const auto press = [this, idx] {
        // Takes the same way as a finger's tap, so the owner can't tell them apart.
        onTap(idx);
        return true;
    };
    return Target{box, press};
}
