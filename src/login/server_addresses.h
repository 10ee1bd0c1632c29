#pragma once

#include <string>

class PlayerConfig;
struct Host;

// Where this game finds its servers: as the environment says, otherwise the device's settings, otherwise the defaults
// here.
std::string server_host(const Host& host);
int server_port(const Host& host);
PlayerConfig accountThere(const Host& host);  // this device's account on that server
std::string server_notice_url(const Host& host);
std::string error_report_url(const Host& host);

struct UpdateAddresses {
    std::string self_define_res_srv_url;  // the folder of the resource files
    std::string self_define_res_version_url;
    std::string self_define_srv_res_crc_url;
};
UpdateAddresses initResServerUrl(const Host& host);
UpdateAddresses developerUpdateAddresses(const Host& host);  // of the update test; the game's own unless it is set
