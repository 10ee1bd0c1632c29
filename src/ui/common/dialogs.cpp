/*
 * Builds dialogs from two layouts, fills in words, picture and price, and adds them to the scene
 * or above it. Each replaceable kind has one weak pointer: the old dialog is dropped, the new root
 * stored, and only then are its handlers made, because they remember the stored root to know which
 * dialog they belong to. Buttons and the Back key run these handlers, which close the dialog first
 * and then call the answer. Notices stand apart: they have no such slot and close themselves.
 */
#include "ui/common/dialogs.h"

#include "common/game_types.h"
#include "common/gem_price.h"
#include "engine/layout/bind.h"
#include "engine/node/stage.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "ui/common/icons.h"
#include "ui/common/window_effects.h"

namespace {

constexpr std::string_view questionFile = "res/ui/newui/sys_2ndconfirm.json",
                           boxFile = "res/ui/newui/sys_accomplish.json";
constexpr std::string_view frame = "Panel_Frame";

// Removes a dialog without its closing animation, because a new one takes its place.
void drop(const std::weak_ptr<Widget>& dialog) {
    if (const auto open = dialog.lock()) open->removeFromParent();
}

// Without the frame there is nothing to animate, so the dialog goes at once.
void takeAway(Widget& dialog) {
    if (Node* inner = dialog.find(frame))
        popAway(dialog, *inner);
    else
        dialog.removeFromParent();
}

// A loaded dialog and its widgets.
struct Loaded {
    Loaded(Ui& ui, std::string_view file) : root(ui.load(file)), bind(ui, *root, file) {}
    Widget& operator[](std::string_view name) const { return bind(name); }
    Label& label(std::string_view name) const { return bind(name); }

    // Must be declared before `bind`, which is built from it: members are initialized in the order
    // of their declaration.
    std::shared_ptr<Widget> root;
    Bind bind;
};

void raise(Node& node, float distance) { node.setPosition(node.position() + Vec2{0, distance}); }

// The dialog grows with a long text.
void makeRoom(const Loaded& dialog) {
    Widget &inner = dialog[frame], &words = dialog["Panel_Words"];
    // If the text is 180 high and its panel 120, 60 is lacking: the frame grows by 60, the words
    // rise by 30 to stay in the middle, and the title and the close button rise by 60 to stay at
    // the top.
    const float lacking = dialog["Label_PromptText"].size().height - words.size().height;
    if (lacking <= 0) return;
    inner.setSize({inner.size().width, inner.size().height + lacking});
    raise(words, lacking / 2);
    for (const auto* atTheTop : {"Panel_Title", "Panel_close"})
        if (Node* part = dialog.root->find(atTheTop)) raise(*part, lacking);
}

void writeWords(const Loaded& dialog, const DialogText& title, const DialogText& text, std::string_view picture) {
    title.writeTo(dialog.label("Label_TitleWord"));
    text.writeTo(dialog.label("Label_PromptText"));
    // The title's plate follows its label, which writeTo has just hidden if the title is None.
    dialog["Panel_Title"].setVisible(dialog["Label_TitleWord"].visible());
    // The caller's picture comes first, then the one that belongs to the text; if both are empty,
    // the layout's own stays.
    if (picture.empty()) picture = text.picture();
    if (!picture.empty()) dialog.bind.image("Image_Kind").setPicture(picture);
    // Comes last because it measures the label with the new text in it.
    makeRoom(dialog);
}

// The box with its one button and nothing to buy.
Loaded plainBox(Ui& ui) {
    Loaded box(ui, boxFile);
    for (const auto* name : {"Button_Close", "Panel_close", "AtlasLabel_CostNumber", "Image_CostLogo"})
        box[name].setVisible(false);
    box.label("Label_btnword").setText("确定");
    return box;
}

void showPrice(const Loaded& box, const Offer& offer) {
    box["Label_btnword"].setVisible(false);
    box["Image_CostLogo"].setVisible(offer.caption.empty());
    Label& price = box.label("AtlasLabel_CostNumber");
    if (offer.caption.empty())
        price.setNumber(priceOf(offer));
    else
        price.setText(offer.caption);
}

// Makes a handler for the Back key, which then reaches nothing below the dialog.
std::function<bool()> takingTheKey(std::function<void()> act) {
    return [act = std::move(act)] {
        act();
        return true;
    };
}

}  // namespace

int priceOf(const Offer& offer) {
    // A set price wins even if it is 0, since only its presence is tested.
    if (offer.price) return *offer.price;
    switch (offer.kind) {
        case GOLD:
        case WATER: return x_gem_exchange_resource(PriceKind::GoldOrWater, offer.amount);
        case OIL: return x_gem_exchange_resource(PriceKind::Oil, offer.amount);
        default: return offer.amount;
    }
}

Dialogs::~Dialogs() {
    // The scene or the stage owns the dialogs, so they would stay on the screen without this. No
    // answer is called.
    for (const Open& dialog : {box_, popup_, exit_, shopping_}) drop(dialog);
    for (const Open& notice : notices_) drop(notice);
}

