// Energy, victories, sweeps and the chapters' chests.
#include "server/expedition/expeditions.h"

#include <algorithm>

#include "hero/hero_store.h"
#include "player/expedition/expeditions.h"
#include "server/expedition/drops.h"
#include "server/hero/smithy.h"
#include "server/reward/tallies.h"
#include "server/world.h"

namespace server {
namespace {

std::vector<p_dungeon_count> recordsOf(const std::map<int, int>& byExpedition) {
    std::vector<p_dungeon_count> records;
    for (const auto& [id, value] : byExpedition) records.push_back({id, value});
    return records;
}

// Compares hero_type and not the id of the row, so another row of the same hero_type counts as
// well. Heroes whose row isn't found are passed over.
bool hasLineOf(const Village& village, const HeroRow& wanted) {
    return std::ranges::any_of(village.heroes, [&](const auto& entry) {
        const HeroRow* row = g_CSVHashConfig.hero.find(entry.second.type_id);
        return row && row->hero_type == wanted.hero_type;
    });
}

// Runs beyond the free ones are paid. The heroes in the halls gain the experience.
void sweep(Session& session, const c2s_dungeon_trust& request) {
    Account& account = *session.account;
    const int id = request.dungeon_id, runs = request.count;
    // The range of trust_type is checked before the cast to TrustType. The bounds on `runs` also
    // limit the loop of draws and the product with hero_exp below.
    if (runs < 1 || runs > unlimitedEntries || request.trust_type < TRUST_FOR_GOLD ||
        request.trust_type > TRUST_FOR_GEMS)
        return session.refuse(request, ERROR_OTHER);
    const auto type = static_cast<TrustType>(request.trust_type);
    // This must refuse an id without a row, because the row is dereferenced below without a test.
    if (const auto allowed = expeditionsOf(account).canTrust(id, runs, type); allowed != CAN_ENTER_DUNGEON::CAN_ENTER)
        return session.refuse(request, errorOf(allowed));

    Expeditions& state = account.of<Expeditions>();
    // Payment is the last step that can refuse, so a refused sweep has booked no runs. The price
    // is asked for before EnterDungeonSucceed changes the state from which it is worked out.
    if (session.refuses(request, spend(account.village, expeditionsOf(account).trustPrice(runs, type)))) return;
    EnterDungeonSucceed(state, account.vip_level, id, runs, RunKind::Swept);
    count(account, MissionType::Expedition, id, runs);

    const ExpeditionRow& row = *getDungeonCSVConfig(id);
    // Each hero gets the full sum, it isn't shared out: with hero_exp 20 and 3 runs, every hero in
    // a hall gains 60.
    p_dungeon_gain gain{.dungeon_id = id, .exp = row.hero_exp * runs};
    // Each run draws for itself, so three runs can bring the same item three times; it then stands
    // in the gain once, with the count 3.
    for (int run = 0; run < runs; ++run) drawReward(gain, row.pass_award, session.random);
    for (const auto& [heroId, hero] : account.village.heroes)
        if (hero.build_idx) gain.heros.push_back(heroId);
    grant(account, gain);
    session.reply(s2c_dungeon_trust{.count = runs, .result = gain});
}

// A purchase adds a whole bar of energy to what is left.
void buyEnergy(Session& session, const c2s_dungeon_shop_energy& request) {
    Account& account = *session.account;
    // A reference into the stored state, so the addition below is what books the energy.
    int& energy = account.of<Expeditions>().curEnergy;
    // Energy may go above the maximum through a purchase, but none is sold at or above it. If the
    // maximum were 100, a player with 99 could buy and have 199, and would then have to fall below
    // 100 to buy again.
    if (energy >= maxEnergy(account.vip_level) || account.buy_energy_count >= energyPurchasesADay(account.vip_level))
        return session.refuse(request, ERROR_COUNT);
    // The price goes by the purchases made before this one, so the counter is raised after paying.
    if (session.refuses(request, spend(account.village, {GEM, energyPrice(account.buy_energy_count)}))) return;
    ++account.buy_energy_count;
    energy += maxEnergy(account.vip_level);
    session.reply(s2c_dungeon_shop_energy{energy});
}

// Both looking into a chest and taking it go through here. As the whole reward is added without a
// draw, both see the same contents. Nothing is returned if the page found belongs to another
// chapter.
std::optional<p_dungeon_gain> chestOf(int chapterId) {
    const ExpeditionPageRow* page = pageOfChest(chapterId);
    if (!page || page->chapter_id != chapterId) return std::nullopt;
    p_dungeon_gain contents;
    addWholeReward(contents, page->award);
    return contents;
}

void showChest(Session& session, const c2s_dungeon_section_reward_view& request) {
    const auto contents = chestOf(request.section);
    if (!contents) return session.refuse(request, ERROR_NOT_FOUND);
    session.reply(s2c_dungeon_section_reward_view{*contents});
}

void takeChest(Session& session, const c2s_dungeon_section_reward& request) {
    Account& account = *session.account;
    const auto contents = chestOf(request.section);
    if (!contents) return session.refuse(request, ERROR_NOT_FOUND);
    if (const ExpeditionRules rules = expeditionsOf(account); !rules.canTakenSectionAward(request.section))
        return session.refuse(request, rules.isSectionAwardTaken(request.section) ? ERROR_TAKEN : ERROR_LOCKED);
    // The entry in sectionList marks the chest as taken. Without it the same chest could be taken
    // again.
    account.of<Expeditions>().sectionList.push_back(request.section);
    grant(account, *contents);
    session.reply(s2c_dungeon_section_reward{request.section});
}

}  // namespace

// The rules are made afresh from the account for each question, so that an answer fits the state
// at that moment.
ExpeditionRules expeditionsOf(const Account& account) {
    return {account.of<Expeditions>(), account.village, account.vip_level};
}

void tellExpeditions(Session& session) {
    const Expeditions& state = session.account->of<Expeditions>();
    // Sends the whole state, whatever has changed. A negative recoverTime goes out as 0.
    session.push(s2c_dungeon_info{.energy = state.curEnergy,
                                  .vip_free = state.usedFreeTrustCount,
                                  .energy_time = std::max<std::int64_t>(state.recoverTime, 0),
                                  .list = recordsOf(state.dungeonCountList),
                                  .dungeon_star = recordsOf(state.passedDungeonList),
                                  .dungeon_section_received = state.sectionList});
}

// For refusals alone: CAN_ENTER would fall to the default too, and give ERROR_NOT_FOUND.
ErrorCode errorOf(CAN_ENTER_DUNGEON refusal) {
    switch (refusal) {
        case CAN_ENTER_DUNGEON::COUNT_LIMIT: return ERROR_COUNT;
        case CAN_ENTER_DUNGEON::ENERGY_NOT_ENOUGH: return ERROR_ENERGY;
        case CAN_ENTER_DUNGEON::UNLOCK:
        case CAN_ENTER_DUNGEON::UNPASS: return ERROR_LOCKED;
        case CAN_ENTER_DUNGEON::GEM_NOT_ENOUGH: return ERROR_GEM;
        default: return ERROR_NOT_FOUND;
    }
}

// The id must have a row, and the caller must have checked that the entry is allowed; neither is
// tested here.
s2c_dungeon_result winExpedition(Session& session, int id, int stars, const std::vector<std::int64_t>& heroes) {
    Account& account = *session.account;
    const ExpeditionRow& row = *getDungeonCSVConfig(id);
    p_dungeon_gain gain{.exp = row.hero_exp, .heros = heroes};
    drawReward(gain, row.pass_award, session.random);
    // Has to be asked before addEnterExpedition books the victory, since afterwards a first
    // victory would look like a repeated one.
    if (!expeditionsOf(account).isDungeonPassed(id)) addWholeReward(gain, row.first_pass);
    addEnterExpedition(account.of<Expeditions>(), id, stars);
    count(account, MissionType::Expedition, id);
    grant(account, gain);

    s2c_dungeon_result result{.dungeon_id = id, .exp = gain.exp, .money = gain.money, .item = gain.item};
    // Depends on the heroes the player has and not on the first victory: whoever lacks this line
    // gets the hero from a later victory too, and whoever has it gets no second one.
    if (const HeroRow* hero = heroWonAt(id); hero && !hasLineOf(account.village, *hero)) {
        joinHero(account.village, hero->id);
        // The call inside grant came before this hero joined, so the pieces are given out once
        // more.
        dressHeroes(account);
        result.heros.push_back(hero->id);
    }
    return result;
}

void serveExpeditions(Desk& desk) {
    desk.asTimePasses([](Session& session, Span span) {
        // Works from the present time and the stored state, so one call covers a span of any
        // length.
        recoverEnergy(session.account->of<Expeditions>(), session.account->vip_level, span.now);
    });
    desk.whenDayBegins([](Session& session, NewDay) {
        startExpeditionDay(session.account->of<Expeditions>());
        // Tells the client to reset its counts as well, as the new day may begin while the player
        // is here.
        session.push(s2c_dungeon_count_reset{});
    });
    desk.on<c2s_dungeon_info>([](Session& session, const auto&) { tellExpeditions(session); });
    desk.on<c2s_dungeon_trust>(sweep);
    desk.on<c2s_dungeon_shop_energy>(buyEnergy);
    desk.on<c2s_dungeon_section_reward_view>(showChest);
    desk.on<c2s_dungeon_section_reward>(takeChest);
}

}  // namespace server
