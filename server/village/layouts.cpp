#include "player/building/layouts.h"

#include "messages/building.h"
#include "player/building/building_deeds.h"
#include "server/world.h"

namespace server {
namespace {

// The layout in use is the village itself; the others are saved.
Layout layoutIn(const Account& account, int slot) {
    if (slot == account.layouts.activeVillage) return defaultFormation(account.village.buildModel.buildList);
    const auto kept = account.layouts.formationList.find(slot);
    return kept == account.layouts.formationList.end() ? Layout{} : kept->second;
}

// Whether every building has free cells on the grid. Obstacles aren't checked: they lie only in the village itself.
Missing checkLayout(const Village& village, const Layout& layout) {
    Village bare;
    for (const auto& [id, place] : layout)
        if (const BuildRecord* record = village.buildModel.find(id)) bare.buildModel.buildList[id] = *record;
    return resetMainViewBuild(bare, layout);
}

// A layout in use must place every building: one that it left out would keep its old cell, even if others now stand
// there.
Missing keep(Account& account, int slot, const Layout& layout) {
    if (isInUse(account.layouts, slot) && countUnplaced(account.village.buildModel, layout) > 0)
        return {Missing::Unknown};
    if (const Missing missing = checkLayout(account.village, layout)) return missing;
    if (slot == account.layouts.activeVillage) return resetMainViewBuild(account.village, layout);
    account.layouts.formationList[slot] = layout;
    return {};
}

void tellLayouts(Session& session) {
    const Account& account = *session.account;
    s2c_building_layout reply{.layout_index = account.layouts.activeVillage,
                              .clan_layout_index = account.layouts.activeClan};
    for (const auto& [slot, layout] : account.layouts.formationList) {
        if (slot == account.layouts.activeVillage) continue;
        p_layout& saved = reply.layout.emplace_back(p_layout{.layout_index = slot});
        for (const auto& [id, place] : layout) saved.pos.push_back(place);
    }
    session.reply(reply);
}

Missing activate(Account& account, int slot) {
    const Layout next = layoutIn(account, slot);
    if (countUnplaced(account.village.buildModel, next) > 0) return {Missing::Unknown};
    if (!isVillageLayout(slot)) {
        account.layouts.activeClan = slot;
        return {};
    }
    account.layouts.formationList[account.layouts.activeVillage] = layoutIn(account, account.layouts.activeVillage);
    account.layouts.activeVillage = slot;
    return resetMainViewBuild(account.village, next);
}

Missing edit(Account& account, const c2s_edit_layout& request) {
    for (const auto& place : request.pos)
        if (!account.village.buildModel.find(place.index)) return {Missing::Unknown};
    Layout layout = layoutIn(account, request.layout_index);
    editFormation(layout, request);
    return keep(account, request.layout_index, layout);
}

}  // namespace

void serveLayouts(Desk& desk) {
    desk.on<c2s_building_layout>([](Session& session, const auto&) { tellLayouts(session); });
    desk.on<c2s_copy_layout>([](Session& session, const auto& request) {
        const bool known = isLayout(request.src_index) && isLayout(request.des_index);
        session.refuses(request,
                        known ? keep(*session.account, request.des_index, layoutIn(*session.account, request.src_index))
                              : Missing{Missing::Unknown});
    });
    desk.on<c2s_active_layout>([](Session& session, const auto& request) {
        session.refuses(request, isLayout(request.layout_index) ? activate(*session.account, request.layout_index)
                                                                : Missing{Missing::Unknown});
    });
    desk.on<c2s_edit_layout>([](Session& session, const auto& request) {
        session.refuses(request,
                        isLayout(request.layout_index) ? edit(*session.account, request) : Missing{Missing::Unknown});
    });
}

}  // namespace server
