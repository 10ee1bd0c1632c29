#pragma once

#include <map>

class Game;
class ScrollView;
class Widget;

// The current main missions, the claimable ones on top. Rows of missions that are over slide out; only when the last
// of them has gone do the new ones slide in.
class QoRMainMissionUI {
public:
    QoRMainMissionUI(Game& game, ScrollView& view) : game_(game), view_(view) {}
    QoRMainMissionUI(const QoRMainMissionUI&) = delete;

    void refresh();

private:
    struct Row {
        Widget& widget;  // the view holds it
        bool isNew = true, isRemove = false;
    };

    void runRemoveAction(int id, Row& row);
    void showAddAction();
    void removeMainMission(int id);
    void place(Row& row, float y);

    Game& game_;
    ScrollView& view_;
    std::map<int, Row> rows_;  // by mission
};
