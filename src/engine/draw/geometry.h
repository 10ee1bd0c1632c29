#pragma once

// Points and sizes are in design units: 1280 x 720, origin lower left, y up.

struct Vec2 {
    float x = 0, y = 0;
    friend constexpr Vec2 operator+(Vec2 a, Vec2 b) { return {a.x + b.x, a.y + b.y}; }
    friend constexpr Vec2 operator-(Vec2 a, Vec2 b) { return {a.x - b.x, a.y - b.y}; }
    friend constexpr Vec2 operator*(Vec2 a, float factor) { return {a.x * factor, a.y * factor}; }
    friend constexpr bool operator==(Vec2, Vec2) = default;
};

struct Size {
    float width = 0, height = 0;
    friend constexpr bool operator==(Size, Size) = default;
};

struct Rect {
    Vec2 origin;
    Size size;
    constexpr bool contains(Vec2 p) const {
        return p.x >= origin.x && p.y >= origin.y && p.x <= origin.x + size.width && p.y <= origin.y + size.height;
    }
    constexpr Vec2 centre() const { return {origin.x + size.width / 2, origin.y + size.height / 2}; }
    constexpr bool overlaps(Rect other) const {
        return origin.x < other.origin.x + other.size.width && other.origin.x < origin.x + size.width &&
               origin.y < other.origin.y + other.size.height && other.origin.y < origin.y + size.height;
    }
    Rect common(Rect other) const;  // of size 0 when they don't overlap
    friend constexpr bool operator==(Rect, Rect) = default;
};

// The largest scale at which a box of this size fits into the room, and its place in the middle of it.
float scaleInto(Size own, Size room);
Rect fitted(Size own, Rect room);

struct Color {
    unsigned char r = 255, g = 255, b = 255, a = 255;
    friend constexpr bool operator==(Color, Color) = default;
    friend constexpr Color operator*(Color left, Color right) {
        constexpr auto times = [](int x, int y) { return static_cast<unsigned char>((x * y + 127) / 255); };
        return {times(left.r, right.r), times(left.g, right.g), times(left.b, right.b), times(left.a, right.a)};
    }
    // The grey that looks as light as this colour.
    constexpr Color grayed() const {
        const auto light = static_cast<unsigned char>((r * 77 + g * 150 + b * 29) >> 8);
        return {light, light, light, a};
    }
};

// Row vectors: x' = a x + c y + tx, y' = b x + d y + ty.
struct Transform {
    float a = 1, b = 0, c = 0, d = 1, tx = 0, ty = 0;
    constexpr Vec2 apply(Vec2 p) const { return {a * p.x + c * p.y + tx, b * p.x + d * p.y + ty}; }
    constexpr Transform then(const Transform& next) const {
        return {a * next.a + b * next.c,
                a * next.b + b * next.d,
                c * next.a + d * next.c,
                c * next.b + d * next.d,
                tx * next.a + ty * next.c + next.tx,
                tx * next.b + ty * next.d + next.ty};
    }
    Transform inverse() const;  // of a transform without area: all points lead to 0,0
    Rect box(Rect rect) const;  // the upright box around the transformed one
};
