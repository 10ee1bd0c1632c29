#pragma once

#include <any>
#include <concepts>
#include <string_view>
#include <utility>

// Where a window lies when it opens while another one is open.
enum class Lies {
    Instead,  // the other one makes room, and comes back when this one closes
    Above,    // the other one stays in sight, dimmed
};

// A window together with what it is to show, for whoever opens it later: a button's table, the back stack.
struct Opening {
    std::string_view key;
    Lies lies = Lies::Instead;
    std::any parameter;
    bool withEffect = true;

    Opening above() const { return {key, Lies::Above, parameter, withEffect}; }
    Opening atOnce() const { return {key, lies, parameter, false}; }  // as when a page is turned
};

struct NoParameter {};

// The key of a window, and what it is opened with. Each family of windows names its own in its `pages.h`:
//     inline constexpr Page<ShopShelf> shop_goods_ui{"shop_goods_ui"};
template <class Parameter = NoParameter>
struct Page {
    std::string_view key;
    Lies lies = Lies::Instead;

    Opening with(Parameter parameter) const { return {key, lies, std::move(parameter)}; }
    operator Opening() const
        requires std::same_as<Parameter, NoParameter>
    {
        return with({});
    }
};
