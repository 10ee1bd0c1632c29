#pragma once

#include <functional>

#include "engine/layout/bind.h"
#include "hero/hero_growth.h"
#include "ui/common/pieces/tab_group.h"

// The panels that take the place of a hero's figures in the develop window. They show, and change nothing.

class DevelopPanel {
public:
    DevelopPanel(Ui& ui, Widget& zone, std::string_view layout);  // hidden, in the middle of `zone`
    Widget& root;

protected:
    const Bind bind;
};

class VynUIDevelop_StarUp : public DevelopPanel {
public:
    VynUIDevelop_StarUp(Ui& ui, Widget& zone) : DevelopPanel(ui, zone, "res/ui/newui/hero_starup.json") {}
    void Update(const Hero& hero);
    void stampStar(int number);
};

class VynUIDevelop_AptitudeAdd : public DevelopPanel {
public:
    VynUIDevelop_AptitudeAdd(Ui& ui, Widget& zone, std::function<void()> feedChosen);
    void Update(const Hero& hero);
    void stampTotal();
    int feed() const { return FEED_NORMAL + static_cast<int>(feeds_.chosen()); }

private:
    TabGroup feeds_{{{bind("CheckBox_ChoseNormal")}, {bind("CheckBox_ChoseGold")}, {bind("CheckBox_ChoseGem")}}};
};

class VynUIDevelop_AptitudeDis : public DevelopPanel {
public:
    VynUIDevelop_AptitudeDis(Ui& ui, Widget& zone) : DevelopPanel(ui, zone, "res/ui/newui/hero_aptitude_dis.json") {}
    void Update(const EquipMgr& equips, const Hero& hero);
};

// The slots of "Panel_Material", numbered from 1: one for each line of a price, red while it can't be paid.
constexpr std::size_t costSlots = 5;
void refreshMaterialPanel(const Bind& bind, const Village& payer, const Prices& prices);
