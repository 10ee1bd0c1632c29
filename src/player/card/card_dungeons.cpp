/*
 * Keeps the client's card dungeon state in step with the server. A change of formation shows at
 * once in formationPosList and is sent by RequireDungeonStance; what the server names goes to
 * stored and replaces the shown formation only when no such request is unanswered. Each time the
 * shown formation changes, launchNextWave offers it to the battle as CardsRearranged. Messages for
 * timed dungeons, the world boss, lent cards and chests come in through
 * registerCardDungeonHandlers.
 */
#include "player/card/card_dungeons.h"

#include <algorithm>

#include "core/log.h"
#include "hero/hero_store.h"
#include "net/handlers.h"
#include "net/requests.h"
#include "player/expedition/expeditions.h"
#include "player/player.h"
#include "player/reward/arrivals.h"

namespace {

void formationChanged(Player& player) {
    changed(player, Topic::Cards);
    launchNextWave(player);
}

// Runs after each answer and each formation from the server. After two quick swaps the first
// answer lowers the count to 1 and nothing happens; the second lowers it to 0 and stored is shown.
// Without the count, the first answer would undo the second swap on screen.
void takeStoredFormation(Player& player) {
    CardDungeons& state = player.of<CardDungeons>();
    if (state.unansweredStances > 0) return;
    state.formationPosList = state.stored;
    formationChanged(player);
}

// Call it after formationPosList has been changed, because it sends the slots as they stand now.
void RequireDungeonStance(Player& player) {
    CardDungeons& state = player.of<CardDungeons>();
    ++state.unansweredStances;
    // Both outcomes end alike. After a refusal stored still holds what the server named last, so
    // showing it takes the change back.
    const auto answered = [&player](auto...) {
        --player.of<CardDungeons>().unansweredStances;
        takeStoredFormation(player);
    };
    player.requests.request(c2s_dungeon_stance{state.formationPosList.slots()})
        .accepted(player.life, answered)
        .refused(player.life, answered);
    formationChanged(player);
}

// The new card takes the slot of the lent one that stands there, else the first without an own hero.
bool placeLentCard(CardFormation& formation, std::int64_t roleId) {
    const auto& slots = formation.slots();
    // Looking for a lent card first keeps a second one from joining it. If there is none, a slot
    // that isn't own must be empty, so no own hero is pushed out.
    auto slot = std::ranges::find_if(slots, isLent);
    if (slot == slots.end()) slot = std::ranges::find_if_not(slots, isOwn);
    return slot != slots.end() && formation.set({.pos = slot->pos, .role_id = roleId});
}

void recvDungeonStance(Player& player, const s2c_dungeon_stance& reply) {
    // Starts from six empty slots, so a slot that the reply leaves out ends up empty instead of
    // keeping its old card.
    CardFormation formation;
    for (const p_stance& slot : reply.pos)
        if (!formation.set(slot)) devLog("set hero formation pos is failed, pos is {}", slot.pos);
    player.of<CardDungeons>().stored = formation;
    takeStoredFormation(player);
}

// Leaves curDamage and recoverCount alone, since they belong to the attack under way.
void setWorldBossInfo(DungeonWorldBoss& boss, const s2c_dungeon_world_boss& reply) {
    boss.curDungeonId = reply.dungeon_id;
    boss.curWave = reply.wave;
    boss.curBossProgress = reply.progress;
    boss.rankList = reply.list;
    std::ranges::sort(boss.rankList, {}, &p_damage_rank::rank);
    boss.myRank = reply.my_rank;
    boss.myDamage = reply.my_damage;
    boss.curPage = reply.cur_page;
    boss.maxPage = reply.max_page;
}

// The values are set, not added, so the same message twice does no harm.
void setWorldBossRecoverInfo(DungeonWorldBoss& boss, const s2c_dungeon_boss_revive& reply) {
    boss.curDamage = reply.cur_damage;
    boss.myDamage = reply.total_damage;
    boss.recoverCount = reply.revive;
}

// An id must stay unique in the list: getActiveTime takes the first match, so a second entry with
// newer times would go unseen.
void addActiveDungeon(std::vector<p_open_dungeon>& list, const p_open_dungeon& dungeon) {
    const auto known = std::ranges::find(list, dungeon.id, &p_open_dungeon::id);
    if (known == list.end())
        list.push_back(dungeon);
    else
        *known = dungeon;
}

// A dungeon that ends early is closed from now on, whatever its finish was.
void endActiveDungeon(Player& player, int id) {
    CardDungeons& state = player.of<CardDungeons>();
    // The finish itself still counts as open, hence the - 1: at tick 500 a finish of 900 becomes
    // 499, while one of 300 stays.
    for (p_open_dungeon& dungeon : state.activeDungeonList)
        if (dungeon.id == id) dungeon.finish = std::min(dungeon.finish, player.serverTick - 1);
    // An attack that waits for the player can't outlive its dungeon, and the entries counted for
    // it are dropped too.
    if (state.begunAttack && state.begunAttack->dungeonId == id) state.begunAttack.reset();
    player.of<DungeonMgr>().dungeonCountList.erase(id);
    changed(player, Topic::Expeditions);
}

void recvDungeonActiveNotice(Player& player, const s2c_dungeon_activity_notice& notice) {
    devLog("recvDungeonActiveNotice");
    if (notice.type < ACTIVE_STARTS || notice.type > ACTIVE_IS_OVER) return;
    if (notice.type == ACTIVE_STARTS)
        addActiveDungeon(player.of<CardDungeons>().activeDungeonList, {notice.id, notice.start, notice.finish});
    else
        endActiveDungeon(player, notice.id);
    changed(player, Topic::Cards);
    // Raised last, so that listeners find the list already up to date.
    player.events(ActiveDungeonNoticed{notice.id, notice.type == ACTIVE_STARTS});
}

// A card dungeon was under way when the line was lost.
void recvDungeonRelogin(Player& player, const s2c_dungeon_relogin& push) {
    // An unfinished battle goes on with its next wave. For one that was won, the result is asked
    // for and its energy is booked here.
    if (!push.is_pass) {
        player.requests.request(c2s_dungeon_next{});
        return;
    }
    player.requests.request(c2s_dungeon_result{});
    if (const ExpeditionRow* row = getDungeonCSVConfig(push.dungeon_id)) addCurEnergy(player, -row->need_energy);
}

}  // namespace

