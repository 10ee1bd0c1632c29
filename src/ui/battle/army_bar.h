#pragma once

#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "engine/node/target.h"
#include "ui/battle/army_cells.h"

class GuideLine;
class ListView;
struct BattleRecord;

// How a cell of the army bar stands.
struct CellState {
    int left = 0;  // to be sent into the fight
    bool onField = false, skillIsReady = false;
    bool noRoom = false;    // as many heroes fight as the halls allow
    int lifePercent = 100;  // of a hero

    bool mayChoose() const { return left > 0 || skillIsReady; }
    friend bool operator==(const CellState&, const CellState&) = default;
};

// The cells from which the player chooses what a tap on the map sends: heroes, troops, spells, the clan's troops.
class ArmyBar {
public:
    ArmyBar(Ui& ui, ListView& list, const BattleRecord& attacker, int clanFlag);

    std::function<void(ArmyTag tag)> tapped;

    const std::vector<ArmyTag>& tags() const { return tags_; }  // from the left
    void show(ArmyTag tag, const CellState& state, bool chosen);
    void uiTX(ArmyTag tag);  // a flash: nothing of it can be sent
    Target targetOf(ArmyTag tag);
    void nameForGuide(GuideLine& guide);

private:
    struct Cell {
        Widget* root = nullptr;
        Widget* skillMarker = nullptr;
        std::optional<CellState> shown;
        bool chosen = false;
    };
    void add(ArmyTag tag, std::shared_ptr<Widget> cell);
    void addSkillMarker(Cell& cell);
    void showState(ArmyTag tag, Cell& cell, const CellState& state);
    void showChosen(Cell& cell, bool chosen);

    Ui& ui_;
    ListView& list_;
    std::vector<ArmyTag> tags_;
    std::map<ArmyTag, Cell> cells_;
};
