#include "server/http_side.h"

#include <fmt/chrono.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <future>
#include <mutex>
#include <stdexcept>

#include "core/io/files.h"
#include "server/bounded_http.h"

namespace server {

namespace fs = std::filesystem;

namespace {
constexpr std::uintmax_t kMostReports = 16 << 20;  // bytes a day; whoever sends more isn't worth reading

// A report's steps end with "|", and each becomes a line. Control signs become spaces, so that they can't break a line
// or a terminal.
std::string readable(std::string text) {
    std::ranges::replace(text, '|', '\n');
    std::ranges::replace_if(
        text, [](unsigned char letter) { return letter != '\n' && (letter < ' ' || letter == 0x7f); }, ' ');
    return text;
}
}  // namespace

struct HttpSide::Running {
    Files files;
    BoundedHttpServer server;
    std::mutex reporting;
    int port = 0;
    std::future<bool> listening;

    explicit Running(const fs::path& folder) : files(folder) {
        server.Get("/.+",
                   [this](const httplib::Request& request, httplib::Response& response) { fetch(request, response); });
        server.Post("/api/error_report2.php", [this](const httplib::Request& request, httplib::Response&) {
            keep(request.get_param_value("text"));
        });
    }
    void fetch(const httplib::Request& request, httplib::Response& response) const {
        const auto file = files.read("res/http" + request.path);
        response.status = file ? 200 : 404;
        if (file)
            response.set_content(
                *file, request.path.ends_with(".txt") ? "text/plain; charset=utf-8" : "application/octet-stream");
    }
    void keep(std::string report) {
        const std::lock_guard lock(reporting);
        const fs::path file =
            files.writable() / fmt::format("reports/{:%Y-%m-%d}.txt", fmt::localtime(std::time(nullptr)));
        std::error_code error;
        fs::create_directories(file.parent_path(), error);
        if (const auto size = fs::file_size(file, error); !error && size > kMostReports) return;
        std::ofstream(file, std::ios::app) << readable(std::move(report)) << '\n';
    }
};

HttpSide::HttpSide(const fs::path& folder, int port, Reach reach) : running_(std::make_unique<Running>(folder)) {
    httplib::Server& server = running_->server;
    const char* address = reach == Reach::ThisMachine ? "127.0.0.1" : "0.0.0.0";
    if (port == 0)
        running_->port = server.bind_to_any_port(address);
    else if (server.bind_to_port(address, port))
        running_->port = port;
    if (running_->port <= 0) throw std::runtime_error("port " + std::to_string(port) + " is taken");
    running_->listening = std::async(std::launch::async, [&server] { return server.listen_after_bind(); });
}

// The library overlooks a stop that comes before it listens.
HttpSide::~HttpSide() {
    const auto ended = [&] {
        return running_->listening.wait_for(std::chrono::milliseconds(1)) == std::future_status::ready;
    };
    while (!running_->server.is_running())
        if (ended()) return;
    running_->server.stopAtOnce();
    running_->listening.wait();
}

int HttpSide::port() const { return running_->port; }

}  // namespace server
