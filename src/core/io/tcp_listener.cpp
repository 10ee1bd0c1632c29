#include "core/io/tcp_listener.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <sys/socket.h>
#include <unistd.h>

#include <cerrno>
#include <system_error>

TcpListener::TcpListener(int port, Reach reach)
    : socket_(::socket(AF_INET, SOCK_STREAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0)) {
    const int on = 1;
    setsockopt(socket_, SOL_SOCKET, SO_REUSEADDR, &on, sizeof on);
    sockaddr_in address{.sin_family = AF_INET, .sin_port = htons(static_cast<std::uint16_t>(port))};
    address.sin_addr.s_addr = htonl(reach == Reach::ThisMachine ? INADDR_LOOPBACK : INADDR_ANY);
    if (bind(socket_, reinterpret_cast<sockaddr*>(&address), sizeof address) == 0 && listen(socket_, SOMAXCONN) == 0)
        return;
    const int error = errno;
    close(socket_);
    throw std::system_error(error, std::generic_category(), "port " + std::to_string(port));
}

TcpListener::~TcpListener() { close(socket_); }

std::unique_ptr<TcpSocket> TcpListener::accept(const Clock& clock) {
    const int line = accept4(socket_, nullptr, nullptr, SOCK_NONBLOCK | SOCK_CLOEXEC);
    if (line < 0) return nullptr;
    const int on = 1;
    setsockopt(line, IPPROTO_TCP, TCP_NODELAY, &on, sizeof on);
    return std::make_unique<TcpSocket>(clock, line);
}

int TcpListener::port() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}
