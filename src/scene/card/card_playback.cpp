/*
 * Turns the rounds of a finished battle record into walks, blows, wounds and events, one fixed
 * step at a time. `step` moves the figures first and then lets the current phase judge the
 * outcome; `playRounds` hands out the next action, and `tick` turns its moments into events and
 * changes of life. Whoever shows the battle collects these with `takeEvents` and answers
 * WaveWanted by fetching a record, for which `sending` holds the battle in Approach. `battleStep`
 * picks the opposing team that slots are looked up in, so it has to be set before units or actions
 * are resolved.
 */
#include "scene/card/card_playback.h"

#include <algorithm>
#include <utility>

#include "common/constants_card.h"
#include "core/log.h"
#include "messages/cardpvp.h"

namespace {

using State = CardSoldierBase::State;
using Moment = CardSoldierBase::Moment;

constexpr int worldBossType = 4;
constexpr int facingDownRight = 6, facingUpLeft = 2;
constexpr int mostHeroTypes = 1'000'000;  // a larger type would make the card id overflow
constexpr double pauseSeconds = 1, chestOpeningSeconds = 1;
constexpr float chestReach = 100;

// The count is capped at the length of the path, so a short path ends up empty instead of being
// erased past its end.
void dropFirst(std::vector<Vec2>& path, int count) {
    path.erase(path.begin(), path.begin() + std::min<std::ptrdiff_t>(count, std::ssize(path)));
}

}  // namespace

bool isWorldBoss(const DungeonRow& dungeon) { return dungeon.type == worldBossType; }

// The cards set out for wave 1 before its record is there: `sending` starts as true and
// `battleStep` as 0, so Approach lasts until the record has come and the walk is over. A card or
// monster id of 0 leaves its slot empty.
CardPlayback::CardPlayback(CardField field, const DungeonRow& dungeon, const CardIds& cards)
    : field_(std::move(field)), isWorldBoss_(isWorldBoss(dungeon)), cards_(cards), sending(true) {
    defanceList.resize(isWorldBoss_ ? dungeon.m.size() : usualCardWaves);
    for (int pos = 1; pos <= MAX_FORMATION_POS_NUM; ++pos) {
        if (cards[pos - 1]) enlist(soldierList, cards[pos - 1], ownCamp, pos, field_.startOf(pos), facingDownRight);
        for (int wave = 1; wave <= std::ssize(defanceList); ++wave) {
            const WavePlaces& places = field_.wave(wave);
            if (const int monster = dungeon.m[wave - 1][pos - 1])
                enlist(defanceList[wave - 1], monster, opposingCamp, pos,
                       field_.pointOf(places.opposing.slots[pos - 1]), places.opposingFacing);
        }
    }
    startMove(1);
}

// The whole record is at hand, so nothing is awaited and the only wave is in play from the start.
// `battleStep` has to be 1 here already, because `startNextBattle` takes the wave for the last one
// by it.
CardPlayback::CardPlayback(CardField field, const s2c_card_pvp_battle& battle)
    : field_(std::move(field)),
      defanceList(1),
      battleStep(1),
      roundList(decodeRounds(battle.list)),
      currentResult(battle.victory == ownCamp ? cardBattleWon : cardBattleLost) {
    initPvpData(battle.atk.card_lst, ownCamp);
    initPvpData(battle.def.card_lst, opposingCamp);
}

// Serials start at 1 and are not used twice in a battle, so an event about a figure that has been
// replaced can't point to its successor. The returned reference holds only until the team grows
// again.
CardSoldierBase& CardPlayback::enlist(Team& team, int figureId, int camp, int pos, Vec2 place, int facing) {
    CardSoldierBase& figure = team.emplace_back(++lastSerial_, figureId, camp, pos, place, facing);
    figure.hasBar = camp == ownCamp;
    return figure;
}

// Going by slot and not by the order of the message keeps the team sorted by slot, and of two
// units that name the same slot only the first gets a figure.
void CardPlayback::initPvpData(const std::vector<p_card_unit>& units, int camp) {
    const bool isOwn = camp == ownCamp;
    const WavePlaces::Side& side = isOwn ? field_.wave(1).own : field_.wave(1).opposing;
    for (int pos = 1; pos <= MAX_FORMATION_POS_NUM; ++pos) {
        const auto unit = std::ranges::find(units, pos, &p_card_unit::pos);
        if (unit == units.end()) continue;
        enlist(isOwn ? soldierList : defanceList.front(), cardIdOf(std::clamp(unit->type_id, 0, mostHeroTypes), 1),
               camp, pos, field_.pointOf(side.slots[pos - 1]), isOwn ? facingDownRight : facingUpLeft);
    }
    // Comes after the loop since it looks the new figures up by slot. It replaces the life from
    // the table with that of the record.
    takeUnits(units, camp);
}

