#pragma once

#include <filesystem>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "core/clock.h"
#include "core/io/files.h"
#include "core/io/http_client.h"
#include "core/random.h"
#include "core/settings.h"
#include "engine/draw/display.h"
#include "engine/draw/pictures.h"
#include "engine/figure/figure_art.h"
#include "engine/layout/ui.h"
#include "engine/node/stage.h"
#include "engine/sound_engine.h"
#include "game.h"
#include "platform/native.h"

struct ClientOptions {
    std::filesystem::path folder = Files::dataFolder();  // what this device remembers and has downloaded
    DisplayOptions display{.title = "黑铁王国"};
    std::function<std::unique_ptr<Link>()> connect;        // empty: connects to the server that the settings name
    Environment environment;                               // empty: that of the process
    std::function<void(const std::string& error)> failed;  // hears every error that the game has not dealt with
    StartFlags flags;
    bool developer = false;
};

std::string ofProcess(const char* variable);  // from the process's environment; empty when the variable isn't set

// Pictures, figures and layouts, as the files have them now.
struct Looks {
    Looks(const Files& files, const Display& display)
        : pictures(files), figures(files, pictures), ui(files, pictures, display.density()) {}
    Pictures pictures;
    Figures figures;
    Ui ui;
};

// What outlives a restart of the game: the machine's window, files, settings, sound and network.
class Client {
public:
    Client(Clock& clock, Random random, ClientOptions options);
    ~Client();

    bool play();                // a frame with the machine's window; false once the player has left the game
    void step(double seconds);  // a frame without the window, as if so much time had passed
    bool over() const { return over_; }

private:
    std::unique_ptr<Link> connectToServer();
    void guarded(const std::function<void()>& frame);
    void stepGame(double seconds);
    void restartIfAsked();
    void startAnew();

    Clock& clock_;
    std::function<void(const std::string&)> failed_;

public:
    Random random;
    Files files;
    Settings settings;
    Stage stage;
    Display display;
    std::optional<Looks> looks;  // a restart makes them anew: an update may have brought other files
    SoundEngine sounds;
    HttpClient http;
    std::unique_ptr<Native> native;
    Host host;
    std::unique_ptr<Game> game;

private:
    bool restart_ = false, over_ = false;
};
