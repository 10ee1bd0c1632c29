// Short ways through a clan war.
#include <ranges>
#include <string>

#include "devtools/tours/game_tour.h"
#include "game.h"
#include "guild/clan_records.h"
#include "guild/clan_requests.h"
#include "guild/war/war_messages.h"
#include "guild/war/war_rights.h"
#include "net/requests.h"
#include "player/player.h"
#include "ui/clan/pages.h"
#include "ui/common/window_registry.h"

namespace {

// Steps can run before any login, when MyPlayer is null. The tour then fails with a reason.
Player& playerOf(GameTour& tour) {
    if (!tour.game().MyPlayer) throw TourFailure("nobody is logged in");
    return *tour.game().MyPlayer;
}

int numberIn(const TourWords& rest) {
    // A missing word and a surplus one both fail. std::stoi throws by itself on text that doesn't
    // begin with a number.
    if (rest.size() != 1) throw TourFailure("one number is needed");
    return std::stoi(rest.front());
}

// "castle_own" is the player's castle, "castle_open" the enemy's last one that he may attack.
std::optional<Target> castleNamed(GameTour& tour, const std::string& name) {
    // Other names are turned away before playerOf, which throws when nobody is logged in, so
    // looking up an ordinary target still works then.
    if (name != "castle_own" && name != "castle_open") return std::nullopt;
    const Player& player = playerOf(tour);
    const QorGuildWarData* war = GetCurClanWarData(player);
    SceneView* scene = tour.game().Manager->currentScene();
    if (!war || !scene) return std::nullopt;
    const bool own = name == "castle_own";
    // Walks from the last place to the first, so the first enemy that may be attacked is the last
    // one on the map's list. If place 3 is refused and place 2 is not, the target is "castle_2".
    // For the player's own castle the direction makes no difference.
    for (const auto& [place, role] : std::views::reverse((own ? war->myClan : war->enemyClan).GetMemberSorted()))
        if (own ? role == player.pId
                : whyNoWarAttack(*war, player.pId, role, player.clock.unixSeconds()) == NoWarAttack::None)
            return scene->targetNamed("castle_" + std::to_string(place));
    // Also reached when no enemy may be attacked at this moment.
    return std::nullopt;
}

}  // namespace

void addWarSteps(GameTour& tour) {
    // Twelve frames, enough for several turns between server and client. The steps that use it
    // don't check what the answer was.
    constexpr double forTheAnswer = 0.2;  // seconds
    tour.addTargets([&tour](const std::string& name) { return castleNamed(tour, name); });
    tour.addStep("join clan", [&tour](const TourWords& rest) {
        Player& player = playerOf(tour);
        request_guild_join(player, numberIn(rest));
        // Waits for the membership itself, up to passUntil's usual 30 seconds, because the steps
        // that follow may depend on it.
        if (!tour.play.passUntil([&] { return IsJoinGuild(player); })) throw TourFailure("the clan didn't admit him");
    });
    tour.addStep("search for a war", [&tour](const TourWords&) {
        request_clan_war_search_operate(playerOf(tour), true);
        tour.play.pass(forTheAnswer);
    });
    tour.addStep("skip to the war's next stage", [&tour](const TourWords&) {
        // A developer's command, which the server accepts because LocalPlay sets its developer
        // flag.
        playerOf(tour).requests.request(c2s_gm_cmd{"war"});
        tour.play.pass(forTheAnswer);
    });
    tour.addStep("attack the war base of device", [&tour](const TourWords& rest) {
        // Devices count from 1 in a tour. A 0 becomes a huge index after the cast, and at()
        // throws. The enemy's device must have logged in, as its account is found through its
        // player.
        const Client& enemy = *tour.devices.at(static_cast<std::size_t>(numberIn(rest) - 1));
        // Only sends the request: no time passes here, so the tour itself has to wait for the
        // battle.
        tour.game().Manager->entries.send_clan_war(tour.play.accountOf(enemy).id);
    });
    tour.addStep("open the war's pages", [&tour](const TourWords&) {
        const QorGuildWarData* war = GetCurClanWarData(playerOf(tour));
        if (!war) throw TourFailure("the clan has no war");
        // The state is read when the pages open, so a finished war gets its own choice of pages.
        tour.game().g_UIMgr->openPage(warPages(war->GetClanWarID(), war->GetClanWarState() == stateFinish));
    });
}
