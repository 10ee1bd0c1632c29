#pragma once

#include <string>
#include <string_view>

#include "engine/draw/pictures.h"
#include "engine/widget/widget.h"

class Ui;

// A picture inside a place: as large as fits, its shape kept. Without a place it has the picture's own size.
class ImageView : public Widget {
public:
    explicit ImageView(Ui& ui);

    void setPicture(std::string_view iconOrFile);  // empty: nothing
    void setPicture(Picture picture);
    const std::string& picture() const { return name_; }
    void setStretched(bool stretched) { stretched_ = stretched; }  // fills its place, whatever its shape
    void setFlip(bool x, bool y) {
        flipX_ = x;
        flipY_ = y;
    }
    void setSize(Size size) override;

    void draw(Renderer& renderer) override;
    std::shared_ptr<Widget> clone() const override;

private:
    Rect shown() const;

    Ui& ui_;
    std::string name_;
    Picture picture_;
    bool stretched_ = false, flipX_ = false, flipY_ = false, placed_ = false;
};
