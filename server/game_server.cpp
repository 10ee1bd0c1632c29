#include "server/game_server.h"

#include <algorithm>
#include <cstdlib>
#include <deque>

#include "config/tables.h"
#include "core/log.h"
#include "messages/base.h"
#include "net/tcp_link.h"
#include "server/role/login.h"
#include "server/services.h"

namespace {
constexpr std::size_t kLargestRequest = 256 << 10;
constexpr std::size_t kRequestsEachStep = 100;  // nobody keeps the others waiting
constexpr double kSecondsToLogIn = 60;
constexpr int kMostNonsense = 20;  // packets that are no messages

// A setting of both sides; the clients' default is the same.
std::string desktopSign() {
    const char* sign = std::getenv("KPNX_DESKTOP_SIGN");
    return sign ? sign : "4271";
}
}  // namespace

class GameServer::Client : public Session {
public:
    Client(GameServer& server, std::unique_ptr<Link> link)
        : Session(server.clock_, server.random, server.accounts),
          server_(server),
          link_(std::move(link)),
          since_(clock.steady()) {}

    void serve() {
        if (waiting_.size() < kRequestsEachStep) receive();
        for (std::size_t i = 0; i < kRequestsEachStep && !waiting_.empty() && !leaving_; ++i) {
            const std::string packet = std::move(waiting_.front());
            waiting_.pop_front();
            serve(packet);
        }
        if (!account && clock.steady() - since_ > kSecondsToLogIn) leave();
        if (leaving_) link_->close();
    }
    bool gone() const { return link_->state() == Link::State::Closed && (waiting_.empty() || leaving_); }

    void send(std::string_view key, std::string data) override {
        link_->send(encode(message{.type = std::string(key), .data = std::move(data)}));
    }
    void leave() override {
        leaving_ = true;
        if (account) accounts.find(account->id)->last_logout_time = now();
        account = nullptr;
    }
    Session* online(std::int64_t roleId) override {
        const auto found = std::ranges::find_if(
            server_.clients_, [&](const auto& client) { return client->account && client->account->id == roleId; });
        return found == server_.clients_.end() ? nullptr : found->get();
    }

private:
    void receive() {
        std::vector<std::string> packets;
        link_->poll(packets);
        std::ranges::move(packets, std::back_inserter(waiting_));
    }
    void serve(const std::string& packet) {
        message envelope;
        if (!decode(packet, envelope)) return dropNonsense(packet);
        server_.desk.serve(*this, envelope.type, envelope.data);
    }

    void dropNonsense(const std::string& packet) {
        devLog("a client sent {} bytes that are no message", packet.size());
        if (++nonsense_ == kMostNonsense) leave();
    }

    GameServer& server_;
    std::unique_ptr<Link> link_;
    std::deque<std::string> waiting_;
    double since_;
    int nonsense_ = 0;
    bool leaving_ = false;
};

GameServer::GameServer(const Clock& clock, std::filesystem::path folder)
    : files(folder), accounts(folder / "accounts"), clock_(clock) {
    RegisterPBFile(files);
    if (g_CSVConfig.build.empty()) InitCSVRead(files);
    serveLogin(desk, desktopSign());
    registerServices(desk, files);
}

GameServer::~GameServer() {
    for (const auto& client : clients_) client->leave();
    accounts.save();
}

std::unique_ptr<Link> GameServer::connect() {
    auto [theirs, ours] = makePipe();
    add(std::move(ours));
    return std::move(theirs);
}

void GameServer::add(std::unique_ptr<Link> link) {
    clients_.push_back(std::make_unique<Client>(*this, std::move(link)));
}

void GameServer::listen(int port) { listener_ = std::make_unique<TcpListener>(port); }

int GameServer::port() const { return listener_ ? listener_->port() : 0; }

void GameServer::acceptClients() {
    if (!listener_) return;
    while (auto socket = listener_->accept(clock_)) add(std::make_unique<TcpLink>(std::move(socket), kLargestRequest));
}

void GameServer::step() {
    if (clock_.unixSeconds() != std::exchange(lastSecond_, clock_.unixSeconds())) everySecond();
    acceptClients();
    for (const auto& client : clients_) client->serve();
    std::erase_if(clients_, [](const auto& client) {
        if (client->gone()) client->leave();
        return client->gone();
    });
}

void GameServer::everySecond() {
    for (const auto& client : clients_)
        if (client->account) desk.letTimePass(*client->account, client.get(), clock_.unixSeconds());
    accounts.save();
}
