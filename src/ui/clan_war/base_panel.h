#pragma once

#include <cstdint>
#include <functional>

#include "engine/layout/bind.h"
#include "scene/scenes.h"

class Game;
class QorGuildWarData;
struct p_donated_troop;

// The panel of the selected war base. It has a page for each side on each of the two days.
class QoRUIGuildWarPanelTarget {
public:
    QoRUIGuildWarPanelTarget(Game& game, Widget& root);
    QoRUIGuildWarPanelTarget(const QoRUIGuildWarPanelTarget&) = delete;

    std::function<void(int index)> onStep;  // asks for a neighbour of the base

    void SetPanelDataByIndex(int state, TblShowClanType side, std::int64_t warId, int index);  // index 0 hides it
    void hide();
    void refresh();

private:
    void UpdatePanel_PrepareDayAllie(const Bind& page, const QorGuildWarData& war);
    void UpdatePanel_WarDayAllie(const Bind& page, const QorGuildWarData& war);
    void UpdatePanel_WarDayEnemy(const Bind& page, const QorGuildWarData& war);
    void showAttacks(const Bind& page, const QorGuildWarData& war) const;
    void showCastleTroop(const p_donated_troop& troop, Widget& cell);
    void step(int by);
    void reinforce();
    void askToKick(int type, int level);
    void CommunalReplayBattle();
    const QorGuildWarData* shownWar() const;

    Game& game_;
    Widget& root_;
    const Bind bind_;
    const Vec2 place_;
    int state_ = 0;
    TblShowClanType side_ = clanType_Allie;
    std::int64_t _curClanWarID = 0, _curSelectRoleID = 0;
};
