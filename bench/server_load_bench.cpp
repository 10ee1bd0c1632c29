// The local server over real sockets and on the real disk: 1,000 players of all town-hall levels, each with a request a
// second. Every fourth request changes the account, the others visit somebody. The bar: 99 % answered in 50 ms.
#include <benchmark/benchmark.h>
#include <sys/resource.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <chrono>
#include <deque>
#include <thread>

#include "core/log.h"
#include "messages/account.h"
#include "net/tcp_link.h"
#include "server/game_server.h"

namespace {

constexpr int players = 1000, measuredSeconds = 10;
const SystemClock realTime;

void pause(int milliseconds) { std::this_thread::sleep_for(std::chrono::milliseconds(milliseconds)); }

template <class M>
std::string packetOf(const M& request) {
    return encode(message{.type = std::string(keyOf<M>()), .data = encode(request)});
}

// The messages are encoded before the server's thread starts: from then on, only that thread uses the codec.
struct Script {
    std::string connect, login, visit;
    std::array<std::string, 2> changes;
};

Script preparePlayer(server::GameServer& game, int number) {
    const std::int64_t model =
        server::firstNeighbour + number % (server::neighbourLevels * server::neighboursEachLevel);
    // The account is a copy of a neighbour's, so the neighbour stays as it was. The remainder
    // spreads the players evenly over the neighbours' levels, and a new id and name make each copy
    // its own account.
    server::Account account = *game.accounts.find(model);
    account.id = server::firstPlayer + number;
    account.name = account.account = "player" + std::to_string(number);
    game.accounts.adopt(account);
    // Player 150 visits number 1050 % 1000 = 50. As 7 and 1000 share no factor, each player is the
    // target of exactly one script. The two changes set the same key to different values, and Peer
    // alternates them so that a change differs from the one before.
    return {packetOf(c2s_account_connect{.agent = "game_agent_local", .sign = "4271", .account = account.account}),
            packetOf(c2s_account_login{account.account}),
            packetOf(c2s_role_visit{server::firstPlayer + number * 7 % players}),
            {packetOf(c2s_finish_new_guide{{.key = 1, .value = 1}}),
             packetOf(c2s_finish_new_guide{{.key = 1, .value = 2}})}};
}

class Peer {
public:
    // Connecting is waited out by polling, and only then do the connect and login packets go out,
    // in this order. asked_ starts at the player's number, so a quarter of the players send a
    // change in each round instead of all at once.
    Peer(Script script, int port, int number) : script_(std::move(script)), asked_(number) {
        auto socket = std::make_unique<TcpSocket>(realTime);
        socket->connect("127.0.0.1", port);
        link_ = std::make_unique<TcpLink>(std::move(socket));
        while (link_->state() == Link::State::Connecting) heard("");
        link_->send(script_.connect);
        link_->send(script_.login);
    }

