// Equipment and the bag of items.
#include "server/hero/smithy.h"

#include <algorithm>
#include <array>
#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "config/design_config.h"
#include "hero/equipment.h"
#include "hero/hero_store.h"
#include "messages/base.h"
#include "messages/equip.h"
#include "messages/goods.h"
#include "server/reward/grants.h"
#include "server/reward/tallies.h"
#include "server/world.h"

namespace server {
namespace {

constexpr int topColor = 5;

// Pieces that the player has taken off, and the heroes who wore them. They stay off until he puts them on again.
struct LaidAside {
    static constexpr const char* savedAs = "laidAside";
    std::map<std::int64_t, std::int64_t> wearers;
    static void each(auto& self, auto&& field) { field("wearers", self.wearers); }
};

// Evolved, a piece may ask for a higher level than its hero has. He can put it on again all the same.
void layAside(Account& account, const Hero& wearer, std::int64_t id) {
    p_equip& piece = account.village.equips.at(id);
    piece.level = std::min(piece.level, wearer.level);
    account.of<LaidAside>().wearers[id] = wearer.id;
}

void wear(Session& session, const c2s_equip_load& request) {
    Account& account = *session.account;
    Village& village = account.village;
    if (session.refuses(request, canWear(village, request.hero_id, request.equip_id))) return;
    const int slot = GetEquip(village.equips, request.equip_id)->type;
    if (const p_equip* former = wornPiece(village.equips, request.hero_id, slot))
        layAside(account, village.heroes.at(request.hero_id), former->id);
    account.of<LaidAside>().wearers.erase(request.equip_id);
    EquipItem(village.equips, request.hero_id, request.equip_id);
    session.reply(s2c_equip_load{request.hero_id, request.equip_id});
}

void takeOff(Session& session, const c2s_equip_unload& request) {
    Village& village = session.account->village;
    const p_equip* piece = GetEquip(village.equips, request.equip_id);
    const Hero* wearer = GetHeroData(village, request.hero_id);
    if (!piece || !wearer || piece->hero_id != wearer->id) return session.refuse(request, ERROR_NOT_FOUND);
    layAside(*session.account, *wearer, piece->id);
    UnEquipItem(village.equips, request.hero_id, request.equip_id);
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

// A better set may begin with a weaker colour than the hero's former piece has. That one then gives up as many of its
// colours as it takes to be beaten.
void takeOverColors(p_equip& former, p_equip& next) {
    const int beaten = worthOf(former);
    while (worthOf(next) <= beaten && DemoteEquip(former)) PromoteEquip(next);
}

// In each slot the piece of the bag that ranks highest, or null.
std::array<p_equip*, 3> bestOfBag(Account& account, int highestLevel, auto&& rank) {
    const auto& laidAside = account.of<LaidAside>().wearers;
    std::array<p_equip*, 3> best{};
    for (auto& [id, piece] : account.village.equips) {
        if (piece.hero_id || laidAside.contains(id)) continue;
        if (piece.level > highestLevel || piece.type < WEAPON || piece.type > ACCESSORY) continue;
        p_equip*& chosen = best[piece.type - WEAPON];
        if (!chosen || rank(piece) > rank(*chosen)) chosen = &piece;
    }
    return best;
}

// The higher row is of the better set, or of the better colour in the same one.
int kindOf(const p_equip& piece) { return piece.type_id; }
std::pair<int, int> gradeOf(const p_equip& piece) { return {piece.grade, piece.exp}; }

// Better than what the hero wears in that slot, and than what the player has taken off him there.
bool isBetter(const Account& account, const Hero& hero, const p_equip& next) {
    const auto& laidAside = account.of<LaidAside>().wearers;
    return std::ranges::none_of(account.village.equips, [&](const auto& entry) {
        const auto& [id, piece] = entry;
        const auto taken = laidAside.find(id);
        const bool isHis = piece.hero_id == hero.id || (taken != laidAside.end() && taken->second == hero.id);
        return isHis && piece.type == next.type && kindOf(piece) >= kindOf(next);
    });
}

void wearBetterPieces(Account& account, const Hero& hero) {
    EquipMgr& equips = account.village.equips;
    for (p_equip* next : bestOfBag(account, hero.level, kindOf)) {
        if (!next || !isBetter(account, hero, *next)) continue;
        if (const p_equip* former = wornPiece(equips, hero.id, next->type))
            takeOverColors(equips.at(former->id), *next);
        EquipItem(equips, hero.id, next->id);
    }
}

// What was strengthened doesn't lie in the bag: its grade moves on to the piece that is worn.
void takeOverGrades(Account& account, const Hero& hero) {
    EquipMgr& equips = account.village.equips;
    const auto worn = wornPieces(equips, hero.id);
    for (p_equip* idle : bestOfBag(account, g_DesignConfig.hero_max_level_num, gradeOf)) {
        if (!idle || !worn[idle->type - WEAPON]) continue;
        p_equip& used = equips.at(worn[idle->type - WEAPON]->id);
        if (gradeOf(*idle) <= gradeOf(used)) continue;
        std::swap(idle->grade, used.grade);
        std::swap(idle->exp, used.exp);
    }
}

}  // namespace

void dressHeroes(Account& account) {
    std::vector<const Hero*> heroes;
    for (const auto& [id, hero] : account.village.heroes) heroes.push_back(&hero);
    std::ranges::stable_sort(heroes, std::greater{}, &Hero::level);
    for (const Hero* hero : heroes) {
        wearBetterPieces(account, *hero);
        takeOverGrades(account, *hero);
    }
}

void serveEquipment(Desk& desk) {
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
