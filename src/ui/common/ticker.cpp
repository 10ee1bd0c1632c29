/*
 * Passes broadcasts through a band, with one line at a time in the centre. A pushed entry waits in
 * the queue until showNext finds the centre free; its line then enters, is held, and either makes
 * way for the next or lingers before it leaves. The band owns the lines and the class keeps weak
 * pointers to them, so a removed line frees the centre by itself. Entries also gather while there
 * is no band.
 */
#include "ui/common/ticker.h"

#include "core/log.h"
#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/node/stage.h"
#include "engine/widget/label.h"
#include "ui/common/depths.h"

namespace {

constexpr float height = 52, centre = height / 2;
constexpr double holdTime = 6, lingerTime = 6;
constexpr std::string_view motion = "line";

Action slideUp(float distance, float seconds) { return moveBy(seconds, {0, distance}); }

}  // namespace

Ticker::~Ticker() { takeDown(); }

bool Ticker::shown() const { return band_ && band_->visible(); }

void Ticker::sys_msg_init(Node& layer) {
    if (band_) return;
    band_ = ui_.load("res/ui/newui/ticker.json");
    band_->setAnchor({});
    band_->setPosition({0, 0.8f * designSize.height - height});
    band_->setVisible(false);
    layer.add(band_, depths::ticker);
}

// Moves the band to another scene. The lines on the screen are dropped; the waiting ones come there.
void Ticker::sys_msg_reset_parent(Node* layer) {
    takeDown();
    if (!layer) return;
    sys_msg_init(*layer);
    showNext();
}

void Ticker::takeDown() {
    if (band_) band_->removeFromParent();
    band_.reset();
    line_.reset();
    lingering_.reset();
}

void Ticker::sys_msg_pushData(Broadcast entry) {
    // An announcement jumps the queue only when others wait. With an empty queue it takes its turn
    // after the line in the centre, like the rest.
    const bool interrupts = !waiting_.empty() && entry.type == announcement;
    if (!interrupts) {
        waiting_.push_back(std::move(entry));
    } else {
        waiting_.push_front(std::move(entry));
        if (const auto line = std::exchange(line_, {}).lock()) line->removeFromParent();
    }
    showNext();
}

void Ticker::showNext() {
    if (!band_ || !line_.expired()) return;
    const auto line = nextLine();
    if (!line) return;
    line_ = line;
    band_->add(line);
    enter(line);
}

std::shared_ptr<Node> Ticker::nextLine() {
    // An entry without words is dropped and the next one tried, so it can't hold up the queue.
    while (!waiting_.empty()) {
        const Broadcast entry = std::move(waiting_.front());
        waiting_.pop_front();
        auto pieces = tickerLine(entry);
        if (pieces.empty()) {
            devLog("A broadcast of kind {} has no line.", entry.type);
            continue;
        }
        auto line = std::make_shared<Label>(ui_, "ticker");
        if (entry.type == announcement)
            line->setRoom({.width = 0.7f * designSize.width, .lines = 2, .align = Align::Center});
        line->setPieces(std::move(pieces));
        return line;
    }
    return nullptr;
}

void Ticker::enter(const std::shared_ptr<Node>& line) {
    line->setPosition({designSize.width / 2, centre});
    if (!band_->visible()) {
        band_->setVisible(true);
        band_->setOpacity(0);
        band_->run(fadeTo(0.25f, 1));
        return hold(*line);
    }
    // From -26 the line climbs 52 in a second to the centre at 26, while one that lingers there
    // moves on to 78 and is removed.
    line->setPosition({designSize.width / 2, -centre});
    line->run(sequence({slideUp(height, 1), call([this, &line = *line] { hold(line); })}), motion);
    if (const auto last = std::exchange(lingering_, {}).lock())
        last->run(sequence({slideUp(height, 1), removeSelf()}), motion);
}

void Ticker::hold(Node& line) {
    line.run(sequence({delay(holdTime), call([this, &line] { holdEnds(line); })}), motion);
}

void Ticker::holdEnds(Node& line) {
    if (!waiting_.empty()) {
        // At 52, half way out, the line gives up the centre and the next one starts below while
        // this one climbs on to 78. line_ must be reset first, or showNext would return at once.
        line.run(sequence({slideUp(centre, 0.5f), call([this, &line] {
                               line_.reset();
                               showNext();
                               leave(line);
                           })}),
                 motion);
        return;
    }
    // The line stays in sight but no longer holds the centre, so a new broadcast can enter at once
    // and push it out. If none comes, it leaves after 6 more seconds.
    lingering_ = std::exchange(line_, {});
    line.run(sequence({delay(lingerTime), slideUp(centre, 0.5f), call([this, &line] { leave(line); })}), motion);
}

void Ticker::leave(Node& line) {
    line.run(sequence({slideUp(centre, 0.5f), call([this] { hideWhenEmpty(); }), removeSelf()}), motion);
}

void Ticker::hideWhenEmpty() {
    if (line_.expired() && waiting_.empty()) band_->setVisible(false);
}
