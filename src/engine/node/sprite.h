#pragma once

#include "engine/draw/pictures.h"
#include "engine/node/node.h"

// A node that shows a picture. Its size is the picture's until it is set to another.
class Sprite : public Node {
public:
    Sprite() = default;
    explicit Sprite(Picture picture) { setPicture(std::move(picture)); }

    void setPicture(Picture picture);
    const Picture& picture() const { return picture_; }
    void setFlip(bool x, bool y = false) {
        flipX_ = x;
        flipY_ = y;
    }
    void draw(Renderer& renderer) override;

private:
    Picture picture_;
    bool flipX_ = false, flipY_ = false;
};

// A picture of which only a share is seen: counter-clockwise from 12 o'clock.
class Progress : public Sprite {
public:
    using Sprite::Sprite;
    void setShare(float share);  // 0 to 1
    void draw(Renderer& renderer) override;

private:
    float share_ = 1;
};

// A box of one colour.
class ColorBox : public Node {
public:
    ColorBox(Size size, Color color) {
        setSize(size);
        setColor(color);
    }
    void draw(Renderer& renderer) override;
};
