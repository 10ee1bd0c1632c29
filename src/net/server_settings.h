#pragma once

#include <string>

#include "core/settings.h"

constexpr const char* usualDesktopSign = "4271";

// Of the text of a setting. None, or one that is no port: where the game server always listens.
int portOf(const std::string& text);

// What the game and its server must have alike: both ask here.
int serverPort(const auto& environment, const Settings& settings) {
    return portOf(settings.named(environment("KPNX_SERVER_PORT"), "ServerPort", ""));
}

std::string desktopSign(const auto& environment, const Settings& settings) {  // signs the logins of desktops
    return settings.named(environment("KPNX_DESKTOP_SIGN"), "DesktopSign", usualDesktopSign);
}
