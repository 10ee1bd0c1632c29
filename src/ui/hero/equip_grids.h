#pragma once

#include <functional>

#include "engine/widget/list_view.h"
#include "hero/equipment.h"

class Bind;

// Two ways to choose a piece of equipment. Both fill a list of a window's layout, and name pieces by their ids.

// The bag as a grid: equal pieces lie in one stack, empty slots fill the rest of the view.
class EquipScrollView {
public:
    EquipScrollView(Ui& ui, ListView& view, const Village& village, float gap);

    std::function<void(std::int64_t piece)> touchFunc;  // of a stack its first
    std::function<bool(const p_equip&)> notifyFunc;     // whether a piece has a warning mark

    void init(bool includeWorn);           // as the account stands now; nothing is chosen afterwards
    void chooseEquip(std::int64_t piece);  // 0: none
    std::int64_t autoChoose();             // the first; 0 when there is none
    std::int64_t chosen() const { return chosen_; }
    bool isEmpty() const { return equipGroup_.empty(); }

private:
    void fill(std::size_t slot, Widget& cell);

    Ui& ui_;
    ListView& view_;
    const Village& village_;
    std::vector<EquipStack> equipGroup_;
    std::int64_t chosen_ = 0;
    std::size_t columns_, visible_;
};

// The heroes, each with the three pieces that he wears.
class WearedEquipScrollView {
public:
    WearedEquipScrollView(Ui& ui, ListView& view, const Village& village, float gap);

    std::function<void(std::int64_t piece)> touchFunc;
    std::function<bool(const p_equip&)> notifyFunc;

    void init();
    void chooseEquip(std::int64_t piece);
    std::int64_t chosen() const { return chosen_; }

private:
    void initItem(const Hero& hero, Widget& row);
    void showSlot(const Bind& slot, Widget& panel, const p_equip* piece);

    Ui& ui_;
    ListView& view_;
    const Village& village_;
    std::int64_t chosen_ = 0;
};
