#include "server/http_side.h"

#include <fmt/chrono.h>
#include <httplib.h>

#include <algorithm>
#include <fstream>
#include <mutex>
#include <stdexcept>
#include <thread>

namespace server {

namespace fs = std::filesystem;

namespace {
constexpr std::uintmax_t kMostReports = 16 << 20;  // a day's; whoever sends more is not worth reading

// Steps end with "|". Whatever else came can't break a line or a terminal.
std::string readable(std::string text) {
    std::ranges::replace(text, '|', '\n');
    std::ranges::replace_if(
        text, [](unsigned char letter) { return letter != '\n' && (letter < ' ' || letter == 0x7f); }, ' ');
    return text;
}
}  // namespace

struct HttpSide::Running {
    Files files;
    httplib::Server server;
    std::mutex reporting;
    int port = 0;
    std::thread thread;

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

HttpSide::HttpSide(fs::path folder, int port) : running_(std::make_unique<Running>(folder)) {
    httplib::Server& server = running_->server;
    if (port == 0)
        running_->port = server.bind_to_any_port("0.0.0.0");
    else if (server.bind_to_port("0.0.0.0", port))
        running_->port = port;
    if (running_->port <= 0) throw std::runtime_error("port " + std::to_string(port) + " is taken");
    running_->thread = std::thread([&server] { server.listen_after_bind(); });
}

HttpSide::~HttpSide() {
    running_->server.stop();
    running_->thread.join();
}

int HttpSide::port() const { return running_->port; }

}  // namespace server
