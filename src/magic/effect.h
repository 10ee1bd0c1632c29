#pragma once

#include <memory>
#include <string_view>

#include "build/map_art.h"
#include "engine/draw/geometry.h"

class Figure;
class Node;

// Where an effect (a blast, a puff, a light) is played: on a map, or on something that moves. Its file is named without
// an ending: "res/build/scene_animation/eb_cjps_a_0".
struct EffectPlace {
    Node& parent;
    Vec2 at;
    int depth = 6000;
    float scale = 1;
    std::string_view movement = "run";
};
std::shared_ptr<Figure> addEffect(MapArt& art, std::string_view file, const EffectPlace& place);  // stays
std::shared_ptr<Figure> playEffect(MapArt& art, std::string_view file,
                                   const EffectPlace& place);  // once, then it is gone
