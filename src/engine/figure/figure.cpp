/*
 * Turns passing seconds into frames, events and the drawn picture of a figure. play() takes a
 * movement from the shared art and resets the clock; update() then steps through its frames and
 * tells the events of each through tellEvents(), and a movement that does not loop ends in
 * complete(). Handlers may call play() in the middle of this, so plays_ counts its calls and the
 * running code stops when the count has changed.
 */
#include "engine/figure/figure.h"

#include <algorithm>

#include "engine/draw/renderer.h"

Figure::Figure(std::shared_ptr<FigureArt> art) : art_(std::move(art)) {
    setAnchor({0.5f, 0});
    setSize(art_->plan().size);
}

void Figure::play(std::string_view movement, std::optional<bool> loop) {
    shown_ = &art_->movement(movement);
    name_ = movement;
    loops_ = loop.value_or(shown_->plan->loop);
    frame_ = 0;
    inFrame_ = 0;
    playing_ = true;
    told_ = false;
    ++plays_;
}

void Figure::showFrame(int frame) {
    // Before the first play() there are no frames; the inner max keeps the upper bound at 0, as
    // std::clamp needs one that is not below the lower.
    frame_ = std::clamp(frame, 0, std::max(frameCount() - 1, 0));
    inFrame_ = 0;
    playing_ = false;
}

int Figure::frameCount() const { return shown_ ? static_cast<int>(shown_->frames.size()) : 0; }

void Figure::update(double seconds) {
    if (!playing_ || !shown_) return;
    const auto self = weak_from_this().lock();  // a handler may drop this figure
    const int play = plays_;
    const double length = 1 / shown_->plan->fps;
    inFrame_ += std::min(seconds, length * frameCount());  // a long pause is no reason to tell events by the dozen
    // Tells the events of frame 0 on the first update after play(), before the time can move on to
    // frame 1.
    if (!tellEvents()) return;
    // At 10 frames a second, 0.25 s in the frame makes two steps and leaves 0.05 s for the next
    // update.
    while (inFrame_ >= length) {
        inFrame_ -= length;
        if (frame_ + 1 < frameCount())
            ++frame_;
        else if (loops_)
            frame_ = 0;
        else
            return complete();
        told_ = false;
        if (!tellEvents() || plays_ != play) return;
    }
}

bool Figure::tellEvents() {
    // Set before any handler runs: a play() inside a handler clears told_ again, and that must
    // last for the new movement.
    if (std::exchange(told_, true)) return true;
    const int play = plays_;
    for (const auto& event : shown_->plan->events) {
        if (event.frame != frame_) continue;
        // Calls a copy, since the handler may replace onEvent while it runs.
        if (const auto handler = onEvent) handler(event.name);
        if (plays_ != play || !playing_) return false;
    }
    return true;
}

void Figure::complete() {
    // Comes before the handler, so that a play() from there is not stopped again.
    playing_ = false;
    // The name is copied because play() overwrites name_ while the handler may still read its
    // view.
    if (const auto handler = onComplete) handler(std::string(name_));
}

void Figure::draw(Renderer& renderer) {
    if (!shown_ || shown_->frames.empty()) return;
    const float scale = art_->plan().scale;
    const Vec2 at = shown_->at(frame_) * scale;
    const float x = shown_->mirrored ? -at.x : at.x;
    // The lower picture comes first and so lies behind the frame.
    for (const Picture* picture : {&shown_->under, &shown_->frames[frame_]}) {
        if (!*picture) continue;
        const Size size{picture->size.width * scale, picture->size.height * scale};
        // Centred on the figure's width, then shifted: a picture 60 wide in a figure 100 wide
        // starts at 20 + x.
        const Rect box{{(this->size().width - size.width) / 2 + x, at.y}, size};
        picture->draw(renderer, world(), box, shownColor_, shown_->mirrored);
    }
}
