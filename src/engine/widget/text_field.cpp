#include "engine/widget/text_field.h"

#include <SDL_keycode.h>

#include <algorithm>
#include <cmath>

#include "engine/draw/renderer.h"
#include "engine/layout/ui.h"
#include "engine/node/stage.h"
#include "engine/text/text_wrap.h"

namespace {
constexpr unsigned char placeholderStrength = 120;
constexpr int beforeAll = 1000;
constexpr double blinkSeconds = 1;
}  // namespace

TextField::TextField(Ui& ui) : Panel(ui) {}

void TextField::setText(std::string_view text) {
    text_ = decodeUtf8(text);
    caret_ = text_.size();
    shape();
}

std::string TextField::text() const { return encodeUtf8(text_); }

void TextField::setPlaceholder(std::string_view text) {
    placeholder_ = text;
    shape();
}

void TextField::setTextStyle(const TextStyle& style) {
    style_ = style;
    shape();
}

void TextField::shape() {
    std::u32string shown = text_;
    shown.insert(caret_, composing_);
    GlyphSet& glyphs = ui_.fonts().glyphs(style_);
    shape_ = TextShape(glyphs, shown, {});
    placeholderShape_ = TextShape(glyphs, decodeUtf8(placeholder_), {});
    blink_ = 0;
}

void TextField::tapped() {
    startWriting();
    Panel::tapped();
}

void TextField::startWriting() {
    if (writing_ || !stage()) return;
    stage()->textPlace = worldBox();
    stage()->textInput(true);  // a field that was written in until now hears this and stops
    writing_ = true;
    caret_ = text_.size();
    listen();
    shape();
    if (const auto handler = onWriting) handler(true);
}

void TextField::listen() {
    listening_ += stage()->textTyped.connect([this](std::string_view typed) { insert(typed); });
    listening_ += stage()->textComposing.connect([this](std::string_view text) {
        composing_ = decodeUtf8(text);
        shape();
    });
    listening_ += stage()->keyPressed.connect([this](int key) { takeKey(key); });
    listening_ += stage()->textInput.connect([this](bool) { stopWriting(); });
    listening_ += stage()->onBack([this] {
        stopWriting();
        return true;
    });
    outside_ = std::make_shared<Node>();
    outside_->setAnchor({});
    outside_->setSize(designSize);
    outside_->touch().priority = beforeAll;
    outside_->touch().watch = [this](const Touch& touch, TouchPhase phase) {
        if (phase != TouchPhase::Began || this->touch().reaches(*this, touch.place)) return;
        const auto self = shared_from_this();
        if (!composing_.empty()) {  // such a tap only keeps the word: what the player sees is what he then sends
            stage()->touchCancel(touch.id);
            insert(encodeUtf8(composing_));
        }
        stopWriting();
    };
    stage()->top().addChild(outside_);
}

void TextField::stopWriting() {
    if (!std::exchange(writing_, false)) return;
    listening_.clear();
    if (const auto outside = std::exchange(outside_, nullptr)) outside->removeFromParent();
    composing_.clear();
    shape();
    if (stage()) stage()->textInput(false);
    if (const auto handler = onWriting) handler(false);
}

void TextField::insert(std::string_view typed) {
    std::u32string added = decodeUtf8(typed);
    std::erase_if(added, [](char32_t code) { return code < U' '; });
    if (maxLength_ > 0)
        added.resize(std::min(added.size(), maxLength_ - std::min<std::size_t>(text_.size(), maxLength_)));
    composing_.clear();
    text_.insert(caret_, added);
    caret_ += added.size();
    shape();
    if (const auto handler = onChange; handler && !added.empty()) handler();
}

void TextField::takeKey(int key) {
    if (!composing_.empty()) return;  // these keys belong to the input method
    const auto length = text_.size();
    if (key == SDLK_BACKSPACE && caret_ > 0)
        text_.erase(--caret_, 1);
    else if (key == SDLK_DELETE && caret_ < length)
        text_.erase(caret_, 1);
    else if (key == SDLK_LEFT && caret_ > 0)
        --caret_;
    else if (key == SDLK_RIGHT && caret_ < length)
        ++caret_;
    else if (key == SDLK_HOME)
        caret_ = 0;
    else if (key == SDLK_END)
        caret_ = length;
    shape();
    if (text_.size() != length)
        if (const auto handler = onChange) handler();
    if (key != SDLK_RETURN && key != SDLK_KP_ENTER) return;
    const auto self = shared_from_this();
    stopWriting();
    if (const auto handler = onEnter) handler();
}

void TextField::draw(Renderer& renderer) {
    Panel::draw(renderer);
    const Rect room{{edge_, 0}, {size().width - 2 * edge_, size().height}};
    const float caret = shape_.caret(caret_ + composing_.size());
    const float shift = std::max(0.0f, caret + 3 - room.size.width);  // the caret stays in sight
    const float height = ui_.fonts().glyphs(style_).lineHeight();
    const Transform line = Transform{1, 0, 0, 1, edge_ - shift, (size().height - height) / 2}.then(world());
    renderer.pushClip(world().box(room));
    Color color = shownColor_ * style_.color;
    if (text_.empty() && composing_.empty()) {
        Color faded = color;
        faded.a = static_cast<unsigned char>(faded.a * placeholderStrength / 255);
        placeholderShape_.draw(renderer, line, {}, faded);
    } else {
        shape_.draw(renderer, line, {}, color);
    }
    if (!composing_.empty()) renderer.fill(line, {{shape_.caret(caret_), 2}, {caret - shape_.caret(caret_), 2}}, color);
    if (writing_ && std::fmod(blink_, blinkSeconds) < blinkSeconds / 2)
        renderer.fill(line, {{caret, 2}, {2, height - 4}}, color);
    renderer.popClip();
}

std::shared_ptr<Widget> TextField::clone() const {
    auto copy = std::make_shared<TextField>(ui_);
    copyLook(*copy);
    copy->text_ = text_;
    copy->placeholder_ = placeholder_;
    copy->maxLength_ = maxLength_;
    copy->edge_ = edge_;
    copy->setTextStyle(style_);
    copyTo(*copy);
    return copy;
}
