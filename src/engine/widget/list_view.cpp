#include "engine/widget/list_view.h"

#include <algorithm>
#include <unordered_map>

#include "engine/layout/layout_element.h"
#include "engine/layout/ui.h"

namespace {
constexpr float ahead = 0.5f;  // share of the view's length: so far beyond its ends rows have widgets already
}

void ListView::setRowModel(std::shared_ptr<const Element> model) { model_ = std::move(model); }

void ListView::setGap(Vec2 gap) {
    gap_ = gap;
    layOut();
}

void ListView::setColumns(int columns) {
    columns_ = std::max(1, columns);
    layOut();
}

void ListView::setSize(Size size) {
    ScrollView::setSize(size);
    layOut();
}

Size ListView::modelSize() const { return model_ ? model_->own.size : Size{}; }

void ListView::showRows(std::vector<std::uint64_t> keys, std::function<void(std::size_t, Widget&)> fill) {
    std::unordered_multimap<std::uint64_t, Row> before;  // a server may send two items of one id
    for (auto& row : rows_) {
        if (row.own)
            row.widget->removeFromParent();
        else
            before.emplace(row.key, std::move(row));
    }
    rows_.clear();
    fill_ = std::move(fill);
    for (const std::uint64_t key : keys) {
        auto known = before.extract(key);
        rows_.push_back(known ? std::move(known.mapped()) : Row{key, modelSize()});
    }
    for (auto& [key, row] : before) {
        if (!row.widget) continue;
        row.widget->removeFromParent();
        spare_.push_back(std::move(row.widget));
    }
    refresh();
}

void ListView::refresh() {
    for (std::size_t i = 0; i < rows_.size(); ++i)
        if (rows_[i].widget) fillRow(i);
    layOut();
}

void ListView::fillRow(std::size_t index) {
    Row& row = rows_[index];
    if (row.own || !fill_) return;
    const auto widget = row.widget;  // the fill function may show other rows, and drop this one
    const auto fill = fill_;
    fill(index, *widget);
    if (index < rows_.size() && rows_[index].widget == widget) rows_[index].size = widget->size();
}

void ListView::giveWidget(std::size_t index) {
    if (!spare_.empty()) {
        rows_[index].widget = std::move(spare_.back());
        spare_.pop_back();
    } else if (model_) {
        rows_[index].widget = ui_.make(*model_);
    } else {
        rows_[index].widget = std::make_shared<Panel>(ui_);
    }
    Widget& widget = *rows_[index].widget;
    widget.setSize(modelSize());
    widget.onTap = [this, row = &widget] {
        const int at = indexOf(*row);
        if (const auto handler = onRow; handler && at >= 0) handler(static_cast<std::size_t>(at));
    };
    content().add(rows_[index].widget);
    fillRow(index);
}

// Places count from the start of the content, so that nothing moves when it grows.
void ListView::layOut() {
    stale_ = busy_;  // while showNear() is at work, the places are reckoned later
    if (busy_) return;
    Vec2 place;
    float line = 0;
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        Row& row = rows_[i];
        if (i > 0 && i % columns_ == 0) {
            place = across() ? Vec2{place.x + line + gap_.x, 0} : Vec2{0, place.y + line + gap_.y};
            line = 0;
        }
        row.place = place;
        line = std::max(line, across() ? row.size.width : row.size.height);
        (across() ? place.y : place.x) += across() ? row.size.height + gap_.y : row.size.width + gap_.x;
    }
    const float end = rows_.empty() ? 0 : (across() ? place.x : place.y) + line;
    emptyLength_ = std::max(0.0f, viewLength() - end);
    if (const auto ground = ground_.lock()) ground->setFoot(rows_.empty() ? 0 : emptyLength_);
    content().setSize({});
    setContentSize(across() ? Size{end, 0} : Size{0, end});
    for (auto& row : rows_)
        if (row.widget) putInPlace(row);
}

void ListView::putInPlace(Row& row) {
    const Vec2 anchor = row.widget->anchor();
    row.widget->setPosition({row.place.x + anchor.x * row.size.width,
                             content().size().height - row.place.y - (1 - anchor.y) * row.size.height});
}

void ListView::showNear() {
    if (busy_ || !fill_) return;
    busy_ = true;
    const float from = scrolled() - viewLength() * ahead, to = scrolled() + viewLength() * (1 + ahead);
    for (std::size_t i = 0; i < rows_.size(); ++i) {
        Row& row = rows_[i];
        const float start = along(row.place), end = start + (across() ? row.size.width : row.size.height);
        const bool near = end >= from && start <= to;
        if (row.own || near == (row.widget != nullptr)) continue;
        if (near) {
            const Size expected = row.size;
            giveWidget(i);
            if (i >= rows_.size()) break;
            stale_ |= !(rows_[i].size == expected);
            putInPlace(rows_[i]);
        } else {
            row.widget->removeFromParent();
            spare_.push_back(std::move(row.widget));
        }
    }
    busy_ = false;
    if (stale_) layOut();
}

Widget& ListView::append(std::shared_ptr<Widget> row) { return insert(rows_.size(), std::move(row)); }

Widget& ListView::insert(std::size_t index, std::shared_ptr<Widget> widget) {
    Widget& reference = *widget;
    index = std::min(index, rows_.size());
    rows_.insert(rows_.begin() + static_cast<std::ptrdiff_t>(index), Row{0, widget->size(), {}, widget, true});
    content().add(std::move(widget));
    layOut();
    return reference;
}

void ListView::removeRow(std::size_t index) {
    if (index >= rows_.size()) return;
    const auto row = rows_[index].widget;
    rows_.erase(rows_.begin() + static_cast<std::ptrdiff_t>(index));
    if (row) row->removeFromParent();
    layOut();
}

void ListView::clear() {
    fill_ = nullptr;
    for (const auto& row : std::exchange(rows_, {}))
        if (row.widget) row.widget->removeFromParent();
    layOut();
}

Widget* ListView::rowIfShown(std::size_t index) const {
    return index < rows_.size() ? rows_[index].widget.get() : nullptr;
}

Widget* ListView::row(std::size_t index) {
    if (index >= rows_.size()) return nullptr;
    if (!rows_[index].widget) scrollToRow(index);
    return rowIfShown(index);
}

int ListView::indexOf(const Node& node) const {
    for (std::size_t i = 0; i < rows_.size(); ++i)
        if (rows_[i].widget && node.isBelow(*rows_[i].widget)) return static_cast<int>(i);
    return -1;
}

void ListView::scrollToRow(std::size_t index, float seconds) {
    if (index < rows_.size()) scrollTo(std::min(along(rows_[index].place), furthest()), seconds);
}

bool ListView::pressRow(std::size_t index) {
    Widget* widget = row(index);
    return widget && widget->press();
}

std::shared_ptr<Widget> ListView::clone() const {
    auto copy = std::make_shared<ListView>(ui_);
    copy->model_ = model_;
    copy->gap_ = gap_;
    copy->columns_ = columns_;
    copyScroll(*copy);
    return copy;
}
