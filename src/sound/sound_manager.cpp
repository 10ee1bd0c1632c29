/*
 * Turns game events into calls to the sound engine. A game state is looked up in a design table
 * for an effect id, the id in one of two file lists, and the entry found there goes to the engine.
 * LoadSoundFile fills both lists, so an id asked for earlier finds nothing and is dropped
 * silently. The mute flags are tested by the callers of playMusic and playEffect, not inside those
 * two.
 */
#include "sound/sound_manager.h"

#include "config/tables.h"
#include "core/log.h"

namespace {
int effectOf(const SoundArmyRow& row, EnumSoundArmyState state) {
    switch (state) {
        case EnumSoundArmyState::bron: return row.bron;
        case EnumSoundArmyState::dead: return row.dead;
        case EnumSoundArmyState::attack: return row.attack;
        case EnumSoundArmyState::defense: return row.defense;
    }
    // A state outside the enum ends here; id 0 is then looked up like any other and stays silent
    // unless the effect table has a row 0.
    return 0;
}

int effectOf(const SoundBuildRow& row, EnumSoundBuildState state) {
    switch (state) {
        case EnumSoundBuildState::pickup: return row.pickup;
        case EnumSoundBuildState::drop: return row.drop;
        case EnumSoundBuildState::collect: return row.collect;
    }
    return 0;
}
}  // namespace

QORSoundManager::QORSoundManager(SoundEngine& engine, const Files& files, Settings& settings)
    : engine_(engine),
      files_(files),
      config_(settings),
      _isMuteBGMusic(config_.getMuteBGMusic()),
      _isMuteEffect(config_.getMuteBGEffect()) {}

void QORSoundManager::LoadSoundFile() {
    for (const SoundMusicRow& row : g_CSVConfig.soundmusic) {
        const std::string path = "res/sound/music/" + row.file;
        // A row whose file is absent stays out of the list, so playing its id later does nothing.
        // Of two rows with the same id the later one wins.
        if (files_.exists(path))
            _fileMusicList[row.id] = {path, row.volume, row.loop == 1, row.instance, row.delay};
        else
            devLog("MelkLog:Cannt found music file {}", path);
    }
    for (const SoundEffectRow& row : g_CSVConfig.soundeffect) {
        const std::string path = "res/sound/mp3/" + row.file;
        if (files_.exists(path))
            _fileEffectList[row.id] = {path, row.volume, false, row.instance, row.delay};
        else
            devLog("MelkLog:Cannt found sound effect file {}", path);
    }
}

void QORSoundManager::playBackgroundMusic(int musicId) {
    // Kept even while music is off, because CloseMuteBGMusic starts the music from this id.
    _currentBGMusicID = musicId;
    // Has to come before playMusic, which overwrites the audio id; the old music could not be
    // stopped after that.
    stopMusic();
    if (!_isMuteBGMusic) playMusic(musicId);
}

void QORSoundManager::playMusic(int musicId) {
    const auto music = _fileMusicList.find(musicId);
    if (music != _fileMusicList.end()) _currentBGMusicAudioID = engine_.playMusic(music->second);
}

void QORSoundManager::stopMusic() {
    engine_.stop(_currentBGMusicAudioID);
    // Zero tells CloseMuteBGMusic that there is nothing to resume.
    _currentBGMusicAudioID = 0;
}

void QORSoundManager::playEffect(int effectId) {
    const auto effect = _fileEffectList.find(effectId);
    if (effect != _fileEffectList.end()) engine_.playEffect(effect->second);
}

void QORSoundManager::PlayEffect_UI(EnumSoundEffectUI effect) {
    if (!_isMuteEffect) playEffect(static_cast<int>(effect));
}

void QORSoundManager::PlayEffect_Game(EnumSoundArmyState state, int unitType) {
    const SoundArmyRow* row = g_CSVHashConfig.soundarmy.find(unitType);
    if (row && !_isMuteEffect) playEffect(effectOf(*row, state));
}

void QORSoundManager::PlayEffect_Game(EnumSoundBuildState state, int buildingType) {
    const SoundBuildRow* row = g_CSVHashConfig.soundbuild.find(buildingType);
    if (row && !_isMuteEffect) playEffect(effectOf(*row, state));
}

void QORSoundManager::PlayEffect_Game(EnumSoundSkillState state, int spellOrHeroKind) {
    const SoundSkillRow* row = g_CSVHashConfig.soundskill.find(spellOrHeroKind);
    if (row && !_isMuteEffect) playEffect(state == EnumSoundSkillState::cast ? row->cast : row->hit);
}

void QORSoundManager::PlayEffect_Game(FightSound sound) {
    if (!_isMuteEffect) playEffect(static_cast<int>(sound));
}

// The loading screen's jingle stands in for music, so that the next music ends it.
void QORSoundManager::PlayEffect_Loading(Jingle jingle) {
    if (_isMuteEffect) return;
    if (jingle == Jingle::StartUp) {
        engine_.playEffect({.file = "sound/mp3/tovenix_jingle.mp3"});
    } else {
        // The jingle takes over the audio id of the music, while _currentBGMusicID keeps the music
        // asked for last.
        stopMusic();
        _currentBGMusicAudioID = engine_.playMusic({.file = "sound/mp3/loading_screen_jingle.mp3"});
    }
}

void QORSoundManager::SetMuteMusic(bool mute) {
    _isMuteBGMusic = mute;
    config_.setMuteBGMusic(mute);
}

void QORSoundManager::SetMuteEffect(bool mute) {
    _isMuteEffect = mute;
    config_.setMuteBGEffect(mute);
}

void QORSoundManager::OpenMuteBGMusic() {
    SetMuteMusic(true);
    engine_.pause(_currentBGMusicAudioID);
}

void QORSoundManager::CloseMuteBGMusic() {
    SetMuteMusic(false);
    // Music that was only paused is resumed. If music 3 was paused and 5 was asked for meanwhile,
    // playBackgroundMusic has stopped 3 and set the audio id to 0, so 5 starts here.
    if (_currentBGMusicAudioID > 0)
        engine_.resume(_currentBGMusicAudioID);
    else
        playMusic(_currentBGMusicID);
}

void QORSoundManager::OpenMuteEffect() {
    SetMuteEffect(true);
    // The music is spared because it has its own switch and may be playing or paused.
    engine_.stopAllBut(_currentBGMusicAudioID);
}

void QORSoundManager::CloseMuteEffect() { SetMuteEffect(false); }
