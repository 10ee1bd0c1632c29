#include "core/io/tcp_listener.h"

#include <netinet/in.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

namespace {

// A listening socket; below 0 when `errno` says why there is none.
int listenAt(in_addr_t place, int port) {
    const int made = socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    const int on = 1;
    setsockopt(made, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
    address.sin_addr.s_addr = htonl(place);
    if (bind(made, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 && listen(made, SOMAXCONN) == 0)
        return made;
    const int error = errno;
    close(made);
    errno = error;
    return -1;
}

}  // namespace

Reach reachOf(int port) {
    const int other = listenAt(INADDR_LOOPBACK + 1, port);  // taken only by who listens at all addresses
    if (other < 0) return Reach::Everywhere;
    close(other);
    return Reach::ThisMachine;
}

TcpListener::TcpListener(int port, Reach reach)
    : socket_(listenAt(reach == Reach::ThisMachine ? INADDR_LOOPBACK : INADDR_ANY, port)) {
    if (socket_ < 0) throw std::system_error(errno, std::generic_category(), "port " + std::to_string(port));
}

TcpListener::~TcpListener() { close(socket_); }

std::unique_ptr<TcpSocket> TcpListener::accept(const Clock& clock) {
    const int line = accept4(socket_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    return line < 0 ? nullptr : std::make_unique<TcpSocket>(clock, line);
}

int TcpListener::port() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}
