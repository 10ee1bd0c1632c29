#pragma once

#include <memory>

#include "core/connection.h"
#include "ui/login/notice.h"

class Game;
class ListView;
class Node;
class Widget;

// The board on the login screen that shows the server's notice.
class VynNoticeUI {
public:
    VynNoticeUI(Game& game, Node& parent);
    void Update(const NoticeContent& notice);
    void setVisible(bool visible);

private:
    Game& game_;
    std::shared_ptr<Widget> _uiMainPanel;
    ListView& _lvNotice;
    Connection backKey_;
};
