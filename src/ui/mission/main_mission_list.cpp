#include "ui/mission/main_mission_list.h"

#include <algorithm>
#include <ranges>
#include <utility>
#include <vector>

#include "config/tables.h"
#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/widget/scroll_view.h"
#include "game.h"
#include "player/player.h"
#include "player/reward/main_missions.h"
#include "ui/mission/goal_rows.h"

namespace {

constexpr float rowPitch = 128, comesFrom = 1200, leavesTo = -2000;

std::vector<p_mission> sortedMissions(const Player& player) {
    std::vector<p_mission> missions = player.of<MainMission>().missionList;
    std::erase_if(missions, [](const p_mission& mission) { return !g_CSVHashConfig.mainMission.find(mission.id); });
    std::ranges::sort(missions, {}, [](const p_mission& mission) {
        return std::pair(mission.state != MISSION_AWARD_WAITS, mission.id);
    });
    return missions;
}

}  // namespace

void QoRMainMissionUI::refresh() {
    const auto& missions = game_.MyPlayer->of<MainMission>().missionList;
    while (missions.empty() && !rows_.empty()) removeMainMission(rows_.begin()->first);
    for (auto& [id, row] : rows_)
        if (std::ranges::count(missions, id, &p_mission::id) == 0) runRemoveAction(id, row);
    if (std::ranges::none_of(std::views::values(rows_), &Row::isRemove)) showAddAction();
}

void QoRMainMissionUI::runRemoveAction(int id, Row& row) {
    if (std::exchange(row.isRemove, true)) return;
    row.widget.pauseTouches(true);
    const Action gone = call([this, id] {
        removeMainMission(id);
        refresh();
    });
    row.widget.run(sequence({moveXTo(0.3f, leavesTo).eased(Ease::BounceIn), gone}), "slide");
}

void QoRMainMissionUI::removeMainMission(int id) {
    if (const auto row = rows_.extract(id)) row.mapped().widget.removeFromParent();
}

void QoRMainMissionUI::showAddAction() {
    const auto missions = sortedMissions(*game_.MyPlayer);
    view_.setContentSize({view_.size().width, rowPitch * static_cast<float>(missions.size())});
    float top = view_.content().size().height;
    for (const p_mission& mission : missions) {
        if (!rows_.contains(mission.id))
            rows_.emplace(mission.id, Row{view_.content().add(game_.host.ui.load("res/ui/newui/achieve_daily.json"))});
        Row& row = rows_.at(mission.id);
        showMainMission(game_, row.widget, mission);
        place(row, top);
        top -= rowPitch;
    }
}

// A row that is still sliding in goes on with it, on its new line.
void QoRMainMissionUI::place(Row& row, float y) {
    const bool isNew = std::exchange(row.isNew, false);
    row.widget.setAnchor({0, 1});
    row.widget.setPosition({isNew ? comesFrom : row.widget.position().x, y});
    if (isNew) row.widget.run(moveXTo(0.2f, 0).eased(Ease::BounceIn), "slide");
}
