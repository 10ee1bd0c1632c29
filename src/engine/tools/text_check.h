#pragma once

#include <string>
#include <vector>

class Node;

// Texts that leave the box they stand in, leave the screen or run into another text: one line each, with names.
// Call it on a layout that was loaded with its samples.
std::vector<std::string> misplacedTexts(const Node& root);
