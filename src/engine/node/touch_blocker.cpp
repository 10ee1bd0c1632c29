/*
 * Stacks blocking states; a push or pop that leaves blocking on calls back.
 */
#include "engine/node/touch_blocker.h"

void TouchEventBlocker::push(bool blocks) {
    states_.push_back(blocks);
    if (blocks) onBlocking_();
}

void TouchEventBlocker::pop() {
    if (states_.empty()) return;
    states_.pop_back();
    if (blocking()) onBlocking_();
}
