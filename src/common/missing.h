#pragma once

// Why the game refuses a deed. Rules answer with it, a window offers the remedy that fits, the server refuses with it.
struct Missing {
    enum What {
        Nothing,
        Builder,   // none is free
        Resource,  // `amount` more of the resource `kind`
        Gems,      // `amount` more
        Item,      // `amount` more of the item `kind`
        Place,     // no room: housing, capacity, cells
        Level,     // the building that decides (town hall, barracks, laboratory) must reach level `amount`
        Building,  // of type `kind` and level `amount`
        Upgrade,   // of the building `kind`: it stands, but doesn't work before the upgrade's end
        Research,  // the unit must be activated first
        Count,     // as many as the town hall allows stand already
        TopLevel,
        Busy,        // a job runs already
        Unanswered,  // the player must wait for the answer to an earlier request
        Unknown,     // no such thing: a late touch, or data without its row
    };
    What what = Nothing;
    int kind = 0;
    int amount = 0;

    explicit constexpr operator bool() const { return what != Nothing; }
    friend constexpr bool operator==(Missing, Missing) = default;
};
