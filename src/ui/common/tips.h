#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/text_ids.h"
#include "core/lifetime.h"
#include "ui/common/ticker.h"

class Dialogs;
class Node;
class Stage;
class Ui;

// Passing words above all windows: notices that rise and fly off, and the band of broadcasts. A notice that still rests
// isn't shown a second time, but stays longer.
class Tips {
public:
    Tips(Stage& stage, Ui& ui, Dialogs& dialogs) : ticker(ui), stage_(stage), ui_(ui), dialogs_(dialogs) {}
    ~Tips();

    void showTips(int tipId, std::string_view text = {});  // a text of its own wins over jq_tipsTest
    void showTips(std::string_view text) { showTips(tipText::ownWords, text); }
    void showErrorTips(int errorCode, std::string_view details = {});
    void resetAllTips() { resting_.clear(); }  // with every change of scenes
    void leaveFree(Node& node);                // no tip covers it while it is shown

    Ticker ticker;

private:
    struct Resting {
        std::weak_ptr<Node> tip;
        std::string text;
        float height;  // where it is, or is on its way to
    };
    struct Room {
        float bottom, top;
    };
    Room room();
    void rest(Node& tip);
    void pushUp(float distance, float top);
    void flyAway(Node& tip);

    Stage& stage_;
    Ui& ui_;
    Dialogs& dialogs_;
    std::vector<Resting> resting_;  // oldest first
    std::vector<std::weak_ptr<Node>> free_;
    Lifetime life_;
};
