#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "platform/analytics.h"

class HelloHV;

// What only the machine can show or tell. A phone's layer overrides it; these defaults are for the desktop, where most
// calls do nothing. No call waits for the player.
class Native {
public:
    virtual ~Native() = default;
    virtual void showMsgBox(std::string_view title, std::string_view text);
    virtual void showMsg(std::string_view text);  // a short toast
    virtual void raise(std::string_view) {}       // an event for the host: "RQ_EXIT" before the game ends
    virtual void setAppIcon(std::string_view) {}
    virtual std::optional<int> getAPKVersionNumber() { return {}; }
    std::optional<std::string> getAppMetaData(std::string_view name);

    virtual HelloHV* channel() { return nullptr; }  // null on the desktop: the game logs in by itself
    virtual Analytics& analytics() { return analytics_; }

protected:
    virtual std::optional<std::string> metaData(std::string_view) { return {}; }

private:
    Analytics analytics_;
};
