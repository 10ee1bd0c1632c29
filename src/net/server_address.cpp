#include "net/server_address.h"

#include <cstdlib>

ServerAddress serverAddress() {
    ServerAddress address;
    if (const char* host = std::getenv("KPNX_SERVER_HOST")) address.server_host = host;
    if (const char* port = std::getenv("KPNX_SERVER_PORT")) address.server_port = std::atoi(port);
    if (const char* notice = std::getenv("KPNX_SERVER_NOTICE_URL")) address.server_notice_url = notice;
    return address;
}
