#pragma once

// What lies above what. Children of one layer only; layers of a scene have depths of their own.
namespace depths {

// On the HUD layer.
constexpr int mainView = 10;  // figures and buttons over the village
constexpr int page = 21;      // windows in the order of their opening, and the shade under the top one
constexpr int popupMenu = 100;
constexpr int gained = 1010;  // what has just been won
constexpr int itemTip = 1020;
constexpr int search = 4000;  // looking for an opponent hides all else

// On the running scene.
constexpr int map = 0;
constexpr int buildMenu = 5;  // buttons under what is selected on the map
constexpr int hud = 10;
constexpr int busy = 8000;
constexpr int ticker = 9000;
constexpr int guideFinger = 9400;
constexpr int guide = 9500;
constexpr int tip = 9998;
constexpr int dialog = 9999;
constexpr int guideOverDialog = 10000;  // the tutorial, while it speaks of a dialog

// Above all scenes, whichever comes next.
constexpr int mist = 100000;
constexpr int notice = 110000;
constexpr int leaving = 120000;

}  // namespace depths
