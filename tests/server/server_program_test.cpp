// The real program in a process of its own, on the real clock.
#include <fcntl.h>
#include <gmock/gmock.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <chrono>
#include <csignal>
#include <thread>

#include "common/game_types.h"
#include "core/io/whole_file.h"
#include "core/log.h"
#include "core/scratch_folder.h"
#include "messages/base.h"
#include "messages/building.h"
#include "messages/role.h"
#include "net/tcp_link.h"
#include "support/server_client.h"

namespace fs = std::filesystem;
using namespace std::chrono_literals;

namespace {

bool eventually(const std::function<bool()>& reached) {
    const auto end = std::chrono::steady_clock::now() + 60s;
    for (; std::chrono::steady_clock::now() < end; std::this_thread::sleep_for(2ms))
        if (reached()) return true;
    return false;
}

class Program {
public:
    explicit Program(const fs::path& folder) : output_(folder.string() + "." + std::to_string(port)) {
        std::string program = fs::canonical("/proc/self/exe").parent_path() / "game_server", argument = folder;
        std::string setting = "KPNX_SERVER_PORT=" + std::to_string(port);
        const std::array<char*, 3> arguments{program.data(), argument.data()};
        const std::array<char*, 2> environment{setting.data()};
        posix_spawn_file_actions_t files;
        posix_spawn_file_actions_init(&files);
        posix_spawn_file_actions_addopen(&files, STDERR_FILENO, output_.c_str(), O_WRONLY | O_CREAT, 0600);
        const int error = posix_spawn(&pid, program.c_str(), &files, nullptr, arguments.data(), environment.data());
        posix_spawn_file_actions_destroy(&files);
        if (error) throw std::runtime_error("can't start " + program);
    }
    ~Program() {
        if (ended_) return;
        kill(pid, SIGKILL);
        waitpid(pid, nullptr, 0);
    }

    bool says(const char* words) const {
        return eventually([&] { return readWholeFile(output_).value_or("").find(words) != std::string::npos; });
    }
    int exitCode() {  // -1: it hangs, or a signal has ended it
        int status = 0;
        ended_ = eventually([&] { return waitpid(pid, &status, WNOHANG) == pid; });
        return ended_ && WIFEXITED(status) ? WEXITSTATUS(status) : -1;
    }

    const int port = TcpListener(0).port();
    pid_t pid = 0;

private:
    fs::path output_;
    bool ended_ = false;
};

class Peer {
public:
    explicit Peer(const Program& program) {
        EXPECT_TRUE(program.says("listens on port"));
        auto socket = std::make_unique<TcpSocket>(clock_);
        socket->connect("127.0.0.1", program.port);
        link_ = std::make_unique<TcpLink>(std::move(socket));
        eventually([&] { return receive() != Link::State::Connecting; });
        send(c2s_account_connect{.agent = "game_agent_local", .sign = "4271", .account = "player"});
        send(c2s_account_login{"player"});
        info = await<s2c_role_info>().value();
    }

    template <class M>
    void send(const M& request) {
        link_->send(encode(message{.type = std::string(keyOf<M>()), .data = encode(request)}));
    }
    // Waits for this message. Nothing when a refusal comes instead, or the line ends.
    template <class M>
    std::optional<M> await() {
        std::optional<M> found;
        eventually([&] {
            const bool closed = receive() == Link::State::Closed;
            for (message next; read_ < packets_.size() && decode(packets_[read_++], next);) {
                if (next.type == keyOf<M>()) return decode(next.data, found.emplace());
                if (next.type == "message_err") return true;
            }
            return closed;
        });
        return found;
    }
    bool trainsWarriors() {
        const int barracks = std::ranges::find(info.building, BARRACK, &p_building_info::type)->index;
        send(c2s_building_produce{"building_produce_troop", barracks, 1, ADD, 3});
        return await<s2c_building_produce>().has_value();
    }

    s2c_role_info info;

private:
    Link::State receive() {
        link_->poll(packets_);
        return link_->state();
    }

    SystemClock clock_;
    std::unique_ptr<TcpLink> link_;
    std::vector<std::string> packets_;
    std::size_t read_ = 0;
};

class ServerProgram : public testing::Test {
protected:
    ServerProgram() { RegisterPBFile(Files(scratch.path)); }

    const LogCapture quiet;
    ScratchFolder scratch;
    fs::path folder = scratch.path / "server";
};

}  // namespace

TEST_F(ServerProgram, AfterAKillThePlayerPlaysOn) {
    {
        const Program first(folder);
        Peer player(first);
        ASSERT_TRUE(player.trainsWarriors());
        player.send(c2s_gm_cmd{"give"});
        EXPECT_EQ(player.await<s2c_message_err>().value().errcode, ERROR_RIGHT) << "only developers command";
        const auto tick = [&] {
            player.send(c2s_heart_beat{});
            return player.await<s2c_heart_beat>().value().tick;
        };
        const auto then = tick();
        ASSERT_TRUE(eventually([&] { return tick() > then; }));
        tick();  // the step that has begun in the new second has saved
    }
    Program second(folder);
    Peer player(second);
    EXPECT_EQ(player.info.train.at(0).que.size(), 1);  // on a busy machine, some are done by now
    EXPECT_TRUE(player.trainsWarriors());

    Program rival(folder);
    EXPECT_EQ(rival.exitCode(), 1);
    EXPECT_TRUE(rival.says("another server is using it"));

    kill(second.pid, SIGTERM);
    EXPECT_EQ(player.await<s2c_account_logout>().value().reason, server::MAINTENANCE);
    EXPECT_EQ(second.exitCode(), 0);
}

TEST_F(ServerProgram, WithAFullDiskItSendsEverybodyAwayAndEndsWithAnError) {
    Program program(folder);
    Peer player(program);
    const rlimit full{4096, 4096};
    ASSERT_EQ(prlimit(program.pid, RLIMIT_FSIZE, &full, nullptr), 0);
    player.send(c2s_role_change_name{"石头村"});
    EXPECT_EQ(player.await<s2c_account_logout>().value().reason, server::MAINTENANCE);
    EXPECT_EQ(program.exitCode(), 1);
}
