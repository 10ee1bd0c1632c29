#pragma once

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

struct BattleRecord;
struct Host;
class Player;
struct s2c_dungeon_fight;

// Has the pictures of a scene decoded before the scene is built, and keeps them in memory while it is shown. A sheet
// leaves the memory with its last holder, so what village and battle share stays.
class ResourceManager {
public:
    explicit ResourceManager(Host& host) : host_(host) {}

    void resStartBattle(const BattleRecord* attacker, const BattleRecord& defender);
    void resStartBattle(const s2c_dungeon_fight& expedition);
    void resEndBattle(const Player& player);  // the way leads back to the own village
    // Drops what the next scene doesn't need: the village's pictures, and a fight's unless a fight comes.
    void makeRoom(bool forBattle);

private:
    using Sheets = std::map<std::string, std::vector<std::shared_ptr<const void>>, std::less<>>;  // by figure file

    void holdVillage(const Player& player);
    void addFigure(Sheets& sheets, const std::string& file);
    void addBuilding(Sheets& sheets, int type, int level);
    void addUnit(Sheets& sheets, int type, int level);
    void addHero(Sheets& sheets, int heroType);
    void addSide(const BattleRecord& side);
    void addBattleSheets();

    Host& host_;
    Sheets village_, battle_;
};
