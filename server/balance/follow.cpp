#include "server/balance/follow.h"

#include <fmt/format.h>

#include <algorithm>
#include <stdexcept>

#include "common/calendar.h"
#include "core/io/whole_file.h"
#include "server/balance/followed_player.h"
#include "server/expedition/expeditions.h"

namespace server::balance {
namespace {

// Hours of a player's visits, from the hour on at which he began.
std::vector<int> visitsOf(const std::string& who) { return who == "busy" ? std::vector{0, 5, 12} : std::vector{0}; }

const std::filesystem::path folderOfAccounts = "build/followed";

std::filesystem::path fileOf(const std::string& who, int townHall, Stay when) {
    return folderOfAccounts / fmt::format("{}_{}{}.json", who, townHall, when == Stay::Middle ? "_middle" : "");
}

void forget(const std::string& who) {
    for (int townHall = 1; townHall <= neighbourLevels; ++townHall)
        for (const Stay when : {Stay::Begins, Stay::Middle}) std::filesystem::remove(fileOf(who, townHall, when));
}

void keep(const std::string& who, const Account& account, Stay when) {
    const auto file = fileOf(who, account.village.buildModel.townHallLevel(), when);
    std::filesystem::create_directories(folderOfAccounts);
    if (!writeWholeFile(file, toJson(account))) throw std::runtime_error("can't write " + file.string());
}

void printHall(const FollowedPlayer& player) {
    const Village& village = player.village();
    std::string heroes, troops;
    int passed = 0;
    for (const auto& [id, stars] : player.account().of<Expeditions>().passedDungeonList)
        if (getDungeonCSVConfig(id)->type == DungeonType::Normal) passed = std::max(passed, id);
    for (const auto& [id, hero] : village.heroes)
        if (hero.build_idx) heroes += fmt::format(" {}", hero.level);
    for (const p_technology& known : village.labMgr.technologyList)
        if (known.level > 0) troops += fmt::format(" {}:{}", known.type, known.level);
    fmt::print("  day {:2}: town hall {}, level {}, {} trophies, expedition {}; guards of level{}; research{}\n",
               int(player.seconds()) / secondsADay + 1, village.buildModel.townHallLevel(), player.account().level,
               player.account().trophy, passed, heroes, troops);
    std::fflush(stdout);
}

void printGains(const FollowedPlayer& player, const char* when) {
    Gain all;
    for (const auto& [from, gain] : player.gains) {
        all.given += gain.given;
        all.lost += gain.lost;
    }
    fmt::print("  {}: was given {} iron and coins, {} % of them lost to full stores\n", when, all.given,
               100LL * all.lost / std::max(all.given, 1));
    for (const auto& [from, gain] : player.gains) fmt::print("    {:15}{:9} lost {:9}\n", from, gain.given, gain.lost);
}

class Follower {
public:
    Follower(std::string who, const std::filesystem::path& folder) : who_(std::move(who)), player_(folder) {}

    void follow(int days) {
        for (int day = 0; day < days; ++day) {
            for (const int hour : visitsOf(who_)) {
                player_.pass(day * 24.0 * 3600 + hour * 3600.0 - player_.seconds());
                visit();
            }
            if (day == 0) printGains(player_, "on the first day");
        }
        keepStay();
        printGains(player_, "altogether");
    }

private:
    void visit() {
        constexpr int raidsAVisit = 3, secondsAtHome = 30, longestVisit = 3600;
        player_.logIn();
        const double began = player_.seconds();
        int raids = 0;
        do {
            takeRewards(player_);
            tendVillage(player_);
            developHeroes(player_);
            player_.pass(secondsAtHome);
            note();
        } while (player_.seconds() - began < longestVisit &&
                 (goOnExpedition(player_) || (raids++ < raidsAVisit && raidSomebody(player_))));
        player_.logOut();
        stay_.push_back(player_.account());
    }
    void note() {
        const int townHall = player_.village().buildModel.townHallLevel();
        if (townHall <= townHall_) return;
        townHall_ = townHall;
        keepStay();
        stay_ = {player_.account()};
        printHall(player_);
    }
    void keepStay() const {
        if (stay_.empty()) return;
        keep(who_, stay_.front(), Stay::Begins);
        keep(who_, stay_[stay_.size() / 2], Stay::Middle);
    }

    std::string who_;
    FollowedPlayer player_;
    int townHall_ = 0;
    std::vector<Account> stay_;  // on reaching this town hall, and after each visit since
};

}  // namespace

bool isFollowed(const std::string& who) { return std::ranges::count(followedPlayers, who) > 0; }

void follow(const std::string& who, int days, const std::filesystem::path& folder) {
    forget(who);
    Follower(who, folder).follow(days);
}

std::optional<Account> accountOf(const std::string& who, int townHall, Stay when) {
    const auto text = readWholeFile(fileOf(who, townHall, when));
    if (!text) return std::nullopt;
    Account account;
    fromJson(*text, account);
    return account;
}

bool isAnybodyFollowed() { return std::filesystem::exists(folderOfAccounts); }

}  // namespace server::balance
