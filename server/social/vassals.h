#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "messages/friend.h"
#include "messages/slave.h"
#include "server/world.h"

// Who is whose vassal, and what he owes.
namespace server {

struct Vassalage {
    static constexpr const char* savedAs = "vassalage";

    std::int64_t id = 0;  // the vassal's
    std::int64_t master = 0;
    std::int64_t battle = 0, since = 0;
    std::int64_t leviedAt = 0;
    std::int64_t calledAt = 0;  // for rescue; 0: he hasn't
    std::vector<p_troop_info> stationed;

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("master", self.master);
        field("battle", self.battle);
        field("since", self.since);
        field("leviedAt", self.leviedAt);
        field("calledAt", self.calledAt);
        field("stationed", self.stationed);
    }
};

const Vassalage* vassalageOf(World& world, std::int64_t vassal);             // null: he is free
std::vector<const Vassalage*> vassalsOf(World& world, std::int64_t master);  // in the order in which he won them

// Both tell the players concerned. A former master loses the vassal and his taxes; his troops there come home.
void enthral(World& world, std::int64_t master, std::int64_t vassal, std::int64_t battle);
void setFree(World& world, std::int64_t vassal);

// Gold, water and oil. They grow with every full minute of the clock.
std::vector<p_key_value> taxesOf(World& world, const Vassalage& bond);
p_slave_relation relationFor(World& world, const Vassalage& bond, std::int64_t reader);

// What this helper hears of the vassal's call. None unless he has called, and each has the other as a friend. A
// neighbour doesn't call those who are too weak for his master.
std::optional<p_friend_msg> callForRescue(World& world, std::int64_t vassal, std::int64_t helper);

// Names the three who may take part in it, dates it, and gives it to the log of each.
void recordEvent(World& world, p_slave_event event);
std::vector<p_slave_event> eventsOf(World& world, std::int64_t roleId);

}  // namespace server
