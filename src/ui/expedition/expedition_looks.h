#pragma once

#include <string>

#include "player/expedition/expedition_rules.h"

// Words and pictures that the expeditions' windows share.

constexpr float chapterWidth = 1280;  // on the map, where chapters lie side by side

int chapterAt(float mapX);  // from 1
int chapterOf(const ExpeditionRow& expedition);
std::string chapterTitle(int chapter);  // "第一章 · 青石村外"

std::string smallPictureOf(const ExpeditionRow& expedition);  // 124 px
std::string largePictureOf(const ExpeditionRow& expedition);  // 320 px

std::string townHallNeeded(const ExpeditionRow& expedition);
std::string whyLocked(const ExpeditionRules& rules, const ExpeditionRow& expedition);
