#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "common/text_ids.h"
#include "core/lifetime.h"
#include "ui/common/busy_overlay.h"
#include "ui/common/depths.h"
#include "ui/common/dialog_text.h"

class Node;
class Stage;
class Ui;
class Widget;

// A question with a confirm and a cancel button:
//     showPopup({popupText::hint, popupText::leaveClan}, [=] { ... });
struct Question {
    DialogText title, text;
    std::string confirm{}, cancel{};  // captions; empty: as laid out
    bool oneButton = false;           // whatever closes it confirms
    int depth = depths::dialog;
    std::string picture{};  // of what it speaks of; empty: the one of its text, or the adviser
};

// An offer of something for gems. Without a `price`, it costs as many gems as `amount` of that resource does, or
// `amount` gems for any other kind.
struct Offer {
    std::string title, text;
    int kind = 0;  // RESOURCE_TYPE
    int amount = 0;
    std::optional<int> price;
    std::string caption;  // on the button in place of a price: "免费"
    std::string picture;  // of what it speaks of; a missing resource has its own
    int depth = depths::dialog;
    Node* parent = nullptr;  // none: the running scene
};
int priceOf(const Offer& offer);

// The dialogs above all windows. There is at most one of each kind; a new one takes the place of the old, whose answer
// never comes. An answer is called after its dialog has gone, so it may open the next of the same kind. Callbacks that
// use a window belong to it: showPopup(question, whileAlive(window, ...)).
class Dialogs {
public:
    Dialogs(Stage& stage, Ui& ui) : busy(stage, ui), stage_(stage), ui_(ui) {}
    ~Dialogs();

    void showMBox(DialogText title, DialogText text, std::string_view picture = {});
    void showPopup(const Question& question, std::function<void()> confirmed = {}, std::function<void()> declined = {});
    // A popup of a kind of its own: an open question stays below it.
    void showExitQuestion(const Question& question, std::function<void()> confirmed);
    void showShoppingDialogue(const Offer& offer, std::function<void()> confirmed);
    void endShoppingPopup();
    void endPopup() { close(&Dialogs::popup_); }  // its answer never comes

    // A last word that can only be confirmed. It replaces nothing, may stand several times, and outlives its scene.
    void showNotice(std::string text, std::function<void()> confirmed);
    void jq_logout(std::function<void()> restart) { showNotice("客户端出现异常，请重新登录", std::move(restart)); }

    // Waits for the server, while `held` and all below it take no touches.
    void showProgress(Node& held) { busy.show(held); }
    void dismisProgress() { busy.end(); }
    BusyOverlay busy;

    // The open dialogs, as long as they are open.
    std::shared_ptr<Widget> mBoxPanel() const { return box_.lock(); }
    std::shared_ptr<Widget> popupPanel() const { return popup_.lock(); }
    std::shared_ptr<Widget> shoppingPanel() const { return shopping_.lock(); }
    bool anyOpen() const { return !box_.expired() || !popup_.expired() || !exit_.expired() || !shopping_.expired(); }

private:
    using Open = std::weak_ptr<Widget>;  // the scene holds them, and takes them along when it goes

    void ask(Open Dialogs::* kind, const Question& question, std::function<void()> confirmed,
             std::function<void()> declined);
    void present(const std::shared_ptr<Widget>& dialog, int depth, Node* parent = nullptr);
    std::function<void()> closing(Open Dialogs::* kind, std::function<void()> then = {});
    void close(Open Dialogs::* kind);

    Stage& stage_;
    Ui& ui_;
    Open box_, popup_, exit_, shopping_;
    std::vector<Open> notices_;
    Lifetime life_;
};
