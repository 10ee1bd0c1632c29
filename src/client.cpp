#include "client.h"

#include <SDL.h>

#include "core/log.h"
#include "engine/node/node.h"
#include "login/res_update_engine.h"
#include "login/server_addresses.h"
#include "net/tcp_link.h"
#include "scene/village/village_commands.h"

namespace {

constexpr double kWarmingEachFrame = 0.004;

// Without a window nobody can confirm a message box, so its text goes to the log.
class UnseenNative : public Native {
public:
    void showMsgBox(std::string_view title, std::string_view text) override { devLog("{}: {}", title, text); }
};

// A client without a window plays no sound. This must run before the sound engine is made.
const Clock& quietUnless(bool shown, const Clock& clock) {
    if (!shown) SDL_setenv("SDL_AUDIODRIVER", "dummy", 0);
    return clock;
}

// An update that has failed must be gone before the first of its files is read.
std::filesystem::path tried(std::filesystem::path folder) {
    ResUpdateEngine::beginTrial(folder);
    return folder;
}

// Leaves the stage as a new game expects it, without a node of the old one.
void clearStage(Stage& stage) {
    stage.runScene(std::make_shared<Node>());
    stage.blocker.clear();
    stage.setFixedStep(0);
    stage.setSpeed(0);
}

}  // namespace

std::string ofProcess(const char* variable) { return environmentOfProcess(variable).value_or(""); }

Client::Client(Clock& clock, Random seed, ClientOptions options)
    : clock_(clock),
      failed_(options.failed),
      random(seed),
      files(tried(options.folder)),
      settings(options.folder / "settings.json"),
      display(stage, options.display),
      looks(std::in_place, files, display),
      sounds(files, quietUnless(options.display.shown, clock)),
      native(options.display.shown ? std::make_unique<Native>() : std::make_unique<UnseenNative>()),
      host{.clock = clock,
           .random = random,
           .files = files,
           .settings = settings,
           .stage = stage,
           .pictures = looks->pictures,
           .figures = looks->figures,
           .ui = looks->ui,
           .sounds = sounds,
           .http = http,
           .native = *native,
           .connect = options.connect ? options.connect : [this] { return connectToServer(); },
           .environment = options.environment ? options.environment : environmentOfProcess,
           .restart = [this] { restart_ = true; },
           .quit = [this] { over_ = true; },
           .flags = options.flags,
           .developer = options.developer} {
    guarded([this] { startAnew(); });
}

Client::~Client() { clearStage(stage); }

std::unique_ptr<Link> Client::connectToServer() {
    auto socket = std::make_unique<TcpSocket>(clock_);
    socket->connect(server_host(host), server_port(host));
    return std::make_unique<TcpLink>(std::move(socket));
}

void Client::startAnew() {
    restart_ = false;
    clearStage(stage);
    if (game) {
        game.reset();
        sounds.stopAll();
        ResUpdateEngine::beginTrial(files.writable());
        looks.emplace(files, display);
        settings.load();
    }
    game = std::make_unique<Game>(host);
    game->start();
}

// The outermost place where an error of the game can arrive. The player is told, and the frames go on.
void Client::guarded(const std::function<void()>& frame) {
    try {
        frame();
    } catch (const std::exception& error) {
        if (!game) throw;
        if (failed_) failed_(error.what());
        game->handleScriptError(error.what());
    }
}

void Client::stepGame(double seconds) {
    http.poll();
    game->step(seconds);
}

// Guarded apart from the game's step, so that a game that throws in every frame can still restart.
void Client::restartIfAsked() {
    if (restart_) startAnew();
}

bool Client::play() {
    bool open = true;
    guarded([&] {
        open = display.frame();
        looks->ui.setDensity(display.density());
        looks->ui.warm(kWarmingEachFrame);
    });
    guarded([&] { stepGame(display.lived()); });
    guarded([&] { restartIfAsked(); });
    if (open && !over_) return true;
    guarded([this] { endSelection(*game); });
    return false;
}

void Client::step(double seconds) {
    guarded([&] { stage.step(seconds); });
    guarded([&] { stepGame(seconds); });
    guarded([&] { restartIfAsked(); });
}
