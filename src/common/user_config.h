#pragma once

#include "core/settings.h"

// What the device remembers, by family. Each family is a light view on the same settings.
using UserConfig = Settings;

class PlayerConfig {
public:
    explicit PlayerConfig(UserConfig& config) : config_(config) {}

    // As the server named it last.
    std::string getAccountName() const { return config_.getString("PlayerAccountName"); }
    void setAccountName(std::string_view name) { config_.setString("PlayerAccountName", name); }
    bool getTrophyWarn() const { return config_.getBool("PlayerTrophyWarn", true); }  // the league mark of the HUD
    void setTrophyWarn(bool warn) { config_.setBool("PlayerTrophyWarn", warn); }

private:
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
