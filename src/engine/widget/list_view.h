#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string_view>
#include <type_traits>
#include <vector>

#include "engine/widget/scroll_view.h"

struct Element;

// Rows, or a grid of cells, of which only those near the window have widgets:
//     list.show(player.friends, &Friend::id, [](const Friend& each, Widget& row) { ... });
// The fill function sets all that a row shows; it may be called again at any time, also for a widget that showed
// another item. It may change the row's size. A row keeps its widget as long as its key is among the items.
class ListView : public ScrollView {
public:
    explicit ListView(Ui& ui) : ScrollView(ui) {}

    template <class Item, class Key, class Fill>
    void show(std::vector<Item> items, Key key, Fill fill) {
        std::vector<std::uint64_t> keys;
        for (const Item& item : items) keys.push_back(keyOf(std::invoke(key, item)));
        showRows(std::move(keys),
                 [items = std::move(items), fill](std::size_t index, Widget& row) { fill(items[index], row); });
    }
    void showRows(std::vector<std::uint64_t> keys, std::function<void(std::size_t index, Widget& row)> fill);
    void refresh();  // fills all rows that have widgets again

    std::function<void(std::size_t index)> onRow;  // a row was tapped, or chosen from code
    bool pressRow(std::size_t index);              // as a tap does; scrolls there first

    // Rows made elsewhere, of any size, each a widget of its own.
    Widget& append(std::shared_ptr<Widget> row);
    Widget& insert(std::size_t index, std::shared_ptr<Widget> row);
    void removeRow(std::size_t index);
    void clear();

    std::size_t count() const { return rows_.size(); }
    Widget* row(std::size_t index);  // made if it isn't there yet
    Widget* rowIfShown(std::size_t index) const;
    int indexOf(const Node& row) const;  // also of anything inside it; -1: none
    void scrollToRow(std::size_t index, float seconds = 0);

    void setRowModel(std::shared_ptr<const Element> model);
    void setGap(Vec2 gap);
    void setColumns(int columns);
    void setGround(Panel& ground) { ground_ = ground.handle<Panel>(); }  // its box ends after the last row
    float emptyLength() const { return emptyLength_; }                   // that the rows leave free

    void setSize(Size size) override;
    std::shared_ptr<Widget> clone() const override;

protected:
    void moved() override { showNear(); }

private:
    struct Row {
        std::uint64_t key = 0;
        Size size;
        Vec2 place;  // from the start of the content, both growing
        std::shared_ptr<Widget> widget;
        bool own = false;  // appended, not filled
    };

    template <class Key>
    static std::uint64_t keyOf(const Key& key) {
        if constexpr (std::is_integral_v<Key> || std::is_enum_v<Key>)
            return static_cast<std::uint64_t>(key);
        else
            return std::hash<std::string_view>{}(std::string_view(key));
    }
    Size modelSize() const;
    void layOut();
    void showNear();
    void giveWidget(std::size_t index);
    void fillRow(std::size_t index);
    void putInPlace(Row& row);

    std::vector<Row> rows_;
    std::vector<std::shared_ptr<Widget>> spare_;
    std::function<void(std::size_t, Widget&)> fill_;
    std::shared_ptr<const Element> model_;
    Vec2 gap_;
    int columns_ = 1;
    float emptyLength_ = 0;
    std::weak_ptr<Panel> ground_;
    bool busy_ = false, stale_ = false;
};
