#include "soldier/speech_bubble.h"

#include <algorithm>

#include "common/constants_map.h"
#include "core/random.h"
#include "engine/layout/bind.h"
#include "engine/node/action.h"
#include "engine/widget/label.h"

namespace {

constexpr int bubbleDepth = 9999;  // above signs and all that flies
constexpr Vec2 mouth{48, 54};

double pause(Random& random) {
    const auto [least, most, shown] = jq_main_villager_chat_show_time;
    return random.between(static_cast<int>(least), static_cast<int>(most));
}

// Whether it lies over another's words, or over a sign of a building.
bool hidesAnother(const Node& layer, const Node& bubble) {
    const Rect box = bubble.worldBox();
    const auto isHidden = [box](const auto& node) {
        return node->visible() && dynamic_cast<const Widget*>(node.get()) && box.overlaps(node->worldBox());
    };
    return std::ranges::any_of(layer.children(), [&](const auto& each) {
        return each.get() != &bubble && (isHidden(each) || std::ranges::any_of(each->children(), isHidden));
    });
}

}  // namespace

SpeechBubble::SpeechBubble(MapArt& art, Node& layer, Random& random, const std::vector<std::string>& lines)
    : art_(art), layer_(layer), random_(random), lines_(lines), left_(pause(random)) {}

SpeechBubble::~SpeechBubble() { fallSilent(); }

void SpeechBubble::step(double seconds, Vec2 feet, bool mayTalk) {
    if (!mayTalk) return fallSilent();
    left_ -= seconds;
    if (left_ <= 0 && !lines_.empty()) {
        if (bubble_)
            fallSilent();
        else
            speak(feet);
    }
    if (bubble_) bubble_->setPosition(feet + mouth);
}

// The bubble grows with what is said. Once begun, a sentence is ended, wherever its speaker walks.
void SpeechBubble::speak(Vec2 feet) {
    constexpr const char* layout = "res/ui/newui/npc_chat.json";
    bubble_ = art_.ui.load(layout);
    const Bind bind(art_.ui, *bubble_, layout);
    Label& words = bind("Label_Word");
    Widget& plate = bind("Panel_BackGround");
    const float before = words.size().height;
    words.setText(random_.pick(lines_));
    const float grown = std::max(0.0f, words.size().height - before);
    plate.setSize({plate.size().width, plate.size().height + grown});
    plate.setPosition(plate.position() + Vec2{0, grown * plate.anchor().y});  // its lower edge stays on the tail
    words.setPosition(words.position() + Vec2{0, grown / 2});
    bubble_->setSize({bubble_->size().width, bubble_->size().height + grown});
    bubble_->setAnchor({0.5f, 0});
    bubble_->setPosition(feet + mouth);
    bubble_->setOpacity(0);
    bubble_->run(fadeTo(0.2f, 1));
    layer_.addChild(bubble_, bubbleDepth);
    left_ = jq_main_villager_chat_show_time.shown;
    if (hidesAnother(layer_, *bubble_)) fallSilent();
}

void SpeechBubble::fallSilent() {
    if (!bubble_) return;
    bubble_->removeFromParent();
    bubble_.reset();
    left_ = pause(random_);
}
