#pragma once

#include <memory>
#include <vector>

#include "ui/common/profile_page.h"
#include "ui/common/window.h"

class ListView;

// "role_ui": who I am, the settings, the news of the server.
class RolePanel : public Window {
public:
    RolePanel(Game& game, WindowHost& host);

protected:
    void opened(const std::any&) override;

private:
    struct Tab {
        Button& button;
        Widget& page;
    };
    void choose(std::size_t tab);
    void wireSettings();
    void showNews();

    std::vector<Tab> tabs_;
    ProfilePage profile_;
    CheckBox &music_, &sound_;
    ListView& news_;
};

// "gm_cmd_ui", for developers: sends one command to the server as it was typed.
class GMCmdUI : public Window {
public:
    GMCmdUI(Game& game, WindowHost& host);
};
