#pragma once

#include "core/settings.h"

// What the device remembers, by family. Each family is a light view on the same settings.
using UserConfig = Settings;

class PlayerConfig {
public:
    explicit PlayerConfig(UserConfig& config) : config_(config) {}

    // The name by which the server knows this device, the only key to its village. It is the first line of the file
    // `account` beside the settings, which nothing else is written to; names that it had before stand below. None: the
    // device has never logged in. Older versions kept it among the settings: it moves at the next login.
    std::string getAccountName() const;
    // In place of the name that the game has logged in with. False, and nothing is stored: another game on this device
    // has stored its own since, or the disk refuses.
    bool setAccountName(std::string_view name, std::string_view inPlaceOf = "");
    // Why the device can't know its village. Whoever logs in all the same begins a new one.
    std::optional<FileFault> fault() const;

    bool getTrophyWarn() const { return config_.getBool("PlayerTrophyWarn", true); }  // the league mark of the HUD
    void setTrophyWarn(bool warn) { config_.setBool("PlayerTrophyWarn", warn); }

    std::filesystem::path accountFile() const { return config_.file().parent_path() / "account"; }

private:
    bool store(std::string_view name, std::string_view inPlaceOf);

    UserConfig& config_;
};

class SystemConfig {
public:
    explicit SystemConfig(UserConfig& config) : config_(config) {}

    double getBGEffectVolume() const { return config_.getDouble("SystemBGEffectVolume", 1); }  // 0 to 1
    void setBGEffectVolume(double volume) { config_.setDouble("SystemBGEffectVolume", volume); }
    double getBGVolume() const { return config_.getDouble("SystemBGVolume", 1); }  // of the music
    void setBGVolume(double volume) { config_.setDouble("SystemBGVolume", volume); }
    bool getMuteBGEffect() const { return config_.getBool("SystemMuteBGEffect"); }
    void setMuteBGEffect(bool mute) { config_.setBool("SystemMuteBGEffect", mute); }
    bool getMuteBGMusic() const { return config_.getBool("SystemMuteBGMusic"); }
    void setMuteBGMusic(bool mute) { config_.setBool("SystemMuteBGMusic", mute); }
    std::int64_t getTraining() const { return config_.getInteger("SystemTraining", 1); }  // mark of the tutorial
    void setTraining(std::int64_t mark) { config_.setInteger("SystemTraining", mark); }

private:
    UserConfig& config_;
};

// Server seconds.
class ClanwarConfig {
public:
    explicit ClanwarConfig(UserConfig& config) : config_(config) {}

    double getClanWarStartTime() const { return config_.getDouble("ClanwarClanWarStartTime"); }
    void setClanWarStartTime(double time) { config_.setDouble("ClanwarClanWarStartTime", time); }
    double getLatelyLogTime() const { return config_.getDouble("ClanwarLatelyLogTime"); }  // newest war that was marked
    void setLatelyLogTime(double time) { config_.setDouble("ClanwarLatelyLogTime", time); }

private:
    UserConfig& config_;
};
