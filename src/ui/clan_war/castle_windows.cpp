// Troops for the war castles: asking for them, and giving them.
#include <fmt/format.h>

#include <string>
#include <vector>

#include "config/design_config.h"
#include "game.h"
#include "guild/war/war_messages.h"
#include "guild/war/war_rights.h"
#include "player/player.h"
#include "ui/clan_war/pages.h"
#include "ui/clan_war/war_windows.h"
#include "ui/common/pieces/text_popup.h"
#include "ui/common/pieces/troop_picker.h"
#include "ui/common/window_registry.h"

namespace {

// Asks for troops for the player's own war castle; the window needs no data from whoever opens it.
class WarTroopRequest : public TextPopup {
public:
    explicit WarTroopRequest(const WindowSetup& setup)
        : TextPopup(setup, "请求增援", g_DesignConfig.reinforce_request_string) {}

private:
    // Sends the text as it is and reports success each time.
    bool send(const std::string& text) override {
        requestWarTroops(player(), text);
        return true;
    }
};

// Gives soldiers to a base in the current war, one for each pick. It keeps only the owner's id and
// looks up the war at each call, so the overrides must cope with there being none.
class QoRUIGuildWarPanelReinforce : public TroopPicker {
public:
    explicit QoRUIGuildWarPanelReinforce(const WindowSetup& setup) : TroopPicker(setup) { follow({Topic::ClanWar}); }

    void opened(const WarCastleOwner& owner) { target_id = owner.roleId; }
    static std::vector<WarCastleOwner> examples(Game& game) {
        return {{GetClanWarData(*game.MyPlayer, exampleWar(game))->myClan.GetMemberIdByIndex(2)}};
    }

private:
    Heading heading() const override {
        const QorGuildWarData* war = GetCurClanWarData(player());
        // Without a war or a matching member the title goes without a name.
        const p_war_member* owner = war ? war->GetClanMemberInfo(target_id) : nullptr;
        return {.title = owner ? "增援 " + owner->name : "增援",
                .caption = "已增援",
                .used = unitsGivenInWar(player(), target_id),
                .limit = g_DesignConfig.reinforce_limit,
                .hint = hint()};
    }

    // Reasons come in order of weight: a full castle hides the player's own limit, and that hides
    // an empty camp. With 0 places left and the limit reached as well, the player reads that the
    // base is full.
    std::string hint() const {
        const int room = roomInWarCastle(player(), target_id);
        if (room <= 0) return "这个据点已经满了";
        if (unitsGivenInWar(player(), target_id) >= g_DesignConfig.reinforce_limit)
            return "这个据点你已经尽力了，多谢！";
        if (player().armyCampMgr.troopList.empty()) return "集结地里没有士兵，先去训练一些吧";
        return fmt::format("点一下送出一个士兵。这个据点还有{}个空位", room);
    }

    Choice choice(int troopType) const override {
        const QorGuildWarData* war = GetCurClanWarData(player());
        return {.level = getTechnologyLevelByType(player().labMgr, troopType),
                .left = numOf(player().armyCampMgr.troopList, troopType),
                .given = war ? war->GetMyClanDonateNumberByTypeID(player().pId, target_id, troopType) : 0,
                .enabled = mayGiveWarTroop(player(), target_id, troopType)};
    }

    void pick(int troopType) override { donateWarTroop(player(), target_id, troopType); }

    std::int64_t target_id = 0;
};

}  // namespace

void registerWarCastleWindows(WindowRegistry& windows) {
    windows.add<WarTroopRequest>(war_request_ui);
    windows.add<QoRUIGuildWarPanelReinforce>(war_reinforce_ui);
}

// Names the same two windows as the registration above, so one added there must be added here as
// well to be closed with them.
void closeWarCastleWindows(WindowHost& windows) {
    windows.closePage(war_request_ui.key);
    windows.closePage(war_reinforce_ui.key);
}
