#pragma once

#include <unordered_map>

#include "common/user_config.h"
#include "core/io/files.h"
#include "engine/sound_engine.h"

// States whose sounds the tables name.
enum class EnumSoundArmyState { bron = 1, dead, attack, defense };  // appears, dies, strikes, is hit
enum class EnumSoundBuildState { pickup = 1, drop, collect };
enum class EnumSoundEffectUI { btnClick = 990, reward = 992 };  // ids of effects
enum class EnumSoundSkillState { cast = 1, hit };
// Ids of the effects of a fight that belong to no troop or spell.
enum class FightSound {
    Blast = 300,
    Arrow = 302,
    Fireball = 305,
    Flame = 306,
    Beam = 312,
    Cannon = 500,
    Mortar,
    Rocket,
    Collapse,
    Crumble,
    Trigger,
    Spring,
    Star,
    Begin,
};
enum class Jingle { StartUp = 1, Loading };

// Music and effects by the ids of the design tables, and the player's two switches, which outlive the run.
class QORSoundManager {
public:
    QORSoundManager(SoundEngine& engine, const Files& files, Settings& settings);
    void LoadSoundFile();  // once the design tables are read; until then only jingles play

    // One music at a time. What is asked for while music is off starts when it is switched on.
    void playBackgroundMusic(int musicId);
    void stopBackgroundMusic() { stopMusic(); }
    void playMusic(int musicId);  // also while music is off; `playEffect` ignores its switch, too
    void stopMusic();

    void playEffect(int effectId);
    void PlayEffect_UI(EnumSoundEffectUI effect);
    void PlayEffect_Game(EnumSoundArmyState state, int unitType);
    void PlayEffect_Game(EnumSoundBuildState state, int buildingType);
    void PlayEffect_Game(EnumSoundSkillState state, int spellOrHeroKind);
    void PlayEffect_Game(FightSound sound);
    void PlayEffect_Loading(Jingle jingle);

    bool IsMuteBGMusic() const { return _isMuteBGMusic; }
    bool IsMuteEffect() const { return _isMuteEffect; }
    void OpenMuteBGMusic();   // music off: it pauses
    void CloseMuteBGMusic();  // the music goes on
    void OpenMuteEffect();    // effects off: all but the music stop
    void CloseMuteEffect();
    void SwitchMuteMusic() {
        if (_isMuteBGMusic)
            CloseMuteBGMusic();
        else
            OpenMuteBGMusic();
    }
    void SwitchMuteEffect() {
        if (_isMuteEffect)
            CloseMuteEffect();
        else
            OpenMuteEffect();
    }

private:
    void SetMuteMusic(bool mute);
    void SetMuteEffect(bool mute);

    SoundEngine& engine_;
    const Files& files_;
    SystemConfig config_;
    std::unordered_map<int, Sound> _fileMusicList;
    std::unordered_map<int, Sound> _fileEffectList;
    bool _isMuteBGMusic;
    bool _isMuteEffect;
    int _currentBGMusicAudioID = 0;  // plays or is paused; 0: none
    int _currentBGMusicID = 0;       // asked for last
};
