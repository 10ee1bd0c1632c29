/*
 * Sizes are measured from the leaves up, and places are handed out from the root down. `arrange`
 * gives the root its size, then `placeChildren` divides it among the children, writes their `own`
 * rectangles and goes on into each child, so an element's `own.size` must be set before its
 * children are placed. Measuring goes through `natural`, which asks the `Measures` callbacks about
 * texts and pictures and runs again at each level, since no measured size is stored. Origins count
 * from the parent's lower left, while columns and grids fill from the top.
 */
#include "engine/layout/layout_arrange.h"

#include <algorithm>
#include <numeric>

namespace {

bool isText(const Element& element) { return element.kind == ElementKind::Label; }

// An element without a size of its own takes the room that there is.
bool fillsRoom(const Element& element) {
    // A text belongs here only when it wraps or shrinks to its box, because then its width comes
    // from the container and not from its words.
    switch (element.kind) {
        case ElementKind::Panel:
        case ElementKind::List:
        case ElementKind::Scroll:
        case ElementKind::Page:
        case ElementKind::Progress:
        case ElementKind::Field:
        case ElementKind::Button: return true;
        default: return isText(element) && (element.lines > 0 || element.fitsBox);
    }
}

bool isScrolled(const Element& element) {
    return element.kind == ElementKind::List || element.kind == ElementKind::Scroll ||
           element.kind == ElementKind::Page;
}

// `across` picks the width, so passing `!across` gives the other direction. Rows and columns share
// their code this way.
float& along(Size& size, bool across) { return across ? size.width : size.height; }
float along(const Size& size, bool across) { return across ? size.width : size.height; }

class Arranger {
public:
    explicit Arranger(const Measures& measures) : measures_(measures) {}

    Size natural(const Element& element) const {
        Size size = isScrolled(element) ? rowSize(element) : contentSize(element);
        if (element.flow != Flow::None || element.kind == ElementKind::Button) {
            size.width += element.pad.left + element.pad.right;
            size.height += element.pad.top + element.pad.bottom;
        }
        // A wanted size replaces the measured one, padding included: content 80 wide with 10 of
        // padding on both sides measures 100, but a wanted width of 60 makes it 60.
        if (element.wanted.width > 0) size.width = element.wanted.width;
        if (element.wanted.height > 0) size.height = element.wanted.height;
        return size;
    }

    void placeChildren(Element& element) const {
        element.inner = isScrolled(element) ? innerSize(element) : element.own.size;
        // The origin uses the bottom padding because y counts upwards.
        const Rect room{{element.pad.left, element.pad.bottom},
                        {element.inner.width - element.pad.left - element.pad.right,
                         element.inner.height - element.pad.top - element.pad.bottom}};
        // The row model is not among `children`, so the loop at the end does not reach it.
        if (element.rowModel) arrangeRowModel(element, room.size);
        switch (element.flow) {
            case Flow::Row: placeLine(element, room, true); break;
            case Flow::Column: placeLine(element, room, false); break;
            case Flow::Grid: placeGrid(element, room); break;
            case Flow::Stack:
                for (auto& child : element.children)
                    placeInside(child, room, defaultInside(child), defaultInside(child));
                break;
            case Flow::None: break;
        }
        for (auto& child : element.children) placeChildren(child);
    }

private:
    // The content of a scroll view may be longer than the view.
    Size innerSize(const Element& element) const {
        // `contentSize` leaves the padding out, so it is added here. In a view 200 high with 20 of
        // padding, content of 300 gives 320, while content of 100 still gives 200, the view
        // itself.
        Size content = contentSize(element);
        along(content, element.across) +=
            element.across ? element.pad.left + element.pad.right : element.pad.top + element.pad.bottom;
        Size inner = element.own.size;
        along(inner, element.across) = std::max(along(inner, element.across), along(content, element.across));
        return inner;
    }

    // A list is as wide as its rows, and takes what length there is.
    Size rowSize(const Element& element) const {
        Size size = element.rowModel ? natural(*element.rowModel) : Size{};
        // The length counts as zero, so a parent that adds up its children reserves none for it.
        // It comes from a wanted size, stretching or `grow`.
        along(size, element.across) = 0;
        return size;
    }

