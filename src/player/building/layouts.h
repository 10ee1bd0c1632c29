#pragma once

#include <array>
#include <map>
#include <span>
#include <vector>

#include "common/missing.h"
#include "messages/building.h"
#include "player/building/building.h"

class Player;
class Handlers;
struct Village;
template <class M>
class Request;

using LayoutEntry = p_building_pos;
using Layout = std::map<int, LayoutEntry>;  // by server index; a building that it lacks isn't placed

constexpr int firstClanLayout = 4, lastLayout = 6;
constexpr bool isVillageLayout(int slot) { return slot >= 1 && slot < firstClanLayout; }
constexpr bool isLayout(int slot) { return slot >= 1 && slot <= lastLayout; }

// Six arrangements of the buildings: 1 to 3 for the village, 4 to 6 for clan wars. Obstacles belong to none.
struct Build_Edit_Model {
    std::map<int, Layout> formationList;    // empty until the server has sent them
    int activeVillage = 0, activeClan = 0;  // slots, 0 none

    static void each(auto& self, auto&& field) {
        field("formationList", self.formationList);
        field("activeVillage", self.activeVillage);
        field("activeClan", self.activeClan);
    }
};

inline bool isInUse(const Build_Edit_Model& layouts, int slot) {
    return slot == layouts.activeVillage || slot == layouts.activeClan;
}

Layout defaultFormation(const BuildList& buildings);                 // the village as it stands
Missing resetMainViewBuild(Village& village, const Layout& layout);  // moves the village; what the layout lacks stays
void editFormation(Layout& layout, const c2s_edit_layout& edit);
int countUnplaced(const Build_Model& village, const Layout& layout);

// Refused where the layout in use would put buildings onto others or onto obstacles.
Missing send_copy_map(Player& player, int from, int to);
Missing send_active(Player& player, int slot);
Missing send_save_edit(Player& player, const c2s_edit_layout& edit);

void changeBuildPos(Player& player, const p_building_pos& place);  // what moves in the village moves in its layout
Request<c2s_building_layout> send_get_data(Player& player);        // LayoutsArrived follows
void registerLayoutHandlers(Handlers& handlers, Player& player);
