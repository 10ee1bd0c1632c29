/*
 * Shows a spell phase by phase: its icon falls, an opening effect may play, and an area may lie on
 * the ground until the spell ends. Areas are kept by the spell's id, so that two spells of one
 * type end separately. Bolts come as events of their own and leave nothing to be ended.
 */
#include "magic/spell_views.h"

#include <array>

#include "common/constants_map.h"
#include "common/game_types.h"
#include "engine/figure/figure.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "magic/fight_effects.h"
#include "sound/sound_manager.h"

namespace {

// A null opening or area means that the spell has none, so open must check both.
struct SpellLook {
    const char* icon;
    const EffectLook *opening, *area;
};
// In the order of the spells' types: lightning, recovery, rage, jump, frost.
constexpr std::array<SpellLook, 5> spellLooks{{{"es_sd_dp0_00.png", &looks::stormOpens, nullptr},
                                               {"es_ls_dp0_00.png", &looks::recoveryOpens, &looks::recoveryArea},
                                               {"es_kb_dp0_00.png", nullptr, &looks::rageArea},
                                               {"es_tt_dp0_00.png", nullptr, &looks::jumpArea},
                                               {"es_bd_dp0_00.png", &looks::frostOpens, &looks::frostArea}}};

const SpellLook& lookOf(const SpellTurned& spell) {
    // Holds only for types that show has already checked against the table.
    return spellLooks[static_cast<std::size_t>(spell.type - firstSpell)];
}

// The ring covers about as much ground as the square of cells that the spell acts on.
float scaleOfArea(int reach) {
    constexpr float cellsInTheRing = 7;
    // A reach of 4 covers 2 * 4 - 1 = 7 cells and gives 1; a reach of 2 covers 3 and gives about
    // 0.43.
    return static_cast<float>(2 * reach - 1) / cellsInTheRing;
}

}  // namespace

void SpellViews::show(const SpellTurned& turn) {
    // Checked before any phase, because a type outside the table would index past its ends.
    if (turn.type < firstSpell || turn.type >= firstSpell + static_cast<int>(spellLooks.size())) return;
    switch (turn.phase) {
        case SpellTurned::Drops: return preAnimation(turn);
        case SpellTurned::Opens: return open(turn);
        case SpellTurned::Acts: return;
        case SpellTurned::Beats: return effects_.sounds.PlayEffect_Game(EnumSoundSkillState::hit, turn.type);
        case SpellTurned::Ends: return end(turn.spell);
    }
}

void SpellViews::preAnimation(const SpellTurned& spell) {
    constexpr float seconds = jq_magic_drop_time;
    Sprite& icon = effects_.air.make<Sprite>(effects_.art.pictures.get(lookOf(spell).icon));
    icon.setScale(0.7f);
    icon.setPosition(toVec(spell.at) + Vec2{0, jq_magic_drop_y});
    // Fall and turn run side by side for the same time, and only then is the icon removed.
    icon.run(
        sequence({together({moveTo(seconds, toVec(spell.at)).eased(Ease::In), rotateBy(seconds, jq_magic_drop_angle)}),
                  removeSelf()}));
}

void SpellViews::open(const SpellTurned& spell) {
    const SpellLook& look = lookOf(spell);
    const Vec2 at = toVec(spell.at);
    const float scale = scaleOfArea(spell.reach);
    effects_.sounds.PlayEffect_Game(EnumSoundSkillState::cast, spell.type);
    effects_.play(looks::shockWave, at, 1.7f * scale);
    if (look.opening) effects_.play(*look.opening, at);
    if (!look.area) return;
    // The area repeats until end takes it. It starts at a tenth of its look's scale, grows a
    // little past its final size and settles back.
    const auto& area = areas_[spell.spell] = effects_.add(*look.area, at, 0.1f);
    area->run(scaleTo(0.35f, scale).eased(Ease::BackOut));
}

void SpellViews::end(int spell) {
    // Taken out of the map at once, while the node fades for a second under its parent. A spell
    // without an area finds nothing and is passed over.
    if (const auto area = areas_.extract(spell)) fadeAway(*area.mapped(), 1);
}

// Each call of end takes its entry out, so the loop starts from the beginning again until none is
// left.
void SpellViews::clear() {
    while (!areas_.empty()) end(areas_.begin()->first);
}

void SpellViews::show(const Bolted& bolt) {
    const Vec2 at = toVec(bolt.at);
    effects_.play(looks::bolt, at);
    effects_.play(looks::shockWave, at, 0.7f);
    effects_.scorch(at, 0.7f);
    // The callback must be set before the first bolt, as calling an empty std::function throws.
    effects_.shake();
}
