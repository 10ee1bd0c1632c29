// How a tree of nodes is walked: to draw it, and to find what lies under a finger.
#include <algorithm>

#include "engine/draw/renderer.h"
#include "engine/node/node.h"
#include "engine/node/node_timing.h"
#include "engine/node/touch_router.h"

// Moving figures change their depth a little in each frame: an insertion sort of what is nearly sorted costs
// next to nothing and no memory.
const std::vector<Node*>& Node::drawingOrder() {
    // The result refers to the member itself: children must not be added or removed while a caller
    // walks it. A change of depth during the walk is harmless, as it only sets the flag again.
    if (!std::exchange(unsorted_, false)) return drawingOrder_;
    const auto before = [](const Node* left, const Node* right) {
        // No two siblings share an `order_`, so the result is the same whichever of the two sorts
        // below produces it.
        return left->depth_ != right->depth_ ? left->depth_ < right->depth_ : left->order_ < right->order_;
    };
    std::size_t moves = 0;
    for (std::size_t i = 1; i < drawingOrder_.size(); ++i) {
        Node* const node = drawingOrder_[i];
        std::size_t place = i;
        for (; place > 0 && before(node, drawingOrder_[place - 1]); --place, ++moves)
            drawingOrder_[place] = drawingOrder_[place - 1];
        drawingOrder_[place] = node;
        // Bounds the cost when the order is far off. With 100 children the limit is 1600 moves,
        // which a fully reversed list passes at its 58th node. The test comes after the node is
        // put down, so the full sort finds each child exactly once.
        if (moves > 16 * drawingOrder_.size()) {
            std::ranges::sort(drawingOrder_, before);
            break;
        }
    }
    return drawingOrder_;
}

void Node::visit(Renderer& renderer, float opacity) {
    opacity *= opacity_;
    // Leaves out the whole branch, since the opacity is a product and nothing below could become
    // visible again.
    if (!visible_ || opacity <= 0) return;
    shownColor_ = color_;
    // Adding 0.5 rounds to the nearest value: alpha 255 at opacity 0.5 gives 128. `color_` stays
    // as set, so the loss does not build up over frames.
    if (opacity < 1) shownColor_.a = static_cast<unsigned char>(static_cast<float>(shownColor_.a) * opacity + 0.5f);
    if (clips_ || gray_ || globalDepth_ != 0)
        drawSpecially(renderer, opacity);
    else
        drawAll(renderer, opacity);
}

void Node::drawAll(Renderer& renderer, float opacity) {
    if (drawingOrder_.empty()) return draw(renderer);
    const auto& order = drawingOrder();
    auto child = order.begin();
    // Children of negative depth lie behind their parent, those from 0 up lie over it.
    for (; child != order.end() && (*child)->depth_ < 0; ++child) (*child)->visit(renderer, opacity);
    draw(renderer);
    for (; child != order.end(); ++child) (*child)->visit(renderer, opacity);
}

void Node::drawSpecially(Renderer& renderer, float opacity) {
    // `depth` is what was set before this node and is put back at the end. Until then the children
    // draw at this node's global depth, unless they have one of their own.
    const int depth = globalDepth_ != 0 ? renderer.setDepth(globalDepth_) : renderer.depth();
    if (clips_) renderer.pushClip(worldBox());
    // Grey from above stays in force even if this node asks for none.
    const bool wasGray = renderer.setGray(renderer.gray() || grayBelow_);
    if (gray_ && !grayBelow_) {
        renderer.setGray(true);
        draw(renderer);
        renderer.setGray(wasGray);
        for (Node* child : drawingOrder()) child->visit(renderer, opacity);
    } else {
        drawAll(renderer, opacity);
    }
    renderer.setGray(wasGray);
    if (clips_) renderer.popClip();
    renderer.setDepth(depth);
}

void Node::listHits(Vec2 place, int globalDepth, std::vector<TouchHit>& hits) {
    // Either state shuts out the node together with all below it.
    if (!visible_ || touchesPaused_) return;
    if (clips_ && !worldBox().contains(place)) return;
    // Passed on to the children, as in drawing, so that touch and picture agree on what lies in
    // front.
    if (globalDepth_ != 0) globalDepth = globalDepth_;
    const auto& order = drawingOrder();
    auto child = order.begin();
    // The same split around the node as in `drawAll`; `Stage::frontFirst` turns the list round and
    // depends on this order.
    for (; child != order.end() && (*child)->depth_ < 0; ++child) (*child)->listHits(place, globalDepth, hits);
    if (touch_ && touch_->enabled && touch_->reaches(*this, place))
        hits.push_back({shared_from_this(), std::max(touch_->priority, 0), globalDepth});
    for (; child != order.end(); ++child) (*child)->listHits(place, globalDepth, hits);
}
