/*
 * Answers HTTP beside the game: a GET is looked up below res/http, and a POST to one path adds its
 * text to the report file of the day. The constructor starts the library's daemon and then a
 * thread, whose loop gives the library its time to work. From inside that loop the library calls
 * back, once for each connection that comes or goes and for each request, which ends in answer().
 * So the reports and the list of connections are touched by one thread at a time and need no lock.
 * The destructor ends the loop before it stops the daemon.
 */
#include "server/http_side.h"

#include <fmt/chrono.h>
#include <microhttpd.h>
#include <netinet/in.h>
#include <sys/socket.h>

#include <algorithm>
#include <chrono>
#include <fstream>
#include <map>
#include <stdexcept>
#include <thread>
#include <vector>

#include "core/io/files.h"
#include "server/figures.h"

namespace server {

namespace fs = std::filesystem;

namespace {
constexpr std::uintmax_t kMostReports = 16 << 20;  // bytes a day; whoever sends more isn't worth reading
constexpr std::time_t kReportsKept = 28 * 24 * 3600;

std::string reportsOf(std::time_t day) { return fmt::format("{:%Y-%m-%d}.txt", fmt::localtime(day)); }

// Their names are in the order of their days.
void dropOldReports(const fs::path& folder) {
    // The day exactly at the limit is kept, since only smaller names go. Files whose names have
    // another length are left alone.
    const std::string oldest = reportsOf(std::time(nullptr) - kReportsKept);
    std::error_code error;
    // Collected first and removed afterwards, because it is unspecified whether a directory
    // iterator notices files that vanish while it runs.
    std::vector<fs::path> old;
    for (const auto& entry : fs::directory_iterator(folder, error))
        if (const std::string name = entry.path().filename(); name.size() == oldest.size() && name < oldest)
            old.push_back(entry.path());
    for (const fs::path& file : old) fs::remove(file, error);
}

// A report's steps end with "|", and each becomes a line. Control signs become spaces, so that they can't break a line
// or a terminal.
std::string readable(std::string text) {
    std::ranges::replace(text, '|', '\n');
    // The letters are taken as unsigned, or the bytes of Chinese text would count as negative,
    // fall below the space and be wiped out.
    std::ranges::replace_if(
        text, [](unsigned char letter) { return letter != '\n' && (letter < ' ' || letter == 0x7f); }, ' ');
    return text;
}
}  // namespace

// The library and the thread both hold its address, so it must never move. HttpSide therefore
// keeps it behind a pointer.
struct HttpSide::Running {
    using Time = std::chrono::steady_clock;

    Files files;
    MHD_Daemon* library = nullptr;
    std::map<int, Time::time_point> opened;  // when each connection came, by its socket
    std::jthread thread;

