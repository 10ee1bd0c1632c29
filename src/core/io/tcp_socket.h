#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "core/clock.h"

// A connection that never keeps a frame waiting: it is looked up, made, written and read by poll(). It carries plain
// bytes; where a packet begins and ends is for others to know.
class TcpSocket {
public:
    enum class State { Closed, Connecting, Open };

    explicit TcpSocket(const Clock& clock) : clock_(clock) {}
    // Takes over a connection that a listener has accepted.
    TcpSocket(const Clock& clock, int connected);
    ~TcpSocket() { close(); }
    TcpSocket(const TcpSocket&) = delete;
    TcpSocket& operator=(const TcpSocket&) = delete;

    void connect(const std::string& host, int port, double timeLimit = 10);
    void poll(std::string& received);   // appends what came, also the last bytes of a peer that has hung up
    bool send(std::string_view bytes);  // what the line doesn't take now goes with later polls; false: not connected
    void close();

    std::size_t unsent() const { return outgoing_.size(); }
    State state() const { return state_; }
    const std::string& error() const { return error_; }  // why it is closed; empty when the peer hung up

private:
    struct Lookup;

    void fail(std::string reason);
    void takeAddresses();
    void tryNextAddress();
    void finishConnecting();
    void flush();
    void receive(std::string& received);

    const Clock& clock_;
    State state_ = State::Closed;
    std::string error_;
    std::shared_ptr<Lookup> lookup_;
    int socket_ = -1;
    double deadline_ = 0;
    std::string outgoing_;
};
