#include "player/building/layouts.h"

#include "net/handlers.h"
#include "net/requests.h"
#include "player/building/building_deeds.h"
#include "player/player.h"

Layout defaultFormation(const BuildList& buildings) {
    Layout layout;
    for (const auto& [id, record] : buildings) {
        const BuildRow* row = record.configData();
        if (!row || row->Type == OBSTACLE_CATEGORY) continue;
        const MapPoint at = getMapPointByNum(record.pos);
        layout[id] = {id, at.x, at.y};
    }
    return layout;
}

Missing resetMainViewBuild(Village& village, const Layout& layout) {
    std::vector<p_building_pos> places;
    for (const auto& [id, place] : layout)
        if (village.buildModel.find(id)) places.push_back(place);
    return moveBuildings(village, places);
}

void editFormation(Layout& layout, const c2s_edit_layout& edit) {
    if (edit.reset) layout.clear();
    for (const auto& place : edit.pos) layout[place.index] = place;
    for (const int removed : edit.index_list) layout.erase(removed);
}

namespace {

// Changes the layouts and, where the one in use is concerned, the village; then asks the server to do the same.
template <class Message>
Missing change(Player& player, const Message& message, auto&& edit) {
    const Build_Edit_Model before = player.buildEditModel;
    const Layout village = defaultFormation(player.buildModel.buildList);
    edit(player.buildEditModel);
    const auto& model = player.buildEditModel;
    const auto inUse = model.formationList.find(model.activeVillage);
    const Missing missing = inUse == model.formationList.end() ? Missing{} : resetMainViewBuild(player, inUse->second);
    if (missing) {
        player.buildEditModel = before;
        return missing;
    }
    player.requests.request(message).undo([before, village](Player& later) {
        later.buildEditModel = before;
        resetMainViewBuild(later, village);
        later.events(BuildingsReset{});
    });
    player.events(BuildingsReset{});
    changed(player, Topic::Layouts);
    return {};
}

void recv_get_data(Player& player, const s2c_building_layout& reply) {
    auto& model = player.buildEditModel;
    model = {};
    model.activeVillage = isVillageLayout(reply.layout_index) ? reply.layout_index : 1;
    model.activeClan = isLayout(reply.clan_layout_index) ? reply.clan_layout_index : 0;
    for (int slot = 1; slot <= lastLayout; ++slot) model.formationList[slot];
    model.formationList[model.activeVillage] = defaultFormation(player.buildModel.buildList);
    for (const auto& saved : reply.layout) {
        if (!isLayout(saved.layout_index)) continue;
        Layout& layout = model.formationList[saved.layout_index] = {};
        for (const auto& place : saved.pos) layout[place.index] = place;
    }
    player.events(LayoutsArrived{});
}

}  // namespace

void changeBuildPos(Player& player, const p_building_pos& place) {
    auto& model = player.buildEditModel;
    const auto layout = model.formationList.find(model.activeVillage);
    if (layout != model.formationList.end() && layout->second.contains(place.index))
        layout->second[place.index] = place;
}

Request<c2s_building_layout> send_get_data(Player& player) {
    player.buildEditModel = {};
    return player.requests.request(c2s_building_layout{});
}

Missing send_copy_map(Player& player, int from, int to) {
    if (!isLayout(from) || !isLayout(to)) return {Missing::Unknown};
    return change(player, c2s_copy_layout{from, to},
                  [&](Build_Edit_Model& model) { model.formationList[to] = Layout(model.formationList[from]); });
}

Missing send_active(Player& player, int slot) {
    if (!isLayout(slot)) return {Missing::Unknown};
    return change(player, c2s_active_layout{slot}, [&](Build_Edit_Model& model) {
        (isVillageLayout(slot) ? model.activeVillage : model.activeClan) = slot;
    });
}

Missing send_save_edit(Player& player, const c2s_edit_layout& edit) {
    if (!isLayout(edit.layout_index)) return {Missing::Unknown};
    return change(player, edit,
                  [&](Build_Edit_Model& model) { editFormation(model.formationList[edit.layout_index], edit); });
}

void registerLayoutHandlers(Handlers& handlers, Player& player) {
    handlers.on<s2c_building_layout>([&](const auto& reply) { recv_get_data(player, reply); });
}
