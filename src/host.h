#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

class Clock;
class Figures;
class Files;
class HttpClient;
class Link;
class Native;
class Pictures;
class Random;
class Settings;
class SoundEngine;
class Stage;
class Ui;

using Environment = std::function<std::optional<std::string>(const char* variable)>;  // none: it is not set

// What a start may leave out or name beforehand.
struct StartFlags {
    bool nologo = false;  // neither logo nor update check
    bool hideNotice = false;
    std::string accountFromCPP;  // in place of the account that the device remembers
};

// What the game gets from the machine that it runs on. A test or a tour hands in its own clock, a link to a server in
// the same process and no speakers; the game can't tell.
struct Host {
    Clock& clock;
    Random& random;  // walks of villagers and the like; fights have their own
    Files& files;
    Settings& settings;
    Stage& stage;
    Pictures& pictures;
    Figures& figures;
    Ui& ui;
    SoundEngine& sounds;
    HttpClient& http;
    Native& native;                                  // boxes, toasts, the channel, analytics
    std::function<std::unique_ptr<Link>()> connect;  // to the game server that the settings name
    Environment environment;
    std::function<void()> restart;  // once this frame is over, a new game begins with the logo
    std::function<void()> quit;
    StartFlags flags;
    bool developer = false;  // consoles and test scenes exist
};