// The pointer leads into friendList and is good only until the next card pull replaces that list.
const p_friend_card* getFriendByRoleId(const Player& player, std::int64_t roleId) {
    const auto& cards = player.of<CardDungeons>().friendList;
    const auto found = std::ranges::find(cards, roleId, &p_friend_card::role_id);
    return found == cards.end() ? nullptr : &*found;
}

std::optional<CardIds> formationCards(const Player& player) {
    // Empty slots stay 0, which is INVALID_FORMATION_CARD_ID. A level 25 hero of type 12 becomes
    // 12025.
    CardIds cards{};
    for (const p_stance& slot : player.of<CardDungeons>().formationPosList.slots()) {
        if (isLent(slot)) {
            const p_friend_card* lent = getFriendByRoleId(player, slot.role_id);
            if (!lent) return std::nullopt;
            cards[slot.pos - 1] = cardIdOf(lent->type_id, lent->card_level);
        } else if (isOwn(slot)) {
            const Hero* hero = GetHeroData(player, slot.hero_id);
            if (!hero) return std::nullopt;
            cards[slot.pos - 1] = cardIdOf(hero->type_id, hero->level);
        }
    }
    return cards;
}

void launchNextWave(Player& player) {
    if (const auto cards = formationCards(player)) player.events(CardsRearranged{*cards});
}

bool changeFormationPos(Player& player, int posA, int posB) {
    if (!player.of<CardDungeons>().formationPosList.swap(posA, posB)) return false;
    RequireDungeonStance(player);
    return true;
}

