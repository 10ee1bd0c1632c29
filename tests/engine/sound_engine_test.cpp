#include "engine/sound_engine.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <chrono>
#include <cstdlib>
#include <thread>
#include <vector>

#include "core/log.h"
#include "core/scratch_folder.h"
#include "engine/silence.h"

using testing::ElementsAre;

class SoundEngineTest : public testing::Test {
protected:
    SoundEngineTest() {
        for (const auto* name : {"music.mp3", "other.wav", "click.wav"}) files.writeWhole(name, silence(60));
        files.writeWhole("short.wav", silence(0.05));
        files.writeWhole("broken.wav", "no sound");
    }

    const int quiet = setenv("SDL_AUDIODRIVER", "dummy", 1);
    ScratchFolder scratch;
    Files files{scratch.path, {}};
    ManualClock clock;
    SoundEngine engine{files, clock};
};

TEST_F(SoundEngineTest, SoundsAreSteeredByTheirIds) {
    const int music = engine.playMusic({.file = "music.mp3", .loop = true});
    const int click = engine.playEffect({.file = "click.wav"});
    const int loop = engine.playEffect({.file = "short.wav", .loop = true});
    EXPECT_GT(music, 0);
    engine.pause(music);
    EXPECT_THAT(engine.playing(), ElementsAre(music, click, loop)) << "a paused sound can go on";
    engine.resume(music);
    engine.stop(click);
    EXPECT_THAT(engine.playing(), ElementsAre(music, loop));
    engine.stopAllBut(music);
    EXPECT_THAT(engine.playing(), ElementsAre(music));

    const int next = engine.playMusic({.file = "other.wav"});
    engine.stop(music);
    EXPECT_THAT(engine.playing(), ElementsAre(next)) << "an old id stops nothing new";
    engine.stopAll();
    EXPECT_THAT(engine.playing(), ElementsAre());
}

TEST_F(SoundEngineTest, CrowdsMakeTheNoiseOfAFew) {
    const Sound strike{.file = "click.wav", .mostCopies = 2, .leastDelay = 0.1};
    const auto start = [&] { return engine.playEffect(strike) > 0; };
    EXPECT_TRUE(start());
    EXPECT_FALSE(start()) << "too soon";
    clock.advance(0.1);
    EXPECT_TRUE(start());
    clock.advance(0.1);
    EXPECT_FALSE(start()) << "two play already";
    EXPECT_GT(engine.playEffect({.file = "short.wav"}), 0) << "others aren't held up";
}

TEST_F(SoundEngineTest, ASoundThatHasEndedIsGone) {
    engine.playEffect({.file = "short.wav"});
    for (int i = 0; i < 30000 && !engine.playing().empty(); ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    EXPECT_THAT(engine.playing(), ElementsAre());
}

TEST_F(SoundEngineTest, FilesThatCannotBePlayedCostOneLineEach) {
    const LogCapture log;
    for (int i = 0; i < 3; ++i)
        for (const auto* file : {"broken.wav", "missing.wav"}) EXPECT_EQ(engine.playEffect({.file = file}), 0);
    for (int i = 0; i < 3; ++i) EXPECT_EQ(engine.playMusic({.file = "missing.ogg"}), 0);
    EXPECT_EQ(log.lines().size(), 3u);
}

TEST(Limiter, TurnsDownOnlyWhatTheDeviceCantPlay) {
    Limiter limiter;
    const auto after = [&limiter](float loud) {
        std::vector<float> mix{0.5f * loud, -loud};
        limiter.apply(mix);
        return mix;
    };
    EXPECT_EQ(after(0.8f), (std::vector{0.4f, -0.8f}));
    EXPECT_EQ(after(4), (std::vector{0.5f, -1.0f})) << "the whole mix keeps its shape";
    EXPECT_GT(after(0.8f)[1], -0.5f) << "it comes back slowly";
    for (int buffer = 0; buffer < 50; ++buffer) after(0.8f);
    EXPECT_EQ(after(0.8f), (std::vector{0.4f, -0.8f}));
}
