#pragma once

#include <functional>

#include "engine/widget/panel.h"

// A window onto a larger content, moved by finger or wheel. It takes a finger from what lies in it once the finger
// clearly drags in its direction.
class ScrollView : public Panel {
public:
    explicit ScrollView(Ui& ui);

    std::function<void()> onScrolled;
    std::function<void()> onEnd;  // the player has reached the end of the content

    Node& content() const { return *content_; }        // children stand from its lower left
    void setContentSize(Size size);                    // never smaller than the view
    void setAcross(bool across) { across_ = across; }  // sideways in place of up and down
    bool across() const { return across_; }
    bool dragging() const { return dragging_; }  // a finger moves it
    void setBounces(bool bounces) { bounces_ = bounces; }

    // How far it has been scrolled from the top, or from the left.
    float scrolled() const { return scrolled_; }
    float furthest() const;
    void scrollTo(float distance, float seconds = 0);
    void scrollToShare(float share, float seconds = 0) { scrollTo(share * furthest(), seconds); }

    void setSize(Size size) override;
    void update(double seconds) override;
    std::shared_ptr<Widget> clone() const override;

protected:
    virtual void moved() {}  // after scrolling, and after a change of size or content
    virtual bool showsKnob() const { return true; }
    // Where the content comes to rest once the finger is gone; below 0: it glides on and slows down.
    virtual float restFrom(float place, float speed) const;
    virtual float restSeconds(float distance) const;  // on its way there
    virtual float notch() const { return 70; }        // how far each notch of the wheel scrolls
    void copyScroll(ScrollView& copy) const;
    float along(Vec2 point) const { return across_ ? point.x : point.y; }
    float dragStart() const { return dragStart_; }
    float viewLength() const { return across_ ? size().width : size().height; }

private:
    void listenForDrags();
    void maybeTake(const Touch& touch);
    void drag(const Touch& touch);
    void letGo();
    void place(float scrolled);
    void placeKnob();

    Node* content_;
    Node* knob_;  // shows which part is seen, while there is more
    bool across_ = false, bounces_ = true, dragging_ = false;
    float scrolled_ = 0, speed_ = 0, target_ = 0, dragStart_ = 0;
    double glide_ = 0;  // seconds that are left on the way to the target
    float dragSpeed_ = 0, movedSinceFrame_ = 0, knobLight_ = 0;
};

// Full-size pages side by side.
class PageView : public ScrollView {
public:
    explicit PageView(Ui& ui);

    std::function<void(int page)> onTurned;
    void addPage(std::shared_ptr<Node> page);
    int pages() const { return static_cast<int>(content().children().size()); }
    int page() const { return page_; }  // from 0
    void turnTo(int page, float seconds = 0.25f);

    std::shared_ptr<Widget> clone() const override;

protected:
    void moved() override;
    bool showsKnob() const override { return false; }
    float restFrom(float place, float speed) const override;
    float notch() const override { return size().width; }

private:
    int page_ = 0;
};
