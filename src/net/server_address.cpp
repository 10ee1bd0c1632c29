/*
 * Leading digits give the port; outside 1 to 65535, it is 8010.
 */
#include "net/server_address.h"

#include <cstdlib>

int portOf(const std::string& text) {
    const int port = std::atoi(text.c_str());
    return port > 0 && port < 65536 ? port : 8010;
}