    Running(const fs::path& folder, int port, Reach reach);
    ~Running();
    void serve(const std::stop_token& stop);
    MHD_Result answer(MHD_Connection* peer, std::string_view method, const std::string& path) const;
    void keep(std::string report) const;
};

namespace {

// The text dies with this call while the library sends later, hence the copy. Destroying the
// response gives up only our own hold on it; the queued one lives until it is sent. As each reply
// closes its connection, the age of a connection is also the age of its one request.
MHD_Result reply(MHD_Connection* peer, unsigned int status, std::string text = {}, const char* type = "text/plain") {
    MHD_Response* response = MHD_create_response_from_buffer(text.size(), text.data(), MHD_RESPMEM_MUST_COPY);
    MHD_add_response_header(response, MHD_HTTP_HEADER_CONTENT_TYPE, type);
    MHD_add_response_header(response, MHD_HTTP_HEADER_CONNECTION, "close");
    const MHD_Result queued = MHD_queue_response(peer, status, response);
    MHD_destroy_response(response);
    return queued;
}

// Judged by the headers alone. A length other than exactly "0" counts as a body, and so does any
// encoding header, whatever it says.
bool hasBody(MHD_Connection* peer) {
    const auto header = [&](const char* name) { return MHD_lookup_connection_value(peer, MHD_HEADER_KIND, name); };
    const char* length = header(MHD_HTTP_HEADER_CONTENT_LENGTH);
    return header(MHD_HTTP_HEADER_CONTENT_ENCODING) || header(MHD_HTTP_HEADER_TRANSFER_ENCODING) ||
           (length && std::string_view(length) != "0");
}

}  // namespace

HttpSide::Running::Running(const fs::path& folder, int port, Reach reach) : files(folder) {
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
    address.sin_addr.s_addr = htonl(reach == Reach::ThisMachine ? INADDR_LOOPBACK : INADDR_ANY);
    const auto asked = [](void* self, MHD_Connection* peer, const char* path, const char* method, auto...) {
        return static_cast<Running*>(self)->answer(peer, method, path);
    };
    const auto cameOrWent = [](void* self, MHD_Connection* peer, void**, MHD_ConnectionNotificationCode what) {
        const int socket = MHD_get_connection_info(peer, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd;
        auto& opened = static_cast<Running*>(self)->opened;
        // A closed socket's number is soon given to another connection, so an entry left behind
        // would lend the newcomer a wrong age.
        if (what == MHD_CONNECTION_NOTIFY_STARTED)
            opened[socket] = Time::now();
        else
            opened.erase(socket);
    };
    // Without a flag for a thread of its own, the library works only while serve() calls it. The
    // port argument is 0 because the address option carries the real one. The plus turns the
    // lambda into a plain function pointer, which a variable argument list needs.
    library = MHD_start_daemon(MHD_USE_EPOLL, 0, nullptr, nullptr, asked, this, MHD_OPTION_SOCK_ADDR, &address,
                               MHD_OPTION_NOTIFY_CONNECTION, +cameOrWent, this, MHD_OPTION_CONNECTION_LIMIT,
                               mostHttpConnections, MHD_OPTION_CONNECTION_MEMORY_LIMIT, largestHttpRequest,
                               MHD_OPTION_CONNECTION_TIMEOUT, httpPatience, MHD_OPTION_END);
    if (!library) throw std::runtime_error("port " + std::to_string(port) + " is taken");
    thread = std::jthread([this](const std::stop_token& stop) { serve(stop); });
}

HttpSide::Running::~Running() {
    thread.request_stop();
    thread.join();
    MHD_stop_daemon(library);
}

// The library cuts off a peer that is silent, but waits for one that trickles.
void HttpSide::Running::serve(const std::stop_token& stop) {
    constexpr int millisecondsALook = 50;
    while (!stop.stop_requested()) {
        MHD_run_wait(library, millisecondsALook);
        // The socket belongs to the library, so it isn't closed here. With its reading side shut,
        // the library finds the end of the stream and closes it, and the callback then erases the
        // entry, though not during this loop.
        for (const auto& [socket, since] : opened)
            if (Time::now() > since + std::chrono::seconds(httpPatience)) shutdown(socket, SHUT_RD);
    }
}

MHD_Result HttpSide::Running::answer(MHD_Connection* peer, std::string_view method, const std::string& path) const {
    if (hasBody(peer)) return reply(peer, MHD_HTTP_CONTENT_TOO_LARGE);
    if (method == MHD_HTTP_METHOD_POST && path == "/api/error_report2.php") {
        // The text comes from the address, not from a body, so the limit on a request's memory
        // bounds it too.
        const char* text = MHD_lookup_connection_value(peer, MHD_GET_ARGUMENT_KIND, "text");
        keep(text ? text : "");
        return reply(peer, MHD_HTTP_OK);
    }
    const auto file = method == MHD_HTTP_METHOD_GET ? files.read("res/http" + path) : std::nullopt;
    if (!file) return reply(peer, MHD_HTTP_NOT_FOUND);
    return reply(peer, MHD_HTTP_OK, *file,
                 path.ends_with(".txt") ? "text/plain; charset=utf-8" : "application/octet-stream");
}

void HttpSide::Running::keep(std::string report) const {
    const fs::path file = files.writable() / "reports" / reportsOf(std::time(nullptr));
    std::error_code error;
    fs::create_directories(file.parent_path(), error);
    // Also fails when the file doesn't exist yet, and the size then means nothing; so the error is
    // asked first below.
    const auto size = fs::file_size(file, error);
    // Measured before writing, so the last report may still carry the file past the limit.
    if (!error && size > kMostReports) return;
    if (error) dropOldReports(file.parent_path());  // it is the day's first
    std::ofstream(file, std::ios::app) << readable(std::move(report)) << '\n';
}

HttpSide::HttpSide(const fs::path& folder, int port, Reach reach)
    : running_(std::make_unique<Running>(folder, port, reach)) {}

// Stands here because the pointer can only delete Running where its definition is known.
HttpSide::~HttpSide() = default;

// Asks the library, so that after port 0 it tells which port the system chose.
int HttpSide::port() const { return MHD_get_daemon_info(running_->library, MHD_DAEMON_INFO_BIND_PORT)->port; }

}  // namespace server
