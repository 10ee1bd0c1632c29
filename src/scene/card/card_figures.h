#pragma once

#include <map>
#include <memory>
#include <string>

#include "build/map_art.h"
#include "scene/card/card_playback.h"

class Figure;
class Node;
class QORSoundManager;

// The heroes and monsters of a card battle as they are seen, with their shots, numbers and skills.
class CardFigures {
public:
    CardFigures(MapArt& art, Node& layer, QORSoundManager& sounds, const CardPlayback& playback);

    void show(float betweenSteps);  // 0: as before the last step, 1: as after it
    void follow(const CardEvent& event);

private:
    struct Seen {
        std::shared_ptr<Figure> spriteArm;
        std::shared_ptr<Node> soldierShade;
        std::string srcName;
        int actions = 0;
    };

    Seen initSoldier(const CardSoldierBase& soldier);
    void show(const CardSoldierBase& soldier, float betweenSteps);
    Vec2 chestOf(const CardSoldierBase& soldier) const;
    void strike(const CardSoldierBase& soldier, const CardStruck& struck);
    void getWeapon(const CardSoldierBase& soldier, Vec2 target);
    void getTXSprite(const CardSoldierBase& soldier, const CardStruck& struck);
    void showHit(const CardSoldierBase& soldier, const CardHit& hit);
    void playCommonDeadAni(const CardSoldierBase& soldier);
    void flash(const char* effect, Vec2 at, float scale);

    MapArt& art_;
    Node& layer_;
    QORSoundManager& sounds_;
    const CardPlayback& playback_;
    std::map<int, Seen> seen_;  // by serial
    std::vector<int> own_;      // serials: a new formation has other ones
};
