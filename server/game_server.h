#pragma once

#include <filesystem>
#include <memory>
#include <vector>

#include "core/io/tcp_listener.h"
#include "net/link.h"
#include "server/role/login.h"
#include "server/world.h"

namespace server {

// The whole game server: a world and its clients. It lives in its folder and works in steps, so that a test can run it
// beside the client on one clock.
class GameServer : public World {
public:
    GameServer(const Clock& clock, Random random,
               const std::filesystem::path& folder);  // throws when it can't have its store
    ~GameServer();

    std::unique_ptr<Link> connect();  // the client's end of a new connection, without a network
    void listen(std::unique_ptr<TcpListener> listener);
    void listen(int port) { listen(std::make_unique<TcpListener>(port)); }  // 0: any; throws when it is taken
    int port() const;
    bool isQueued(const Account& account) const override;

    // Serves what has come; every second time passes and what has changed is saved. When it can't be saved, everybody
    // is sent away and this throws: nothing is confirmed that would be lost.
    void step();
    void stop();  // sends everybody away and saves; throws when it can't

private:
    class Client;

    void add(std::unique_ptr<Link> link);
    void acceptClients();
    void noteWhoWasHere();
    void followTheClock();
    void everySecond();
    void beginWorldsDay(Span span);
    void passTimeOfSomePlayers();
    void save();
    void sendEverybodyAway();

    Door door_;
    std::unique_ptr<TcpListener> listener_;
    std::size_t mostClients_ = mostConnections;
    std::vector<std::unique_ptr<Client>> clients_;  // the oldest first
    std::vector<std::int64_t> behindTime_;          // players for whom this second hasn't passed yet
    std::int64_t lastSecond_ = 0;
    bool stopped_ = false;
};

}  // namespace server
