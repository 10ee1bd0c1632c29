/*
 * Serves HTTP requests with httplib while bounding what a connection may use. A connection waits
 * for a free slot in Workers, then process_and_close_socket runs a single request on it through a
 * BoundedStream, which counts bytes and watches the clock. The stream also watches the server's
 * stopping flag, so stopAtOnce reaches requests that are waiting for their peer.
 */
#include "server/bounded_http.h"

#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <chrono>
#include <semaphore>
#include <string_view>

#include "server/figures.h"

namespace server {
namespace {

using Time = std::chrono::steady_clock;

class BoundedStream : public httplib::Stream {
public:
    BoundedStream(socket_t socket, const std::atomic<bool>& stopping) : socket_(socket), stopping_(stopping) {}

    // The read deadline counts from the stream's creation, so a peer that trickles bytes can't
    // extend it; writing below gets a new one for each call.
    bool is_readable() const override { return !unread_.empty() || await(POLLIN, opened_); }
    bool is_writable() const override { return await(POLLOUT, Time::now()); }
    // The library reads lines byte by byte, so more bytes are fetched than it asks for.
    ssize_t read(char* bytes, std::size_t size) override {
        if (unread_.empty()) {
            if (left_ == 0 || !is_readable()) return -1;
            const ssize_t came = recv(socket_, buffer_.data(), std::min(buffer_.size(), left_), MSG_DONTWAIT);
            if (came <= 0) return came;
            // unread_ is a view into buffer_, so the buffer may be refilled only when the view is
            // empty. If 4096 bytes came and the library asks for one, 4095 wait for the next
            // calls.
            unread_ = {buffer_.data(), static_cast<std::size_t>(came)};
            left_ -= unread_.size();
        }
        const std::size_t given = unread_.copy(bytes, size);
        unread_.remove_prefix(given);
        return static_cast<ssize_t>(given);
    }
    ssize_t write(const char* bytes, std::size_t size) override {
        return is_writable() ? send(socket_, bytes, size, MSG_DONTWAIT | MSG_NOSIGNAL) : -1;
    }
    void get_remote_ip_and_port(std::string&, int&) const override {}  // no handler asks
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return socket_; }

private:
    bool await(short event, Time::time_point since) const {
        constexpr int millisecondsALook = 50;
        pollfd question{socket_, event, 0};
        // Waiting in short looks lets a raised stopping flag end it within about 50 milliseconds.
        // An error or hang-up also makes poll return more than 0; recv or send then reports it.
        while (!stopping_ && Time::now() < since + std::chrono::seconds(httpPatience))
            if (poll(&question, 1, millisecondsALook) > 0) return true;
        return false;
    }

    socket_t socket_;
    const std::atomic<bool>& stopping_;
    Time::time_point opened_ = Time::now();
    std::size_t left_ = largestHttpRequest;
    std::array<char, 4096> buffer_;
    std::string_view unread_;
};

// While all its threads are busy, further connections wait in the system's queue, where they cost us no file.
class Workers : public httplib::ThreadPool {
public:
    Workers() : ThreadPool(mostHttpConnections) {}
    void enqueue(std::function<void()> job) override {
        // Blocks the thread that hands in the connection until a running job has given its slot
        // back.
        free_.acquire();
        ThreadPool::enqueue([this, job = std::move(job)] {
            job();
            free_.release();
        });
    }

private:
    std::counting_semaphore<> free_{mostHttpConnections};
};

}  // namespace

BoundedHttpServer::BoundedHttpServer() {
    // release() because the library takes ownership of the raw pointer.
    new_task_queue = [] { return std::make_unique<Workers>().release(); };
    // By the library's own options, two servers would share a port without knowing.
    set_socket_options([](socket_t socket) {
        const int on = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    });
    // A packed body, or a list of ranges, would be blown up in memory.
    set_pre_routing_handler([](const httplib::Request& request, httplib::Response& response) {
        const bool body = request.has_header("Content-Encoding") || request.has_header("Transfer-Encoding") ||
                          request.get_header_value<std::uint64_t>("Content-Length") > 0;
        if (!body && request.ranges.size() <= 1) return HandlerResponse::Unhandled;
        response.status = 413;
        return HandlerResponse::Handled;
    });
}

void BoundedHttpServer::stopAtOnce() {
    // The flag goes up first, so that running streams give up while stop() ends the accepting.
    stopping_ = true;
    stop();
}

bool BoundedHttpServer::process_and_close_socket(socket_t socket) {
    BoundedStream stream(socket, stopping_);
    bool closed = false;
    const bool served = process_request(stream, true, closed, nullptr);
    close(socket);
    return served;
}

}  // namespace server
