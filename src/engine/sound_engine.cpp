#include "engine/sound_engine.h"

#include <SDL2/SDL.h>
#include <SDL2/SDL_mixer.h>

#include <algorithm>
#include <cmath>

#include "core/log.h"

namespace {
constexpr int kRate = 44100;         // of all our files, so that nothing is converted
constexpr int kBufferFrames = 1024;  // 23 ms
constexpr int kChannels = 32;

int mixerVolume(double volume) { return static_cast<int>(std::lround(std::clamp(volume, 0.0, 1.0) * MIX_MAX_VOLUME)); }

// Mixes in floating point: whole numbers would be cut off at full loudness before the limiter sees their sum.
bool openDevice() {
    return SDL_InitSubSystem(SDL_INIT_AUDIO) == 0 && Mix_OpenAudio(kRate, AUDIO_F32SYS, 2, kBufferFrames) == 0;
}

// The library has one device for the whole process, which every engine shares; so they share its limiter, too.
void limitMix(void*, unsigned char* bytes, int size) {
    static Limiter limiter;
    limiter.apply({reinterpret_cast<float*>(bytes), static_cast<std::size_t>(size) / sizeof(float)});
}
}  // namespace

void Limiter::apply(std::span<float> samples) {
    constexpr float recovery = 0.05f;  // gained back with each buffer
    float peak = 0;
    for (const float sample : samples) peak = std::max(peak, std::abs(sample));
    gain_ = std::min(gain_ + recovery, 1.0f);
    if (peak * gain_ > 1) gain_ = 1 / peak;
    if (gain_ < 1)
        for (float& sample : samples) sample *= gain_;
}

SoundEngine::Device::Device() {
    if (!openDevice()) {
        devLog("no sound device: {}", SDL_GetError());
        SDL_QuitSubSystem(SDL_INIT_AUDIO);
        SDL_SetHintWithPriority(SDL_HINT_AUDIODRIVER, "dummy", SDL_HINT_OVERRIDE);
        openDevice();
    }
    Mix_AllocateChannels(kChannels);
    Mix_SetPostMix(limitMix, nullptr);
}

SoundEngine::Device::~Device() {
    Mix_CloseAudio();
    SDL_QuitSubSystem(SDL_INIT_AUDIO);
}

void SoundEngine::Free::operator()(Mix_Chunk* chunk) const { Mix_FreeChunk(chunk); }
void SoundEngine::Free::operator()(Mix_Music* music) const { Mix_FreeMusic(music); }

SoundEngine::SoundEngine(const Files& files, const Clock& clock) : files_(files), clock_(clock), voices_(kChannels) {}

int SoundEngine::playMusic(const Sound& sound) {
    const auto path = files_.find(sound.file);
    // The library tells the format by the content, as names in the tables may end in .mp3 whatever the file is.
    std::unique_ptr<Mix_Music, Free> next(path ? Mix_LoadMUS_RW(SDL_RWFromFile(path->c_str(), "rb"), 1) : nullptr);
    if (!next) {
        logOnce(sound.file, "can't play {}: {}", sound.file, path ? Mix_GetError() : "no such file");
        return 0;
    }
    Mix_HaltMusic();
    music_ = std::move(next);
    Mix_VolumeMusic(mixerVolume(sound.volume));
    musicId_ = Mix_PlayMusic(music_.get(), sound.loop ? -1 : 1) == 0 ? ++lastId_ : 0;
    return musicId_;
}

std::unique_ptr<Mix_Chunk, SoundEngine::Free> SoundEngine::readSound(const char* path) {
    // The library would leave an open file behind when it doesn't know the format.
    const std::unique_ptr<SDL_RWops, decltype(&SDL_RWclose)> file(SDL_RWFromFile(path, "rb"), SDL_RWclose);
    return std::unique_ptr<Mix_Chunk, Free>(file ? Mix_LoadWAV_RW(file.get(), 0) : nullptr);
}

Mix_Chunk* SoundEngine::readOnce(const std::string& file) {
    const auto [found, isNew] = effects_.try_emplace(file);
    if (isNew) {
        const auto path = files_.find(file);
        if (path) found->second = readSound(path->c_str());
        if (!found->second) devLog("can't play {}: {}", file, path ? Mix_GetError() : "no such file");
    }
    return found->second.get();
}

// Fifty soldiers who strike in one frame make the noise of a few.
bool SoundEngine::mayStart(const Sound& sound) {
    const auto last = lastStart_.find(sound.file);
    if (last != lastStart_.end() && clock_.steady() - last->second < sound.leastDelay) return false;
    int copies = 0;
    for (int channel = 0; channel < kChannels; ++channel)
        copies += Mix_Playing(channel) && voices_[channel].file == sound.file;
    return copies < sound.mostCopies;
}

int SoundEngine::playEffect(const Sound& sound) {
    Mix_Chunk* chunk = readOnce(sound.file);
    const int channel = Mix_GroupAvailable(-1);
    if (!chunk || channel < 0 || !mayStart(sound)) return 0;
    Mix_Volume(channel, mixerVolume(sound.volume));
    if (Mix_PlayChannel(channel, chunk, sound.loop ? -1 : 0) < 0) return 0;
    lastStart_[sound.file] = clock_.steady();
    voices_[channel] = {++lastId_, sound.file};
    return lastId_;
}

int SoundEngine::channelOf(int id) const {
    for (int channel = 0; channel < kChannels; ++channel)
        if (id > 0 && voices_[channel].id == id && Mix_Playing(channel)) return channel;
    return -1;
}

bool SoundEngine::isMusic(int id) const { return id > 0 && musicId_ == id && Mix_PlayingMusic(); }

void SoundEngine::pause(int id) {
    if (isMusic(id))
        Mix_PauseMusic();
    else if (const int channel = channelOf(id); channel >= 0)
        Mix_Pause(channel);
}

void SoundEngine::resume(int id) {
    if (isMusic(id))
        Mix_ResumeMusic();
    else if (const int channel = channelOf(id); channel >= 0)
        Mix_Resume(channel);
}

void SoundEngine::stop(int id) {
    if (isMusic(id))
        Mix_HaltMusic();
    else if (const int channel = channelOf(id); channel >= 0)
        Mix_HaltChannel(channel);
}

void SoundEngine::stopAllBut(int id) {
    for (const int other : playing())
        if (other != id) stop(other);
}

std::vector<int> SoundEngine::playing() const {
    std::vector<int> ids;
    if (isMusic(musicId_)) ids.push_back(musicId_);
    for (int channel = 0; channel < kChannels; ++channel)
        if (Mix_Playing(channel)) ids.push_back(voices_[channel].id);
    return ids;
}
