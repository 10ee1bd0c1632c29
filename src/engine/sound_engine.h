#pragma once

#include <SDL_mixer.h>

#include <map>
#include <memory>
#include <span>
#include <string>
#include <vector>

#include "core/clock.h"
#include "core/io/files.h"

// A sound file and how it is played.
struct Sound {
    std::string file;
    double volume = 1;  // 0 to 1
    bool loop = false;
    int mostCopies = 1;     // of this sound at the same time; a further one isn't started
    double leastDelay = 0;  // seconds between two starts
};

// Turns a mix down while it is louder than the device can play, and slowly up again.
class Limiter {
public:
    void apply(std::span<float> samples);  // one buffer after the other

private:
    float gain_ = 1;
};

// Plays sounds under positive ids; an id stays good until its sound has ended. Music is read while it plays, and there
// is one at a time; effects are short, and each file is read when it is first played. On a machine without a sound
// device everything runs as if it had one, unheard.
class SoundEngine {
public:
    SoundEngine(const Files& files, const Clock& clock);

    int playMusic(const Sound& sound);  // 0: nothing plays
    int playEffect(const Sound& sound);
    void pause(int id);
    void resume(int id);
    void stop(int id);
    void stopAll() { stopAllBut(0); }
    void stopAllBut(int id);
    std::vector<int> playing() const;  // the paused ones too

private:
    struct Device {
        Device();
        ~Device();
    };
    struct Free {
        void operator()(Mix_Chunk* chunk) const;
        void operator()(Mix_Music* music) const;
    };
    struct Voice {
        int id = 0;
        std::string file;
    };

    bool mayStart(const Sound& sound);
    static std::unique_ptr<Mix_Chunk, Free> readSound(const char* path);
    Mix_Chunk* readOnce(const std::string& file);
    int channelOf(int id) const;  // -1: none
    bool isMusic(int id) const;

    const Files& files_;
    const Clock& clock_;
    Device device_;  // ends after all that plays on it
    std::unique_ptr<Mix_Music, Free> music_;
    int musicId_ = 0;
    std::map<std::string, std::unique_ptr<Mix_Chunk, Free>> effects_;
    std::map<std::string, double> lastStart_;
    std::vector<Voice> voices_;  // what each channel has played last
    int lastId_ = 0;
};
