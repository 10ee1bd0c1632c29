/*
 * Wraps a widget or a list row as a pair of functions, one for its box and one to press it. Both
 * hold weak handles, so a target does not keep its widget alive and simply gives no box or false
 * once it is gone.
 */
#include "engine/node/target.h"

#include "engine/widget/list_view.h"

namespace {

std::optional<Rect> boxOf(Widget* widget) {
    if (!widget || !widget->shownOnStage()) return std::nullopt;
    return widget->worldBox();
}

}  // namespace

Target targetOf(Widget& widget) {
    const std::weak_ptr<Widget> handle = widget.handle<Widget>();
    return {[handle] { return boxOf(handle.lock().get()); },
            [handle] {
                const auto held = handle.lock();
                return held && held->press();
            }};
}

Target targetOf(ListView& list, std::size_t row) {
    const std::weak_ptr<ListView> handle = list.handle<ListView>();
    return {[handle, row] {
                const auto held = handle.lock();
                // The row is looked up at each call, so the target follows the index and not a
                // particular widget.
                return boxOf(held ? held->row(row) : nullptr);
            },
            [handle, row] {
                const auto held = handle.lock();
                return held && held->pressRow(row);
            }};
}
