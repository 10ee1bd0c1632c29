#pragma once

#include <functional>
#include <memory>

#include "engine/widget/list_view.h"

// A strip of items, known by their tags, that are tapped, scrolled sideways, or pulled up and out of it.
class JQTableView : public ListView {
public:
    explicit JQTableView(Ui& ui);

    std::function<void(int tag)> touchCallBack;                  // tapped
    std::function<void(int tag, const Touch& touch)> pulledOut;  // the map may take the finger over: Stage::handOver

    void appendItem(std::shared_ptr<Widget> item);
    Widget* getChildByTag(int tag) { return dynamic_cast<Widget*>(content().childByTag(tag)); }
    void removeChildByTag(int tag);

protected:
    bool showsKnob() const override { return false; }

private:
    void pull(Widget& item, const Touch& touch, TouchPhase phase);
    void lift(Widget& item, float height);
    void putBack(Widget& item);

    // A copy that is pulled in place of the item, as the strip shows nothing above itself.
    std::shared_ptr<Widget> lifted_;
    bool pulled_ = false;     // the finger's end is no tap then
    bool handedOut_ = false;  // this finger has pulled the item out already
};

// A log: what is new comes in on top.
class JQListView : public ListView {
public:
    explicit JQListView(Ui& ui);

    void appendItem(std::shared_ptr<Widget> item, bool fadesIn = true);
};
