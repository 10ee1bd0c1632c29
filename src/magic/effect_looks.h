/*
 * Gives each effect its file, size, layer and movement as a constant that the fight's views pass
 * around by reference. Being inline, an entry has one address in the whole program, and
 * FightEffects keys its pools of figures by that address. Two entries therefore never share a
 * pool, even when they name the same file.
 */
#pragma once

// Every figure that a fight plays beside its fighters.
struct EffectLook {
    // Read when a figure is made, to choose its parent node. A figure used again stays under that
    // node.
    enum Lies { Air, Ground };  // above all who fight, or under their feet

    // Points at a literal, so views of it, such as those that ShotViews keeps, hold for the whole
    // run.
    const char* file;
    // Multiplied by the scale that the caller of FightEffects asks for: 1.2 played at 0.5 shows at
    // 0.6.
    float scale = 1;
    // Values are given by position, so an entry that lies on the ground must spell out its scale
    // first, even a scale of 1.
    Lies lies = Air;
    const char* movement = "run";
};

namespace looks {

// Buildings.
inline constexpr EffectLook dust{"res/build/scene_animation/ea_ym_a_0", 1.2f};
inline constexpr EffectLook collapse{"res/build/scene_animation/eb_cjps_a_0"};
// Callers size this one to the occasion: an opening spell asks for 1.7 times the scale of its
// area, a bolt for 0.7.
inline constexpr EffectLook shockWave{"res/build/scene_animation/shock_wave", 1, EffectLook::Ground};
inline constexpr EffectLook flames{"res/build/scene_animation/flames"};
inline constexpr EffectLook ruinSmoke{"res/build/scene_animation/ruin_smoke"};
inline constexpr EffectLook targeted{"res/build/scene_animation/atktarget", 1, EffectLook::Ground};

// What defences and traps do.
inline constexpr EffectLook ballHit{"res/build/scene_animation/eb_jnp_b0", 0.5f};
inline constexpr EffectLook smallShell{"res/build/scene_animation/eb_pjp_a_0"};
inline constexpr EffectLook largeShell{"res/build/scene_animation/eb_pjp_a_1"};
inline constexpr EffectLook magicHit{"res/build/scene_animation/ea_fs_asj"};
// ShotViews takes only the file from here and stretches the figure to the length of the shot, so a
// scale in this entry wouldn't change a tower's beam.
inline constexpr EffectLook beam{"res/build/scene_animation/eb_tsl_a_0"};
inline constexpr EffectLook beamHit{"res/build/scene_animation/cj_dct_sj", 0.5f};
inline constexpr EffectLook bomb{"res/build/scene_animation/eb_yxzd_a_0", 1.2f};
inline constexpr EffectLook airBurst{"res/build/scene_animation/eb_skdl_a_0"};

// Troops.
inline constexpr EffectLook arrival{"res/build/scene_animation/zd_cbtx"};
inline constexpr EffectLook clanFlag{"res/build/b_animation/gn_qz", 0.5f};
inline constexpr EffectLook blow{"res/build/scene_animation/blow"};
inline constexpr EffectLook death{"res/soldier/attack_end/ea_gh_a_0", 0.9f};
inline constexpr EffectLook healed{"res/soldier/attack_end/jx_tx", 0.7f};
// ShotViews copies file, movement and scale from this entry for the shots of dragons and of storm
// heroes, so a change here changes those shots too.
inline constexpr EffectLook missile{"res/soldier/attack_end/ea_fl_a_0", 1.4f};
inline constexpr EffectLook smallKeg{"res/soldier/attack_end/ea_zdr_a_0"};
inline constexpr EffectLook largeKeg{"res/soldier/attack_end/ea_zdr_a_1"};
inline constexpr EffectLook smallDrop{"res/soldier/attack_end/ea_qqb_a_0"};
inline constexpr EffectLook largeDrop{"res/soldier/attack_end/ea_qqb_a_1"};
inline constexpr EffectLook smallBlessing{"res/soldier/attack_end/ea_ts_b_0"};
inline constexpr EffectLook largeBlessing{"res/soldier/attack_end/ea_ts_b_1"};
inline constexpr EffectLook ledFaster{"res/soldier/attack_end/e_battleup_1", 0.7f};
inline constexpr EffectLook ledTougher{"res/soldier/attack_end/e_battleup_2", 0.7f};
inline constexpr EffectLook ledStronger{"res/soldier/attack_end/e_battleup_3", 0.7f};

// Heroes' skills.
inline constexpr EffectLook chargedBlow{"res/soldier/attack_end/eh_ymw_a_2", 1.2f};
inline constexpr EffectLook volleys{"res/soldier/attack_end/eh_gjw_b_0", 0.6f};
inline constexpr EffectLook battleCry{"res/soldier/attack_end/ea_ym_a_1", 0.9f, EffectLook::Ground};
inline constexpr EffectLook frostShot{"res/soldier/attack_end/eh_fsw_a_2", 1.6f};
inline constexpr EffectLook pulse{"res/soldier/attack_end/em_dk_b_1", 1.4f, EffectLook::Ground};
inline constexpr EffectLook pulseHit{"res/soldier/attack_end/em_dk_b_2", 0.6f};
inline constexpr EffectLook rageAura{"res/magic/es_kb_a", 1, EffectLook::Ground};
inline constexpr EffectLook hasteAura{"res/magic/es_ls_a_1", 1, EffectLook::Ground};
inline constexpr EffectLook selfHealing{"res/soldier/attack_end/eh_jrw_b_0"};

// Spells.
inline constexpr EffectLook stormOpens{"res/magic/es_sd_a_0", 1.2f, EffectLook::Ground};
inline constexpr EffectLook bolt{"res/magic/es_sd_a_1", 1.5f};
inline constexpr EffectLook recoveryOpens{"res/magic/es_ls_a_0", 1.4f};
inline constexpr EffectLook frostOpens{"res/magic/es_bd_a_0", 1.5f};
// The areas share one file and differ in their movement. SpellViews starts them at a tenth of this
// scale and then lets them grow to a size that it works out from the spell's reach.
inline constexpr EffectLook recoveryArea{"res/build/scene_animation/spell_area", 1, EffectLook::Ground, "heal"};
inline constexpr EffectLook rageArea{"res/build/scene_animation/spell_area", 1, EffectLook::Ground, "rage"};
inline constexpr EffectLook jumpArea{"res/build/scene_animation/spell_area", 1, EffectLook::Ground, "jump"};
inline constexpr EffectLook frostArea{"res/build/scene_animation/spell_area", 1, EffectLook::Ground, "frost"};

}  // namespace looks
