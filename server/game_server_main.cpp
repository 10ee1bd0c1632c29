// The local game server: game_server [FOLDER]. It keeps everything in its folder and runs until it is stopped.
#include <atomic>
#include <chrono>
#include <csignal>
#include <cstdlib>
#include <iostream>
#include <thread>

#include "net/tcp_link.h"
#include "server/game_server.h"
#include "server/http_side.h"

namespace {
constexpr int httpPort = 8100;
std::atomic<bool> stopped = false;

std::string setting(const char* name) {
    const char* value = std::getenv(name);
    return value ? value : "";
}

// A second server on this machine has its own port for the game, but shares the notice board.
std::unique_ptr<server::HttpSide> openHttpSide(const std::filesystem::path& folder, Reach reach) try {
    return std::make_unique<server::HttpSide>(folder, httpPort, reach);
} catch (const std::exception& error) {
    std::cerr << "Without notice board and error reports: " << error.what() << '\n';
    return nullptr;
}
}  // namespace

int main(int count, char** arguments) try {
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, [](int) { stopped = true; });
    std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow is a failed save like any other
    const std::filesystem::path folder = count > 1 ? arguments[1] : Files::dataFolder() / "server";
    const Reach reach = setting("KPNX_SERVER_OPEN") == "yes" ? Reach::Everywhere : Reach::ThisMachine;

    // The port first: a server that can't have it leaves the store alone, and early clients wait in its queue.
    auto listener = std::make_unique<TcpListener>(portOf(setting("KPNX_SERVER_PORT")), reach);
    const SystemClock clock;
    server::GameServer game(clock, Random::fromDevice(), folder);
    game.developer = setting("KPNX_DEVELOPER") == "yes";
    game.listen(std::move(listener));
    const auto http = openHttpSide(folder, reach);
    std::cerr << "The game server listens on port " << game.port() << " and keeps its world in " << folder << ".\n";
    while (!stopped) {
        game.step();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    game.stop();
} catch (const std::exception& error) {
    std::cerr << "The game server can't run: " << error.what() << '\n';
    return 1;
}
