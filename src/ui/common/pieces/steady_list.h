#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string_view>
#include <utility>
#include <vector>

#include "core/lifetime.h"
#include "engine/widget/list_view.h"

// A list that others add to while the player reads it. It waits with new items while a finger is on it or it still
// glides, and when it is scrolled away from its top, the rows in sight stay where they are.
class SteadyList {
public:
    SteadyList(Ui& ui, ListView& list, std::string_view rowLayout);

    template <class Item, class Key, class Fill>
    void show(std::vector<Item> items, Key key, Fill fill) {
        Rows rows;
        for (const Item& item : items) rows.keys.push_back(static_cast<std::uint64_t>(std::invoke(key, item)));
        rows.fill = [items = std::move(items), fill](std::size_t index, Widget& row) { fill(items[index], row); };
        offer(std::move(rows));
    }
    void startAnew();  // empty and at its top, for another subject

    ListView& view;

private:
    struct Rows {
        std::vector<std::uint64_t> keys;
        std::function<void(std::size_t, Widget&)> fill;
    };
    struct Anchor {
        std::size_t index = 0;  // among the new rows
        float above = 0;        // how far its upper edge lies above the list's
    };

    void offer(Rows rows);
    bool isInUse() const;
    void showWaiting();
    std::optional<Anchor> anchorAmong(const std::vector<std::uint64_t>& keys) const;

    std::vector<std::uint64_t> keys_;
    std::optional<Rows> waiting_;
    float scrolledBefore_ = 0;  // in the last frame
    Lifetime life_;
};
