#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <vector>

#include "battle/battle_field.h"
#include "battle/tally.h"

constexpr double battleStep = 0.033;  // seconds

// A fight as a simulation: a plain setup, operations, steps. It ends in the same state wherever it runs.
class Battle {
public:
    enum State { Scouting = 1, Fighting, Over };

    explicit Battle(const BattleSetup& setup);

    void add(Operation operation);  // a finger's counts from the next step on, a recording's from its own time
    void step();
    std::uint64_t hash() const;
    std::vector<BattleEvent> takeEvents();
    void leave() { battleEnd(BattleEnd::Left); }

    State battleState() const { return state_; }
    double waitTime() const { return setup_.scoutingTime - scouted_ * battleStep; }
    double battleTime() const { return setup_.battleTime - steps_ * battleStep; }  // left
    int steps() const { return steps_; }                                           // since the fight began
    int battleBroke() const { return battleBroke_; }                               // percent
    int battleStar() const;
    const Troops& troopsLeft() const { return troops_; }
    const Troops& spellsLeft() const { return spells_; }
    const SoldierBase* heroOnField(std::int64_t hero) const;  // null before it has been placed
    bool hasClanTroops() const { return !clanTroopList_.empty() && clanTroopPos_ == MapPoint{}; }
    const BattleField& field() const { return field_; }
    const std::vector<Operation>& log() const { return log_; }  // as a recording takes them

    Tally tally;

private:
    void startBattle();
    void battleEnd(BattleEnd reason);

    // The parts of a step, in their order
    void performNext();
    void pushClanTroop();
    void showRevealed();
    void removeDestroyed();
    void startNew();
    void searchAgain();
    void moveEffects();
    void moveShots();
    void moveBuildings();
    void moveSoldiers();

    // False: it can't be done, and a recording doesn't hold it.
    bool perform(PlaceTroop& troop);
    bool perform(CastSpell& spell);
    bool perform(const PlaceClanTroops& flag);
    bool perform(PlaceHero& hero);
    bool perform(const PlayHeroSkill& skill);
    bool perform(const TrapSprung&) { return true; }  // reports change nothing
    bool perform(const BulletsLeft&) { return true; }
    void buildDeadMethod(const Build_Class& building);
    void checkLiveBuild();
    void soldierDeadCallBack(const SoldierBase& unit);
    void leaveSplitUnits();
    bool hasAnythingLeft() const;

    struct SplitUnit {
        Offset at;
        int type = 0, camp = 1, level = 1;
        double in = 0;  // seconds
    };

    BattleField field_;
    const BattleSetup& setup_ = field_.setup;
    State state_ = Scouting;
    int scouted_ = 0, steps_ = 0;
    std::deque<Operation> operations_;
    std::vector<Operation> log_;
    Troops troops_, spells_;  // not yet used
    std::vector<p_troop_info> clanTroopList_;
    std::map<std::int64_t, SoldierBase*> attackHeroList_;
    std::vector<SoldierBase*> readyPlaySkillHero_;
    MapPoint clanTroopPos_;
    double pushClanTimer_ = 0;
    SpreadPlaces places_;
    std::vector<SplitUnit> splitUnits_;
    int resetCount_ = 0;
    int battleBroke_ = 0;
    bool campDead_ = false, showAllBuild_ = false;
};
