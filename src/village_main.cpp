// The game as players get it: the client in a window.
#include <iostream>

#include "client.h"
#include "core/log.h"

namespace {

bool isOn(const char* variable) { return ofProcess(variable) == "yes"; }

// It holds the key to the player's village, also in copies of older settings.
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
    if (count > 1) throw std::runtime_error(std::string(words[1]) + " is no option");
    play();
    return 0;
} catch (const std::exception& error) {
    std::cerr << "The game can't run: " << error.what() << '\n';
    return 1;
}
