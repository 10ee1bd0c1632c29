#pragma once

// The unit types that a rule names.
enum UnitType {
    FOOT_SOLDIER = 1,
    ARCHER,
    ROBBER,
    GIANT,
    WALL_BREAKER,
    BOMBER,
    MAGE,
    HEALER,
    DRAGON,
    IRON_KNIGHT,
    SWOOPER = 100,
    WALL_JUMPER,
    STONE_GUARD,
    SPLITTER,
    SPLINTER,
    SUMMONER,
    TOWER_HUNTER,
    SUMMONED,
    HUNTER_CUB,
};

// A hero's skill follows from the last digit of his type; the tens name his colour.
enum class HeroKind {
    ChargedBlow,
    Multishot,
    BattleCry,
    FrostShot,
    Pulse,
    RageAura,
    HasteAura,
    SelfHeal,
    Storm,
    Plain
};

constexpr bool isHeroType(int type) { return type >= 50 && type < 90; }
constexpr HeroKind heroKindOf(int type) {
    return isHeroType(type) ? static_cast<HeroKind>(type % 10) : HeroKind::Plain;
}

enum BattleCamp { ATTACKERS = 1, DEFENDERS };
