/*
 * Walks the visible nodes below a root, notes the world box of each label that has text, and
 * reports those that leave their parent or the screen. The noted boxes are then compared in pairs,
 * but only between labels of the same parent. Both tests allow a small tolerance.
 */
#include "engine/tools/text_check.h"

#include <fmt/format.h>

#include "engine/node/stage.h"
#include "engine/widget/label.h"

namespace {

constexpr float tolerance = 2;

// The label is borrowed from the tree, which has to outlive the list.
struct Text {
    const Label* label;
    Rect box;
};

// The outer box grows on each side: one from 0 to 100 is tested as -2 to 102.
bool holds(Rect outer, Rect inner) {
    const Vec2 slack{tolerance, tolerance};
    outer = {outer.origin - slack, {outer.size.width + 2 * tolerance, outer.size.height + 2 * tolerance}};
    return outer.contains(inner.origin) && outer.contains(inner.origin + Vec2{inner.size.width, inner.size.height});
}

// Both boxes of a pair are shrunk, so they have to overlap by more than 4 units to count.
Rect smaller(Rect box) {
    return {box.origin + Vec2{tolerance, tolerance}, {box.size.width - 2 * tolerance, box.size.height - 2 * tolerance}};
}

std::string called(const Label& label) { return fmt::format("{} \"{}\"", label.name, label.text()); }

// A hidden child is skipped with all that is below it. `scrolled` waives the screen test deeper
// inside a clipping node, where content may lie outside the view.
void collect(const Node& node, std::vector<Text>& texts, std::vector<std::string>& faults, bool scrolled) {
    for (const auto& child : node.children()) {
        if (!child->visible()) continue;
        const auto* label = dynamic_cast<const Label*>(child.get());
        if (label && !label->text().empty()) {
            const Rect box = label->worldBox();
            const Rect around = node.worldBox();
            if (!holds(around, box))
                faults.push_back(fmt::format("{} leaves {}", called(*label), node.name));
            else if (!scrolled && !holds({{}, designSize}, box))
                faults.push_back(fmt::format("{} leaves the screen", called(*label)));
            texts.push_back({label, box});
        }
        collect(*child, texts, faults, scrolled || node.clipping());
    }
}

}  // namespace

std::vector<std::string> misplacedTexts(const Node& root) {
    std::vector<Text> texts;
    std::vector<std::string> faults;
    collect(root, texts, faults, false);
    for (std::size_t i = 0; i < texts.size(); ++i)
        for (std::size_t k = i + 1; k < texts.size(); ++k)
            if (texts[i].label->parent() == texts[k].label->parent() &&
                smaller(texts[i].box).overlaps(smaller(texts[k].box)))
                faults.push_back(fmt::format("{} runs into {}", called(*texts[i].label), called(*texts[k].label)));
    return faults;
}
