#pragma once

#include <cstdint>
#include <memory>

#include "core/connection.h"
#include "player/events.h"
#include "scene/clan_war/strip_map.h"
#include "scene/scenes.h"
#include "ui/clan_war/main_panel.h"
#include "ui/clan_war/result_panel.h"
#include "ui/clan_war/start_panel.h"

class Game;
class GameManager;
struct ClanWarDataChanged;

// The scene of a clan war: the two strips side by side, and over them the panels of the war's state. Maps and panels
// always show the same war. Its windows are those of the village.
class GuildWarMainView : public SceneView {
public:
    GuildWarMainView(Game& game, const ClanWarEntry& entry);

    std::shared_ptr<Node> root() override { return root_; }
    std::optional<Target> targetNamed(const std::string& name) override;  // "castle_3", on the map that is shown

    GuildWarMapView& shownMap() { return mapOf(shown_.clanType); }

private:
    GuildWarMapView& mapOf(TblShowClanType side) { return side == clanType_Allie ? spriteMapMine : spriteMapEnemy; }
    void hear(const Event& event);
    void warChanged(const ClanWarDataChanged& change);
    void updateScene(const ClanWarEntry& entry, float seconds);
    void follow(std::int64_t battleId, int state);
    void drawMaps();
    void scrollTo(std::int64_t role, float seconds);
    void ChangeShowScene(TblShowClanType side, float seconds);
    void SetHudShowModule();
    void select(int idx);

    Game& game_;
    ClanWarEntry shown_;
    // The player has asked for a new war: its search is shown once it begins, even in place of a past war.
    bool askedForSearch_ = false;
    std::shared_ptr<Node> root_;
    Node& layerHud;
    GuildWarMapView spriteMapMine, spriteMapEnemy;
    QoRUIGuildWarMainUI hudMain;
    QoRUIGuildWarStartUI hudStart;
    QoRUIGuildWarResultUI hudResult;
    Connection listening_;
};

void registerClanWarScene(GameManager& manager);
