#pragma once

#include <functional>
#include <string>

class Game;
class Player;

enum class RoleReport { enterServer = 1, levelUp, createRole };

// The JSON text that channels expect. An empty text, or no role id, stands for "not known yet".
struct RoleRecord {
    long long roleId = 0;
    std::string roleName;
    int roleLevel = 1;
    int zoneId = 1;
    std::string zoneName;
    int balance = 0;
    int vip = 0;
    std::string partyName;
};
std::string roleJson(RoleReport kind, const RoleRecord& role, const std::string& channelUser);

// Logging in to the channel, out of it, and leaving the game. On the desktop, which has no channel, the same calls do.
class PlatformData {
public:
    explicit PlatformData(Game& game);
    ~PlatformData();

    struct Channel {
        std::string userId, token, channelId;
    } ChannelData;  // empty until a login succeeds
    void SetChannelData(const std::string& text);

    void RequestLogin();     // the login button: then the game is entered
    void RequestLogout();    // the logout button
    void RequestExitGame();  // the Back key where there is nothing to go back to

    void ConfirmLogout();
    void ConfirmExitGame();
    void SetRoleReport(RoleReport kind, const Player& player);

private:
    Game& game_;
};
