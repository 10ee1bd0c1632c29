/*
 * Frames packets onto a socket and cuts the incoming bytes back into packets, closing the socket
 * when too much stays unsent or the reader breaks.
 */
#include "net/tcp_link.h"

#include "core/log.h"

void TcpLink::send(std::string packet) {
    socket_->send(framed(packet));
    if (socket_->unsent() <= mostUnsent_) return;
    devLog("a peer that reads nothing is cut off");
    socket_->close();
}

void TcpLink::poll(std::vector<std::string>& packets) {
    socket_->poll(reader_.incoming());
    while (auto packet = reader_.next()) packets.push_back(std::move(*packet));
    // Whole packets read before the break have been handed on already.
    if (!reader_.broken()) return;
    devLog("a peer that sends no packets is cut off");
    socket_->close();
}

Link::State TcpLink::state() const {
    switch (socket_->state()) {
        case TcpSocket::State::Connecting: return State::Connecting;
        case TcpSocket::State::Open: return State::Open;
        default: return State::Closed;
    }
}
