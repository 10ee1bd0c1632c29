// The game as players get it: the client in a window.
#include <iostream>

#include "client.h"
#include "core/command_line.h"
#include "core/log.h"

namespace {

constexpr std::string_view usage =
    "usage: village\n"
    "The game in a window. It needs a game server: ./play starts both. README.md lists the settings.\n";

bool isOn(const char* variable) { return ofProcess(variable) == "yes"; }

// Lets only its owner read the folder: it holds the key to the player's village, also in copies of older settings.
void closeToOthers(const std::filesystem::path& folder) {
    std::error_code error;
    create_directories(folder, error);
    permissions(folder, std::filesystem::perms::owner_all, error);
}

void play() {
    closeToOthers(Files::dataFolder());
    showRoutineLog(isOn("KPNX_DEVELOPER"));
    SystemClock clock;
    Client client(clock, Random::fromDevice(),
                  {.flags = {.nologo = isOn("KPNX_NO_LOGO"),
                             .hideNotice = isOn("KPNX_HIDE_NOTICE"),
                             .accountFromCPP = ofProcess("KPNX_ACCOUNT")},
                   .developer = isOn("KPNX_DEVELOPER")});
    while (client.play()) {
    }
}

}  // namespace

int main(int count, char** words) try {
    if (!wordsOfCall(count, words, usage).empty()) endWithUsage(usage);
    play();
    return 0;
} catch (const std::exception& error) {
    std::cerr << "The game can't run: " << error.what() << '\n';
    return 1;
}
