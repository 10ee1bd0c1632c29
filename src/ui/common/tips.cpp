/*
 * Shows short notices in a stack over the current scene and turns refusals of the server into such
 * notices. showTips builds a notice and enters it in resting_, settle gives each entry its height,
 * and rest starts the time after which flyAway takes it out of the list and off the screen. The
 * scene owns the notices; resting_ only watches them, so entries whose notice is gone are cleared
 * by the next settle.
 */
#include "ui/common/tips.h"

#include <algorithm>
#include <utility>

#include "common/constants_texts.h"
#include "core/log.h"
#include "core/text.h"
#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/label.h"
#include "ui/common/depths.h"
#include "ui/common/dialogs.h"

namespace {

constexpr float firstHeight = 0.6f * designSize.height, tipHeight = 46;
constexpr std::string_view layout = "res/ui/newui/ui_tips.json";
constexpr std::string_view motion = "tip", end = "end";
constexpr double looksAround = 0.25;     // how often, in seconds
constexpr std::size_t mostDetails = 90;  // bytes of an unknown refusal that help whoever reads them out

// The plate is as wide as its words.
void write(Label& label, Widget& plate, std::string_view text) {
    constexpr float margin = 36;
    // The words get the screen's width less 144 and the plate is 72 wider than they are, so a
    // plate whose words fill their room is still 72 narrower than the screen.
    label.setRoom({.fit = designSize.width - 4 * margin});
    if (!text.empty()) label.setText(text);
    plate.setSize({label.size().width + 2 * margin, plate.size().height});
}

void pop(Node& plate, Node& label) {
    for (Node* part : {&plate, &label}) {
        part->setScale(0.7f);
        part->run(scaleTo(0.2f, 1.0f).eased(Ease::BackOut));
    }
}

}  // namespace

Tips::~Tips() {
    for (const auto& each : resting_)
        if (const auto tip = each.tip.lock()) tip->removeFromParent();
}

void Tips::showTips(int tipId, std::string_view text) {
    if (!stage_.scene()) return;
    if (const char* words = jq_tipsTest(tipId); words && text.empty()) text = words;
    // An entry whose notice is already gone doesn't count; a new one is made then.
    if (const auto same = std::ranges::find(resting_, text, &Resting::text); same != resting_.end())
        if (const auto tip = same->tip.lock()) return rest(*tip);
    const auto root = ui_.load(layout);
    const Bind bind(ui_, *root, layout);
    Widget& plate = bind("Panel_Plate");
    Label& label = bind("Label_1");
    write(label, plate, text);
    Node& tip = *root;
    tip.setAnchor({});
    // This comes before settle, which places only what is in the list. If settle finds no place
    // and removes the notice, root still keeps it alive to the end of this function.
    resting_.push_back({tip.handle(), std::string(text), plate.size().width});
    stage_.scene()->add(root, depths::tip);
    settle();
    pop(plate, label);
    rest(tip);
    // What lies beneath may change, so the heights are checked again and again. A notice that is
    // flying off is no longer in the list and may outlive this object, hence whileAlive.
    tip.every(looksAround, whileAlive(life_, [this] { settle(); }));
}

Span Tips::room() const {
    float width = 0;
    for (const Resting& each : resting_) width = std::max(width, each.width);
    return freeRoom(*stage_.scene(), {width, tipHeight}, firstHeight);
}

void Tips::rest(Node& tip) {
    tip.after(2, whileAlive(life_, [this, &tip] { flyAway(tip); }), end);
}

// The newest tip rests lowest, the others above it. What finds no place is removed at once.
void Tips::settle() {
    const Span free = room();
    std::size_t newer = resting_.size();
    std::erase_if(resting_, [&](Resting& each) {
        const auto tip = each.tip.lock();
        // Counts down from the oldest. With three notices and free room from 600 to 700 the
        // heights are 692, 646 and 600; the oldest would end at 738 and is removed.
        const float height = free.from + tipHeight * static_cast<float>(--newer);
        if (!tip || height + tipHeight > free.to) {
            if (tip) tip->removeFromParent();
            return true;
        }
        if (each.height < 0) tip->setPosition({0, height});
        // Only a changed height starts a move, so the frequent calls don't restart one that is
        // under way.
        if (std::exchange(each.height, height) != height) tip->run(moveTo(0.12f, {0, height}).eased(Ease::Out), motion);
        return false;
    });
}

void Tips::flyAway(Node& tip) {
    const bool freeSky = room().to == designSize.height;
    // Once out of the list, the notice isn't moved by settle any more, and the same text can be
    // shown anew.
    std::erase_if(resting_, [&](const Resting& each) { return each.tip.lock().get() == &tip; });
    tip.run(sequence({freeSky ? moveTo(1, {0, designSize.height + 30}) : fadeOut(0.3f), removeSelf()}), motion);
}

void Tips::showErrorTips(int errorCode, std::string_view details) {
    if (errorCode == ERROR_NO_ARMY) return dialogs_.showMBox(popupText::hint, popupText::noArmy);
    const char* known = errorTest(errorCode);
    const std::string text =
        known ? known : fmt::format("{}|{}", errorTest(ERROR_OTHER), shortened(details, mostDetails));
    devLog("The server refused: {}", known ? known : details);
    showTips(text);
}
