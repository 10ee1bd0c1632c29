#pragma once

#include <deque>

#include "server/session.h"

namespace server {

enum LogoutReason { MAINTENANCE = 103, NOT_AUTHENTICATED = 106, FULL = 108, LOGGED_IN_ELSEWHERE = 109, DAMAGED = 111 };

void sendAway(Session& session, LogoutReason reason);  // the connection ends once this is out

// Lets in who has asked for a login, or keeps him in the queue. Each of its steps is a unit of work of its own.
class Door {
public:
    void admit(Session& session);

private:
    std::int64_t makeAccount(Session& session);  // 0 when there are too many

    std::deque<double> madeAt_;  // the new accounts of the last minute
};

}  // namespace server
