#pragma once

#include <cstdint>
#include <map>
#include <optional>

#include "messages/common.h"

// Heroes and the pieces that they wear, as both client and server keep them.

// Aptitudes in tenths of a point: how many the hero has, and how they are split over his attributes. Some may be left
// over.
struct Potentials {
    int total = 0;
    int damage = 0, hp = 0, speed = 0;

    int assigned() const { return damage + hp + speed; }
    friend bool operator==(const Potentials&, const Potentials&) = default;
    static void each(auto& self, auto&& field) {
        field("total", self.total);
        field("damage", self.damage);
        field("hp", self.hp);
        field("speed", self.speed);
    }
};

struct Hero {
    std::int64_t id = 0;
    int type_id = 0;  // row of hero.csv, which has one for each hero and colour
    int color = 1, level = 1;
    int grade = 0;              // stars
    int exp = 0, star_exp = 0;  // gathered in this level, and towards the next star
    bool full_hp = true;
    int build_idx = 0;  // the hall that he guards, 0 none
    Potentials potentials;

    std::optional<Potentials> proposal;  // another split, paid for and not accepted yet
    bool isNew = false;                  // won since the start of the game and not looked at yet

    static void each(auto& self, auto&& field) {
        field("id", self.id);
        field("type_id", self.type_id);
        field("color", self.color);
        field("level", self.level);
        field("grade", self.grade);
        field("exp", self.exp);
        field("star_exp", self.star_exp);
        field("full_hp", self.full_hp);
        field("build_idx", self.build_idx);
        field("potentials", self.potentials);
    }
};

using HeroDataMgr = std::map<std::int64_t, Hero>;  // by hero id

// Every piece of the account by its id. Who wears it stands in the piece: `hero_id`, 0 in the bag.
using EquipMgr = std::map<std::int64_t, p_equip>;
enum EquipSlot { WEAPON = 1, ARMOUR, ACCESSORY };  // `type` of a piece
