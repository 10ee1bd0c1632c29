#pragma once

#include "battle/building/build_class.h"
#include "player/army/army.h"

// A clan castle, or a town hall with stationed troops: once attackers come near it sends out its men, one after the
// other.
class Garrison : public Build_Class {
public:
    Garrison(BattleField& field, const BuildRecord& record, const BuildRow& row);
    void tick(double dt) override;
    void hash(StateHash& hash) const override;

private:
    bool sees(const SoldierBase& unit) const;
    void sendNext();

    const double alarmRange_;  // pixels
    std::vector<p_troop_info> troops_;
    bool isOpen_ = false;
    double sinceLast_ = 0;
};