void Dialogs::showMBox(DialogText title, DialogText text, std::string_view picture) {
    drop(box_);
    const Loaded box = plainBox(ui_);
    writeWords(box, title, text, picture);
    // Has to be set before closing() is called, which copies it into the handler.
    box_ = box.root;
    const auto confirm = box["Button_Confirm"].onTap = closing(&Dialogs::box_);
    // The dialog keeps the registration, so the key is taken no longer than the dialog lives.
    box.root->keep(stage_.onBack(takingTheKey(confirm)));
    present(box.root, depths::dialog);
}

void Dialogs::showPopup(const Question& question, std::function<void()> confirmed, std::function<void()> declined) {
    ask(&Dialogs::popup_, question, std::move(confirmed), std::move(declined));
}

void Dialogs::showExitQuestion(const Question& question, std::function<void()> confirmed) {
    ask(&Dialogs::exit_, question, std::move(confirmed), {});
}

void Dialogs::ask(Open Dialogs::* kind, const Question& question, std::function<void()> confirmed,
                  std::function<void()> declined) {
    drop(this->*kind);
    const Loaded popup(ui_, questionFile);
    writeWords(popup, question.title, question.text, question.picture);
    if (!question.confirm.empty()) popup.label("Label_btnword").setText(question.confirm);
    if (!question.cancel.empty()) popup.label("Label_BtnWord").setText(question.cancel);
    this->*kind = popup.root;

    const auto yes = closing(kind, std::move(confirmed));
    // With one button, `declined` is never called: the button, a tap on the root and the Back key
    // all confirm.
    const auto no = question.oneButton ? yes : closing(kind, std::move(declined));
    popup["Button_Confirm"].onTap = yes;
    popup["Button_Cancel"].onTap = no;
    if (question.oneButton) popup["Button_Cancel"].removeFromParent();
    popup.root->onTap = no;
    popup.root->keep(stage_.onBack(takingTheKey(no)));
    present(popup.root, question.depth);
}

void Dialogs::showShoppingDialogue(const Offer& offer, std::function<void()> confirmed) {
    drop(shopping_);
    const Loaded box(ui_, boxFile);
    // With a set price, the kind has no say in the picture and 0 is looked up instead. An offer's
    // text is plain words without a picture, so an empty result leaves the one of the layout.
    writeWords(box, offer.title, offer.text,
               offer.picture.empty() ? getResourceIcon(offer.price ? 0 : offer.kind) : offer.picture);
    showPrice(box, offer);
    shopping_ = box.root;

    box["Button_Confirm"].onTap = closing(&Dialogs::shopping_, std::move(confirmed));
    const auto leave = closing(&Dialogs::shopping_);
    // These ways out and the Back key close the offer without an answer.
    for (Widget* way : {&box["Button_Close"], &box["Panel_close"], box.root.get()}) way->onTap = leave;
    box.root->keep(stage_.onBack(takingTheKey(leave)));
    present(box.root, offer.depth, offer.parent);
}

void Dialogs::endShoppingPopup() { close(&Dialogs::shopping_); }

void Dialogs::showNotice(std::string text, std::function<void()> confirmed) {
    const Loaded box = plainBox(ui_);
    writeWords(box, DialogText::None, std::move(text), {});
    // The box owns the button and so this handler; a shared pointer to the box in here would keep
    // it alive forever.
    box["Button_Confirm"].onTap = [box = std::weak_ptr(box.root), confirmed = std::move(confirmed)] {
        // Copied first, because removing the box may destroy this handler together with what it
        // captured.
        const auto then = confirmed;
        if (const auto open = box.lock()) open->removeFromParent();
        if (then) then();
    };
    notices_.push_back(box.root);
    present(box.root, depths::notice);
}

void Dialogs::present(const std::shared_ptr<Widget>& dialog, int depth, Node* parent) {
    const bool ofScene = stage_.scene() && depth < depths::notice;
    // A given parent comes first. Otherwise depth decides: 9999 goes onto the running scene, while
    // 110000, or anything when no scene runs, goes to the top of the stage.
    Node& ground = parent ? *parent : ofScene ? *stage_.scene() : stage_.top();
    ground.add(dialog, depth);
    if (Node* inner = dialog->find(frame)) popUp(*dialog, *inner);
}

// A handler that closes the dialog that is open now, and calls `then`. It does nothing once that dialog is gone.
std::function<void()> Dialogs::closing(Open Dialogs::* kind, std::function<void()> then) {
    // `own` is the dialog stored at this moment. If another has taken its place or it is already
    // closing, the pointers differ and the handler does nothing.
    return whileAlive(life_, [this, kind, then = std::move(then), own = this->*kind] {
        const auto open = (this->*kind).lock();
        if (!open || open != own.lock()) return;
        // Copied because closing may destroy this handler before the answer is called.
        const auto next = then;
        close(kind);
        if (next) next();
    });
}

void Dialogs::close(Open Dialogs::* kind) {
    // The slot is emptied before the animation starts, so the dialog counts as closed at once and
    // a second tap has no effect.
    if (const auto open = std::exchange(this->*kind, {}).lock()) takeAway(*open);
}
