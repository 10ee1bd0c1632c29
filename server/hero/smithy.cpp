// Equipment and the bag of items.
#include "server/hero/smithy.h"

#include <algorithm>
#include <array>
#include <functional>
#include <tuple>
#include <utility>
#include <vector>

#include "config/design_config.h"
#include "hero/equipment.h"
#include "messages/base.h"
#include "messages/equip.h"
#include "messages/goods.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"
#include "server/world.h"

namespace server {
namespace {

constexpr int topColor = 5;

void wear(Session& session, const c2s_equip_load& request) {
    Village& village = session.account->village;
    if (session.refuses(request, canWear(village, request.hero_id, request.equip_id))) return;
    EquipItem(village.equips, request.hero_id, request.equip_id);
    session.reply(s2c_equip_load{request.hero_id, request.equip_id});
}

void takeOff(Session& session, const c2s_equip_unload& request) {
    EquipMgr& equips = session.account->village.equips;
    const p_equip* piece = GetEquip(equips, request.equip_id);
    if (!piece || !piece->hero_id || piece->hero_id != request.hero_id) return session.refuse(request, ERROR_NOT_FOUND);
    UnEquipItem(equips, request.hero_id, request.equip_id);
    session.reply(s2c_equip_unload{request.hero_id, request.equip_id});
}

std::vector<p_goods> whatIsLeft(const Village& village, const Prices& prices) {
    std::vector<p_goods> left;
    for (const auto& [kind, id, amount] : prices)
        if (kind == Price::Item) left.push_back({id, GetItemNum(village.items, id)});
    return left;
}

// An evolution may fail, and the price is gone all the same. The reply means success, so a failure is told as an error.
void evolve(Session& session, const c2s_equip_promote& request) {
    Village& village = session.account->village;
    const auto found = village.equips.find(request.equip_id);
    if (found == village.equips.end()) return session.refuse(request, ERROR_NOT_FOUND);
    p_equip& piece = found->second;
    const auto prices = evolutionPrices(piece, request.use_gold);
    if (session.refuses(request, canPay(village, prices))) return;
    pay(village, *prices);
    if (!request.use_gold && session.random.between(1, 100) > GetItem(piece.type_id)->succ_rate)
        return session.push(s2c_message_err{.type = "equip_promote", .errcode = ERROR_FAILED});
    PromoteEquip(piece);
    count(*session.account, MissionType::EquipmentStep, EVOLUTION);
    session.reply(s2c_equip_promote{piece.hero_id, piece.id, whatIsLeft(village, *prices)});
    if (piece.color == topColor) tellEverybody(session, EVOLVED, piece.type_id);
}

void strengthen(Session& session, const c2s_equip_strengthen& request) {
    Village& village = session.account->village;
    const auto found = village.equips.find(request.equip_id);
    if (found == village.equips.end()) return session.refuse(request, ERROR_NOT_FOUND);
    p_equip& piece = found->second;
    const auto prices = strengthenPrices(piece);
    if (session.refuses(request, canPay(village, prices))) return;
    pay(village, *prices);
    const EquipStrengthenRow& next = *g_CSVHashConfig.equip_strengthen.find(piece.grade + 1);
    count(*session.account, MissionType::EquipmentStep, STRENGTHENING);
    piece.exp += next.progress_add;
    const bool risen = piece.exp >= next.progress_limit;
    if (risen) {
        ++piece.grade;
        piece.exp = 0;
    }
    session.reply(s2c_equip_strengthen{piece.hero_id, piece.id, piece.grade, piece.exp});
    if (risen && piece.grade == g_DesignConfig.max_equip_grade)
        tellEverybody(session, STRENGTHENED, piece.type_id, piece.grade);
}

// Only pieces of one slot can be compared by it.
int worthOf(const p_equip& piece) {
    const EquipRow* row = GetItem(piece.type_id);
    int worth = 0;
    if (row)
        for (const auto& [property, value] : row->props) worth += value;
    return worth;
}

// The grade moves on to the next piece, which is also evolved until it is the better one: nothing that was improved is
// lost, and nothing keeps a hero from a better set.
void passOn(p_equip& former, p_equip& next) {
    if (std::tie(former.grade, former.exp) > std::tie(next.grade, next.exp)) {
        std::swap(former.grade, next.grade);
        std::swap(former.exp, next.exp);
    }
    while (worthOf(next) <= worthOf(former) && PromoteEquip(next)) {
    }
}

// In each slot the best piece of the bag that the hero may wear, or null. Among pieces of a slot the higher row is of
// the better set, or of the better colour in the same one.
std::array<p_equip*, 3> bestOfBag(EquipMgr& equips, const Hero& hero) {
    std::array<p_equip*, 3> best{};
    for (auto& [id, piece] : equips) {
        if (piece.hero_id || piece.level > hero.level || piece.type < WEAPON || piece.type > ACCESSORY) continue;
        p_equip*& chosen = best[piece.type - WEAPON];
        if (!chosen || piece.type_id > chosen->type_id) chosen = &piece;
    }
    return best;
}

}  // namespace

void dressHeroes(Village& village) {
    std::vector<const Hero*> heroes;
    for (const auto& [id, hero] : village.heroes) heroes.push_back(&hero);
    std::ranges::stable_sort(heroes, std::greater{}, &Hero::level);
    for (const Hero* hero : heroes) {
        const auto worn = wornPieces(village.equips, hero->id);
        for (p_equip* next : bestOfBag(village.equips, *hero)) {
            const p_equip* former = next ? worn[next->type - WEAPON] : nullptr;
            if (!next || (former && former->type_id >= next->type_id)) continue;
            if (former) passOn(village.equips.at(former->id), *next);
            EquipItem(village.equips, hero->id, next->id);
        }
    }
}

void serveEquipment(Desk& desk) {
    // What the bag holds for a hero doesn't wait for the next reward.
    desk.beforeLogin([](Session& session) { dressHeroes(session.account->village); });
    desk.on<c2s_equip_fetch>([](Session& session, const auto&) {
        s2c_equip_fetch all;
        for (const auto& [id, piece] : session.account->village.equips) all.equip_lst.push_back(piece);
        session.reply(all);
    });
    desk.on<c2s_goods_fetch>([](Session& session, const auto&) {
        s2c_goods_fetch all;
        for (const auto& [item, count] : session.account->village.items) all.goods_lst.push_back({item, count});
        session.reply(all);
    });
    desk.on<c2s_equip_load>(wear);
    desk.on<c2s_equip_unload>(takeOff);
    desk.on<c2s_equip_promote>(evolve);
    desk.on<c2s_equip_strengthen>(strengthen);
}

}  // namespace server
