/*
 * Marks the next thing to tap in a fight with a pulsing light and a hand. The fight is asked for
 * that target again every frame, so the mark moves on as the answer changes. Once there is no
 * answer the mark is removed, and only another call of showBattleHelpFinger brings it back.
 */
#include "guideline/battle_finger.h"

#include "engine/figure/figure.h"
#include "engine/layout/ui.h"
#include "engine/node/action.h"
#include "engine/node/sprite.h"
#include "engine/node/stage.h"
#include "game.h"
#include "game_manager.h"
#include "guideline/scene_checks.h"
#include "scene/battle/attack_scene.h"
#include "ui/common/depths.h"

void BattleFinger::showBattleHelpFinger(MapPoint cell) {
    removeBattleHelpFinger();
    cell_ = cell;
    if (auto* fight = game_.Manager->sceneAs<AttackScene>()) fight->bringIntoSight(cell);
    finger_ = std::make_shared<Node>();
    Sprite& light = finger_->make<Sprite>(game_.host.ui.picture("res/mask.png"));
    // As `done` goes from 0 to 1, the disc grows from 0.2 to 0.7 and fades out from 0.8: halfway
    // it has scale 0.45 and opacity 0.4.
    light.run(repeatForever(::follow(0.8f, [](Node& disc, float done) {
        disc.setScale(0.2f + 0.5f * done);
        disc.setOpacity(0.8f * (1 - done));
    })));
    Figure& hand = finger_->add(game_.host.figures.makeFrom("res/effect/newbie/xs_shouzhi"));
    hand.setAnchor({0, 1});
    hand.setPosition({-26, 34});  // so that the tip of the finger points at the target
    hand.play("Animation1", true);
    game_.host.stage.scene()->add(finger_, depths::guideFinger);
    updater_ = game_.timers.eachFrame([this](double) { follow(); });
    // Without this call the finger would stand at its default position until the first frame
    // update.
    follow();
}

void BattleFinger::removeBattleHelpFinger() {
    updater_.disconnect();
    if (const auto gone = std::exchange(finger_, nullptr)) gone->removeFromParent();
}

std::optional<Rect> BattleFinger::pointsAt() const {
    AttackScene* fight = finger_ && !isTransition(game_) ? game_.Manager->sceneAs<AttackScene>() : nullptr;
    const auto next = fight && fight->battle().battleState() != Battle::Over ? fight->nextToTap(cell_) : std::nullopt;
    return next ? next->box() : std::nullopt;
}

void BattleFinger::follow() {
    const auto box = pointsAt();
    if (!box) return removeBattleHelpFinger();
    finger_->setPosition(box->centre());
}