// Before the first record `battleStep` is 0, and the first wave is shown.
const CardPlayback::Team& CardPlayback::opposing() const { return defanceList[std::max(battleStep, 1) - 1]; }

// Null for an empty slot. The fallen stay in their team and are still found, so an action may name
// them. The pointer goes stale when the team is rebuilt.
CardSoldierBase* CardPlayback::at(int camp, int pos) {
    Team& team = camp == ownCamp ? soldierList : defanceList[std::max(battleStep, 1) - 1];
    const auto found = std::ranges::find(team, pos, &CardSoldierBase::pos);
    return found == team.end() ? nullptr : &*found;
}

// Looks only among the player's cards and the wave in play; a serial from another wave gives null.
const CardSoldierBase* CardPlayback::figure(int serial) const {
    for (const Team* team : {&soldierList, &opposing()})
        for (const CardSoldierBase& figure : *team)
            if (figure.serial == serial) return &figure;
    return nullptr;
}

Vec2 CardPlayback::getTX_pos(int camp) const {
    const WavePlaces& places = field_.wave(battleStep);
    return field_.pointOf(camp == ownCamp ? places.opposing.effect : places.own.effect);
}

// Empties the list as it hands it over, so an event is delivered once.
std::vector<CardEvent> CardPlayback::takeEvents() { return std::exchange(events_, {}); }

// The clock of a phase starts again here, so setting `phase_` alone would let the new phase
// inherit the time of the old one.
void CardPlayback::enter(Phase next) {
    phase_ = next;
    inPhase_ = 0;
}

// Each card goes to its own slot at the wave and ends up facing the opposing slot of the same
// number.
void CardPlayback::startMove(int wave) {
    walksTo_ = wave;
    const WavePlaces& places = field_.wave(wave);
    for (CardSoldierBase& figure : soldierList) {
        const MapPoint goal = places.own.slots[figure.pos - 1], across = places.opposing.slots[figure.pos - 1];
        std::vector<Vec2> path = field_.pathBetween(figure.position, goal);
        // The first point goes only if another is left, so a path of a single point is still
        // walked.
        if (path.size() > 1) dropFirst(path, 1);
        figure.startMove(path, countStandNum(field_.pointOf(goal), field_.pointOf(across)));
    }
}

// A battle rests only after a wave that wasn't the last, so the wave after it exists. `battleStep`
// stays as it is until the record comes, while the cards are already on their way.
void CardPlayback::nextWave() {
    if (phase_ != Phase::Resting) return;
    startMove(battleStep + 1);
    sending = true;
    enter(Phase::Approach);
    events_.emplace_back(WaveWanted{});
}

void CardPlayback::recvBattleData(const s2c_dungeon_battle& record) {
    // Clears the flag in the same breath, so a second record for the same request is dropped.
    if (!std::exchange(sending, false)) return devLog("A wave's record came while none was awaited");
    const int waves = static_cast<int>(defanceList.size());
    const bool namesWave = record.wave >= 1 && record.wave <= waves;
    // A record without a usable wave number means the next wave, but never one past the last: with
    // 3 waves, 2 becomes 3 and 3 stays 3.
    battleStep = namesWave ? record.wave : std::min(battleStep + 1, waves);
    // A walk begun by `nextWave` goes on undisturbed if it leads to the right wave. A named wave
    // may be any, so the walk is planned anew from where the cards stand.
    if (namesWave || battleStep != walksTo_) startMove(battleStep);
    for (int wave = 1; wave <= battleStep; ++wave)
        for (CardSoldierBase& monster : defanceList[wave - 1]) {
            monster.hasBar = false;
            // With a named wave the record alone says who is there. All monsters up to that wave
            // are hidden, and `takeUnits` below brings back those that it lists with life.
            if (namesWave) monster.isShown = false;
        }
    // Has to come before `takeUnits`: a card that the record leaves out starts with full life, and
    // one that it lists gets the record's.
    for (CardSoldierBase& figure : soldierList) figure.restore();
    takeUnits(record.self_info, ownCamp);
    takeUnits(record.des_info, opposingCamp);
    currentResult = record.result;
    roundList = decodeRounds(record.list);
    currentRound.clear();
    roundNum = 0;
    enter(Phase::Approach);
}

// Units in slots where no figure stands are passed over. A unit with no life left is hidden by
// `setLife`.
void CardPlayback::takeUnits(const std::vector<p_card_unit>& units, int camp) {
    for (const p_card_unit& unit : units)
        if (CardSoldierBase* figure = at(camp, unit.pos)) {
            figure->setLife(unit.hp, unit.max_hp);
            figure->hasBar = true;
        }
}

