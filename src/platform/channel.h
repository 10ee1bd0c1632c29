#pragma once

#include <functional>
#include <string>
#include <utility>

// The login of the shop that a phone's game came from. It calls back on the main thread.
class HelloHV {
public:
    virtual ~HelloHV() = default;
    virtual void loginCallback(const std::string& purpose) = 0;
    virtual void logoutCallback(const std::string& purpose) = 0;
    virtual void exitCallback(const std::string& purpose) = 0;
    virtual void sendRoleReport(const std::string& json) = 0;

    using Answer = std::function<void(const std::string& data)>;
    struct Delegates {
        Answer callbackLoginSuccess, callbackLoginFail, callbackLogout;
        Answer callbackGameExit;      // the player left through the channel's own dialog
        Answer callbackExitNoDialog;  // the channel has no dialog, so the game asks with its own
    };
    void setDelegates(Delegates delegates) { delegates_ = std::move(delegates); }

protected:
    Delegates delegates_;
};
