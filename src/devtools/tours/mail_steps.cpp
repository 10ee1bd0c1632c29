// Mail for a prepared account, which has missed the welcome.
#include "devtools/tours/game_tour.h"
#include "game.h"
#include "player/player.h"
#include "server/neighbour/neighbours.h"
#include "server/social/mail.h"

namespace {

// The player must be logged in, as the id comes from the client. The letter bears a neighbour's
// name, while the system mail carries 500 gold, 20 gems and 3 star stones.
void sendGiftAndLetter(GameTour& tour) {
    constexpr int starStone = 10050;
    server::World& world = tour.play.server;
    const std::int64_t id = tour.game().MyPlayer->pId;
    world.work([&] {
        const server::Account& neighbour = *world.accounts.find(server::neighbourOf(1, 0));
        server::sendPlayerMail(world, id, neighbour, "今晚八点开联盟战，大家把援军填满，记得两次进攻都要打完！");
        server::sendSystemMail(world, id, "商队的谢礼", "多亏首领照应，商队平安过了山口。一点心意，请笑纳。",
                               {{GOLD, 500}, {GEM, 20}, {starStone, 3}});
    });
    // Eighteen frames, in which the server and the client can pass the mail on before the tour's
    // next step.
    tour.play.pass(0.3);
}

}  // namespace

void addMailSteps(GameTour& tour) {
    tour.addStep("mail arrives", [&tour](const TourWords&) { sendGiftAndLetter(tour); });
}
