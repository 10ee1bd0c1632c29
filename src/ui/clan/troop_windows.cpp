// Troops for the clan castles at home: asking for them, and giving them.
#include <fmt/format.h>

#include <cstdint>
#include <string>
#include <vector>

#include "config/design_config.h"
#include "config/tables.h"
#include "core/text.h"
#include "game.h"
#include "guild/clan_records.h"
#include "guild/donations.h"
#include "player/player.h"
#include "ui/clan/pages.h"
#include "ui/common/dialogs.h"
#include "ui/common/pieces/text_popup.h"
#include "ui/common/pieces/troop_picker.h"
#include "ui/common/window_registry.h"

namespace {

constexpr const char* requestTitle = "请求增援";

// Asks the clan for troops with a text of the player's own. opened() stores clearCD, and send()
// passes it on together with the text.
class ReinforceRequestPopup : public TextPopup {
public:
    explicit ReinforceRequestPopup(const WindowSetup& setup)
        : TextPopup(setup, requestTitle, g_DesignConfig.reinforce_request_string) {}

    void opened(const TroopRequest& request) { clearCD_ = request.clearCD; }
    static std::vector<TroopRequest> examples(Game&) { return {{}}; }

private:
    // A text with forbidden words isn't sent: a message box says why, and the false result tells
    // TextPopup that nothing went out.
    bool send(const std::string& text) override {
        const bool clean = g_WordFilter.isClean(text);
        if (clean)
            requestTroops(player(), text, clearCD_);
        else
            game.dialogs->showMBox(popupText::hint, popupText::forbiddenWords);
        return clean;
    }

    bool clearCD_ = false;
};

// Gives soldiers to a clan mate, one for each pick. The overrides share only target_id and look up
// the request, the camp and the laboratory anew at each call, so what they return follows the
// player's current data.
class QoRReinforceUI : public TroopPicker {
public:
    explicit QoRReinforceUI(const WindowSetup& setup) : TroopPicker(setup) { follow({Topic::Chat}); }

    void opened(const DonationTarget& target) { target_id = target.roleId; }
    static std::vector<DonationTarget> examples(Game& game);

private:
    Heading heading() const override;
    Choice choice(int troopType) const override;
    void pick(int troopType) override { donateTroop(player(), target_id, troopType); }
    std::string hint() const;
    const PlayerDonateData& request() const { return getPlayerDonateInfo(player(), target_id); }

    std::int64_t target_id = 0;
};

// Every clan mate who asks, and last somebody who doesn't.
std::vector<DonationTarget> QoRReinforceUI::examples(Game& game) {
    std::vector<DonationTarget> targets;
    for (const auto& [id, request] : game.MyPlayer->of<GuildDonateData>().playerDonateData)
        if (id != game.MyPlayer->pId && request.room() > 0) targets.push_back({id});
    targets.emplace_back();
    return targets;
}

TroopPicker::Heading QoRReinforceUI::heading() const {
    const QorGuildData* clan = GetMyClanData(player());
    // Without a clan, or when the target isn't among its members, the title simply goes without a
    // name.
    const p_clan_member* target = clan ? clan->FindMemberInfo(target_id) : nullptr;
    return {.title = target ? "增援 " + target->role_name : "增援",
            .caption = "已增援",
            .used = request().myArmy.rawcount,
            .limit = g_DesignConfig.reinforce_limit,
            .hint = hint()};
}

// The first reason that holds is the one told. A full castle comes before the player's own limit,
// so with both reached the player reads that the castle is full. Only when nothing stands in the
// way is the free room named.
std::string QoRReinforceUI::hint() const {
    if (request().room() <= 0) return "对方的城堡已经满了";
    if (request().myArmy.rawcount >= g_DesignConfig.reinforce_limit) return "这次请求你已经尽力了，多谢！";
    if (player().armyCampMgr.troopList.empty()) return "集结地里没有士兵，先去训练一些吧";
    return fmt::format("点一下送出一个士兵。对方的城堡还有{}个空位", request().room());
}

TroopPicker::Choice QoRReinforceUI::choice(int troopType) const {
    return {.level = getTechnologyLevelByType(player().labMgr, troopType),
            .left = numOf(player().armyCampMgr.troopList, troopType),
            .given = request().myArmy.getArmyCount(troopType),
            .enabled = whyNoDonation(player(), target_id, troopType) == NoDonation::None};
}

}  // namespace

// With a price the player must first agree in the shopping dialog, and only then does the request
// window open. A price of 0 opens it at once with clearCD false; a price of 5 asks first and opens
// it with clearCD true. The price itself isn't handed to the window.
void callbackReinforceRequest(Game& game, int price) {
    // Holds price by value, because the dialog may call this after the function has returned.
    const auto open = [&game, price] { game.g_UIMgr->openPage(reinforce_ui, {.clearCD = price > 0}); };
    if (price <= 0) return open();
    game.dialogs->showShoppingDialogue({.title = requestTitle,
                                        .text = fillText(g_DesignConfig.request_confirm_msg, price),
                                        .price = price,
                                        .picture = "army"},
                                       open);
}

void registerClanTroopWindows(WindowRegistry& windows) {
    windows.add<ReinforceRequestPopup>(reinforce_ui);
    windows.add<QoRReinforceUI>(donate_ui);
}
