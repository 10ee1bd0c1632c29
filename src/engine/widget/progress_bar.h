#pragma once

#include <string>
#include <string_view>

#include "engine/text/text.h"
#include "engine/widget/widget.h"

class Ui;
struct NinePatch;

class ProgressBar : public Widget {
public:
    explicit ProgressBar(Ui& ui);

    void setPercent(float percent);            // shown within 0 to 100
    void setShare(double part, double whole);  // 0 % when the whole is 0
    float percent() const { return percent_; }
    void setBoxes(std::string_view trough, std::string_view fill);
    void setText(std::string_view text);  // in its middle
    void setTextStyle(const TextStyle& style);

    void draw(Renderer& renderer) override;
    std::shared_ptr<Widget> clone() const override;

private:
    void shape();

    Ui& ui_;
    const NinePatch *trough_ = nullptr, *fill_ = nullptr;
    float percent_ = 0;
    std::string text_;
    TextStyle style_;
    TextShape shape_;
};