    // All rows are as wide as the list, or share its width.
    void arrangeRowModel(Element& element, Size room) const {
        Element& row = *element.rowModel;
        Size cell = natural(row);
        float& width = along(cell, !element.across);
        const int columns = std::max(1, element.columns);
        const float gap = gapOf(element, !element.across) * (columns - 1);
        // Two columns with a gap of 10 in a room of 300 get (300 - 10) / 2 = 145 each. A row with
        // a wanted size in this direction keeps it.
        if (along(row.wanted, !element.across) <= 0) width = (along(room, !element.across) - gap) / columns;
        row.own = {{}, cell};
        placeChildren(row);
    }

    Size contentSize(const Element& element) const {
        switch (element.flow) {
            case Flow::Row: return lineSize(element, true);
            case Flow::Column: return lineSize(element, false);
            case Flow::Grid: return gridSize(element);
            case Flow::Stack: return stackSize(element);
            case Flow::None: break;
        }
        // A flow has gone first, so children outweigh the element's own text. A button with both
        // text and image is measured by its text.
        if (isText(element) || (element.kind == ElementKind::Button && !element.text.empty()))
            return measures_.text(element);
        if (!element.image.empty() || element.kind == ElementKind::Image)
            return measures_.picture(element.image.empty() ? element.sample : element.image);
        return {};
    }

    Size lineSize(const Element& element, bool across) const {
        Size sum;
        for (const auto& child : element.children) {
            const Size size = natural(child);
            along(sum, across) += along(size, across);
            along(sum, !across) = std::max(along(sum, !across), along(size, !across));
        }
        // The size is unsigned, so without the check an empty line would wrap around to a huge
        // number of gaps. Hidden children count like the others.
        if (!element.children.empty()) along(sum, across) += gapOf(element, across) * (element.children.size() - 1);
        return sum;
    }

    Size stackSize(const Element& element) const {
        Size widest;
        for (const auto& child : element.children) {
            const Size size = natural(child);
            // Width and height may come from different children.
            widest = {std::max(widest.width, size.width), std::max(widest.height, size.height)};
        }
        return widest;
    }

    Size gridSize(const Element& element) const {
        const Size cell = stackSize(element);
        const int rows = rowsOf(element);
        return {cell.width * element.columns + element.gap.x * (element.columns - 1),
                cell.height * rows + element.gap.y * (rows - 1)};
    }

    static int rowsOf(const Element& element) {
        // Rounds up: 7 children in 3 columns need (7 + 2) / 3 = 3 rows. `columns` must be at least
        // 1. The result is at least 1 too, since `placeGrid` divides by it.
        const int needed = (static_cast<int>(element.children.size()) + element.columns - 1) / element.columns;
        return std::max({element.rows, needed, 1});
    }

    static float gapOf(const Element& element, bool across) { return across ? element.gap.x : element.gap.y; }

    static Align defaultInside(const Element& child) { return fillsRoom(child) ? Align::Stretch : Align::Center; }

    void placeLine(Element& element, const Rect& room, bool across) const {
        std::vector<float> lengths;
        float weights = 0;
        for (const auto& child : element.children) {
            lengths.push_back(along(natural(child), across));
            weights += child.grow;
        }
        float gap = gapOf(element, across);
        const float used =
            std::accumulate(lengths.begin(), lengths.end(), 0.0f) + gap * (lengths.empty() ? 0 : lengths.size() - 1);
        float left = along(room.size, across) - used;
        // Shares out what is left by weight. Lengths 40 and 60 with a gap of 10 in a room of 200
        // leave 90, so weights 1 and 2 make them 70 and 120. When the children are too long,
        // `left` is negative and the growing ones give way.
        for (std::size_t i = 0; weights > 0 && i < lengths.size(); ++i)
            lengths[i] += left * element.children[i].grow / weights;
        // Growing has used up the rest, so `align` has nothing more to distribute.
        if (weights > 0) left = 0;

        float at = element.align == Align::Center ? left / 2 : element.align == Align::End ? left : 0;
        // Three children with 30 left get 15 more in each gap. A single child stays at the start.
        if (element.align == Align::Spread && lengths.size() > 1) gap += left / (lengths.size() - 1);
        for (std::size_t i = 0; i < lengths.size(); ++i) {
            Element& child = element.children[i];
            // In a column `at` runs down from the top: in a room 100 high, a first child of 30
            // starts at y = 70.
            const Rect slot = across ? Rect{{room.origin.x + at, room.origin.y}, {lengths[i], room.size.height}}
                                     : Rect{{room.origin.x, room.origin.y + room.size.height - at - lengths[i]},
                                            {room.size.width, lengths[i]}};
            const Align other = element.items.value_or(defaultInside(child));
            // Has to happen before `placeInside`, which may ask `anchorOf`, and that reads
            // `textAlign`.
            if (isText(child) && !child.textAlign && !child.at.x)
                child.textAlign = across || other == Align::Stretch ? Align::Start : other;
            // Along the line the slot already has the child's length, so it is stretched. A child
            // of fixed size in a slot that grew stays in the middle of it.
            placeInside(child, slot, across ? Align::Stretch : other, across ? other : Align::Stretch);
            at += lengths[i] + gap;
        }
    }

