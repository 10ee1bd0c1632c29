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

// Has the pictures of a scene decoded before it is built, and keeps them at hand for as long as it is shown. A sheet
// leaves the memory with the last who holds it: what village and battle share stays.
class ResourceManager {
public:
    explicit ResourceManager(Host& host) : host_(host) {}

    void resStartBattle(const BattleRecord* attacker, const BattleRecord& defender);
    void resStartBattle(const s2c_dungeon_fight& expedition);
    void resEndBattle(const Player& player);  // the own village comes next
    // Another scene comes next. The own village stays at hand for the way back, but a battle needs its room.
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
