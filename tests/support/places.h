/*
 * Lists places in the game by name, each with a script that leads there from the start, one step a
 * line. Longer ways are put together from shared beginnings.
 */
#pragma once

#include <string>
#include <vector>

#include "devtools/tours/game_tour.h"

// Every scene of the game, and the steps of a tour that lead there.
struct Place {
    const char* name;
    std::string wayThere;
};

// The prepared account that goes with these ways, with an army, spells and heroes at town hall 6.
inline const LocalPlayOptions traveller{
    .account = PreparedAccount{.townHall = 6, .army = true, .spells = true, .heroes = true}, .developer = true};

inline std::vector<Place> everyPlace() {
    // Each beginning may use those declared before it, so their order matters. They end in a line
    // break, so that the next step can be added directly. warMap stands apart from war because
    // battleDay needs a step between the two.
    const std::string home = "log in\n", town = home + "console scene(\"town_hub\")\nwait 4\n",
                      expeditions = home + "win expeditions 101 to 103\nconsole open(\"dungeon_map_ui\")\nwait 2\n",
                      war = home + "join clan 1\nwait 11\nsearch for a war\nwait 21\n",
                      warMap = "console scene(\"clan_war\")\nwait 4\n",
                      battleDay = war + "skip to the war's next stage\n" + warMap;
    // The tutorial can't begin with `home`: its new player must be chosen before the login.
    return {
        {"Tutorial", "new player\nlog in\nwait 2"},
        {"Village", home + "wait 3"},
        {"Raid", home + "search for a raid\nwait 4"},
        {"Replay", home + "console fight(6)\nwait 4"},
        {"ExpeditionMap", expeditions},
        {"Expedition",
         expeditions + "tap Point_104/Button_point\nwait 1\ntap Button_expedition\nwait for Army_1\nwait 2"},
        {"Visit", home + "console visit(2040)\nwait 4"},
        {"Layouts", home + "console layouts()\nwait 4"},
        {"WarPreparation", war + warMap},
        {"WarBattleDay", battleDay},
        {"WarScouting",
         war + warMap + "tap Button_CheckEnemySwitch\nwait 2\ntap castle_7\nwait 1\ntap Button_Scout\nwait 4"},
        {"Town", town},
        {"CardBattle", town + "tap BTN8_Adventure\nwait 1\ntap Button_checkpoint_1\nwait 1\ntap Button_enter\nwait 1\n"
                              "tap Button_Launch\nwait for Panel_Announcement"},
        {"ArenaBattle", town + "tap BTN4_Abattoir\nwait 1\ntap Button_Fight\nwait 1\ntap Button_StartBattle\n"
                               "wait for Panel_Announcement"},
        {"MapEditor", home + "console editor()\nwait 4"},
    };
}
