// The game:
//   village                          in a window
//   village --tour FILE --out DIR    plays a tour without a screen, with a server of its own; pictures go into DIR
//           --account FILE           that server already knows this account, and the game logs in with it
#include <iostream>
#include <map>
#include <set>

#include "devtools/dialogs_demo.h"
#include "devtools/grown_village.h"
#include "devtools/local_play.h"
#include "engine/tools/tour.h"
#include "player/player.h"
#include "scene/map/map_targets.h"

namespace {

using Arguments = std::map<std::string, std::string>;

Arguments readArguments(int count, char** words) {
    static const std::set<std::string> known{"--tour", "--out", "--account"};
    Arguments arguments;
    for (int i = 1; i < count; i += 2) {
        if (!known.contains(words[i]) || i + 1 == count)
            throw std::runtime_error(std::string(words[i]) + " is no option, or lacks its value");
        arguments[words[i]] = words[i + 1];
    }
    return arguments;
}

bool isOn(const char* variable) { return ofProcess(variable) == "yes"; }

int playInWindow() {
    SystemClock clock;
    Client client(clock, Random::fromDevice(),
                  {.flags = {.nologo = isOn("KPNX_NO_LOGO"),
                             .hideNotice = isOn("KPNX_HIDE_NOTICE"),
                             .accountFromCPP = ofProcess("KPNX_ACCOUNT")},
                   .developer = isOn("KPNX_DEVELOPER")});
    while (client.play()) {
    }
    return 0;
}

// On both sides, as if the player had built it.
void growVillage(LocalPlay& play) {
    Player& player = *play.client.game->MyPlayer;
    Account& account = *play.server.accounts.find(player.pId);
    ::growVillage(player);
    ::growVillage(account.village);
    player.lev = account.level = 30;
    player.events(BuildingsReset{});
    changed(player, Topic::Account, Topic::Buildings);
}

// Steps that tours of the whole game have beside the usual ones; the answer says why one failed.
std::optional<std::string> playStep(LocalPlay& play, const std::vector<std::string>& words) {
    if (words == std::vector<std::string>{"log", "in"}) return play.logIn() ? "" : "no village after the login";
    if (words == std::vector<std::string>{"demo", "dialogs"})
        return play.client.stage.runScene(dialogsDemo(*play.client.game)), "";
    if (words == std::vector<std::string>{"grown", "village"}) return growVillage(play), "";
    return std::nullopt;
}

// Buildings and cells, beside the widgets.
std::optional<Target> targetOf(LocalPlay& play, const std::string& name) {
    GameManager* manager = play.client.game->Manager.get();
    return manager && manager->currentScene() ? villageTarget(*manager, name) : std::nullopt;
}

int playTourFile(const Arguments& arguments) {
    const std::string& tour = arguments.at("--tour");
    const auto steps = readWholeFile(tour);
    if (!steps) throw std::runtime_error("there is no tour " + tour);
    const std::filesystem::path out = arguments.contains("--out") ? arguments.at("--out") : "build/tours";
    std::filesystem::create_directories(out);

    LocalPlay play({.account = arguments.contains("--account") ? arguments.at("--account") : ""});
    const auto savePicture = [&](const std::string& name) {
        return play.client.display.savePicture(out / (name + ".png"));
    };
    const TourResult result = playTour(*steps, {.stage = play.client.stage,
                                                .step = [&](double seconds) { play.step(seconds); },
                                                .picture = savePicture,
                                                .target = [&](const auto& name) { return targetOf(play, name); },
                                                .command = [&](const auto& words) { return playStep(play, words); }});
    if (result) return play.client.display.picturesWritten() ? 0 : 1;
    savePicture("failed");
    std::cerr << tour << ':' << result.line << ": " << result.reason << '\n';
    return 1;
}

}  // namespace

int main(int count, char** words) try {
    const Arguments arguments = readArguments(count, words);
    return arguments.contains("--tour") ? playTourFile(arguments) : playInWindow();
} catch (const std::exception& error) {
    std::cerr << "The game can't run: " << error.what() << '\n';
    return 1;
}