// The new cards stand at the slots of the current wave at once, without a walk, and face as the
// old ones did. They are new figures with new serials and the life of their table rows.
void CardPlayback::changeFormation(const CardIds& cards) {
    if ((phase_ != Phase::Resting && phase_ != Phase::Fallen) || cards == cards_) return;
    cards_ = cards;
    const int facing = soldierList.empty() ? facingDownRight : soldierList.back().facing;
    soldierList.clear();
    for (int pos = 1; pos <= MAX_FORMATION_POS_NUM; ++pos) {
        const Vec2 place = field_.pointOf(field_.wave(battleStep).own.slots[pos - 1]);
        if (cards[pos - 1]) enlist(soldierList, cards[pos - 1], ownCamp, pos, place, facing);
    }
}

void CardPlayback::step() {
    for (CardSoldierBase& figure : soldierList) tick(figure);
    // Until the first record no wave is in play, and the monsters don't tick.
    if (battleStep > 0)
        for (CardSoldierBase& figure : defanceList[battleStep - 1]) tick(figure);
    inPhase_ += cardStep;

    // Used only in Search, which is entered only with a chest in place; `giveUp` leaves the phase
    // as it clears `treaPos`.
    const auto findsChest = [this](const auto& each) { return distanceBetween(each.position, *treaPos) < chestReach; };
    switch (phase_) {
        case Phase::Approach:
            // Both have to be over, in whichever order: the record is there and nobody walks any
            // more.
            if (sending || anybodyIs(State::Walking)) break;
            enter(Phase::Announcing);
            events_.emplace_back(WaveAnnounced{});
            break;
        case Phase::Announcing:
            // At 0.033 seconds a step, the 61st step is the first to reach 2 seconds (2.013).
            if (inPhase_ >= announcementSeconds) enter(Phase::Rounds);
            break;
        case Phase::Rounds: playRounds(); break;
        case Phase::Ending:
            if (inPhase_ >= pauseSeconds) startNextBattle();
            break;
        case Phase::Resting:
            // The pause counts from the start of the rest, so switching `autoBattle` on late
            // starts the next wave at once.
            if (autoBattle && inPhase_ >= pauseSeconds) nextWave();
            break;
        case Phase::Search:
            if (std::ranges::any_of(soldierList, findsChest)) endSearch(Phase::Opening);
            break;
        case Phase::Opening:
            if (inPhase_ < chestOpeningSeconds) break;
            enter(Phase::Over);
            events_.emplace_back(ChestOpened{});
            break;
        case Phase::Fallen:
        case Phase::Over: break;
    }
}

void CardPlayback::tick(CardSoldierBase& figure) {
    const Moment moment = figure.tick();
    if (moment == Moment::Struck || moment == Moment::StruckAndLanded) {
        // `shoots` is true only if the landing is still to come, as with a projectile. Other
        // actions strike and land in one step, and their CardStruck goes out before their CardHit.
        CardStruck struck{figure.serial, figure.action.skillId, moment == Moment::Struck, {}};
        // `startAction` has dropped targets in empty slots, and the teams don't change while an
        // action runs, so `at` finds a figure for each.
        for (const CardTarget& target : figure.action.targets)
            struck.targets.push_back(at(target.camp, target.pos)->position);
        events_.emplace_back(std::move(struck));
    }
    if (moment == Moment::Landed || moment == Moment::StruckAndLanded) land(figure.action);
    if (figure.hasFallen()) events_.emplace_back(CardFell{figure.serial});
}

// Each target is judged by its own side, so one action can heal and wound. The event carries the
// amount as told, even where life is capped: healing 30 at 90 of 100 gives 100 and still reports
// 30.
void CardPlayback::land(const CardAction& action) {
    for (const CardTarget& target : action.targets) {
        CardSoldierBase& figure = *at(target.camp, target.pos);
        const bool heals = target.camp == action.camp;
        if (heals)
            figure.addLife(target.amount);
        else
            figure.loseLife(target.amount);
        events_.emplace_back(CardHit{figure.serial, target.amount, heals});
    }
}

bool CardPlayback::anybodyIs(State state) const {
    return std::ranges::count(soldierList, state, &CardSoldierBase::state) > 0 ||
           std::ranges::count(opposing(), state, &CardSoldierBase::state) > 0;
}

