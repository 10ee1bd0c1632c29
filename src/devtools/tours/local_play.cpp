/*
 * Runs a game server, its HTTP side and one or more clients in one thread of control, all driven
 * by a manual clock. Each step moves the clock, then the server, then the clients in the order
 * they were added, and waits in real time for HTTP. Longer waits are built from such steps, with
 * the clock allowed to run ahead of the frame time. Accounts are prepared directly in the server's
 * store, and the device is told their login name before it logs in.
 */
#include "devtools/tours/local_play.h"

#include <algorithm>
#include <chrono>
#include <thread>

#include "common/user_config.h"
#include "player/player.h"
#include "server/village/start_village.h"

namespace {

constexpr double watchedSeconds = 3, livedSeconds = 240, hurriedStep = 0.5;
constexpr int leaps = 40;

std::map<std::string, std::string> environmentFor(const server::HttpSide& http) {
    const std::string address = "127.0.0.1:" + std::to_string(http.port());
    return {{"KPNX_SERVER_HOST", "127.0.0.1"},
            {"KPNX_SERVER_NOTICE_URL", address + "/gameres_ordv/hvapp/notice.txt"},
            {"KPNX_RES_SERVER_URL", address + "/gamedata/"},
            {"KPNX_REPORT_URL", address + "/api/error_report2.php"}};
}

// HTTP alone takes real time: its answer comes in the frame that asked.
void waitForHttp(Client& client) {
    // The manual clock stands still in this loop, so a download costs no game time however long it
    // really takes. The short sleep leaves the processor to whoever has to answer.
    while (client.http.busy()) {
        client.http.poll();
        std::this_thread::sleep_for(std::chrono::microseconds(200));
    }
}

}  // namespace

// The client comes last because addClient uses the folder, clock, environment, server, http and
// device list. The order of the members in the class decides this, not the order written here.
LocalPlay::LocalPlay(const LocalPlayOptions& options)
    : server(clock, Random(1), folder / "server"), http(folder / "server", 0), client(addClient(options)) {}

LocalPlay::~LocalPlay() = default;

Client& LocalPlay::addClient(const LocalPlayOptions& options) {
    // merge keeps entries that are already there, so a value that a test has set survives the
    // arrival of another client.
    environment.merge(environmentFor(http));
    server.developer = true;  // whether a client may send commands is its own setting
    // The first device gets the folder "client", the second "client2", the third "client3".
    const std::string number = devices_.empty() ? "" : std::to_string(devices_.size() + 1);
    Device& device = devices_.emplace_back();
    // These callbacks look at serverIsUp, line and environment when they are called, so a test can
    // change them while the clients run. With the server down, the client gets one end of a pipe
    // whose other end is dropped at once.
    device.options = {.folder = folder / ("client" + number),
                      .display = {.title = "village", .shown = false},
                      .connect = [this] { return line(serverIsUp ? server.connect() : makePipe().first); },
                      .environment =
                          [this](const char* name) {
                              return environment.contains(name) ? std::optional(environment[name]) : std::nullopt;
                          },
                      .failed =
                          [this](const std::string& error) {
                              if (std::ranges::count(errors, error) == 0) errors.push_back(error);
                          },
                      .flags = options.flags,
                      .developer = options.developer};
    start(device);
    // The client has to exist by now, since its own files and settings take the account. It has
    // not made a step yet, so its first login finds them.
    giveAccount(*device.client, options.account);
    return *device.client;
}

// emplace ends the old client before it builds the new one in the same storage, and the list never
// moves its devices, so references to the client remain usable. The growing seed makes every start
// differ from the last, yet repeat from run to run.
void LocalPlay::start(Device& device) { device.client.emplace(clock, Random(++starts_), device.options); }

LocalPlay::Device& LocalPlay::deviceOf(const Client& which) {
    // Compared by address, so the client must be one that addClient of this object returned.
    return *std::ranges::find(devices_, &which, [](const Device& device) { return &*device.client; });
}

void LocalPlay::restart(Client& which) {
    Device& device = deviceOf(which);
    // Read before start ends the old client: the setting may have changed while it ran.
    device.options.developer = which.host.developer;
    start(device);
}

void LocalPlay::giveAccount(Client& which, const std::optional<PreparedAccount>& prepared) {
    // Removed even when nothing is prepared, so that the device then logs in as one that has never
    // played.
    which.files.remove("account");
    if (!prepared) return;
    server::Account& account = server.accounts.create("prepared" + std::to_string(++accounts_));
    account.name = "首领" + std::to_string(account.id);
    // furnish comes before prepare, which alters what it finds, and the default name is set before
    // prepare may replace it.
    furnish(account, clock.unixSeconds());
    prepare(account, *prepared);
    PlayerConfig(which.settings).setAccountName(account.account);
}

bool LocalPlay::logIn(Client& which) {
    const auto entered = [&] { return which.game->Manager && which.game->Manager->currentScene(); };
    const auto button = [&] { return shownWidget(which.stage, "Button_LoginGame"); };
    // The button is pressed only if the scene isn't there yet. Both waits have the usual 30
    // seconds, so a failed login can take 60 on the clock.
    if (passUntil([&] { return entered() || button(); }) && !entered()) button()->press();
    return passUntil(entered);
}

server::Account& LocalPlay::accountOf(const Client& which) {
    return *server.accounts.change(which.game->MyPlayer->pId);
}

void LocalPlay::advance(double onTheClock, double inTheFrame) {
    // The server goes before the clients, so what a client sends in this frame waits for the
    // server's next step.
    clock.advance(onTheClock);
    if (!serverIsStalled) server.step();
    for (Device& device : devices_) {
        device.client->step(inTheFrame);
        waitForHttp(*device.client);
    }
}

void LocalPlay::step(double seconds) { advance(seconds, seconds); }

void LocalPlay::pass(double seconds) {
    double left = seconds;
    // pass(10) makes 13 half-second steps down to 3.5, one more in the loop of leaps below, then
    // 180 frames.
    for (double lived = 0; lived < livedSeconds && left > watchedSeconds + hurriedStep; lived += hurriedStep) {
        step(hurriedStep);
        left -= hurriedStep;
    }
    // For a day, 480 half seconds leave 86160, so each of the 40 leaps moves the clock by about
    // 2154 seconds while the clients get a frame of 0.5. The slack of one frame in the next loop
    // keeps rounding from losing the last leap.
    const double leap = std::max((left - watchedSeconds) / leaps, hurriedStep);
    for (; left - leap > watchedSeconds - frame; left -= leap) advance(leap, hurriedStep);
    // Whole frames only: pass(0.01) takes one. The small limit stops a rounding remainder from
    // costing another frame.
    for (; left > 1e-6; left -= frame) step();
}

bool LocalPlay::passUntil(const std::function<bool()>& reached, double atMost) {
    // The condition is asked before the first step, so one that already holds takes no time. It is
    // asked again at the end, so it must not change anything itself.
    for (double passed = 0; passed < atMost && !reached();) {
        const double seconds = patientStep(passed);
        step(seconds);
        passed += seconds;
    }
    return reached();
}
