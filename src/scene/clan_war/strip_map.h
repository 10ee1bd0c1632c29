#pragma once

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <optional>

#include "engine/layout/bind.h"
#include "engine/node/target.h"
#include "scene/clan_war/strip_camera.h"
#include "scene/scenes.h"

class QorGuildWarData;
struct p_war_member;

// A member's castle on a strip. Its place is the middle of its lower edge.
class CastleBulid {
public:
    CastleBulid(Ui& ui, Node& strip);

    void initCastleBuild(const p_war_member& member, Vec2 point, int stars, bool own);
    void SetSelected(bool selected);
    void hide();
    void keepLegible(float zoom) { sign_.setScale(std::max(1.0f, 1 / zoom)); }

    Widget& frame;

private:
    Bind bind_;
    Widget& sign_;  // the name: on the strip itself, as no other castle may cover it
    Bind signBind_;
    const Vec2 signPlace_;
    int stars_ = 0;
};

// One side of a war: its castles, five to a cell of ground, numbered from the top.
class GuildWarMapView {
public:
    GuildWarMapView(Ui& ui, Node& layer, TblShowClanType side, std::int64_t viewer);

    std::function<void(int idx)> onTap;  // 0: beside all castles

    void UpdateAllBuild(const QorGuildWarData* war);  // null: bare ground
    void MoveToBuild(int idx, float seconds = 0.5f);
    void SetCurrentSelectIndex(int idx);
    int selected() const { return curSelectBuildIndex; }
    void slideTo(TblShowClanType shown, float seconds);  // beside the screen and hidden, unless it is the one shown
    std::optional<Target> castleTarget(int idx);

    const Node& strip() const { return spriteMap; }

private:
    void layGround();
    void UpdateMapSprite(int memberCount);
    Vec2 basePoint(int idx) const;
    CastleBulid* castle(int idx);  // null: nobody stands there
    int castleAt(Vec2 place) const;

    Ui& ui_;
    const TblShowClanType clanType;
    const std::int64_t viewer_;
    Node& window_;  // slides sideways, while the strip scrolls within it
    Node& spriteMap;
    StripCamera camera_{window_, spriteMap};
    std::map<int, CastleBulid> buildSpriteList;
    int countSpriteMap = 0;  // cells in use
    int curSelectBuildIndex = 0;
};
