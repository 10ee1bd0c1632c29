#pragma once

#include <map>
#include <memory>

#include "ui/common/strips.h"

// The buildings that a layout doesn't place: a card for each kind and level, tagged with its `warehouseKey`.
class WarehouseStrip : public JQTableView {
public:
    explicit WarehouseStrip(Ui& ui) : JQTableView(ui), cards_(ui) {}

    // Cards stay where they are, as a finger may be on one; new ones come at the right end.
    void showCounts(const std::map<int, int>& counts);
    void resetWarehouseUI(const std::map<int, int>& counts);  // in the order of their keys

private:
    std::shared_ptr<Widget> getBuildItem(int key);
    void showCount(Widget& card, int count);

    Ui& cards_;  // makes the cards
    std::map<int, int> shown_;
};
