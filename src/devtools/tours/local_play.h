#pragma once

#include <filesystem>
#include <functional>
#include <list>
#include <map>
#include <optional>
#include <string>
#include <vector>

#include "client.h"
#include "core/scratch_folder.h"
#include "devtools/tours/prepared_account.h"
#include "engine/tools/tour.h"
#include "engine/widget/widget.h"
#include "game_manager.h"
#include "server/game_server.h"
#include "server/http_side.h"

struct LocalPlayOptions {
    // What the device logs in with. None: it has never played, so the server makes its account and the tutorial begins.
    std::optional<PreparedAccount> account = PreparedAccount{};
    StartFlags flags;
    bool developer = false;  // of the client; the server always takes developers' commands
};

// Real clients and the server in one process, on one clock that only `step` and `pass` move.
//     LocalPlay play({.account = PreparedAccount{.townHall = 5, .army = true}});
//     Client& mate = play.addClient({.account = PreparedAccount{.townHall = 4, .name = "阿青"}});
//     ASSERT_TRUE(play.logIn() && play.logIn(mate));
class LocalPlay {
public:
    explicit LocalPlay(const LocalPlayOptions& options = {});
    ~LocalPlay();

    Client& addClient(const LocalPlayOptions& options = {});  // on a device of its own
    void restart(Client& which);  // as if the program were ended and started again; the reference stays good
    void giveAccount(Client& which, const std::optional<PreparedAccount>& account);  // for its next login
    bool logIn(Client& which);  // from wherever its start-up is to the first scene of the account
    bool logIn() { return logIn(client); }
    server::Account& accountOf(const Client& which);  // as the server has it; the client has logged in

    static constexpr double frame = 1.0 / 60;
    void step(double seconds = frame);  // one frame of everything
    // Lets time pass: the first four minutes in half seconds, the last three seconds frame by frame, and what lies
    // between in a few leaps of the clock, as for a device that sleeps. So a day costs no more than five minutes.
    void pass(double seconds);
    bool passUntil(const std::function<bool()>& reached, double atMost = 30);  // false: not within that time

    bool serverIsUp = true;        // otherwise nobody answers
    bool serverIsStalled = false;  // requests wait until this ends
    // What every new connection leads through.
    std::function<std::unique_ptr<Link>(std::unique_ptr<Link>)> line = [](auto link) { return link; };
    std::vector<std::string> errors;  // that reached the outermost catch of a client, each once

private:
    struct Device {
        ClientOptions options;
        std::optional<Client> client;
    };

    Device& deviceOf(const Client& which);
    void start(Device& device);
    void advance(double onTheClock, double inTheFrame);

public:
    ScratchFolder folder;  // holds "server", and "client" of the first device
    ManualClock clock;
    std::map<std::string, std::string> environment;
    server::GameServer server;
    server::HttpSide http;

private:
    std::list<Device> devices_;
    int starts_ = 0, accounts_ = 0;

public:
    Client& client;  // the first one
};
