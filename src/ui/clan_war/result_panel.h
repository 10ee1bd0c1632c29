#pragma once

#include <cstdint>
#include <functional>
#include <string_view>

#include "ui/clan_war/scene_panel.h"

class WarSide;

// How a war has ended. It can be put aside for a look at the map.
class QoRUIGuildWarResultUI final : public WarScenePanel {
public:
    QoRUIGuildWarResultUI(Game& theGame, Node& layer);

    std::function<void()> onStartNew;

    void UpdateControl(int state, std::int64_t warId);
    void showResult(bool shown);

private:
    void refresh() override;
    void showClan(std::string_view whose, const WarSide& side);
    void showScore(std::string_view whose, const WarSide& side);

    std::int64_t warId_ = 0;
};