// One action a step at most. The player's cards act one after the other, while those of the other side may overlap.
void CardPlayback::playRounds() {
    // An acting card of the player's holds up both sides.
    if (std::ranges::count(soldierList, State::Acting, &CardSoldierBase::state) > 0) return;
    if (currentRound.empty() && roundList.empty()) {
        // The last blows of the other side have to land before the battle moves on.
        if (!anybodyIs(State::Acting)) enter(Phase::Ending);
        return;
    }
    if (currentRound.empty()) {
        currentRound = std::move(roundList.front());
        roundList.pop_front();
        ++roundNum;
        // An empty round still counts in `roundNum` and takes one step.
        if (currentRound.empty()) return;
    }
    CardAction& action = currentRound.front();
    if (CardSoldierBase* actor = at(action.camp, action.pos)) {
        // A healing waits for the wounds before it: it would otherwise be lost on a life that is still full.
        if (actor->state == State::Acting || (action.heals() && anybodyIs(State::Acting))) return;
        // Whatever returned above left the action at the front to be tried again at the next step.
        // From here on it is used up, also if nobody stands in its slot.
        startAction(*actor, std::move(action));
    }
    currentRound.pop_front();
}

void CardPlayback::startAction(CardSoldierBase& actor, CardAction action) {
    // Done before anything else, since the lines below and later `tick` and `land` use what `at`
    // finds without asking. With no target left the actor stays idle.
    std::erase_if(action.targets, [this](const CardTarget& target) { return !at(target.camp, target.pos); });
    if (action.targets.empty()) return;
    // The first target alone decides where the actor runs and faces, even if the action hits
    // several.
    const Vec2 targetPos = at(action.targets.front().camp, action.targets.front().pos)->position;
    std::vector<Vec2> taken;
    for (const Team* team : {&own(), &opposing()})
        for (const CardSoldierBase& other : *team)
            if (other.isShown && &other != &actor) taken.push_back(other.destination());
    actor.attack(std::move(action), targetPos, taken);
}

void CardPlayback::startNextBattle() {
    const bool isLast = battleStep == std::ssize(defanceList);
    // The last wave has to end in `cardBattleWon` and an earlier one in `waveWon`; any other
    // result is a defeat.
    if (currentResult != (isLast ? cardBattleWon : waveWon)) {
        // After a lost wave of the world boss, except its last, a record is awaited again, and its
        // arrival leads out of Fallen.
        sending = isWorldBoss_ && !isLast;
        enter(sending ? Phase::Fallen : Phase::Over);
        events_.emplace_back(WaveEnded{sending ? WaveEnded::MayRevive : WaveEnded::Defeat});
        return;
    }
    // Hides whoever the record left standing in a wave that is won.
    for (CardSoldierBase& monster : defanceList[battleStep - 1]) monster.isShown = false;
    const bool goesOn = !isLast || treaPos;
    // Brings fallen cards back for the next wave or the search. Without either they stay as the
    // last blow left them.
    if (goesOn)
        for (CardSoldierBase& figure : soldierList) figure.restore();
    enter(!isLast ? Phase::Resting : treaPos ? Phase::Search : Phase::Over);
    events_.emplace_back(WaveEnded{isLast ? WaveEnded::Victory : WaveEnded::Won});
}

void CardPlayback::hideTreasure(Vec2 place) {
    // Compares by the order of the phases: the chest has to be known before `startNextBattle`
    // chooses between Search and Over.
    if (phase_ < Phase::Search) treaPos = place;
}

// Each figure stops as many cells short as the number of its slot, so that they spread out along the way.
void CardPlayback::steerTo(MapPoint cell) {
    if (phase_ != Phase::Search) return;
    for (int* coordinate : {&cell.x, &cell.y})
        if (*coordinate > fineGridWidth) *coordinate = fineGridWidth - 1;
    for (CardSoldierBase& figure : soldierList) {
        std::vector<Vec2> path = field_.pathBetween(figure.position, cell);
        if (path.size() > 2) dropFirst(path, 2);
        // A path of 10 points has 8 left by now: slot 3 walks 5 of them and slot 6 walks 2. A path
        // no longer than the slot's number is walked to its end.
        if (figure.pos < std::ssize(path)) path.erase(path.end() - figure.pos, path.end());
        figure.startMove(path);
    }
}

// Sends no event, so the caller has to go on to the result by itself.
void CardPlayback::giveUp() {
    if (phase_ != Phase::Search) return;
    treaPos.reset();
    endSearch(Phase::Over);
}

void CardPlayback::endSearch(Phase next) {
    // An empty path ends at the next tick, which stops the figure where it is. Its own facing is
    // passed along, as it would otherwise turn to that of an earlier walk.
    for (CardSoldierBase& figure : soldierList) figure.startMove({}, figure.facing);
    enter(next);
}
