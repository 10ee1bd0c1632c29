/*
 * Shapes a text into glyphs and takes on the size of the result. A change of text, style or room
 * shapes it anew; a change of colour only affects drawing.
 */
#include "engine/widget/label.h"

#include "engine/layout/ui.h"
#include "engine/text/text_wrap.h"

Label::Label(Ui& ui, std::string_view style) : Label(ui, ui.textStyle(style)) {}

Label::Label(Ui& ui, const TextStyle& style) : ui_(ui), style_(style) { shape(); }

void Label::setText(std::string_view text) {
    // The same text still goes on when it has coloured pieces, as their colours have to go.
    if (text == text_ && colors_.empty()) return;
    text_ = text;
    colors_.clear();
    shape();
}

void Label::setNumber(long long number) { setText(std::to_string(number)); }

void Label::setPieces(std::vector<TextPiece> pieces) {
    text_.clear();
    colors_.clear();
    std::size_t end = 0;
    for (const auto& piece : pieces) {
        text_ += piece.text;
        // Ends count decoded characters, not bytes: "ab" and "é" end at 2 and 3.
        end += decodeUtf8(piece.text).size();
        colors_.push_back({end, piece.color});
    }
    shape();
}

void Label::setTextColor(Color color) {
    style_.color = color;
    colors_.clear();
}

void Label::setTextStyle(const TextStyle& style) {
    style_ = style;
    shape();
}

void Label::setRoom(const TextRoom& room) {
    room_ = room;
    shape();
}

void Label::shape() {
    shape_ = TextShape(ui_.fonts().glyphs(style_), decodeUtf8(text_), room_);
    setSize(shape_.size());
}

void Label::draw(Renderer& renderer) {
    // Pieces bring their own colours, so the style's colour is left out for them.
    if (colors_.empty())
        shape_.draw(renderer, world(), {}, shownColor_ * style_.color);
    else
        shape_.draw(renderer, world(), colors_, shownColor_);
}

std::shared_ptr<Widget> Label::clone() const {
    auto copy = std::make_shared<Label>(ui_, style_);
    copy->room_ = room_;
    copy->text_ = text_;
    copy->colors_ = colors_;
    copy->shape();
    copyTo(*copy);
    return copy;
}
