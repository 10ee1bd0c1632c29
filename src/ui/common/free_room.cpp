/*
 * Finds a gap in the middle of the screen where a tip hides nothing that must be read or pressed.
 * It walks the scene's nodes in drawing order and gathers the heights they take up; a ground that
 * fills the screen discards what was gathered before it. The spans are then sorted and swept from
 * the bottom up for the room nearest to the wanted height.
 */
#include "ui/common/free_room.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/node/stage.h"
#include "engine/widget/button.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/progress_bar.h"
#include "ui/common/depths.h"

namespace {

constexpr float plate = 10;  // how far a title's plate, or a row, reaches beyond its words

bool isPicture(const Node& node) {
    const auto* image = dynamic_cast<const ImageView*>(&node);
    return image && !image->picture().empty();
}

// A shade or a landscape over the whole screen: what lies below it need not be seen.
bool isGround(const Node& node, Size size) {
    if (size.width < designSize.width || size.height < designSize.height) return false;
    const auto* panel = dynamic_cast<const Panel*>(&node);
    return isPicture(node) || (panel && panel->hasBox());
}

bool mustBeSeen(const Node& node) {
    const auto* label = dynamic_cast<const Label*>(&node);
    if (label) return !label->text().empty();
    return isPicture(node) || dynamic_cast<const Button*>(&node) || dynamic_cast<const ProgressBar*>(&node);
}

std::vector<const Node*> inDrawingOrder(const Node& parent) {
    std::vector<const Node*> children;
    for (const auto& child : parent.children()) children.push_back(child.get());
    // The sort is stable, so children of equal depth keep their order. It matters because a ground
    // clears only what was visited before it.
    std::ranges::stable_sort(children, {}, &Node::depth);
    return children;
}

class Lookout {
public:
    explicit Lookout(float width) : left_((designSize.width - width) / 2), right_(left_ + width) {}

    std::vector<Span> covered;  // the heights at which a tip of this width would cover something

    void look(const Node& node, Span view = {0, designSize.height}) {
        // Skips the whole branch, children included.
        if (!node.visible() || node.opacity() <= 0) return;
        const auto [origin, size] = node.worldBox();
        // The part of the node's height that its clipping ancestors let through; a row scrolled
        // out of its list gives an empty span and isn't counted.
        const Span seen{std::max(view.from, origin.y), std::min(view.to, origin.y + size.height)};
        const bool isInTheWay = origin.x < right_ && origin.x + size.width > left_ && seen.from < seen.to;
        if (isGround(node, size))
            covered.clear();
        else if (isInTheWay && mustBeSeen(node))
            covered.push_back({seen.from - plate, seen.to + plate});
        // Only a clipping node narrows the view, since children of others may reach beyond their
        // parent.
        for (const Node* child : inDrawingOrder(node)) look(*child, node.clipping() ? seen : view);
    }

private:
    float left_, right_;
};

}  // namespace

Span freeRoom(const Node& scene, Size tip, float wanted) {
    Lookout lookout(tip.width);
    for (const Node* layer : inDrawingOrder(scene)) {
        const bool isMap = layer->depth() == depths::map && !dynamic_cast<const Widget*>(layer);
        // Leaves out the map, and whatever lies at the depth of tips or above, such as dialogs.
        if (!isMap && layer->depth() < depths::tip) lookout.look(*layer);
    }
    std::vector<Span>& covered = lookout.covered;
    // An empty span at the upper edge, so that the room above the last obstacle is examined too.
    covered.push_back({designSize.height, designSize.height});
    std::ranges::sort(covered, {}, &Span::from);

    Span best{0, tip.height};                     // in a crowded window: its lower frame
    float nearest = designSize.height, free = 0;  // nothing lies between `free` and the next one
    for (const auto& [from, to] : covered) {
        // With `free` 200, the next span at 500, a tip 100 high and 450 wanted, the bottom is 400
        // and lies 50 off. The inner max keeps the bounds in order when the gap is too small, as
        // clamp requires; the next line then rejects that gap.
        const float bottom = std::clamp(wanted, free, std::max(free, from - tip.height));
        if (from - free >= tip.height && std::abs(bottom - wanted) < nearest) {
            best = {bottom, from};
            nearest = std::abs(bottom - wanted);
        }
        // Spans may overlap, and a short one inside a taller one must not lower the mark.
        free = std::max(free, to);
    }
    return best;
}
