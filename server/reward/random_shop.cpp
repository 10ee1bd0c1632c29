// Ten goods for each player, drawn anew every day and for a refresh. A refresh takes one of the day's free ones, else a
// ticket, else honour.
#include <algorithm>

#include "common/calendar.h"
#include "messages/cardpvp.h"
#include "player/card/arena_rules.h"
#include "player/reward/awards.h"
#include "player/reward/random_shop.h"
#include "server/card/arena.h"
#include "server/reward/grants.h"
#include "server/world.h"

namespace server {
namespace {

// What one player sees in the shop, kept with the account under savedAs. each() names the fields
// to be saved, so a new field must be added there too.
struct Shelf {
    static constexpr const char* savedAs = "randomShop";
    std::vector<p_shop_slot> slots;  // empty until the player looks
    int refreshesToday = 0;          // the free ones
    static void each(auto& self, auto&& field) {
        field("slots", self.slots);
        field("refreshesToday", self.refreshesToday);
    }
};

struct Ware {
    p_goods goods, price;
};
// Must stay longer than randomShopSlots even without the wares priced in honour, as each slot uses
// one up: of these 22, 19 remain. An item may stand here twice at different prices, and then both
// can be on the shelf together.
const std::vector<Ware> wares{
    {{10301, 5}, {GOLD, 1500}},         {{10302, 3}, {GOLD, 12'000}},   {{10303, 2}, {OIL, 400}},
    {{10401, 2}, {WATER, 2000}},        {{10402, 2}, {WATER, 15'000}},  {{10403, 1}, {OIL, 500}},
    {{10411, 2}, {GOLD, 8000}},         {{10412, 1}, {GEM, 40}},        {{10211, 3}, {GOLD, 3000}},
    {{10212, 2}, {GOLD, 20'000}},       {{10213, 1}, {GEM, 50}},        {{10201, 2}, {WATER, 4000}},
    {{10202, 2}, {WATER, 30'000}},      {{10203, 1}, {GEM, 80}},        {{10050, 3}, {GEM, 45}},
    {{10070, 3}, {WATER, 6000}},        {{10080, 1}, {GEM, 30}},        {{wheelTicket, 5}, {GEM, 40}},
    {{refreshTicket, 1}, {GOLD, 2500}}, {{10050, 2}, {honourItem, 60}}, {{10080, 1}, {honourItem, 50}},
    {{10214, 1}, {honourItem, 300}},
};

// Nothing is priced in honour for a player who has never won any in the arena.
std::vector<p_shop_slot> drawSlots(Session& session) {
    std::vector<Ware> left = wares;
    // The honour held now decides, so a player who has spent it all gets no such wares either.
    if (session.account->honor <= 0)
        std::erase_if(left, [](const Ware& ware) { return ware.price.type_id == honourItem; });
    std::vector<p_shop_slot> slots;
    for (int slot = 1; slot <= randomShopSlots; ++slot) {
        const auto drawn = left.begin() + session.random.between(0, static_cast<int>(left.size()) - 1);
        slots.push_back({.id = slot,
                         .id_type = itemOnSale,
                         .item_id = drawn->goods.type_id,
                         .item_num = drawn->goods.num,
                         .money_type = drawn->price.type_id,
                         .money = drawn->price.num});
        // Taken out so that no ware fills two slots. This must follow the reads above, because
        // erasing invalidates the iterator.
        left.erase(drawn);
    }
    return slots;
}

void tellShelf(Session& session, const c2s_card_pvp_shop&) {
    Shelf& shelf = session.account->of<Shelf>();
    if (shelf.slots.empty()) shelf.slots = drawSlots(session);
    // The client gets what is left: the free refreshes not yet used, and the seconds until
    // midnight rather than the time of it.
    session.reply(s2c_card_pvp_shop{.free_refresh = freeShopRefreshesADay - shelf.refreshesToday,
                                    .cd_expire_time = nextMidnight(session.now()) - session.now(),
                                    .item_lst = shelf.slots,
                                    .honor = session.account->honor});
}

void refresh(Session& session, const c2s_card_pvp_shoprefresh& request) {
    Shelf& shelf = session.account->of<Shelf>();
    GoodsMgr& items = session.account->village.items;
    int& honour = session.account->honor;
    // The honour price depends on the player's arena level and matters only once the free
    // refreshes and tickets are used up.
    const int price = arenaPrice(arenaLevelOf(*session.account));
    if (shelf.refreshesToday < freeShopRefreshesADay)
        ++shelf.refreshesToday;
    else if (GetItemNum(items, refreshTicket) > 0)
        takeItems(items, refreshTicket, 1);
    else if (honour >= price)
        honour -= price;
    else
        return session.refuse(request, ERROR_ITEM);
    // Replaces all slots, sold ones included, so there is again a full shelf to buy from. A
    // refused refresh returns earlier and leaves the old shelf.
    shelf.slots = drawSlots(session);
}

// Honour belongs to the account and not to the village, so spend() can't take it. At a price of 60
// with 45 held, nothing is taken and 15 are reported missing.
Missing pay(Account& account, const p_shop_slot& slot) {
    if (slot.money_type != honourItem) return spend(account.village, {slot.money_type, slot.money});
    if (account.honor < slot.money) return {Missing::Resource, honourItem, slot.money - account.honor};
    account.honor -= slot.money;
    return {};
}

void buy(Session& session, const c2s_card_pvp_shopbuy& request) {
    Account& account = *session.account;
    auto& slots = account.of<Shelf>().slots;
    const auto slot = std::ranges::find(slots, request.key, &p_shop_slot::id);
    if (slot == slots.end() || slot->is_buy) return session.refuse(request, ERROR_NOT_FOUND);
    // Paying comes before the slot is marked, so a player who is short can still buy it later.
    // Once marked, it is refused until the shelf is drawn again.
    if (session.refuses(request, pay(account, *slot))) return;
    slot->is_buy = true;
    grant(account, {slot->item_id, slot->item_num});
    session.reply(s2c_card_pvp_shopbuy{true});
}

}  // namespace

void serveRandomShop(Desk& desk) {
    // Empties the shelf and gives back the free refreshes. New goods are drawn only when the
    // player next looks or refreshes.
    desk.whenDayBegins([](Session& session, NewDay) { session.account->of<Shelf>() = {}; });
    desk.on<c2s_card_pvp_shop>(tellShelf);
    desk.on<c2s_card_pvp_shoprefresh>(refresh);
    desk.on<c2s_card_pvp_shopbuy>(buy);
}

}  // namespace server
