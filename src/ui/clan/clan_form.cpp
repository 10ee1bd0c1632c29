/*
 * Steps a number through a range by two arrows, and gives the ranges and fallback ids that clan
 * forms share.
 */
#include "ui/clan/clan_form.h"

#include <algorithm>
#include <utility>

#include "config/tables.h"
#include "engine/layout/bind.h"
#include "engine/widget/label.h"
#include "guild/clan_rules.h"

Stepper::Stepper(const Bind& bind, Names names, Range values, Words words)
    : range(values), label_(bind(names.value)), words_(words) {
    for (const auto& [name, direction] : {std::pair{names.less, -1}, std::pair{names.more, 1}}) {
        Widget& arrow = bind(name);
        arrow.onTap = [this, way = direction] { step(way); };
        arrow.onHold = arrow.onTap;
    }
    set(range.least);
}

void Stepper::set(int value) {
    // A value outside the range becomes the least one, not the nearest: in 1 to 3, 7 gives 1.
    value_ = value >= range.least && value <= range.most ? value : range.least;
    label_.setText(words_ ? std::string(words_(value_)) : std::to_string(value_));
}

void Stepper::step(int direction) {
    const int next = value_ + direction * range.step;
    // When wrapping in 1 to 3, a step down from 1 gives 0 and so 3. A step up from 3 gives 4,
    // which `set` turns into 1.
    if (!range.wraps)
        set(std::clamp(next, range.least, range.most));
    else
        set(next < range.least ? range.most : next);
    if (onChange) onChange();
}

Stepper::Range trophiesRange() { return {ClanJoinMinTrophiesSet, ClanJoinMaxTrophiesSet, 100}; }
Stepper::Range frequencyRange() { return {1, static_cast<int>(TableClanBattleFrequency.size())}; }

int knownLocation(int location) { return g_CSVHashConfig.clanlocation.find(location) ? location : 1; }
int knownFlag(int flag) { return g_CSVHashConfig.clanflag.find(flag) ? flag : 1; }
