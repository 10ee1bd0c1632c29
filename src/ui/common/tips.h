#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "common/text_ids.h"
#include "core/lifetime.h"
#include "ui/common/free_room.h"
#include "ui/common/ticker.h"

class Dialogs;
class Node;
class Stage;
class Ui;

// Passing words above all windows: notices that rise and fly off, and the band of broadcasts. A notice rests above the
// middle of the screen, or as near to it as it covers no words, pictures or buttons. One that still rests isn't shown a
// second time, but stays longer.
class Tips {
public:
    Tips(Stage& stage, Ui& ui, Dialogs& dialogs) : ticker(ui), stage_(stage), ui_(ui), dialogs_(dialogs) {}
    ~Tips();

    void showTips(int tipId, std::string_view text = {});  // a text of its own wins over jq_tipsTest
    void showTips(std::string_view text) { showTips(tipText::ownWords, text); }
    void showErrorTips(int errorCode, std::string_view details = {});
    void resetAllTips() { resting_.clear(); }  // with every change of scenes

    Ticker ticker;

private:
    struct Resting {
        std::weak_ptr<Node> tip;
        std::string text;
        float width;
        float height = -1;  // where it is, or is on its way to
    };
    Span room() const;
    void rest(Node& tip);
    void settle();
    void flyAway(Node& tip);

    Stage& stage_;
    Ui& ui_;
    Dialogs& dialogs_;
    std::vector<Resting> resting_;  // oldest first
    Lifetime life_;
};
