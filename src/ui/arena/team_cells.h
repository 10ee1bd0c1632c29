#pragma once

#include <cstdint>
#include <span>

#include "engine/layout/bind.h"
#include "hero/hero_store.h"
#include "ui/common/pieces/unit_cells.h"

// An own hero as his cell shows him; an empty slot for one that the village doesn't know.
inline HeroLook ownHeroLook(const Village& village, std::int64_t id) {
    const Hero* hero = GetHeroData(village, id);
    return hero ? heroLook(*hero) : HeroLook{};
}

// The cells "Panel_Hero1" and so on below `bind`, as many as `cells`; those beyond the heroes are empty.
inline void showOwnHeroes(const Bind& bind, int cells, const Village& village, std::span<const std::int64_t> heroes) {
    for (int i = 0; i < cells; ++i)
        showHero(bind.widget(numbered("Panel_Hero", i + 1)),
                 i < std::ssize(heroes) ? ownHeroLook(village, heroes[i]) : HeroLook{});
}
