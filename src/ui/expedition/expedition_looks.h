#pragma once

#include <string>

#include "engine/draw/geometry.h"
#include "player/expedition/expedition_rules.h"

class Node;
class Ui;

// Words and pictures that the expeditions' windows share.

constexpr float chapterWidth = 1280;  // on the map, where chapters lie side by side

int chapterAt(float mapX);  // from 1
int chapterOf(const ExpeditionRow& expedition);
std::string chapterTitle(int chapter);  // "第一章 · 青石村外"

std::string smallPictureOf(const ExpeditionRow& expedition);  // 124 px
std::string largePictureOf(const ExpeditionRow& expedition);  // 320 px

std::string townHallNeeded(const ExpeditionRow& expedition);
std::string whyLocked(const ExpeditionRules& rules, const ExpeditionRow& expedition);
std::string entriesLeftText(const ExpeditionRules& rules, const ExpeditionRow& expedition);  // today
std::string freeSweepsText(const ExpeditionRules& rules);                                    // today: "7", "无上限"

constexpr float roadBelowMiddle = 30;                  // of a point on the map
void layRoad(Ui& ui, Node& road, Vec2 from, Vec2 to);  // dots between two points
