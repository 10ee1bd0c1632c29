#pragma once

#include <functional>
#include <string>
#include <string_view>

#include "engine/text/text.h"
#include "engine/widget/panel.h"

// One line that the player writes. It wants the keyboard from the tap on it until a tap beside it, Return or Back.
class TextField : public Panel {
public:
    explicit TextField(Ui& ui);

    std::function<void()> onChange;  // by the player, not from code
    std::function<void()> onEnter;
    std::function<void(bool writing)> onWriting;

    void setText(std::string_view text);
    std::string text() const;
    void setPlaceholder(std::string_view text);
    const std::string& placeholder() const { return placeholder_; }
    void setMaxLength(int characters) { maxLength_ = characters; }  // 0: none
    void setTextStyle(const TextStyle& style);
    void setEdge(float edge) { edge_ = edge; }  // between box and text
    void startWriting();
    void stopWriting();
    bool writing() const { return writing_; }

    void draw(Renderer& renderer) override;
    void update(double seconds) override { blink_ += seconds; }
    std::shared_ptr<Widget> clone() const override;

protected:
    bool takesTouches() const override { return true; }
    void tapped() override;
    void left() override { stopWriting(); }

private:
    void listen();
    void insert(std::string_view typed);
    void takeKey(int key);
    void shape();

    std::u32string text_, composing_;
    std::string placeholder_;
    std::size_t caret_ = 0;  // before this character
    int maxLength_ = 0;
    float edge_ = 12;
    TextStyle style_;
    TextShape shape_, placeholderShape_;
    bool writing_ = false;
    double blink_ = 0;
    Connections listening_;
    std::shared_ptr<Node> outside_;  // covers the screen and sees the taps beside the field
};
