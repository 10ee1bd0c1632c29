/*
 * Runs one window whose layout holds a team panel and a shop panel, of which showShop shows
 * exactly one. Opening it selects the team panel and requests the arena team. The refresh method
 * redraws both panels from the player's data, and the window follows the topics that cover
 * account, cards, heroes and items. Changes to the team are passed on with the player's data
 * rather than made in the widgets.
 */
#include <fmt/format.h>

#include "common/constants_rules.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "game.h"
#include "game_manager.h"
#include "player/card/arena.h"
#include "player/card/arena_rules.h"
#include "player/player.h"
#include "ui/arena/honour_shop.h"
#include "ui/arena/pages.h"
#include "ui/arena/team_cells.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/window_registry.h"
#include "ui/dungeon/formation_grid.h"

namespace {

constexpr int leadingHeroes = 5;  // those of the team who count against the player's leadership

// The town's way into a raid, and the arena's team with its honour shop.
class QoRMainAttack : public Window {
public:
    explicit QoRMainAttack(const WindowSetup& setup);
    void opened();

private:
    void refresh() override;
    bool back() override;
    void showShop(bool shown);
    void chooseHeroes();
    void refreshHeroFormation();
    void refreshHeroInfoEx();

    // Both members are built from bind, which belongs to the Window base and is therefore ready
    // before they are initialised.
    FormationGrid _formationUI{bind.widget("Panel_Formation")};
    HonourShop shop_{game, bind("Panel_PvPShop"), bind};
};

QoRMainAttack::QoRMainAttack(const WindowSetup& setup) : Window(setup, "res/ui/newui/main_attack.json") {
    closeWith({"Button_Close"});
    bind.widget("Button_SearchTarget").onTap = [this] { game.Manager->entries.findMatch(); };
    bind.widget("Button_Hostling").onTap = [this] { chooseHeroes(); };
    bind.widget("Button_Buy").onTap = [this] { showShop(true); };
    bind.widget("Button_Back").onTap = [this] { showShop(false); };
    bind.widget("Button_Fight").onTap = [this] { windows.replaceTop(pvp_start_ui); };
    // The grid only reports which two places were swapped; the order itself is changed in the
    // player's arena team.
    _formationUI.swapped = [this](int from, int to) { swapArenaSlots(player(), from, to); };
    follow({Topic::Account, Topic::Cards, Topic::Heroes, Topic::Items});
}

void QoRMainAttack::opened() {
    showShop(false);
    requestArenaTeam(player());
}

void QoRMainAttack::showShop(bool shown) {
    bind.widget("Panel_Control").setVisible(!shown);
    bind.widget("Panel_PvPShop").setVisible(shown);
    bind.label("Label_Title").setText(shown ? "荣誉商店" : "竞技场");
    // The offers are requested each time the shop is shown, not when the window opens, and
    // askForList also drops the previous selection.
    if (shown) shop_.askForList();
}

bool QoRMainAttack::back() {
    // Read first, because showShop(false) hides the panel and the answer would then always be
    // false. The result is true only when this call left the shop.
    const bool wasInShop = bind.widget("Panel_PvPShop").visible();
    showShop(false);
    return wasInShop;
}

void QoRMainAttack::chooseHeroes() {
    // The callback holds the player and not this window, so it does not need the window to exist
    // when the choice is confirmed. The picker starts with nobody selected, whatever the present
    // team is.
    const auto chosen = [&own = player()](const auto& heroes) { callbackSelecteAttackHero(own, heroes); };
    windows.openPage(hero_select_ui, {.selected = {}, .chosen = chosen});
}

void QoRMainAttack::refresh() {
    const Player& own = player();
    bind.label("Label_CupTNum").setNumber(own.of<Arena>().honourValue);
    bind.label("Label_HonourValue").setNumber(own.of<Arena>().honourValue);
    bind.label("Label_CupPNum").setNumber(own.trophy);
    showLeague(bind("Panel_League"), own.trophy);
    // The town hall level is the index itself, with nothing subtracted, so the table needs an
    // entry up to the highest level.
    showPrice(bind("Button_SearchTarget"), {GOLD, jq_config_search_cast[own.buildModel.townHallLevel()]}, own);
    refreshHeroFormation();
    refreshHeroInfoEx();
    shop_.refresh();
}

void QoRMainAttack::refreshHeroFormation() {
    FormationGrid::Cards cards;
    // Positions count from 1 and the grid's cards from 0, so a hero at pos 3 goes to cards[2].
    // Places without a slot keep their default look.
    for (const p_stance& slot : player().of<Arena>().team.slots())
        cards[slot.pos - 1] = ownHeroLook(player(), slot.hero_id);
    _formationUI.show(cards);
}

void QoRMainAttack::refreshHeroInfoEx() {
    const std::vector<std::int64_t> heroes = player().of<Arena>().team.ownHeroes();
    showOwnHeroes(bind.below("Panel_Leading"), leadingHeroes, player(), heroes);
    int leadership = 0;
    // Only the first five heroes count: of seven, indexes 0 to 4 are added up, and of three, all
    // three. A hero without data adds nothing. The fight power below is worked out from the whole
    // list instead.
    for (int i = 0; i < leadingHeroes && i < std::ssize(heroes); ++i)
        if (const Hero* hero = GetHeroData(player(), heroes[i]))
            leadership += CalculateLeadership(hero->color, hero->grade);
    bind.label("Label_LSValue").setText(fmt::format("{}/{}", leadership, GetLeadership(player().lev)));
    bind.label("Label_FSValue").setNumber(fightPowerOf(player(), heroes));
    bind.label("Label_TeamHint")
        .setText(heroes.empty() ? "还没有英雄上阵，请先选择英雄" : "拖动头像换位，排在前面的先受到攻击");
}

}  // namespace

void registerAttackWindow(WindowRegistry& windows) { windows.add<QoRMainAttack>(main_attack_ui); }
