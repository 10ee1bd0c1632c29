/*
 * Keeps the saved layouts of the village and of clan wars in step with the server. A command
 * changes the local model at once, moves the buildings too if the village uses that layout, and
 * sends its request with the steps that take all this back. Those steps work per building, so that
 * a refusal leaves later changes to other entries alone. send_get_data empties the model, and the
 * reply fills it again.
 */
#include "player/building/layouts.h"

#include "net/handlers.h"
#include "net/requests.h"
#include "player/building/building_deeds.h"
#include "player/building/building_undo.h"
#include "player/overwrites.h"
#include "player/player.h"

Layout defaultFormation(const BuildList& buildings) {
    Layout layout;
    for (const auto& [id, record] : buildings) {
        const BuildRow* row = record.configData();
        // Obstacles belong to no layout, so countUnplaced doesn't count them either.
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

int countUnplaced(const Build_Model& village, const Layout& layout) {
    const auto isUnplaced = [&](const auto& entry) { return !layout.contains(entry.first); };
    return static_cast<int>(std::ranges::count_if(defaultFormation(village.buildList), isUnplaced));
}

void editFormation(Layout& layout, const c2s_edit_layout& edit) {
    // The order matters: a reset clears the old entries but not those sent with it, and a building
    // both placed and removed ends up removed.
    if (edit.reset) layout.clear();
    for (const auto& place : edit.pos) layout[place.index] = place;
    for (const int removed : edit.index_list) layout.erase(removed);
}

namespace {

// What layout commands have overwritten before the server has agreed.
struct LayoutOverwrites {
    // An empty entry means that the building wasn't in the layout before.
    Overwrites<std::pair<int, int>, std::optional<LayoutEntry>> entries;  // by slot and building
    Overwrites<bool, int> slotsInUse;                                     // of the village (true) and of clan wars
};

std::optional<LayoutEntry> entryOf(const Layout& layout, int building) {
    const auto found = layout.find(building);
    return found == layout.end() ? std::nullopt : std::optional(found->second);
}

// The village takes the cells of a layout. `undo` gets the step that puts it back.
Missing moveVillage(Player& player, const Layout& layout, std::vector<Undo>& undo) {
    std::vector<int> buildings;
    for (const auto& [id, place] : layout) buildings.push_back(id);
    // Must be taken before the move, as the undo compares the old places with the new ones.
    const BuildingsBefore before(player, buildings);
    if (const Missing missing = resetMainViewBuild(player, layout)) return missing;
    undo.push_back(before.undo(player));
    player.events(BuildingsReset{});
    return {};
}

std::map<int, Layout>& layoutsOf(Player& player) { return player.of<Build_Edit_Model>().formationList; }

Undo undoOfEntry(Player& player, int slot, int building, std::optional<LayoutEntry> old) {
    return [=, overwrite = player.of<LayoutOverwrites>().entries.note({slot, building}, old)](Player& later) {
        const auto entry = overwrite->takeBack();
        auto& layouts = layoutsOf(later);
        const auto layout = layouts.find(slot);
        // Nothing to put back, or the layouts have been emptied for a new request since.
        if (!entry || layout == layouts.end()) return;
        // The inner optional tells an old place from none: with none, the building is taken out of
        // the layout again.
        if (*entry)
            layout->second[building] = **entry;
        else
            layout->second.erase(building);
    };
}

template <class Message>
void ask(Player& player, const Message& message, std::vector<Undo> undo) {
    // The steps run in the order in which they were collected.
    player.requests.request(message).undo([undo = std::move(undo)](Player& later) {
        for (const Undo& step : undo) step(later);
        changed(later, Topic::Layouts);
    });
    changed(player, Topic::Layouts);
}

// Changes a saved layout, and moves the village too when that layout is in use.
template <class Message>
Missing replaceLayout(Player& player, const Message& message, int slot, const Layout& next) {
    std::vector<Undo> undo;
    // Comes first because it can fail: then the saved layout is untouched and nothing is sent.
    if (slot == player.of<Build_Edit_Model>().activeVillage)
        if (const Missing missing = moveVillage(player, next, undo)) return missing;
    const Layout old = std::exchange(layoutsOf(player)[slot], next);
    Layout either = old;
    // The union of both, so that added and removed buildings are compared too. From 1 and 2 to 2
    // and 3, with 2 unmoved, there are steps for 1 and 3.
    either.insert(next.begin(), next.end());
    for (const auto& [id, place] : either)
        if (entryOf(old, id) != entryOf(next, id)) undo.push_back(undoOfEntry(player, slot, id, entryOf(old, id)));
    ask(player, message, std::move(undo));
    return {};
}

int& slotInUse(Player& player, bool ofVillage) {
    auto& model = player.of<Build_Edit_Model>();
    return ofVillage ? model.activeVillage : model.activeClan;
}

void recv_get_data(Player& player, const s2c_building_layout& reply) {
    auto& model = player.of<Build_Edit_Model>();
    model = {};
    // An index outside the valid range falls back to the first layout for the village, and to 0,
    // none, for clan wars.
    model.activeVillage = isVillageLayout(reply.layout_index) ? reply.layout_index : 1;
    model.activeClan = isLayout(reply.clan_layout_index) ? reply.clan_layout_index : 0;
    // Creates every slot, so that layouts the server doesn't send exist as empty ones.
    for (int slot = 1; slot <= lastLayout; ++slot) model.formationList[slot];
    // Stands in until the loop below meets a saved layout for this slot, which replaces it whole.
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
    auto& model = player.of<Build_Edit_Model>();
    const auto layout = model.formationList.find(model.activeVillage);
    // A building that isn't in the layout in use isn't added to it by a move.
    if (layout != model.formationList.end() && layout->second.contains(place.index))
        layout->second[place.index] = place;
}

Request<c2s_building_layout> send_get_data(Player& player) {
    // Until the reply comes there is no layout, so changeBuildPos finds nothing to change.
    player.of<Build_Edit_Model>() = {};
    return player.requests.request(c2s_building_layout{});
}

Missing send_copy_map(Player& player, int from, int to) {
    if (!isLayout(from) || !isLayout(to)) return {Missing::Unknown};
    // A copy is passed because replaceLayout overwrites the target slot: if both slots are the
    // same, a reference would point to the layout being emptied.
    return replaceLayout(player, c2s_copy_layout{from, to}, to, Layout(layoutsOf(player)[from]));
}

Missing send_active(Player& player, int slot) {
    if (!isLayout(slot)) return {Missing::Unknown};
    const bool ofVillage = isVillageLayout(slot);
    std::vector<Undo> undo;
    // A clan war layout just becomes the one in use, while a village layout moves the buildings
    // and can fail, so that is tried before the slot changes.
    if (ofVillage)
        if (const Missing missing = moveVillage(player, layoutsOf(player)[slot], undo)) return missing;
    const int old = std::exchange(slotInUse(player, ofVillage), slot);
    // This step comes first: the buildings' moves back are written into the layout in use, which must be the old one
    // again.
    undo.insert(undo.begin(),
                [ofVillage, overwrite = player.of<LayoutOverwrites>().slotsInUse.note(ofVillage, old)](Player& later) {
                    if (const auto before = overwrite->takeBack()) slotInUse(later, ofVillage) = *before;
                });
    ask(player, c2s_active_layout{slot}, std::move(undo));
    return {};
}

Missing send_save_edit(Player& player, const c2s_edit_layout& edit) {
    if (!isLayout(edit.layout_index)) return {Missing::Unknown};
    // The edit is made on a copy, so that the saved layout stays as it was if the village can't
    // take the new places.
    Layout next = layoutsOf(player)[edit.layout_index];
    editFormation(next, edit);
    return replaceLayout(player, edit, edit.layout_index, next);
}

void registerLayoutHandlers(Handlers& handlers, Player& player) {
    // The handler refers to the player, who must outlive it.
    handlers.on<s2c_building_layout>([&](const auto& reply) { recv_get_data(player, reply); });
}
