// Equipment and the bag of items.
#include "server/hero/smithy.h"

#include <algorithm>
#include <array>
#include <functional>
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

// The sum of a piece's attributes. It can only compare pieces of the same slot.
int worthOf(const p_equip& piece) {
    const EquipRow* row = GetItem(piece.type_id);
    int worth = 0;
    if (row)
        for (const auto& [property, value] : row->props) worth += value;
    return worth;
}

// A better set may begin with a weaker colour than the hero's former piece has: the next piece catches up.
void evolveBeyond(const p_equip& former, p_equip& next) {
    while (worthOf(next) <= worthOf(former) && PromoteEquip(next)) {
    }
}

// In each slot the piece of the bag that ranks highest, or null.
std::array<p_equip*, 3> bestOfBag(EquipMgr& equips, int highestLevel, auto&& rank) {
    std::array<p_equip*, 3> best{};
    for (auto& [id, piece] : equips) {
        if (piece.hero_id || piece.level > highestLevel || piece.type < WEAPON || piece.type > ACCESSORY) continue;
        p_equip*& chosen = best[piece.type - WEAPON];
        if (!chosen || rank(piece) > rank(*chosen)) chosen = &piece;
    }
    return best;
}

// The higher row is of the better set, or of the better colour in the same one.
int kindOf(const p_equip& piece) { return piece.type_id; }
std::pair<int, int> gradeOf(const p_equip& piece) { return {piece.grade, piece.exp}; }

void wearBetterPieces(EquipMgr& equips, const Hero& hero) {
    const auto worn = wornPieces(equips, hero.id);
    for (p_equip* next : bestOfBag(equips, hero.level, kindOf)) {
        const p_equip* former = next ? worn[next->type - WEAPON] : nullptr;
        if (!next || (former && kindOf(*former) >= kindOf(*next))) continue;
        if (former) evolveBeyond(*former, *next);
        EquipItem(equips, hero.id, next->id);
    }
}

// What was strengthened doesn't lie in the bag: its grade moves on to the piece that is worn.
void takeOverGrades(EquipMgr& equips, const Hero& hero) {
    const auto worn = wornPieces(equips, hero.id);
    for (p_equip* idle : bestOfBag(equips, g_DesignConfig.hero_max_level_num, gradeOf)) {
        if (!idle || !worn[idle->type - WEAPON]) continue;
        p_equip& used = equips.at(worn[idle->type - WEAPON]->id);
        if (gradeOf(*idle) <= gradeOf(used)) continue;
        std::swap(idle->grade, used.grade);
        std::swap(idle->exp, used.exp);
    }
}

}  // namespace

void dressHeroes(Village& village) {
    std::vector<const Hero*> heroes;
    for (const auto& [id, hero] : village.heroes) heroes.push_back(&hero);
    std::ranges::stable_sort(heroes, std::greater{}, &Hero::level);
    for (const Hero* hero : heroes) {
        wearBetterPieces(village.equips, *hero);
        takeOverGrades(village.equips, *hero);
    }
}

void serveEquipment(Desk& desk) {
    // Heroes also put on what the bag already holds, without waiting for the next reward.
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
