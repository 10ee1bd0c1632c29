// The local game server.
#include <atomic>
#include <chrono>
#include <csignal>
#include <iostream>
#include <thread>

#include "core/command_line.h"
#include "net/server_settings.h"
#include "server/game_server.h"
#include "server/http_side.h"

namespace {
constexpr std::string_view usage =
    "usage: game_server [FOLDER]\n"
    "Runs the local game server until it is stopped. It keeps its world in FOLDER, by default with the game's "
    "village.\n";
constexpr int httpPort = 8100;
std::atomic<bool> stopped = false;

bool isOn(const char* variable) { return environmentOfProcess(variable) == "yes"; }

// The settings of this machine's player. A wrong port or sign would keep everybody out, so a damaged file ends the
// program.
Settings settingsOfDevice() {
    Settings settings(Files::dataFolder() / "settings.json");
    if (const auto& fault = settings.fault())
        throw std::runtime_error(fault->file.string() + " can't be read, line " + std::to_string(fault->line));
    return settings;
}

// Nothing, and a word to the player, when a server runs there already: it serves the games of this machine as well.
std::unique_ptr<TcpListener> takePort(int port, Reach reach) try {
    return std::make_unique<TcpListener>(port, reach);
} catch (const std::system_error& error) {
    if (error.code() != std::errc::address_in_use) throw;
    std::cerr << "A game server runs already on port " << port << ", and lets "
              << (reachOf(port) == Reach::Everywhere ? "other machines in.\n" : "no other machine in.\n");
    return nullptr;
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
    const std::vector<std::string> words = wordsOfCall(count, arguments, usage);
    if (words.size() > 1) endWithUsage(usage);
    for (const int signal : {SIGINT, SIGTERM, SIGHUP}) std::signal(signal, [](int) { stopped = true; });
    std::signal(SIGXFSZ, SIG_IGN);  // a file that may not grow is a failed save like any other
    const std::filesystem::path folder =
        words.empty() ? Files::dataFolder() / "server" : std::filesystem::path(words.front());
    const Reach reach = isOn("KPNX_SERVER_OPEN") ? Reach::Everywhere : Reach::ThisMachine;
    const Settings settings = settingsOfDevice();

    // The port first: a server that can't have it leaves the store alone, and early clients wait in its queue.
    auto listener = takePort(serverPort(environmentOfProcess, settings), reach);
    if (!listener) return 1;
    const SystemClock clock;
    server::GameServer game(clock, Random::fromDevice(), folder);
    permissions(folder, std::filesystem::perms::owner_all);  // the world holds the key to every village
    game.developer = isOn("KPNX_DEVELOPER");
    game.desktopSign = desktopSign(environmentOfProcess, settings);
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