    // Takes all packets that have arrived and counts those with the key; the others are dropped.
    // An empty key matches each of them, which suits a call that just keeps the link going. A
    // closed link throws, so a lost server ends the run instead of hanging it.
    int heard(std::string_view key) {
        std::vector<std::string> packets;
        link_->poll(packets);
        if (link_->state() == Link::State::Closed) throw std::runtime_error("the server has hung up");
        constexpr std::size_t keyInEnvelope = 2;
        return static_cast<int>(std::ranges::count_if(
            packets, [&](std::string_view packet) { return packet.substr(keyInEnvelope).starts_with(key); }));
    }
    bool waits() const { return !awaited_.empty(); }
    void ask(double due) {
        const bool changes = ++asked_ % 4 == 0;
        // With asked_ at 4 the second change is sent, at 8 the first, at 12 the second again.
        link_->send(changes ? script_.changes[asked_ / 4 % 2] : script_.visit);
        awaited_ = changes ? "finish_new_guide" : "role_visit";
        since_ = due;
    }
    // Clearing awaited_ is what lets this player ask again. Several matching packets in one poll
    // count as one answer.
    void listen(std::vector<double>& milliseconds) {
        if (!heard(awaited_)) return;
        milliseconds.push_back((realTime.steady() - since_) * 1000);
        awaited_ = {};
    }

private:
    Script script_;
    std::unique_ptr<TcpLink> link_;
    int asked_;
    // Points at string literals, so nothing needs to own the text.
    std::string_view awaited_;
    double since_ = 0;
};

// A request counts from when it was due, so that a server that falls behind can't hide it.
std::vector<double> answerTimes(std::deque<Peer>& all) {
    std::vector<double> milliseconds;
    const double start = realTime.steady();
    // Requests fall due a thousandth of a second apart and go round the players: player 5 is due
    // at 0.005, 1.005 and so on. If the next player still waits for an answer, the requests behind
    // it wait too. They are later sent with their original due time, so that delay is counted.
    for (int next = 0; std::ssize(milliseconds) < players * measuredSeconds; pause(1)) {
        const auto due = [&] { return start + 1.0 * next / players; };
        for (; next < players * measuredSeconds && due() <= realTime.steady() && !all[next % players].waits(); ++next)
            all[next % players].ask(due());
        for (Peer& player : all)
            if (player.waits()) player.listen(milliseconds);
    }
    std::ranges::sort(milliseconds);
    return milliseconds;
}

// Both ends of a thousand connections live in this process, about 2,000 sockets, so the soft limit
// on open files is raised to the hard one.
void allowFilesForBothEnds() {
    rlimit files{};
    getrlimit(RLIMIT_NOFILE, &files);
    files.rlim_cur = files.rlim_max;
    setrlimit(RLIMIT_NOFILE, &files);
}

// The process id keeps runs side by side out of each other's folder. The folder is removed but not
// made again, so the same call also clears up at the end.
std::filesystem::path emptiedFolder() {
    const auto folder = std::filesystem::temp_directory_path() / ("village_load." + std::to_string(getpid()));
    std::filesystem::remove_all(folder);
    return folder;
}

void aThousandPlayers(benchmark::State& state) {
    const LogCapture quiet;
    allowFilesForBothEnds();
    {
        // The order of declaration matters at the end of the block: the peers close first, then
        // the thread is stopped and joined, and the server goes last. The folder is removed after
        // that, when nothing uses it.
        server::GameServer game(realTime, Random(1), emptiedFolder());
        std::vector<Script> scripts;
        for (int number = 0; number < players; ++number) scripts.push_back(preparePlayer(game, number));
        // Port 0 lets the system choose a free one, which is asked for afterwards.
        game.listen(0);
        const int port = game.port();
        const std::jthread serving([&](const std::stop_token& stop) {
            for (; !stop.stop_requested(); pause(5)) game.step();
        });
        std::deque<Peer> all;
        for (int number = 0; number < players; ++number) {
            // Each player waits for its role_info before the next one connects, so the logins
            // don't pile up.
            Peer& player = all.emplace_back(scripts[number], port, number);
            while (!player.heard("role_info")) pause(1);
        }
        pause(2000);  // until the logins are saved
        for (auto _ : state) {
            const auto times = answerTimes(all);
            // The times come sorted. Of 10,000 answers the median is at index 5000 and the 99 %
            // mark at 9900.
            state.counters["median_ms"] = times[times.size() / 2];
            state.counters["p99_ms"] = times[times.size() * 99 / 100];
            state.counters["slowest_ms"] = times.back();
        }
    }
    emptiedFolder();
}
BENCHMARK(aThousandPlayers)->Iterations(1)->Unit(benchmark::kSecond)->UseRealTime();

void aNewWorld(benchmark::State& state) {
    const LogCapture quiet;
    // The server is made and destroyed in each pass, and the folder of the pass before is removed
    // first, so all three are part of the time.
    for (auto _ : state) server::GameServer game(realTime, Random(1), emptiedFolder());
    emptiedFolder();
}
BENCHMARK(aNewWorld)->Unit(benchmark::kMillisecond);

}  // namespace
