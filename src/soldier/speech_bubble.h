#pragma once

#include <memory>
#include <string>
#include <vector>

#include "build/map_art.h"
#include "engine/draw/geometry.h"

class Node;
class Random;
class Widget;

// What a villager says now and then. It begins only where it hides no other bubble.
class SpeechBubble {
public:
    SpeechBubble(MapArt& art, Node& layer, Random& random, const std::vector<std::string>& lines);
    ~SpeechBubble();
    void step(double seconds, Vec2 feet, bool mayTalk = true);

private:
    void speak(Vec2 feet);
    void fallSilent();

    MapArt& art_;
    Node& layer_;
    Random& random_;
    const std::vector<std::string>& lines_;
    std::shared_ptr<Widget> bubble_;
    double left_;  // until it speaks or falls silent
};
