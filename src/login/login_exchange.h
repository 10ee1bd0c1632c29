#pragma once

#include <string>

#include "core/connection.h"

class Game;
struct s2c_account_connect;
struct s2c_account_login;
struct s2c_heart_beat;

constexpr int unknownLogoutReason = 9999;

// From the loading screen to the account: design data, connection, "account_connect", "account_login". The server sends
// the account itself unasked.
class LoginExchange {
public:
    explicit LoginExchange(Game& game);

    void initGame();
    void logoutReq();
    std::string getLocalAccount() const;
    int g_LogoutReason = unknownLogoutReason;  // why the server has sent the player away

private:
    void InitNetMgr();
    void accountConnectReq();
    void accountConnectResponse(const s2c_account_connect& reply);
    bool keepAccount(const std::string& name);
    void loginResponse(const s2c_account_login& reply);
    void recv_heart_beat(const s2c_heart_beat& beat);
    void connectionEnded();

    Game& game_;
    std::string account_;  // the name that this login has asked with
    Connections listening_;
};
