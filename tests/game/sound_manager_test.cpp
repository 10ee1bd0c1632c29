#include "sound/sound_manager.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cstdlib>
#include <utility>

#include "../engine/silence.h"
#include "config/tables.h"
#include "core/log.h"
#include "core/scratch_folder.h"

using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

class SoundManagerTest : public testing::Test {
protected:
    SoundManagerTest() {
        for (const auto* name : {"music/village.ogg", "music/fight.ogg", "mp3/click.ogg", "mp3/strike.ogg",
                                 "mp3/tovenix_jingle.mp3", "mp3/loading_screen_jingle.mp3"})
            files.writeWhole(std::string("res/sound/") + name, silence(60));
        g_CSVConfig.soundmusic = {{1, "village.ogg", 1, 0, 1, 1}, {2, "fight.ogg", 1, 0, 1, 1}, {9, "lost.ogg"}};
        g_CSVConfig.soundeffect = {{990, "click.ogg"}, {7, "strike.ogg"}};
        g_CSVConfig.soundarmy = {{.id = 101, .attack = 7}};
        g_CSVHashConfig.soundarmy.build(g_CSVConfig.soundarmy);
    }

    QORSoundManager start() {
        QORSoundManager sounds(engine, files, settings);
        const LogCapture log;
        sounds.LoadSoundFile();
        EXPECT_THAT(log.lines(), ElementsAre("MelkLog:Cannt found music file res/sound/music/lost.ogg"));
        return sounds;
    }

    ~SoundManagerTest() override {
        g_CSVConfig = std::move(tables);
        g_CSVHashConfig = std::move(index);
    }

    CSVConfig tables = std::exchange(g_CSVConfig, {});  // other tests may have read the game's own
    CSVHashConfig index = std::exchange(g_CSVHashConfig, {});
    const int quiet = setenv("SDL_AUDIODRIVER", "dummy", 1);
    ScratchFolder scratch;
    Files files{scratch.path, {}};
    Settings settings{scratch.path / "settings.json"};
    ManualClock clock;
    SoundEngine engine{files, clock};
};

TEST_F(SoundManagerTest, MusicPausesAndGoesOnWithItsSwitch) {
    QORSoundManager sounds = start();
    sounds.playBackgroundMusic(1);
    const auto playing = engine.playing();
    EXPECT_THAT(playing, SizeIs(1));
    sounds.SwitchMuteMusic();
    sounds.SwitchMuteMusic();
    EXPECT_EQ(engine.playing(), playing) << "it goes on where it was";
    sounds.playBackgroundMusic(2);
    EXPECT_THAT(engine.playing(), SizeIs(1));
    EXPECT_NE(engine.playing(), playing);
    sounds.playBackgroundMusic(9);
    EXPECT_THAT(engine.playing(), IsEmpty());
}

TEST_F(SoundManagerTest, MusicAskedForWhileOffStartsLater) {
    start().OpenMuteBGMusic();
    QORSoundManager sounds = start();  // the next run remembers the switch
    sounds.playBackgroundMusic(1);
    EXPECT_THAT(engine.playing(), IsEmpty());
    sounds.CloseMuteBGMusic();
    EXPECT_THAT(engine.playing(), SizeIs(1));
}

TEST_F(SoundManagerTest, EffectsOffLeavesOnlyMusic) {
    QORSoundManager sounds = start();
    const auto all = [&] {
        sounds.PlayEffect_UI(EnumSoundEffectUI::btnClick);
        sounds.PlayEffect_Game(EnumSoundArmyState::attack, 101);
        sounds.PlayEffect_Game(EnumSoundArmyState::dead, 101);      // no such sound
        sounds.PlayEffect_Game(EnumSoundBuildState::collect, 404);  // nor such a building
        sounds.PlayEffect_Loading(Jingle::StartUp);
    };
    sounds.playBackgroundMusic(1);
    const int music = engine.playing().at(0);
    all();
    EXPECT_THAT(engine.playing(), SizeIs(4));
    sounds.OpenMuteEffect();
    all();
    sounds.PlayEffect_Loading(Jingle::Loading);
    EXPECT_THAT(engine.playing(), ElementsAre(music));
}

TEST_F(SoundManagerTest, TheLoadingJingleStandsInForMusic) {
    QORSoundManager sounds = start();
    sounds.playBackgroundMusic(1);
    sounds.PlayEffect_Loading(Jingle::Loading);
    EXPECT_THAT(engine.playing(), SizeIs(1));
    sounds.playBackgroundMusic(2);
    EXPECT_THAT(engine.playing(), SizeIs(1));
}
