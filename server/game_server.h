#pragma once

#include <cstddef>
#include <filesystem>
#include <memory>
#include <vector>

#include "core/io/files.h"
#include "core/io/tcp_listener.h"
#include "core/random.h"
#include "net/link.h"
#include "server/desk.h"
#include "server/store/accounts.h"

// The whole game server. It lives in its folder and works in steps, so that a test can run it beside the client on one
// clock.
class GameServer {
public:
    GameServer(const Clock& clock, std::filesystem::path folder);
    ~GameServer();

    std::unique_ptr<Link> connect();  // the client's end of a new connection, without a network
    void listen(int port);            // 0: any; throws when it is taken
    int port() const;
    void step();  // serves what has come; every second time passes and accounts are saved

    Random random = Random::fromDevice();
    Files files;  // what the folder holds hides what was shipped
    Accounts accounts;
    Desk desk;

private:
    class Client;

    void add(std::unique_ptr<Link> link);
    void acceptClients();
    void everySecond();

    const Clock& clock_;
    std::unique_ptr<TcpListener> listener_;
    std::vector<std::unique_ptr<Client>> clients_;
    std::int64_t lastSecond_ = 0;
};
