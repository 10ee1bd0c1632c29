/*
 * Ties the tag of each clan page to the type of the parameter that the page is shown with.
 * `PageTag::with` packs a parameter into a `ClanView`, where `std::any` hides its type, so that
 * views of different pages fit into one menu. `ClanPages::add` takes the type from the same tag to
 * unpack it again.
 */
#pragma once

#include <any>
#include <concepts>
#include <cstdint>
#include <functional>
#include <string>
#include <string_view>
#include <utility>

#include "ui/common/page.h"

// The pages of the clan window, and what each is shown with.

// A page together with what it is to show.
struct ClanView {
    std::string_view tag;
    // Must hold exactly the tag's `Parameter` type: with another one the `std::any_cast` in
    // `ClanPages::add` throws.
    std::any parameter;
};

template <class Parameter = NoParameter>
struct PageTag {
    std::string_view tag;

    ClanView with(Parameter parameter) const { return {tag, std::move(parameter)}; }
    // Lets a bare tag stand for a view, but only where there is nothing to pass; a tag with a
    // parameter can't lose it by accident.
    operator ClanView() const
        requires std::same_as<Parameter, NoParameter>
    {
        return with({});
    }
};

struct ShownClan {
    std::int64_t id = 0;  // 0: the page keeps what it shows
};
struct ShownRole {
    std::int64_t id = 0;
    std::string name;
};
struct ShownWar {
    std::int64_t id = 0;
};
struct ShownWarSide {
    std::int64_t warId = 0;
    bool own = true;
};
struct LocationChoice {
    bool forSearch = false;  // otherwise for a clan's own location
    int current = 0;
    // Gets the id of the tapped row. It may be empty: then a tap only leads back.
    std::function<void(int location)> chosen;
};
struct FlagChoice {
    int current = 0;
    std::function<void(int flag)> chosen;
};

// The text is the key in `ClanPages`: with two equal texts, the later `add` would replace the
// recipe of the earlier.
inline constexpr PageTag<> pageJoinClan{"pageJoinClan"};
inline constexpr PageTag<> pageCreateClan{"pageCreateClan"};
inline constexpr PageTag<ShownClan> pageMyClan{"pageMyClan"};
inline constexpr PageTag<> pageSearchClan{"pageSearchClan"};
inline constexpr PageTag<ShownClan> pageLookClan{"pageLookClan"};
inline constexpr PageTag<> pageEditInfo{"pageEditInfo"};
inline constexpr PageTag<LocationChoice> pageLocation{"pageLocation"};
inline constexpr PageTag<FlagChoice> pageFlag{"pageFlag"};
inline constexpr PageTag<ShownRole> pageMyRoleInfo{"pageMyRoleInfo"};
inline constexpr PageTag<ShownRole> pageOtherRoleInfo{"pageOtherRoleInfo"};

inline constexpr PageTag<ShownWar> pageWarResult{"pageWarResult"};
inline constexpr PageTag<ShownWar> pageWarEvent{"pageWarEvent"};
inline constexpr PageTag<ShownWarSide> pageWarMyClan{"pageWarMyClan"};
inline constexpr PageTag<ShownWarSide> pageWarEnemyClan{"pageWarEnemyClan"};
inline constexpr PageTag<> pageWarLog{"pageWarLog"};

inline constexpr PageTag<> pageRanklistMine{"pageRanklistMine"};
inline constexpr PageTag<> pageRanklistGuild{"pageRanklistGuild"};
inline constexpr PageTag<> pageRanklistPlayer{"pageRanklistPlayer"};
