#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/layout/bind.h"

class ListView;

struct TroopEntry {
    int type = 0, level = 0, count = 0;  // type 0: an empty cell
    friend bool operator==(const TroopEntry&, const TroopEntry&) = default;
};

// The troops or spells of a building, a cell each. Troops of the own village can be marked one by one to be dismissed;
// the marks are gone once the troops change or are shown anew.
class TroopList {
public:
    TroopList(Ui& ui, ListView& list);

    std::function<void()> onMark;

    void show(std::vector<TroopEntry> entries, bool dismissible);
    std::vector<TroopEntry> marked() const;  // with the number to be dismissed as their count
    void clearMarks();

private:
    struct Cell {
        TroopEntry troop;
        int subCount = 0;
    };
    void draw();
    void fill(std::size_t index, Widget& cell);
    void mark(std::size_t index);

    Ui& ui_;
    ListView& list_;
    std::vector<TroopEntry> entries_;
    std::vector<Cell> cells_;
    bool dismissible_ = false;
};
