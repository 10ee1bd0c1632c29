// Steps that say who plays: accounts, devices, and the console.
#include <fmt/format.h>

#include <iostream>

#include "devtools/console.h"
#include "devtools/tours/game_tour.h"

namespace {

void makeRoom(server::Account& account) {
    for (const int resource : {GOLD, WATER, OIL})
        costResourse(account.village, {resource, held(account.village, resource) * 9 / 10});
}

// "town hall 5 with army spells heroes gems 900 name 阿青"
PreparedAccount accountIn(const TourWords& words) {
    PreparedAccount account;
    for (std::size_t i = 0; i < words.size(); ++i) {
        const std::string& word = words[i];
        if (word == "hall")
            account.townHall = static_cast<int>(tourNumber(words, ++i));
        else if (word == "gems")
            account.gems = static_cast<int>(tourNumber(words, ++i));
        else if (word == "name" && i + 1 < words.size())
            account.name = words[++i];
        else if (word == "army")
            account.army = true;
        else if (word == "spells")
            account.spells = true;
        else if (word == "heroes")
            account.heroes = true;
        else if (word == "room")
            account.then = makeRoom;
        else if (word != "town" && word != "with")
            throw TourFailure(fmt::format("an account has no \"{}\"", word));
    }
    return account;
}

// A device that is playing leaves first.
void changeAccount(GameTour& tour, const std::optional<PreparedAccount>& account) {
    if (tour.game().MyPlayer) tour.play.restart(*tour.client);
    tour.play.giveAccount(*tour.client, account);
}

void logIn(GameTour& tour, const TourWords& account) {
    if (!account.empty()) changeAccount(tour, accountIn(account));
    if (!tour.play.logIn(*tour.client)) throw TourFailure("no village after the login");
}

void turnToDevice(GameTour& tour, int number) {
    if (number < 1 || number > std::ssize(tour.devices) + 1) throw TourFailure("devices are numbered in turn, from 1");
    if (number > std::ssize(tour.devices)) tour.devices.push_back(&tour.play.addClient());
    tour.client = tour.devices[static_cast<std::size_t>(number) - 1];
}

void runInConsole(GameTour& tour, const TourWords& script) {
    const Script::Result result = runScript(tour.game(), fmt::format("{}", fmt::join(script, " ")));
    std::cout << result.output;
    if (!result.error.empty()) throw TourFailure(result.error);
    tour.play.step();
}

}  // namespace

void addAccountSteps(GameTour& tour) {
    tour.addStep("log in", [&tour](const TourWords& account) { logIn(tour, account); });
    tour.addStep("new player", [&tour](const TourWords&) { changeAccount(tour, std::nullopt); });
    tour.addStep("developer", [&tour](const TourWords&) { tour.client->host.developer = true; });
    tour.addStep("restart", [&tour](const TourWords&) { tour.play.restart(*tour.client); });
    tour.addStep("device",
                 [&tour](const TourWords& rest) { turnToDevice(tour, static_cast<int>(tourNumber(rest, 0))); });
    tour.addStep("console", [&tour](const TourWords& script) { runInConsole(tour, script); });
}
