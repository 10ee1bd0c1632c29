#pragma once

#include <memory>
#include <optional>
#include <string>

#include "core/connection.h"
#include "guideline/guide_action.h"
#include "guideline/guide_talk.h"

class GuideMask;
struct Touch;

// Plays the actions of a guide one after the other, on a layer that follows the running scene. The layer decides
// which fingers reach the game. It lies below dialogs and tips, so what the game asks can always be answered.
class GuideLineAction {
public:
    static constexpr double pollSeconds = 0.1;
    enum class Result {
        Playing,
        Finished,
        Released,  // what the action waits for can't come: the player is free again
    };

    explicit GuideLineAction(Game& game);
    ~GuideLineAction();

    // Dialogues before the action `heardUpTo` are left out: the player heard them before the guide last let him go.
    void action_sequence(GuideActions descs, std::size_t heardUpTo = 0);
    Result poll();
    void stop();
    std::size_t reached() const { return index_; }

    void holdTouches() { holding_ = true; }   // until the next sequence or `stop`
    void showHint(const std::string& words);  // empty: none
    std::optional<Rect> pointsAt() const;     // the lit target, or the dialogue box

private:
    struct Progress {  // of one action
        std::optional<Target> target;
        bool clicked = false, pressed = false, refused = false;
        double missing = 0, waited = 0;  // seconds without a target; seconds of the wait after the tap
        std::optional<double> settling;
    };

    const GuideActionDesc* playing() const { return index_ < descs_.size() ? &descs_[index_] : nullptr; }
    void action(std::size_t index);
    Result test(const GuideActionDesc& desc);
    Result awaitTap(const GuideActionDesc& desc);
    Result awaitState(const GuideActionDesc& desc);
    bool findTarget(const GuideActionDesc& desc);
    bool standsAside() const;
    bool guards() const;
    bool takeTouch(const Touch& touch);
    bool takeBackKey();
    void follow();

    Game& game_;
    std::shared_ptr<Node> layer_;
    GuideMask& mask_;
    Widget& hint_;
    GuideLineTalk talk_;
    GuideActions descs_;
    std::size_t index_ = 0, heardUpTo_ = 0;
    Progress now_;
    bool holding_ = false;
    Connection backKey_;
    Connections listening_;
};