    void placeGrid(Element& element, const Rect& room) const {
        const int rows = rowsOf(element);
        // Cells divide the room evenly, whatever their content measures: 320 wide with 3 columns
        // and gaps of 10 gives 100 each.
        const Size cell{(room.size.width - element.gap.x * (element.columns - 1)) / element.columns,
                        (room.size.height - element.gap.y * (rows - 1)) / rows};
        for (std::size_t i = 0; i < element.children.size(); ++i) {
            Element& child = element.children[i];
            const int column = static_cast<int>(i) % element.columns, row = static_cast<int>(i) / element.columns;
            const Vec2 corner{room.origin.x + column * (cell.width + element.gap.x),
                              room.origin.y + room.size.height - cell.height - row * (cell.height + element.gap.y)};
            const Align inside = element.items.value_or(defaultInside(child));
            placeInside(child, {corner, cell}, inside, inside);
        }
    }

    void placeInside(Element& child, const Rect& room, Align x, Align y) const {
        const Size size = natural(child);
        const bool fixedWidth = child.wanted.width > 0, fixedHeight = child.wanted.height > 0;
        // What the child asks for itself goes before the container's choice.
        x = child.at.x.value_or(x);
        y = child.at.y.value_or(y);
        place(child.own.origin.x, child.own.size.width, room.origin.x, room.size.width, size.width, x, fixedWidth);
        // y counts from below, but a column starts at the top.
        const Align fromBelow = y == Align::Start ? Align::End : y == Align::End ? Align::Start : y;
        place(child.own.origin.y, child.own.size.height, room.origin.y, room.size.height, size.height, fromBelow,
              fixedHeight);
        // A place of its own overrides the room and any stretching. With the anchor in the middle,
        // a 40 by 20 element placed at (100, 50) has its lower left at (80, 40).
        if (child.at.place) {
            const Vec2 anchor = anchorOf(child);
            child.own.size = size;
            child.own.origin = *child.at.place - Vec2{anchor.x * size.width, anchor.y * size.height};
        }
        // Moving comes last and changes no slot, so the siblings stay where they are.
        child.own.origin = child.own.origin + child.at.moved;
    }

    static void place(float& at, float& length, float start, float room, float wanted, Align align, bool fixed) {
        // A fixed size is not stretched but centred, as the last line does with whatever is
        // neither start nor end. With start 10, room 100 and wanted 40, `at` becomes 10, 40 or 70
        // for start, center and end.
        length = align == Align::Stretch && !fixed ? room : wanted;
        const float left = room - length;
        at = start + (align == Align::Start ? 0 : align == Align::End ? left : left / 2);
    }

    const Measures& measures_;
};

float ratio(Align align) { return align == Align::Start ? 0.0f : align == Align::End ? 1.0f : 0.5f; }

}  // namespace

void arrange(Element& element, Size room, const Measures& measures) {
    const Arranger arranger(measures);
    const Size size = arranger.natural(element);
    // A container with a flow is as big as its content. Otherwise each direction is decided alone:
    // a plain panel with a wanted height of 80 in a room of 400 by 300 becomes 400 by 80.
    const bool fills = fillsRoom(element) && element.flow == Flow::None;
    element.own.size = {element.wanted.width > 0 || !fills ? size.width : room.width,
                        element.wanted.height > 0 || !fills ? size.height : room.height};
    arranger.placeChildren(element);
}

Vec2 anchorOf(const Element& element) {
    if (element.anchor) return *element.anchor;
    if (!isText(element)) return {0.5f, 0.5f};
    const Align otherwise = element.lines > 0 ? Align::Start : Align::Center;
    const float x = ratio(element.textAlign.value_or(element.at.x.value_or(otherwise)));
    // Turned round because `Align::Start` means the top here, and the top is 1 when y counts
    // upwards.
    const float y = element.at.y ? 1 - ratio(*element.at.y) : 0.5f;
    return {x, y};
}
