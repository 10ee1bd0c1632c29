#pragma once

#include <memory>

#include "core/io/tcp_socket.h"

enum class Reach { ThisMachine, Everywhere };  // from where a port can be reached

// For a port on which another program of this machine listens already.
Reach reachOf(int port);

// Waits for connections on a port; 0 lets the system choose one.
class TcpListener {
public:
    explicit TcpListener(int port, Reach reach = Reach::ThisMachine);  // throws when the port is taken
    ~TcpListener();
    TcpListener(const TcpListener&) = delete;
    TcpListener& operator=(const TcpListener&) = delete;

    std::unique_ptr<TcpSocket> accept(const Clock& clock);  // null when nobody waits
    int port() const;

private:
    int socket_;
};
