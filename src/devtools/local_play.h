#pragma once

#include <unistd.h>

#include <chrono>
#include <filesystem>
#include <map>
#include <stdexcept>
#include <thread>

#include "client.h"
#include "core/io/whole_file.h"
#include "engine/tools/tour.h"
#include "engine/widget/widget.h"
#include "game_manager.h"
#include "server/game_server.h"
#include "server/http_side.h"
#include "server/store/account_json.h"

struct LocalPlayOptions {
    std::filesystem::path account;  // a prepared one, as the server keeps them: the game logs in with it
    StartFlags flags;
};

// Client and server in one process, on one clock that only `pass` moves: an hour of play takes seconds. For programs
// that are linked with both.
class LocalPlay {
public:
    explicit LocalPlay(LocalPlayOptions options = {})
        : flags_(useAccount(options)),
          server(clock, folder / "server"),
          http(folder / "server", 0),
          client(clock, Random(1),
                 {.folder = folder / "client",
                  .display = {.title = "village", .shown = false},
                  .connect = [this] { return serverIsUp ? server.connect() : makePipe().first; },
                  .environment = [this](const char* name) { return environment[name]; },
                  .flags = flags_}) {
        const std::string address = "127.0.0.1:" + std::to_string(http.port());
        environment["KPNX_SERVER_NOTICE_URL"] = address + "/gameres_ordv/hvapp/notice.txt";
        environment["KPNX_RES_SERVER_URL"] = address + "/gamedata/";
        environment["KPNX_REPORT_URL"] = address + "/api/error_report2.php";
    }

    static constexpr double frame = 1.0 / 60;

    bool serverIsUp = true;  // otherwise nobody answers

    void step(double seconds = frame) {
        clock.advance(seconds);
        server.step();
        client.step(seconds);
        waitForHttp();
    }
    void pass(double seconds) {
        for (double passed = 0; passed < seconds; passed += frame) step();
    }
    // False when it hasn't come true within that time.
    bool passUntil(const std::function<bool()>& reached, double atMost = 30) {
        for (double passed = 0; passed < atMost && !reached(); passed += frame) step();
        return reached();
    }

    // From wherever the start-up is to the first scene of the account.
    bool logIn() {
        const auto entered = [&] { return client.game->Manager && client.game->Manager->currentScene(); };
        const auto button = [&] { return shownWidget(client.stage, "Button_LoginGame"); };
        if (passUntil([&] { return entered() || button(); }) && !entered()) button()->press();
        return passUntil(entered);
    }

private:
    struct Folder {
        Folder() {
            std::string name = std::filesystem::temp_directory_path() / "village.XXXXXX";
            path = mkdtemp(name.data());
        }
        ~Folder() { std::filesystem::remove_all(path); }
        operator const std::filesystem::path&() const { return path; }
        std::filesystem::path operator/(const char* name) const { return path / name; }
        std::filesystem::path path;
    };

    StartFlags useAccount(const LocalPlayOptions& options) const {
        if (options.account.empty()) return options.flags;
        const auto text = readWholeFile(options.account);
        const auto account = text ? accountFromJson(*text) : std::nullopt;
        if (!account) throw std::runtime_error("there is no account in " + options.account.string());
        writeWholeFile(folder / "server" / "accounts" / (std::to_string(account->id) + ".json"), *text);
        StartFlags flags = options.flags;
        flags.accountFromCPP = account->account;
        return flags;
    }
    // The only thing that takes real time: an answer comes in the frame that asked.
    void waitForHttp() {
        while (client.http.busy()) {
            client.http.poll();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
    }

public:
    Folder folder;
    ManualClock clock;
    std::map<std::string, std::string> environment{{"KPNX_SERVER_HOST", "127.0.0.1"}};

private:
    StartFlags flags_;

public:
    GameServer server;
    HttpSide http;
    Client client;
};
