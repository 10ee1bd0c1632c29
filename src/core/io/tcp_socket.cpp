#include "core/io/tcp_socket.h"

#include <fcntl.h>
#include <netdb.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cerrno>
#include <cstring>
#include <thread>

// The system's look-up of a name may take seconds, and nothing can break it off: it gets a thread, which the socket
// may leave behind.
struct TcpSocket::Lookup {
    std::atomic<bool> done = false;
    int error = 0;
    addrinfo* all = nullptr;
    const addrinfo* next = nullptr;

    ~Lookup() {
        if (all) freeaddrinfo(all);
    }
    void run(const std::string& host, const std::string& port, int flags = 0) {
        addrinfo hints{};
        hints.ai_flags = flags;
        hints.ai_socktype = SOCK_STREAM;
        error = getaddrinfo(host.c_str(), port.c_str(), &hints, &all);
        next = all;
        done = true;
    }
};

namespace {
bool wouldWait(int error) { return error == EAGAIN || error == EWOULDBLOCK || error == EINTR; }

bool writable(int socket) {
    pollfd question{socket, POLLOUT, 0};
    return ::poll(&question, 1, 0) > 0;
}

// Whoever shuts his lid or leaves the network says no farewell: both ends give the line up after 90 seconds of silence.
// Sooner would end fights whose line only stalls for 40: what is lost is sent again after twice the time of the last
// try.
void setOptions(int socket) {
    constexpr int on = 1, secondsBetween = 10, milliseconds = 90'000;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);  // requests are small and shouldn't wait for more
    setsockopt(socket, SOL_SOCKET, SO_KEEPALIVE, &on, sizeof on);
    setsockopt(socket, IPPROTO_TCP, TCP_KEEPIDLE, &secondsBetween, sizeof secondsBetween);
    setsockopt(socket, IPPROTO_TCP, TCP_KEEPINTVL, &secondsBetween, sizeof secondsBetween);
    setsockopt(socket, IPPROTO_TCP, TCP_USER_TIMEOUT, &milliseconds, sizeof milliseconds);
}

int openSocket(const addrinfo& address) {
    const int made = socket(address.ai_family, address.ai_socktype | SOCK_NONBLOCK | SOCK_CLOEXEC, address.ai_protocol);
    setOptions(made);
    return made;
}
}  // namespace

TcpSocket::TcpSocket(const Clock& clock, int connected) : clock_(clock), state_(State::Open), socket_(connected) {
    setOptions(socket_);
}

void TcpSocket::connect(const std::string& host, int port, double timeLimit) {
    close();
    error_.clear();
    state_ = State::Connecting;
    deadline_ = clock_.steady() + timeLimit;
    lookup_ = std::make_shared<Lookup>();
    lookup_->run(host, std::to_string(port), AI_NUMERICHOST);  // an address in figures is known at once
    if (!lookup_->error) return;
    lookup_ = std::make_shared<Lookup>();
    std::thread([lookup = lookup_, host, port] { lookup->run(host, std::to_string(port)); }).detach();
}

void TcpSocket::close() {
    if (socket_ >= 0) ::close(socket_);
    socket_ = -1;
    state_ = State::Closed;
    lookup_ = nullptr;
    outgoing_.clear();
}

void TcpSocket::fail(std::string reason) {
    close();
    error_ = std::move(reason);
}

void TcpSocket::takeAddresses() {
    if (!lookup_->done) return;
    if (lookup_->error) return fail(gai_strerror(lookup_->error));
    tryNextAddress();
}

// A name may stand for several addresses, of which some don't answer.
void TcpSocket::tryNextAddress() {
    while (const addrinfo* address = lookup_->next) {
        lookup_->next = address->ai_next;
        if (socket_ >= 0) ::close(socket_);
        socket_ = openSocket(*address);
        if (socket_ >= 0 && (::connect(socket_, address->ai_addr, address->ai_addrlen) == 0 || errno == EINPROGRESS))
            return;
        error_ = std::strerror(errno);
    }
    fail(error_);
}

void TcpSocket::finishConnecting() {
    if (!writable(socket_)) return;
    int error = 0;
    socklen_t size = sizeof error;
    getsockopt(socket_, SOL_SOCKET, SO_ERROR, &error, &size);
    if (error) {
        error_ = std::strerror(error);
        return tryNextAddress();
    }
    state_ = State::Open;
    error_.clear();
    lookup_ = nullptr;
}

void TcpSocket::poll(std::string& received) {
    if (state_ == State::Connecting) {
        if (clock_.steady() >= deadline_) return fail("no answer within the time limit");
        if (socket_ < 0)
            takeAddresses();
        else
            finishConnecting();
    }
    if (state_ == State::Open) receive(received);
    if (state_ == State::Open) flush();
}

bool TcpSocket::send(std::string_view bytes) {
    if (state_ != State::Open) return false;
    const bool idle = outgoing_.empty();
    outgoing_ += bytes;
    if (idle) flush();
    return true;
}

// A broken line is left for the next poll to find: what the peer sent before it broke still counts.
void TcpSocket::flush() {
    std::size_t sent = 0;
    while (sent < outgoing_.size()) {
        const ssize_t taken = ::send(socket_, outgoing_.data() + sent, outgoing_.size() - sent, MSG_NOSIGNAL);
        if (taken <= 0) break;
        sent += static_cast<std::size_t>(taken);
    }
    outgoing_.erase(0, sent);
}

void TcpSocket::receive(std::string& received) {
    constexpr int kBlocksEachPoll = 64;  // a flood waits in the system's buffers, not in ours
    std::array<char, 16384> block;
    for (int i = 0; i < kBlocksEachPoll; ++i) {
        const ssize_t size = recv(socket_, block.data(), block.size(), 0);
        if (size == 0) return close();
        if (size < 0) {
            if (!wouldWait(errno)) fail(std::strerror(errno));
            return;
        }
        received.append(block.data(), static_cast<std::size_t>(size));
    }
}
