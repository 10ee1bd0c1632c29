#pragma once

#include <algorithm>
#include <deque>
#include <memory>
#include <optional>
#include <string_view>
#include <vector>

#include "battle/battle_field.h"
#include "battle/order/deployment.h"
#include "battle/tally.h"

constexpr double battleStep = 0.033;  // seconds

// A fight as a simulation: a plain setup, operations, steps. It ends in the same state wherever it runs.
class Battle {
public:
    enum State { Scouting = 1, Fighting, Over };

    explicit Battle(const BattleSetup& setup);

    // Whether `add` would take the deed now. Orders that still wait in the queue count as done.
    Forbidden check(const Deed& deed) const;
    // A finger's order is checked at once and performed from the next step on; the first one ends the scouting. A
    // recording's operation is checked and performed at its own time, and skipped if it is forbidden then.
    Forbidden add(Operation operation);
    void addRecording(std::string_view log);
    void step();
    void runToEnd();  // for a fight that nobody watches: its events are dropped
    // Gives up at the next whole second of the clock, where a replay can end too; at once if nothing was deployed.
    void leave();
    std::uint64_t hash() const;
    std::vector<BattleEvent> takeEvents();

    State battleState() const { return state_; }
    double waitTime() const { return setup_.scoutingTime - scouted_ * battleStep; }
    double battleTime() const { return std::max(0.0, setup_.battleTime - steps_ * battleStep); }  // left
    int steps() const { return steps_; }              // since the fight began
    int duration() const;                             // whole seconds, as the result reports them
    int battleBroke() const { return battleBroke_; }  // percent
    int battleStar() const;
    const BattleSetup& setup() const { return setup_; }
    const Deployment& army() const { return setup_.isVedio ? performed_ : ordered_; }  // as the army bar shows it
    const Deployment& deployed() const { return performed_; }  // without the orders that still wait
    const SoldierBase* heroOnField(std::int64_t hero) const;   // null before he has been placed
    bool skillIsReady(std::int64_t hero) const { return check(PlayHeroSkill{hero}) == Forbidden::No; }
    bool hallsAreFull() const { return hallsAreFull(army()); }  // no further hero until one has fallen
    const BattleField& field() const { return field_; }
    const std::vector<Operation>& log() const { return log_; }  // as a recording takes them

    Tally tally;

private:
    void startBattle();
    void battleEnd(BattleEnd reason);  // the step under way is the last
    void finish();
    Forbidden check(const Deed& deed, const Deployment& army) const;
    bool hallsAreFull(const Deployment& army) const;
    void record(const Operation& operation);

    // The parts of a step, in their order
    void performNext(int now);  // hundredths of a second
    void pushClanTroop();
    void showRevealed();
    void removeDestroyed();
    void startNew();
    void searchAgain();
    void moveEffects();
    void moveShots();
    void moveBuildings();
    void moveSoldiers();

    void perform(PlaceTroop& troop);
    void perform(CastSpell& spell);
    void perform(const PlaceClanTroops& flag);
    void perform(PlaceHero& hero);
    void perform(const PlayHeroSkill& skill);
    void perform(const TrapSprung&) {}
    void perform(const BulletsLeft&) {}
    void buildDeadMethod(const Build_Class& building);
    void checkLiveBuild();
    void soldierDeadCallBack(const SoldierBase& unit);
    void leaveSplitUnits();
    bool hasAnythingLeft() const;

    struct SplitUnit {
        Offset at;
        int type = 0, camp = 0, level = 1;
        double in = 0;  // seconds
    };

    BattleField field_;
    const BattleSetup& setup_ = field_.setup;
    State state_ = Scouting;
    int scouted_ = 0, steps_ = 0;
    std::deque<Operation> operations_;
    std::vector<Operation> log_;
    Deployment ordered_, performed_;  // the army with and without the orders in the queue
    std::optional<int> leavesAt_;     // second of the fight
    std::optional<BattleEnd> end_;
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
