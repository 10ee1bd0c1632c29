#pragma once

#include <memory>
#include <optional>

#include "messages/achieve.h"

class Ui;
class Widget;

// Two achievements of a player side by side, for a list under a profile. No page has such a list so far.
class VynClanUiItem_RoleAchieveInfo {
public:
    VynClanUiItem_RoleAchieveInfo(Ui& ui, float width);
    void Update(const std::optional<p_achieve>& left, const std::optional<p_achieve>& right);

    const std::shared_ptr<Widget> row;

private:
    void fill(Widget& cell, const std::optional<p_achieve>& achievement);

    Ui& ui_;
    Widget &left_, &right_;
};
