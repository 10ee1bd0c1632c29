#pragma once

#include <optional>
#include <variant>
#include <vector>

#include "scene/card/card_field.h"
#include "scene/card/card_soldier.h"

struct s2c_card_pvp_battle;

// What a card battle tells whoever shows it. Figures are named by their `serial`.
struct CardStruck {  // its blow, shot or spell leaves it
    int figure = 0, skillId = 0;
    bool shoots = false;
    std::vector<Vec2> targets;
};
struct CardHit {
    int figure = 0, amount = 0;
    bool heals = false;
};
struct CardFell {
    int figure = 0;
};
struct WaveWanted {};  // the server has to be asked for the next wave's record
struct WaveAnnounced {};
struct WaveEnded {
    enum Outcome { Won, Victory, Defeat, MayRevive } outcome;
};
struct ChestOpened {};
using CardEvent = std::variant<CardStruck, CardHit, CardFell, WaveWanted, WaveAnnounced, WaveEnded, ChestOpened>;

// Plays a card battle as the server has decided it, in steps and without a node. It ends whatever a record holds.
class CardPlayback {
public:
    enum class Phase {
        Approach,    // the cards walk to the wave, or its record is awaited
        Announcing,  // "战斗开始"
        Rounds,
        Ending,   // a moment after the last blow
        Resting,  // between two waves
        Fallen,   // the world boss has won; after a revival the record goes on
        Search,   // for the chest
        Opening,  // of the chest
        Over,
    };
    static constexpr double announcementSeconds = 2;
    using Team = std::vector<CardSoldierBase>;  // in the order of their slots

    CardPlayback(CardField field, const DungeonRow& dungeon, const CardIds& cards);
    CardPlayback(CardField field, const s2c_card_pvp_battle& battle);

    void step();
    std::vector<CardEvent> takeEvents();

    // Each is ignored in a phase that it doesn't fit.
    void recvBattleData(const s2c_dungeon_battle& record);
    void nextWave();
    void changeFormation(const CardIds& cards);
    void hideTreasure(Vec2 place);
    void steerTo(MapPoint cell);
    void giveUp();

    bool autoBattle = false;  // the next wave starts by itself

    Phase phase() const { return phase_; }
    bool awaitsRecord() const { return sending; }
    int wave() const { return battleStep; }  // 0 before the first record
    int round() const { return roundNum; }
    std::optional<Vec2> treasure() const { return treaPos; }
    const CardField& field() const { return field_; }
    const Team& own() const { return soldierList; }
    const Team& opposing() const;  // of the wave in play
    const std::vector<Team>& waves() const { return defanceList; }
    const CardSoldierBase* figure(int serial) const;
    Vec2 getTX_pos(int camp) const;  // where that side's skills fall on the other

private:
    CardSoldierBase& enlist(Team& team, int figureId, int camp, int pos, Vec2 place, int facing);
    void initPvpData(const std::vector<p_card_unit>& units, int camp);
    CardSoldierBase* at(int camp, int pos);
    void enter(Phase next);
    void startMove(int wave);
    void takeUnits(const std::vector<p_card_unit>& units, int camp);
    void tick(CardSoldierBase& figure);
    void land(const CardAction& action);
    bool anybodyIs(CardSoldierBase::State state) const;
    void playRounds();
    void startAction(CardSoldierBase& actor, CardAction action);
    void startNextBattle();
    void endSearch(Phase next);

    CardField field_;
    bool isWorldBoss_ = false;
    CardIds cards_{};
    Team soldierList;
    std::vector<Team> defanceList;
    int lastSerial_ = 0;

    Phase phase_ = Phase::Approach;
    double inPhase_ = 0;  // seconds
    bool sending = false;
    int battleStep = 0, walksTo_ = 0;  // waves
    std::deque<CardRound> roundList;
    CardRound currentRound;
    int roundNum = 0, currentResult = 0;
    std::optional<Vec2> treaPos;
    std::vector<CardEvent> events_;
};

bool isWorldBoss(const DungeonRow& dungeon);
