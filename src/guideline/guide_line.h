#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "core/connection.h"
#include "engine/node/target.h"
#include "guideline/guide_tables.h"

class BattleFinger;
class Game;
class GuideLineAction;

// The tutorial's director: it knows how far the player has come, plays the step list that is next, and knows by name
// what may be pointed at. Where a list can't go on, the player is free until the village is at rest and nothing stands
// in the list's way; then it is offered again.
class GuideLine {
public:
    explicit GuideLine(Game& game);
    ~GuideLine();

    // The beginner's guide.
    int step = 0;  // its next list, from 1; 0 until the server has named it
    void run();
    void runAsNextStep(StepList list);  // plays this list in place of the next one
    void updateStep();
    bool hidesName() const { return hidesName_; }  // the village has none until the player gives it one
    void showName(bool shown);

    // The optional guides. Without a type, the one that runs is meant.
    using Type = std::optional<EnumGuildType>;
    Type currentGuildType;
    void runOptional(EnumGuildType type);
    Type checkOptionalGuild();
    int GetGuildStep(Type type = {});
    bool IsFinish(Type type = {});
    void UpdateGuideStep(std::optional<int> next = {}, Type type = {});
    void FinishStep(bool finished = true, Type type = {});

    GuideRows g_GuideLineData1;  // filled when a guide first runs, but for rows that exist by then
    std::map<int, GuideProgress> g_GuildLineStep = startingProgress();

    // What the lists remember.
    int battleFlag = -1;  // the stars of the last fight; 0 after a defeat or when nothing was deployed; -1 none yet
    bool retry = false;   // the fight of the present list has failed
    bool keepsShield = false;  // the player would rather not end his shield for a raid
    std::string sentName;      // the village name that was last sent to the server

    bool isRunning() const { return running_.has_value(); }
    void abandon();  // ends the guide that runs; it doesn't count as done
    bool isSuspended() const { return suspension_.has_value(); }
    std::optional<Rect> pointsAt() const;  // where the player is to tap now
    BattleFinger& finger() { return *finger_; }

    // Windows name their controls here: setKeyNode("ButtonShop", targetOf(shop)).
    void setKeyNode(std::string name, Target target) { keynodes_.insert_or_assign(std::move(name), std::move(target)); }
    void clearKeyNode(const std::string& name) { keynodes_.erase(name); }
    const Target* getKeyNode(std::string_view name) const {  // null for a name that nobody has given
        const auto found = keynodes_.find(name);
        return found == keynodes_.end() ? nullptr : &found->second;
    }

private:
    struct Suspension {
        double restNeeded = 0, rested = 0, lasted = 0;  // seconds
    };

    void start(EnumGuildType type);
    int stepNow();
    const StepList* listNow();
    void poll();
    void playList();
    void release();
    void awaitRest();
    void end();
    Type typeMeant(Type type) const { return type ? type : currentGuildType; }
    void saveProgress(EnumGuildType type);

    Game& game_;
    std::map<std::string, Target, std::less<>> keynodes_;
    std::unique_ptr<GuideLineAction> action_;  // while a guide runs
    std::unique_ptr<BattleFinger> finger_;
    Type running_;
    int playedStep_ = 0;         // of the list that plays, or has played last
    std::size_t heardUpTo_ = 0;  // the action at which that list released the player
    int releases_ = 0;           // of that list
    std::optional<Suspension> suspension_;
    bool hidesName_ = false;
    Connection polling_;
};
