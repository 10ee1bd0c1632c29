/*
 * Shows the player's arena team beside an opponent from the server and starts the fight. Opening
 * the window forgets the last opponent, asks for the own team and requests an opponent; the answer
 * lands in opponent_ and marks the window stale, so that refresh draws both sides again. The
 * button for another opponent takes the same path with a different flag. Until an answer has come,
 * the opposing side is drawn from an empty record, with dashes for its figures.
 */
#include <fmt/format.h>

#include <algorithm>
#include <optional>

#include "core/log.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "net/requests.h"
#include "player/building/shop_goods.h"
#include "player/card/arena.h"
#include "player/card/arena_rules.h"
#include "player/player.h"
#include "ui/arena/pages.h"
#include "ui/arena/team_cells.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/tips.h"
#include "ui/common/window_registry.h"
#include "ui/shop/pages.h"

namespace {

// The opposing cells are counted from here, while showOwnHeroes counts the own ones from 1. The
// third opposing card (i = 2) goes to "Panel_Hero8".
constexpr int firstOpposingCell = 6;  // "Panel_Hero6"

std::string portraitOf(int heroType) {
    const HeroRow* row = g_CSVHashConfig.hero.find(heroType);
    return row ? row->image : "";
}

// The opponent whom the arena offers, beside the own team. The server decides whether a fight or another opponent can
// be had.
class QoRPvPStart : public Window {
public:
    explicit QoRPvPStart(const WindowSetup& setup);
    void opened();

private:
    void refresh() override;
    void searchPvPMsg(bool another);
    void startBattle();
    void refreshHeroInfo();
    void refreshEnemyInfo();
    void refreshEnemyHeroInfo(const Bind& side, const std::vector<p_card_info>& cards);

    // Empty from opening until the answer comes. refreshEnemyInfo tells by this, not by the
    // fields, whether there is someone to show.
    std::optional<s2c_card_pvp_match> opponent_;
};

QoRPvPStart::QoRPvPStart(const WindowSetup& setup) : Window(setup, "res/ui/newui/pvp_start.json") {
    closeWith({"Button_Close"});
    bind.widget("Button_ChangeTarget").onTap = [this] { searchPvPMsg(true); };
    bind.widget("Button_StartBattle").onTap = [this] { startBattle(); };
    bind.widget("Button_Buy").onTap = [this] {
        windows.openPage(shop_goods_ui, {.category = SHOP_HEROES, .goods = ARENA_ATTEMPTS, .fromShop = true});
    };
    follow({Topic::Account, Topic::Cards, Topic::Heroes});
}

void QoRPvPStart::opened() {
    // Comes before the search, or the opponent of the last visit would stay on show while the new
    // request runs.
    opponent_.reset();
    requestArenaTeam(player());
    searchPvPMsg(false);
}

void QoRPvPStart::startBattle() {
    if (player().of<Arena>().team.ownHeroes().empty()) return game.tips->showTips("还没有英雄上阵，请先选择英雄");
    game.Manager->entries.playPvp();
}

// `another` is false at opening and true from the button. The present opponent stays visible until
// the answer replaces it. The callback is tied to `life` because it writes to this window.
void QoRPvPStart::searchPvPMsg(bool another) {
    player().requests.request(c2s_card_pvp_match{another}).holds(busy()).then(life, [this](const auto& opponent) {
        opponent_ = opponent;
        markStale();
    });
}

void QoRPvPStart::refresh() {
    refreshHeroInfo();
    refreshEnemyInfo();
}

void QoRPvPStart::refreshHeroInfo() {
    const Player& own = player();
    const Arena& arena = own.of<Arena>();
    const std::vector<std::int64_t> heroes = arena.team.ownHeroes();
    const Bind side = bind.below("Panel_Own");
    showOwnHeroes(side, MAX_FORMATION_POS_NUM, own, heroes);
    // The first hero of the team gives the large figure; front() needs the check for an empty
    // team.
    side.image("figure").setPicture(heroes.empty() ? "" : portraitOf(ownHeroLook(own, heroes.front()).type));
    bind.label("Label_MainName").setText(own.name);
    bind.label("Label_MainLevel").setText(fmt::format("等级: {}", own.lev));
    bind.label("Label_MainFSValue").setNumber(fightPowerOf(own, heroes));
    Label& attempts = bind("Label_LimitValue");
    attempts.setText(fmt::format("{}/{}", arena.pvpTimes, arenaFightsADay));
    attempts.setTextColor(arena.pvpTimes > 0 ? Color{} : lackingColor);
    showPrice(bind("Button_ChangeTarget"), priceOfOpponent(arena.pvpLevel), own);
}

void QoRPvPStart::refreshEnemyInfo() {
    // The empty record lets the lines below read fields without a check. `figure` then turns the
    // numbers into dashes, even the expected honour that was computed from that record.
    const s2c_card_pvp_match shown = opponent_.value_or(s2c_card_pvp_match{});
    const auto figure = [this](int number) { return opponent_ ? std::to_string(number) : "-"; };
    const Bind side = bind.below("Panel_Opponent");
    bind.label("Label_TargetName").setText(opponent_ ? shown.role_name : "寻找对手");
    bind.label("Label_TargetLevel").setText("等级: " + figure(shown.role_level));
    bind.label("Label_TgtFSValue").setText(figure(shown.card_power));
    bind.label("Label_ExpectHonour").setText(figure(expectedHonour(player().of<Arena>().pvpLevel, shown.role_pvplvl)));
    side.image("figure").setPicture(shown.card_lst.empty() ? "" : portraitOf(shown.card_lst.front().type_id));
    refreshEnemyHeroInfo(side, shown.card_lst);
}

void QoRPvPStart::refreshEnemyHeroInfo(const Bind& side, const std::vector<p_card_info>& cards) {
    for (int i = 0; i < MAX_FORMATION_POS_NUM; ++i) {
        // Cells without a card are drawn too, from an empty record: with three cards, those from i
        // = 3 on lose the heroes of the previous opponent. A level below 1 is shown as 1.
        const p_card_info card = i < std::ssize(cards) ? cards[i] : p_card_info{};
        showHero(side.widget(numbered("Panel_Hero", firstOpposingCell + i)), {.type = card.type_id,
                                                                              .color = card.card_color,
                                                                              .level = std::max(card.card_level, 1),
                                                                              .stars = card.card_grade});
    }
    // Cards beyond the last cell are logged instead of drawn.
    for (int i = MAX_FORMATION_POS_NUM; i < std::ssize(cards); ++i)
        devLog("Panel_Hero index={}", firstOpposingCell + i);
}

}  // namespace

void registerOpponentWindow(WindowRegistry& windows) { windows.add<QoRPvPStart>(pvp_start_ui); }
