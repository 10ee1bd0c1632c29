#pragma once

#include <string>

#include "core/settings.h"

constexpr const char* usualDesktopSign = "4271";

// The port that a setting's text names. For an empty text, or one that is no port, the game server's usual port.
int portOf(const std::string& text);

// Settings that the game and its server must read alike: both ask here.
int serverPort(const auto& environment, const Settings& settings) {
    return portOf(settings.named(environment("KPNX_SERVER_PORT"), "ServerPort", ""));
}

std::string desktopSign(const auto& environment, const Settings& settings) {  // signs the logins of desktops
    return settings.named(environment("KPNX_DESKTOP_SIGN"), "DesktopSign", usualDesktopSign);
}
