/*
 * Lets an action be described by chaining: each method works on a copy and returns it, so a
 * ready-made action can be varied without changing the one it came from. `unless`, `first`,
 * `pressed` and `then` add to what is set, while the others replace it: settled(1) after
 * settled(0.2) leaves 1. `+` joins lists in playing order.
 */
#include "guideline/guide_action.h"

namespace {

// Field is deduced from the member pointer alone, so a lambda passed as the value is converted to
// the member's type.
template <class Field>
GuideActionDesc with(GuideActionDesc action, Field GuideActionDesc::* field, std::type_identity_t<Field> value) {
    action.*field = std::move(value);
    return action;
}

// A chain such as then(a).then(b) therefore runs a, then b.
GuideDeed both(GuideDeed earlier, GuideDeed later) {
    if (!earlier) return later;
    return [earlier, later](Game& game) {
        earlier(game);
        later(game);
    };
}

}  // namespace

GuideActionDesc GuideActionDesc::unless(GuideTest skip) const {
    // Either test is enough to skip, and `skip` isn't asked when an earlier one holds.
    return with(*this, &GuideActionDesc::skipfunc,
                [earlier = skipfunc, skip](Game& game) { return (earlier && earlier(game)) || skip(game); });
}

GuideActionDesc GuideActionDesc::first(GuideDeed deed) const {
    return with(*this, &GuideActionDesc::onBegin, both(onBegin, std::move(deed)));
}

GuideActionDesc GuideActionDesc::doing(GuideDeed ownPress) const {
    return with(*this, &GuideActionDesc::press, std::move(ownPress));
}

GuideActionDesc GuideActionDesc::pressed(GuideDeed deed) const {
    return with(*this, &GuideActionDesc::onPressed, both(onPressed, std::move(deed)));
}

GuideActionDesc GuideActionDesc::until(GuideTest awaited) const {
    return with(*this, &GuideActionDesc::testfunc, std::move(awaited));
}

GuideActionDesc GuideActionDesc::settled(double seconds) const {
    return with(*this, &GuideActionDesc::settle, seconds);
}

GuideActionDesc GuideActionDesc::then(GuideDeed deed) const {
    return with(*this, &GuideActionDesc::onEnd, both(onEnd, std::move(deed)));
}

GuideActionDesc GuideActionDesc::saying(std::string words) const {
    return with(*this, &GuideActionDesc::hint, std::move(words));
}

GuideActionDesc GuideActionDesc::aboveDialog() const { return with(*this, &GuideActionDesc::overDialog, true); }

GuideActionDesc GuideActionDesc::withMask(std::string file) const {
    return with(*this, &GuideActionDesc::maskFileName, std::move(file));
}

GuideActions operator+(GuideActions first, const GuideActions& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}
