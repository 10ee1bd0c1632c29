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
constexpr int kHttpPort = 8100;
std::atomic<bool> stopped = false;

// A second server on this machine has its own port for the game, but shares the notice board.
std::unique_ptr<server::HttpSide> openHttpSide(const std::filesystem::path& folder) try {
    return std::make_unique<server::HttpSide>(folder, kHttpPort);
} catch (const std::exception& error) {
    std::cerr << "Without notice board and error reports: " << error.what() << '\n';
    return nullptr;
}
}  // namespace

int main(int count, char** arguments) try {
    for (const int signal : {SIGINT, SIGTERM}) std::signal(signal, [](int) { stopped = true; });
    const std::filesystem::path folder = count > 1 ? arguments[1] : Files::dataFolder() / "server";
    const SystemClock clock;
    server::GameServer server(clock, folder);
    const char* port = std::getenv("KPNX_SERVER_PORT");
    server.listen(portOf(port ? port : ""));
    const auto http = openHttpSide(folder);
    std::cerr << "The game server listens on port " << server.port() << " and keeps its accounts in " << folder
              << ".\n";
    while (!stopped) {
        server.step();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
} catch (const std::exception& error) {
    std::cerr << "The game server can't run: " << error.what() << '\n';
    return 1;
}
