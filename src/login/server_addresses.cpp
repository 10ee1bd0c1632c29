#include "login/server_addresses.h"

#include <fmt/format.h>

#include "common/user_config.h"
#include "host.h"
#include "net/server_settings.h"

namespace {

constexpr const char* kHttpPort = ":8100/";

std::string named(const Host& host, const char* variable, const char* setting, const std::string& otherwise) {
    return host.settings.named(host.environment(variable), setting, otherwise);
}

UpdateAddresses addressesIn(std::string folder) {
    if (!folder.ends_with('/')) folder += '/';
    return {folder, folder + "version", folder + "srv_res_crc"};
}

}  // namespace

std::string server_host(const Host& host) { return named(host, "KPNX_SERVER_HOST", "ServerHost", "127.0.0.1"); }

int server_port(const Host& host) { return serverPort(host.environment, host.settings); }

PlayerConfig accountThere(const Host& host) {
    const std::string name = server_host(host);
    const bool isOwn = name == "127.0.0.1" || name == "localhost";
    return PlayerConfig(host.settings, isOwn ? "" : fmt::format("{}-{}", name, server_port(host)));
}

// An address that is set to nothing switches the notice board off.
std::string server_notice_url(const Host& host) {
    const std::string usual = server_host(host) + kHttpPort + "gameres_ordv/hvapp/notice.txt";
    return host.environment("KPNX_SERVER_NOTICE_URL").value_or(host.settings.getString("ServerNoticeUrl", usual));
}

std::string error_report_url(const Host& host) {
    return named(host, "KPNX_REPORT_URL", "ReportUrl", server_host(host) + kHttpPort + "api/error_report2.php");
}

UpdateAddresses initResServerUrl(const Host& host) {
    return addressesIn(
        named(host, "KPNX_RES_SERVER_URL", "res_server_url", server_host(host) + kHttpPort + "gamedata/"));
}

UpdateAddresses developerUpdateAddresses(const Host& host) {
    return addressesIn(
        named(host, "KPNX_TEST_RES_SERVER_URL", "test_res_server_url", initResServerUrl(host).self_define_res_srv_url));
}
