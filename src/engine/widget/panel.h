#pragma once

#include <string>
#include <string_view>

#include "engine/widget/widget.h"

class Ui;
struct NinePatch;

// An area with children and, perhaps, a box of the theme behind them.
class Panel : public Widget {
public:
    explicit Panel(Ui& ui);

    void setBox(std::string_view box);  // of the theme; empty: none
    bool hasBox() const { return box_; }
    void setFoot(float foot) { foot_ = foot; }           // how far above its lower edge the box ends
    void setBlocking(bool blocks) { blocks_ = blocks; }  // takes the touches that nothing on it wants
    // Keeps its visible children side by side around its middle, however long their texts become.
    void setPacked(float gap) { gap_ = gap; }

    void draw(Renderer& renderer) override;
    void update(double seconds) override;
    std::shared_ptr<Widget> clone() const override;

protected:
    bool takesTouches() const override { return blocks_ || Widget::takesTouches(); }
    void copyLook(Panel& copy) const;
    Ui& ui_;

private:
    void pack();

    const NinePatch* box_ = nullptr;
    float foot_ = 0;
    bool blocks_ = false;
    float gap_ = -1;  // below 0: children stay where they are
    float packedWidth_ = -1;
};
