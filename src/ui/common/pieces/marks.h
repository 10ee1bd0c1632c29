#pragma once

#include <string_view>

#include "common/game_types.h"
#include "engine/draw/geometry.h"

class Node;
class Widget;
struct Village;

// The small signs that stand in many windows. Each is a part of res/ui/parts/, handed over whole:
//     { "use": "league", "name": "Panel_League" }            showLeague(bind("Panel_League"), trophies);
// Their pictures and labels are found by their order, so a layout may name them as it likes, or bring its own.

void setUsable(Widget& control, bool usable);  // otherwise disabled and grey

// "badge": how much waits behind a button. Hidden for 0 and for an empty text.
void showBadge(Widget& badge, int count);
void showBadge(Widget& badge, std::string_view text);

// "price": a picture and an amount, red while the player can't pay it.
constexpr Color lackingColor{255, 72, 48};
Color lackingOn(const Node& part);  // a paler one on buttons, whose green or gold leaves red unreadable
void showPrice(Widget& price, Cost cost, const Village& payer);
void showPrice(Widget& price, std::string_view picture, int amount, bool affordable);
void showPriceWord(Widget& price, std::string_view word);  // in place of both: "免费"

// "clan_flag": hidden without a name, as for a player without a clan. For a flag alone see `getClanFlagIcon`.
void showClanFlag(Widget& part, int flag, std::string_view clanName);

// "league": the badge that so many trophies have earned, and its grade.
void showLeague(Widget& part, int trophies);

// "stars": the first `lit` shine, the others are dark.
void showStars(Widget& row, int lit);
void showStars(Widget& row, int lit, int of);  // those beyond `of` are hidden
void lightStar(Widget& row, int number);       // from 1: it is stamped into its place
