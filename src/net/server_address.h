#pragma once

#include <string>

// Where the servers are. KPNX_SERVER_HOST, KPNX_SERVER_PORT and KPNX_SERVER_NOTICE_URL in the environment name others
// than the local ones.
struct ServerAddress {
    std::string server_host = "127.0.0.1";
    int server_port = 8010;
    std::string server_notice_url = "127.0.0.1:8100/gameres_ordv/hvapp/notice.txt";  // without its scheme
};
ServerAddress serverAddress();
