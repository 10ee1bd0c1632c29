#pragma once

#include <filesystem>
#include <memory>

#include "core/io/tcp_listener.h"

namespace server {

// What clients fetch and send over HTTP, answered beside the game server's steps:
//   GET /PATH                          res/http/PATH: the notice board and the files of resource updates
//   POST /api/error_report2.php?text=  what a client did before an error, kept in reports/DAY.txt, one step a line
// No request has a body, and one that brings one is refused unread.
class HttpSide {
public:
    // Port 0: any; throws when it is taken.
    HttpSide(const std::filesystem::path& folder, int port, Reach reach = Reach::ThisMachine);
    ~HttpSide();  // waits for no peer
    int port() const;

private:
    struct Running;
    std::unique_ptr<Running> running_;
};

}  // namespace server
