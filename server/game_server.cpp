#include "server/game_server.h"

#include <sys/resource.h>

#include <algorithm>
#include <deque>
#include <limits>
#include <utility>

#include "core/log.h"
#include "net/tcp_link.h"
#include "server/neighbour/neighbours.h"
#include "server/services.h"
#include "server/store/dates.h"

namespace server {
namespace {

// What one step does at most, so that nobody keeps the others waiting.
constexpr std::size_t requestsEachStep = 100, newClientsEachStep = 32, playersAgedEachStep = 32;
constexpr int mostNonsense = 20;        // packets that are no messages
constexpr std::size_t spareFiles = 64;  // for the store and the HTTP side

// The time up to which the world was worked out when it was last saved, and who was here.
struct WorldTime {
    static constexpr const char* savedAs = "time";
    static constexpr std::int64_t onlyId = 1;

    std::int64_t id = onlyId, second = 0;
    std::vector<std::int64_t> online;
    DaysBegun daysBegun;

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("second", self.second);
        field("online", self.online);
        field("daysBegun", self.daysBegun);
    }
};

WorldTime savedTime(World& world) {
    const WorldTime* saved = world.records<WorldTime>().find(WorldTime::onlyId);
    return saved ? *saved : WorldTime{};
}

// The last second that the world has reached. An account may be further than the world's own record, when a server's
// clock was ahead.
std::int64_t lastSecondOf(World& world) {
    std::int64_t last = savedTime(world).second;
    for (const Account* account : world.accounts.all()) last = std::max(last, account->village.serverTick);
    return last ? last : world.now();
}

// Each connection is an open file, and the system allows only so many.
std::size_t connectionsPossible() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = std::max(files.rlim_cur, std::min<rlim_t>(files.rlim_max, mostConnections + spareFiles));
    setrlimit(RLIMIT_NOFILE, &files);
    return std::clamp<rlim_t>(files.rlim_cur, spareFiles + 1, mostConnections + spareFiles) - spareFiles;
}

}  // namespace

class GameServer::Client : public Session {
public:
    Client(GameServer& server, std::unique_ptr<Link> link)
        : Session(server), door_(server.door_), link_(std::move(link)), since_(server.clock.steady()) {}

    void serve() {
        if (waiting_.size() < requestsEachStep) receive();
        for (std::size_t i = 0; i < requestsEachStep && !waiting_.empty() && state != State::Leaving; ++i) {
            const std::string packet = std::move(waiting_.front());
            waiting_.pop_front();
            serve(packet);
        }
        if (state == State::Queued) door_.admit(*this);
        const bool late = state == State::Stranger && world.clock.steady() - since_ > secondsToLogIn;
        const bool lost = link_->state() == Link::State::Closed && waiting_.empty();
        if (late || lost || state == State::Leaving) hangUp();
    }
    void hangUp() {
        world.logOut(*this);
        link_->close();
    }

    bool isConnected() const override { return true; }
    void deliver(std::string_view key, std::string data) override {
        link_->send(encode(message{.type = std::string(key), .data = std::move(data), .cause = serving}));
    }

private:
    void receive() {
        std::vector<std::string> packets;
        link_->poll(packets);
        if (!account && packets.size() > mostPacketsOfAStranger)
            state = State::Leaving;
        else
            std::ranges::move(packets, std::back_inserter(waiting_));
    }
    void serve(const std::string& packet) {
        message envelope;
        if (!decode(packet, envelope)) return dropNonsense(packet);
        world.serve(*this, envelope.type, envelope.data);
        if (state == State::AtTheDoor) door_.admit(*this);
    }
    void dropNonsense(const std::string& packet) {
        devLog("a client sent {} bytes that are no message", packet.size());
        if (++nonsense_ == mostNonsense) state = State::Leaving;
    }

    Door& door_;
    std::unique_ptr<Link> link_;
    std::deque<std::string> waiting_;
    double since_;
    int nonsense_ = 0;
};

GameServer::GameServer(const Clock& clock, Random random, const std::filesystem::path& folder)
    : World(clock, random, folder) {
    registerServices(desk, files);
    accounts.import(folder / "accounts");
    lastSecond_ = lastSecondOf(*this);
    runOnFrom(lastSecond_);
    followTheClock();
    settleNeighbours(*this);
    for (const auto& hook : desk.hooks.start) work([&] { hook(*this); });
    noteWhoWasHere();
}

// Players who were here when the server died count as away from this start on: nobody could have attacked them in
// between.
void GameServer::noteWhoWasHere() {
    for (const std::int64_t id : savedTime(*this).online)
        if (Account* account = accounts.change(id)) account->last_logout_time = now();
}

