#include "ui/common/tips.h"

#include "common/constants_texts.h"
#include "core/log.h"
#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/label.h"
#include "ui/common/depths.h"
#include "ui/common/dialogs.h"

namespace {

constexpr float firstHeight = 0.6f * designSize.height;
constexpr std::string_view motion = "tip";

// The plate is as wide as its words.
void write(Label& label, Widget& plate, int tipId, std::string_view text) {
    if (const char* words = jq_tipsTest(tipId)) label.setText(words);
    if (!text.empty()) label.setText(text);
    plate.setSize({label.size().width + 72, plate.size().height});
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
    constexpr std::string_view file = "res/ui/newui/ui_tips.json";
    const auto root = ui_.load(file);
    const Bind bind(ui_, *root, file);
    Label& label = bind("Label_1");
    Widget& plate = bind("Panel_Plate");
    write(label, plate, tipId, text);
    Node& tip = *root;
    pushUp(tip.size().height);
    tip.setAnchor({});
    tip.setPosition({0, firstHeight});
    resting_.push_back({tip.handle(), firstHeight});
    stage_.scene()->add(root, depths::tip);
    pop(plate, label);
    tip.after(2, whileAlive(life_, [this, &tip] { flyAway(tip); }));
}

void Tips::pushUp(float distance) {
    for (auto& [handle, height] : resting_) {
        height += distance;
        if (const auto tip = handle.lock()) tip->run(moveTo(0.12f, {0, height}).eased(Ease::Out), motion);
    }
}

void Tips::flyAway(Node& tip) {
    std::erase_if(resting_, [&](const Resting& each) { return each.tip.lock().get() == &tip; });
    tip.run(sequence({moveTo(1, {0, designSize.height + 30}), removeSelf()}), motion);
}

void Tips::showErrorTips(int errorCode, std::string_view details) {
    if (errorCode == ERROR_NO_ARMY) return dialogs_.showMBox(popupText::hint, popupText::noArmy);
    const char* known = errorTest(errorCode);
    const std::string text = known ? known : fmt::format("{}|{}", errorTest(ERROR_OTHER), details);
    devLog("The server refused: {}", known ? known : details);
    showTips(text);
}