bool setFormationFriendPos(Player& player, std::int64_t roleId) {
    if (!getFriendByRoleId(player, roleId)) return false;
    // An unknown lender has been turned away before this, as a slot naming him would leave
    // formationCards without a result.
    if (!placeLentCard(player.of<CardDungeons>().formationPosList, roleId)) return false;
    RequireDungeonStance(player);
    return true;
}

void setFormationHeroes(Player& player, std::span<const std::int64_t> heroes) {
    CardFormation& formation = player.of<CardDungeons>().formationPosList;
    // Must be read before fill, which empties the lent slot as well. With four heroes the lent
    // card then lands in slot 5, wherever it stood before; with six it drops out.
    const std::int64_t lender = formation.lender();
    formation.fill(heroes);
    if (lender) placeLentCard(formation, lender);
    RequireDungeonStance(player);
}

bool isActiveDungeon(int id) {
    const ExpeditionRow* row = getDungeonCSVConfig(id);
    // A range check, so it depends on the order of the values in DungeonType.
    return row && row->type >= DungeonType::Active && row->type <= DungeonType::Expedition;
}

p_open_dungeon getActiveTime(const Player& player, int id) {
    const auto& list = player.of<CardDungeons>().activeDungeonList;
    const auto found = std::ranges::find(list, id, &p_open_dungeon::id);
    return found == list.end() ? p_open_dungeon{.id = id} : *found;
}

bool isDungeonOpen(const Player& player, int id) {
    const p_open_dungeon time = getActiveTime(player, id);
    // An unlisted dungeon has 0 for both times, so it counts as long finished.
    return time.start <= player.serverTick && player.serverTick <= time.finish;
}

void recvDungeonResult(Player& player, const s2c_dungeon_result& result) {
    EnterDungeonSucceed(player, result.dungeon_id, 1, RunKind::Fought);
}

void RequireDungeonCardPull(Player& player) { player.requests.request(c2s_dungeon_card_pull{}); }

void RequireActiveDungeonList(Player& player) { player.requests.request(c2s_dungeon_activity_list{}); }

void registerCardDungeonHandlers(Handlers& handlers, Player& player) {
    // Wraps a change of CardDungeons so that Topic::Cards is raised after it. The change is
    // captured by copy because the handler outlives this call.
    const auto keeps = [&player](auto change) {
        return [&player, change](const auto& message) {
            change(player.of<CardDungeons>(), message);
            changed(player, Topic::Cards);
        };
    };
    handlers.on<s2c_dungeon_stance>([&](const auto& reply) { recvDungeonStance(player, reply); });
    handlers.on<s2c_dungeon_activity_notice>([&](const auto& push) { recvDungeonActiveNotice(player, push); });
    handlers.on<s2c_dungeon_relogin>([&](const auto& push) { recvDungeonRelogin(player, push); });
    handlers.on<s2c_dungeon_card_pull>(keeps([](auto& state, const auto& reply) { state.friendList = reply.list; }));
    handlers.on<s2c_dungeon_chest_result>(keeps([&player](auto& state, const auto& reply) {
        state.chestAward = reply;
        tellLoss(player, takeIn(roomWhenAsked(player), state.chestAward.money, state.chestAward.item));
    }));
    handlers.on<s2c_dungeon_activity_list>(
        keeps([](auto& state, const auto& reply) { state.activeDungeonList = reply.list; }));
    handlers.on<s2c_dungeon_world_boss>(
        keeps([](auto& state, const auto& reply) { setWorldBossInfo(state.worldBossDungeon, reply); }));
    handlers.on<s2c_dungeon_boss_revive>(
        keeps([](auto& state, const auto& reply) { setWorldBossRecoverInfo(state.worldBossDungeon, reply); }));
    // A new attack starts from no damage. With recoverCount empty, mayRevive says yes until the
    // server names a number.
    handlers.on<s2c_dungeon_world_enter>(keeps([](auto& state, const auto&) {
        state.worldBossDungeon.curDamage = 0;
        state.worldBossDungeon.recoverCount.reset();
    }));
}
