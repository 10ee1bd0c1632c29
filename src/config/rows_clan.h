#pragma once
#include <array>
#include <string>

// Clans: their flags and places, and the rules, castles and pictures of their wars.

struct ClanFlagRow {
    int id = 0;
    std::string path;

    void read(auto& column) { column("id", id)("path", path); }
};

struct ClanLocationRow {
    int id = 0;  // 1 and 2 are choices of the search only
    std::string loc;

    void read(auto& column) { column("id", id)("loc", loc); }
};

// A page of the clan-war rules.
struct ClanWarRegulationRow {
    int id = 0;
    std::string title;
    std::string describe;

    void read(auto& column) { column("id", id)("title", title)("describe", describe); }
};

// Where a castle stands in its piece of the clan-war map.
struct ClanWarPositionRow {
    int id = 0;
    std::array<int, 2> myclan{};
    std::array<int, 2> enemyclan{};

    void read(auto& column) { column("id", id)("myclan", myclan)("enemyclan", enemyclan); }
};

// Pictures of a castle in the clan war, by the stars it has lost.
struct ClanWarTextureRow {
    int id = 0;                          // town-hall level
    std::array<std::string, 4> destroy;  // the columns destroy0 to destroy3

    void read(auto& column) {
        column("id", id)("destroy0", destroy[0])("destroy1", destroy[1])("destroy2", destroy[2]);
        column("destroy3", destroy[3]);
    }
};
