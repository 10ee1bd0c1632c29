#pragma once
#include <string>
#include <vector>

class Files;

// Texts that are shown one at a time at random, a line each.
inline constexpr const char* LoadingTips = "res/config/loading_tips.txt";
inline constexpr const char* jq_main_villager_chat = "res/config/villager_chat.txt";

std::vector<std::string> readTextLines(const Files& files, const char* name);
