#pragma once

#include <cstdint>
#include <filesystem>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "core/connection.h"
#include "core/lifetime.h"

struct HttpRequest {
    std::string url;  // http unless it names its scheme
    std::string method = "GET";
    std::string body;
    double connectTimeout = 5;          // seconds
    double timeout = 30;                // seconds for all of it
    std::uint64_t mostBytes = 4 << 20;  // a longer answer is a failure
    std::filesystem::path saveTo;       // a download: the bytes go there as they come, and `body` stays empty
    std::function<void(std::uint64_t received)> progress;
};

struct HttpReply {
    int status = 0;  // 0: no answer at all, see `error`
    std::string body;
    std::string error;
    bool ok() const { return error.empty() && status >= 200 && status < 300; }
};

// Talks HTTP beside the frames: nothing here waits. poll() moves everything on and delivers answers.
class HttpClient {
public:
    using Done = std::function<void(const HttpReply&)>;

    HttpClient();
    ~HttpClient();

    // When the Connection ends, the transfer is broken off and `done` isn't called.
    [[nodiscard]] Connection fetch(HttpRequest request, Done done);
    // Sends a request whose answer nobody needs, such as a report.
    void send(HttpRequest request);
    void poll();
    bool busy() const { return !transfers_.empty(); }

private:
    struct Transfer;
    struct Waiting;

    void start(HttpRequest request, std::shared_ptr<Waiting> waiting, bool awaited);
    void dropAbandoned();
    void reportProgress();
    std::vector<std::unique_ptr<Transfer>> takeFinished();

    std::unique_ptr<void, void (*)(void*)> multi_;
    std::vector<std::unique_ptr<Transfer>> transfers_;
    Lifetime life_;
};

// A value for the query of an address.
std::string urlEscape(std::string_view value);
