#pragma once

#include <SDL.h>

#include <functional>
#include <vector>

#include "engine/draw/geometry.h"

class Stage;

// From the units of mouse events to the design screen and back. `window` is the window's size in those units.
Vec2 toDesign(float x, float y, Size window);
SDL_Rect fromDesign(Rect place, Size window);

// Turns the machine's events into what the stage knows.
class DisplayEvents {
public:
    explicit DisplayEvents(Stage& stage) : stage_(stage) {}

    void take(const SDL_Event& event, Size window);  // `window`: its size in the units of mouse events
    bool closed = false;
    bool inBackground = false;
    std::function<void()> onTexturesLost, onToggleFullScreen;

private:
    void takeMouse(const SDL_Event& event, Size window);
    void takeFinger(const SDL_TouchFingerEvent& finger, Size window);
    void takeKey(const SDL_KeyboardEvent& key);
    void setBackground(bool background);
    void cancelTouches();
    int fingerNumber(SDL_FingerID id);

    Stage& stage_;
    std::vector<SDL_FingerID> fingers_;  // by the stage's number for them; free places hold `noFinger`
};
