#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/draw/geometry.h"
#include "engine/text/fonts.h"

// One element of a layout, as read from its file. `arrange` (layout_arrange.h) gives it its place; widgets are made
// from it any number of times.

enum class ElementKind { Panel, Image, Label, Button, Check, Field, Progress, List, Scroll, Page };
enum class Flow { None, Row, Column, Grid, Stack };
enum class Align { Start, Center, End, Stretch, Spread };

constexpr int anyLines = 1000;  // a text that grows with what it says

struct Insets {
    float left = 0, top = 0, right = 0, bottom = 0;
};

struct Placing {
    std::optional<Align> x, y;  // none: as the container does it
    std::optional<Vec2> place;  // of the anchor, from the parent's lower left
    Vec2 moved;
};

struct Element {
    ElementKind kind = ElementKind::Panel;
    std::string name;
    int tag = -1;

    // Children.
    Flow flow = Flow::None;
    std::vector<Element> children;
    int columns = 1, rows = 1;  // of a grid
    Vec2 gap;
    Insets pad;
    Align align = Align::Start;         // of all children along a row or column
    std::optional<Align> items;         // of each across it
    bool pack = false;                  // a row that closes up around what is visible, whenever that changes
    std::shared_ptr<Element> rowModel;  // a list's row, made by code as often as needed
    int sampleRows = 0;
    bool across = false;  // a list or scroll view that moves sideways

    // Place.
    float grow = 0;
    Placing at;
    Size wanted;  // 0: as the content needs it
    std::optional<Vec2> anchor;
    float touch = 0;  // widens the touch area on all sides

    // Look.
    std::string box, onBox, fill, image;
    std::optional<Color> tint;
    float opacity = 1, scale = 1, rotation = 0;
    bool hidden = false, disabled = false, gray = false, clips = false, silent = false, flipX = false, flipY = false,
         stretch = false;
    bool blocks = false;  // takes the touches that its children leave

    // Text.
    std::string text, sample;
    TextStyle textStyle;
    float fit = 0;         // widest text before it shrinks
    bool fitsBox = false;  // shrinks to the width that the element gets
    int lines = 0;         // above 0: wraps
    std::optional<Align> textAlign;

    // Input and progress.
    std::string placeholder;
    int maxLength = 0;
    float value = 0;
    bool checked = false;

    Rect own;    // arranged: lower left in the parent, and size
    Size inner;  // of the content that a scroll view moves
};
