/*
 * Fills the mailbox's rows from mails and battle logs. showMail and showBattleLog put a layout
 * into the row, pass its widgets to the helpers for the single parts, and return them. Attachments
 * and troops are lists inside the row and both go through showCells. Nothing is kept here between
 * calls, so what a row shows depends on its record, the tables and the game's present state.
 */
#include "ui/mail/mail_rows.h"

#include <fmt/format.h>

#include <algorithm>
#include <numeric>

#include "config/tables.h"
#include "core/time_text.h"
#include "engine/widget/button.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "game.h"
#include "item/award_cell.h"
#include "net/requests.h"
#include "player/player.h"
#include "ui/battle/army_cells.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/row_layout.h"
#include "ui/common/pieces/unit_cells.h"

namespace {

constexpr std::string_view systemLayout = "res/ui/newui/mailitemsys.json";
constexpr std::string_view playerLayout = "res/ui/newui/mailguildmsg.json";
constexpr std::string_view logLayout = "res/ui/newui/mailwarloglist.json";

struct Tint {
    Color background, strip;
};
constexpr Tint wonTint{{114, 235, 106}, {0, 255, 0}}, lostTint{{242, 107, 93}, {255, 0, 0}};

// Cells without an id of their own, side by side.
template <class Item, class Fill>
void showCells(ListView& list, std::vector<Item> items, Fill fill) {
    // The position serves as the id: three items get 0, 1 and 2, and the callback finds its item
    // by that number. The callback owns the items, so it does not depend on the caller's list when
    // a cell is filled later. The size must be read before items is moved from.
    std::vector<std::uint64_t> places(items.size());
    std::iota(places.begin(), places.end(), 0);
    list.showRows(std::move(places),
                  [items = std::move(items), fill](std::size_t index, Widget& cell) { fill(items[index], cell); });
}

void showAge(const Game& game, const Bind& row, std::int64_t timestamp) {
    // The age is taken against the server's tick, as the timestamp is the server's too.
    row.label("Label_Time").setText(getTimeElapsedString(game.MyPlayer->serverTick, timestamp));
}

void showSystemMail(Game& game, const Bind& row, const p_mail& mail) {
    row.label("Label_MailTitle").setText(mail.title);
    showCells(row("ListView_Attachments"), mail.attach_lst, [&game](const p_attachment& attachment, Widget& cell) {
        setInfo(game, cell, {attachment.type_id, attachment.num, attachment.type == ATTACHED_HERO});
    });
    // The same request that claiming would send is asked about here; while it must wait, the
    // button is off, so one mail is not claimed twice in a row.
    const bool isClaimed = game.requests->mustWait(c2s_get_attach{mail.id});
    Button& get = row("Button_Get");
    // A mail without attachments uses the same button just to be acknowledged.
    get.setTitle(mail.attach_lst.empty() ? "知道了" : "领取");
    get.setEnabled(!isClaimed);
    get.setGray(isClaimed);
}

void showPlayerMail(const Bind& row, const p_mail& mail) {
    row.label("Label_Sender").setText(mail.sender_name);
    showClanFlag(row("Panel_Clan"), mail.sender_clan_flag, mail.sender_clan_name);
}

const HeroRow* heroOf(const p_troop_info& entry) { return g_CSVHashConfig.hero.find(entry.type); }

// Clan troops stand under a tag that is no unit, and heroes have a table of their own, so a
// missing unit icon alone does not rule an entry out.
bool hasPicture(const p_troop_info& entry) {
    return entry.type == clanTroopsTag || heroOf(entry) || !getUnitIcon(entry.type, entry.level).empty();
}

void showArmyEntry(const p_troop_info& entry, Widget& cell) {
    // Must come first, as the tag is not a type that showTroop could look up.
    if (entry.type == clanTroopsTag) return showClanTroops(cell, entry.num);
    showTroop(cell, {.type = entry.type, .level = entry.level, .count = entry.num});
    // A hero is drawn over the troop cell filled above. Level 0 is shown as 1.
    if (const HeroRow* hero = heroOf(entry))
        showHero(cell, {.type = hero->id, .color = hero->color, .level = std::max(entry.level, 1)});
}

// The army is a copy, so the log itself keeps the entries that are dropped here. They go before
// the cells are made, which leaves no empty cells in the list.
void setupArmyIcons(ListView& list, std::vector<p_troop_info> army) {
    std::erase_if(army, std::not_fn(hasPicture));
    showCells(list, std::move(army), showArmyEntry);
}

// The stars are the attacker's in both kinds of log.
void showOutcome(const Bind& row, const p_battle_log& log, BattleLogType type) {
    const bool attacked = type == ATTACK_LOG;
    // Two stars in an attack compare true with true, a win; in a defence false with true, a loss.
    // A defence with no stars is won, an attack without any is lost.
    const bool won = attacked == (log.star > 0);
    const Tint& tint = won ? wonTint : lostTint;
    row.widget("Panel_Outcome").setColor(tint.background);
    row.widget("Panel_Strip").setColor(tint.strip);
    if (attacked)
        row.label("Label_Result").setText(won ? "您获胜了" : "您失败了");
    else
        row.label("Label_Result").setText(won ? "您的防守成功了" : "您的防守失败了");
    showStars(row("Panel_Stars"), log.star);
    row.label("Label_Damage").setText(std::to_string(log.damage) + (attacked ? "%" : ""));
    // The record's trophy is given its sign here: 12 reads +12 after a win and -12 after a loss.
    // It is widened first, so that the change of sign cannot overflow a smaller type.
    row.label("Label_TrophyChange").setText(fmt::format("{:+}", std::int64_t{log.trophy} * (won ? 1 : -1)));
}

void showOpponent(const Bind& row, const p_battle_log& log) {
    showLeague(row("Panel_League"), log.enemy_trophy);
    row.label("Label_Enemy").setText(log.enemy_name);
    row.label("Label_EnemyTrophy").setNumber(log.enemy_trophy);
    showClanFlag(row("Panel_Clan"), log.enemy_clan_flag, log.enemy_clan_name);
}

}  // namespace

