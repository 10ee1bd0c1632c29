#include "ui/common/tips.h"

#include <algorithm>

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

constexpr float firstHeight = 0.6f * designSize.height;
constexpr std::string_view motion = "tip", end = "end";
constexpr std::size_t mostDetails = 90;  // bytes of an unknown refusal that help whoever reads them out

// The plate is as wide as its words.
void write(Label& label, Widget& plate, std::string_view text) {
    constexpr float margin = 36;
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
    if (const auto same = std::ranges::find(resting_, text, &Resting::text); same != resting_.end())
        if (const auto tip = same->tip.lock()) return rest(*tip);
    constexpr std::string_view file = "res/ui/newui/ui_tips.json";
    const auto root = ui_.load(file);
    const Bind bind(ui_, *root, file);
    Label& label = bind("Label_1");
    Widget& plate = bind("Panel_Plate");
    write(label, plate, text);
    Node& tip = *root;
    const Room free = room();
    pushUp(tip.size().height, free.top);
    tip.setAnchor({});
    tip.setPosition({0, free.bottom});
    resting_.push_back({tip.handle(), std::string(text), free.bottom});
    stage_.scene()->add(root, depths::tip);
    pop(plate, label);
    rest(tip);
}

void Tips::leaveFree(Node& node) {
    std::erase_if(free_, [](const auto& each) { return each.expired(); });
    free_.push_back(node.handle());
    std::vector<std::shared_ptr<Node>> covering;
    for (const Resting& each : resting_)
        if (auto tip = each.tip.lock(); tip && tip->worldBox().overlaps(node.worldBox())) covering.push_back(tip);
    for (const auto& tip : covering) flyAway(*tip);
}

Tips::Room Tips::room() {
    Room room{firstHeight, designSize.height};
    for (const auto& handle : free_) {
        const auto node = handle.lock();
        if (!node || !node->shownOnStage()) continue;
        const Rect box = node->worldBox();
        if (box.origin.y > room.bottom)
            room.top = std::min(room.top, box.origin.y);
        else
            room.bottom = std::max(room.bottom, box.origin.y + box.size.height);
    }
    return room;
}

void Tips::rest(Node& tip) {
    tip.after(2, whileAlive(life_, [this, &tip] { flyAway(tip); }), end);
}

// Moves the resting tips up. One that would leave the screen is removed at once.
void Tips::pushUp(float distance, float top) {
    std::erase_if(resting_, [&](Resting& each) {
        const auto tip = each.tip.lock();
        each.height += distance;
        if (!tip || each.height + distance > top) {
            if (tip) tip->removeFromParent();
            return true;
        }
        tip->run(moveTo(0.12f, {0, each.height}).eased(Ease::Out), motion);
        return false;
    });
}

void Tips::flyAway(Node& tip) {
    std::erase_if(resting_, [&](const Resting& each) { return each.tip.lock().get() == &tip; });
    const bool freeSky = room().top == designSize.height;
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
