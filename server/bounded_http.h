#pragma once

#include <httplib.h>

#include <atomic>

namespace server {

// The library's server reads lines of any length, waits as long as a peer trickles, and accepts connections without
// end. This one serves one request a connection, within limits of bytes and time, and only so many connections at once.
class BoundedHttpServer : public httplib::Server {
public:
    BoundedHttpServer();
    void stopAtOnce();  // also in the middle of a request

private:
    bool process_and_close_socket(socket_t socket) override;

    std::atomic<bool> stopping_ = false;
};

}  // namespace server