Bind showMail(Game& game, Widget& row, const p_mail& mail) {
    // The test must agree with the one below, since each helper looks up widgets of its own
    // layout. Any type but SYSTEM_MAIL is shown as a player's mail.
    const Bind parts = holdLayout(game.host.ui, row, mail.type == SYSTEM_MAIL ? systemLayout : playerLayout);
    parts.label("Label_Content").setText(mail.content);
    showAge(game, parts, mail.timestamp);
    if (mail.type == SYSTEM_MAIL)
        showSystemMail(game, parts, mail);
    else
        showPlayerMail(parts, mail);
    return parts;
}

Bind showBattleLog(Game& game, Widget& row, const ListedLog& listed, BattleLogType type) {
    const p_battle_log& log = listed.log;
    const Bind parts = holdLayout(game.host.ui, row, logLayout);
    showOutcome(parts, log, type);
    showOpponent(parts, log);
    showAge(game, parts, listed.timestamp);
    // The attacker's troops in both kinds of log: the player's own in an attack, the enemy's in a
    // defence.
    setupArmyIcons(parts("ListView_Army"), log.attacker_troops);
    parts.label("Label_LootWord").setText(type == ATTACK_LOG ? "掠夺" : "被掠");
    parts.label("Label_LootGold").setNumber(log.loot_gold);
    parts.label("Label_LootWater").setNumber(log.loot_water);
    parts.label("Label_LootOil").setNumber(log.loot_oil);

    // Without a recording the replay button goes away, while the share button stays, grey. Both
    // states are set outright, so a row filled again with another log keeps nothing of the last
    // one.
    parts.button("Button_Replay").setVisible(log.can_replay);
    parts.button("Button_Share").setEnabled(log.can_replay);
    parts.button("Button_Share").setGray(!log.can_replay);
    parts.button("Button_Revenge").setVisible(type == DEFENCE_LOG && log.can_revenge);
    return parts;
}