// Moves the dates of a world that is ahead of the clock, but only while no player is here, and not when the clock has
// plainly lost its date. A second's difference is left: both clocks turn at slightly different moments.
void GameServer::followTheClock() {
    const std::int64_t reached = now(), date = clock.unixSeconds();
    if (!online_.empty() || date < earliestDate) return;
    if (date > reached) return runOnFrom(date);
    if (reached - date <= 1) return;
    devLog("the clock was set back by {} seconds, and the world's dates with it", reached - date);
    store.moveDates({.now = date, .seconds = reached - date});
    WorldTime time = savedTime(*this);
    time.second = date;
    records<WorldTime>().put(std::move(time));
    lastSecond_ = date;
    runOnFrom(date);
}

GameServer::~GameServer() {
    try {
        if (!stopped_) stop();
    } catch (const std::exception& error) {
        devLog("the last changes are lost: {}", error.what());
    }
}

void GameServer::sendEverybodyAway() {
    stopped_ = true;
    listener_ = nullptr;
    for (const auto& client : clients_) {
        sendAway(*client, MAINTENANCE);
        client->hangUp();
    }
    clients_.clear();
}

void GameServer::stop() {
    sendEverybodyAway();
    runDue(std::numeric_limits<double>::max());
    save();
    store.waitUntilSaved();
}

std::unique_ptr<Link> GameServer::connect() {
    auto [theirs, ours] = makePipe();
    add(std::move(ours));
    return std::move(theirs);
}

void GameServer::add(std::unique_ptr<Link> link) {
    const auto isStranger = [](const auto& client) { return client->state == Session::State::Stranger; };
    const auto strangers = static_cast<std::size_t>(std::ranges::count_if(clients_, isStranger));
    if (strangers >= mostStrangers || (strangers && clients_.size() >= mostClients_))
        clients_.erase(std::ranges::find_if(clients_, isStranger));
    auto client = std::make_unique<Client>(*this, std::move(link));
    if (stopped_ || clients_.size() >= mostClients_) return sendAway(*client, stopped_ ? MAINTENANCE : FULL);
    clients_.push_back(std::move(client));
}

void GameServer::listen(std::unique_ptr<TcpListener> listener) {
    listener_ = std::move(listener);
    mostClients_ = connectionsPossible();
}

bool GameServer::isQueued(const Account& account) const {
    return std::ranges::any_of(clients_, [&](const auto& client) {
        return client->state == Session::State::Queued && client->device == account.account;
    });
}

int GameServer::port() const { return listener_ ? listener_->port() : 0; }

void GameServer::acceptClients() {
    for (std::size_t i = 0; listener_ && i < newClientsEachStep; ++i) {
        auto socket = listener_->accept(clock);
        if (!socket) return;
        add(std::make_unique<TcpLink>(std::move(socket), largestRequest, mostUnsentBytes));
    }
}

void GameServer::step() {
    if (stopped_) return;
    followTheClock();
    if (now() != lastSecond_) everySecond();
    passTimeOfSomePlayers();
    acceptClients();
    for (const auto& client : clients_) client->serve();
    std::erase_if(clients_, [](const auto& client) { return client->state == Session::State::Leaving; });
}

void GameServer::everySecond() {
    const Span span{std::exchange(lastSecond_, now()), lastSecond_};
    if (behindTime_.empty())
        for (const auto& [id, session] : online_) behindTime_.push_back(id);
    passTimeOfSomePlayers();
    if (clock.unixSeconds() == lastSecond_) runOnFrom(lastSecond_);
    runDue(clock.steady());
    beginWorldsDay(span);
    for (const auto& hook : desk.hooks.worldTime) work([&] { hook(*this, span); });
    try {
        save();
    } catch (const std::exception&) {
        sendEverybodyAway();
        throw;
    }
}

void GameServer::beginWorldsDay(Span span) {
    WorldTime time = savedTime(*this);
    const DaysBegun before = time.daysBegun;
    const auto day = dayThatBegins(time.daysBegun, span);
    if (time.daysBegun != before) records<WorldTime>().put(std::move(time));
    if (!day) return;
    for (const auto& hook : desk.hooks.worldsDay) work([&] { hook(*this, *day); });
}

void GameServer::passTimeOfSomePlayers() {
    for (std::size_t i = 0; i < playersAgedEachStep && !behindTime_.empty(); ++i) {
        accounts.current(behindTime_.back());
        behindTime_.pop_back();
    }
}

void GameServer::save() {
    WorldTime time = savedTime(*this);
    const auto before = std::exchange(time.online, {});
    for (const auto& [id, session] : online_) time.online.push_back(id);
    time.second = lastSecond_;
    if (store.hasChanges() || time.online != before) records<WorldTime>().put(std::move(time));
    store.save();
}

}  // namespace server
