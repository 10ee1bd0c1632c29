#pragma once
#include <string>

// A sound file and how it may be played.
struct SoundEffectRow {
    int id = 0;
    std::string file;  // under res/sound/mp3/
    int instance = 5;  // most copies at once
    double delay = 0;  // least seconds between two starts
    double volume = 1;

    void read(auto& column) { column("id", id)("file", file)("instance", instance)("delay", delay)("volume", volume); }
};

struct SoundMusicRow {
    int id = 0;
    std::string file;  // under res/sound/music/
    int instance = 1;
    double delay = 0;
    double volume = 1;
    int loop = 0;

    void read(auto& column) {
        column("id", id)("file", file)("instance", instance)("delay", delay)("volume", volume)("loop", loop);
    }
};

// Effects of a unit.
struct SoundArmyRow {
    int id = 0;    // unit type
    int bron = 0;  // appears
    int dead = 0;
    int attack = 0;
    int defense = 0;

    void read(auto& column) { column("id", id)("bron", bron)("dead", dead)("attack", attack)("defense", defense); }
};

// Effects of a building.
struct SoundBuildRow {
    int id = 0;  // building type
    int pickup = 0;
    int drop = 0;
    int collect = 0;

    void read(auto& column) { column("id", id)("pickup", pickup)("drop", drop)("collect", collect); }
};

// Effects of a spell or hero skill.
struct SoundSkillRow {
    int id = 0;
    int cast = 0;
    int hit = 0;

    void read(auto& column) { column("id", id)("cast", cast)("hit", hit); }
};

// Music of a scene type; the battle has one for each of its phases.
struct SoundSceneRow {
    int id = 0;
    int bgid1 = 0;
    int bgid2 = 0;  // fight
    int bgid3 = 0;  // defeat
    int bgid4 = 0;  // victory

    void read(auto& column) { column("id", id)("bgid1", bgid1)("bgid2", bgid2)("bgid3", bgid3)("bgid4", bgid4); }
};
