#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/text/text.h"
#include "engine/widget/widget.h"

class Ui;

// A text. The label is as large as its text, as soon as that is set. Its anchor says which point stays in place when
// the size changes.
class Label : public Widget {
public:
    explicit Label(Ui& ui, std::string_view style = {});  // a label style of the theme, as "caption"
    Label(Ui& ui, const TextStyle& style);

    void setText(std::string_view text);
    void setNumber(long long number);
    void setPieces(std::vector<TextPiece> pieces);  // each in its own colour
    const std::string& text() const { return text_; }

    void setTextColor(Color color);  // also of all pieces
    void setTextStyle(const TextStyle& style);
    const TextStyle& textStyle() const { return style_; }
    void setRoom(const TextRoom& room);  // wraps, shrinks and aligns its lines
    const TextRoom& room() const { return room_; }
    float caret(std::size_t character) const { return shape_.caret(character); }

    void draw(Renderer& renderer) override;
    std::shared_ptr<Widget> clone() const override;

private:
    void shape();

    Ui& ui_;
    TextStyle style_;
    TextRoom room_;
    std::string text_;
    std::vector<TextShape::ColorRun> colors_;
    TextShape shape_;
};
