#pragma once

#include <functional>
#include <memory>
#include <string>

class Clock;
class Files;
class HttpClient;
class Link;
class Native;
class Random;
class Settings;
class SoundEngine;
class Stage;
class Ui;

// What the game gets from the machine that it runs on. A test or a tour hands in its own clock, a link to a server in
// the same process and no speakers; the game can't tell.
struct Host {
    Clock& clock;
    Random& random;                                  // walks of villagers and the like; fights have their own
    Files& files;
    Settings& settings;
    Stage& stage;
    Ui& ui;                                          // pictures, fonts, layouts
    SoundEngine& sounds;
    HttpClient& http;
    Native& native;                                  // boxes, toasts, the channel, analytics
    std::function<std::unique_ptr<Link>()> connect;  // to the game server that the settings name
    std::function<std::string(const char*)> environment;
    std::function<void()> quit;
    bool developer = false;                          // consoles and test scenes exist
};
