#pragma once

#include <memory>

#include "core/io/tcp_socket.h"
#include "net/framing.h"
#include "net/link.h"

#include <string>

// Packets over a socket. A peer that sends what is no packet, or never takes what it is sent, is cut off.
class TcpLink : public Link {
public:
    explicit TcpLink(std::unique_ptr<TcpSocket> socket, std::size_t mostBytes = maxPacketSize,
                     std::size_t mostUnsent = 4 * maxPacketSize)
        : socket_(std::move(socket)), reader_(mostBytes), mostUnsent_(mostUnsent) {}

    void send(std::string packet) override;
    void poll(std::vector<std::string>& packets) override;
    State state() const override;
    void close() override { socket_->close(); }

private:
    std::unique_ptr<TcpSocket> socket_;
    PacketReader reader_;
    std::size_t mostUnsent_;
};
