#pragma once

#include <deque>
#include <span>
#include <vector>

#include "engine/draw/geometry.h"
#include "scene/card/card_record.h"

constexpr double cardStep = 0.033;  // seconds

// One hero or monster of a card battle, as plain data. It decides nothing: it walks, and plays the action it is given.
class CardSoldierBase {
public:
    enum class State { Walking, Idle, Acting };
    enum class Movement { Stand, Run, Act };
    // Struck: its blow or shot leaves it. Landed: its targets feel it.
    enum class Moment { None, Struck, Landed, StruckAndLanded };
    static constexpr double actSeconds = 0.42, flightSeconds = 0.24, numberSeconds = 0.5;

    CardSoldierBase(int serial, int figureId, int camp, int pos, Vec2 place, int facing);

    void startMove(const std::vector<Vec2>& path, int standFacing = 0);  // 0: it stands as it stood last
    // It doesn't strike from the places in `taken`, where others stand.
    void attack(CardAction given, Vec2 targetPos, std::span<const Vec2> taken);
    Vec2 destination() const;  // where it stands, or is running to for a blow
    Moment tick();             // one step
    bool hasFallen();          // once a step: true when the number of its last wound has faded

    void addLife(int value);
    void loseLife(int value);
    void setLife(int now, int most);  // `most` 0: stays as it is
    void restore() { setLife(allLife, allLife); }

    int serial;  // names it for as long as the battle lasts
    int sId;     // its card id
    int camp, pos;
    State state = State::Idle;
    int life = 100, allLife = 100;
    bool isShown = true, hasBar = false;
    Vec2 position, lastPosition;  // after and before the last step
    Movement movement = Movement::Stand;
    int facing;
    int actions = 0;    // how many it has begun
    CardAction action;  // the last of them

private:
    void walk();
    double moveTowards(Vec2 goal, double reach);
    void actTarget();

    std::deque<Vec2> pathList;
    int guaType;  // how it faces at the end of a walk
    Vec2 targetPos_, strikesFrom_;
    double untilMoment_ = 0, untilFall_ = 0;
};
