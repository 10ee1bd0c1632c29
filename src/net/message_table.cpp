/*
 * Describes at compile time how each listed message travels: its key, its form, the phase from
 * which it may come and the earlier requests it waits for. A struct and a When rule go through
 * answered, confirmed or unanswered, or a struct alone through push; these check the struct where
 * they can and let line build the entry for kMsgTable. At run time the table is only read:
 * findMessage gives null for an unknown key where lineOf throws, and waitsFor searches an entry's
 * list.
 */
#include "net/message_table.h"

#include <algorithm>
#include <stdexcept>
#include <unordered_map>

#include "messages/all.h"

namespace {

using enum MessageForm;
using enum MessagePhase;

// One array for each list of structs, with the c2s_ or s2c_ cut off by keyOf. The arrays have
// static storage, so the spans that the entries keep stay valid for the whole run.
template <class... M>
constexpr std::string_view keys[] = {keyOf<M>()...};

// When a request may be sent: at once, or after earlier ones have been answered.
struct When {
    // Empty means waiting for nothing, unless afterItsKind is set; then line ignores this list.
    std::span<const std::string_view> after{};
    // Stands for a list with just the message's own key. The rule is shared by many messages and
    // can't name that key itself, so line fills it in.
    bool afterItsKind = false;
    // waitsFor doesn't look at this and still says true for the own key; whoever asks has to
    // compare the two requests as well.
    bool onlyTheSame = false;
};
// With atOnce the list stays empty and waitsFor is false for every key. With afterItsKind,
// c2s_daily_sign gets a list of only daily_sign, so a second one waits for the first whatever they
// contain, and spends() is true.
constexpr When atOnce{}, afterItsKind{.afterItsKind = true};
// The list is the same as with afterItsKind, but spends() becomes false. Two c2s_get_attach that
// differ may both be under way, while a repeated one waits.
constexpr When afterTheSame{.afterItsKind = true, .onlyTheSame = true};  // it asks for something that is wanted once

// Each of these decides what the next one costs or brings.
constexpr When afterHeroSteps{
    keys<c2s_hero_promote, c2s_hero_promote_star, c2s_hero_promote_potential, c2s_hero_wash_potential,
         c2s_hero_save_potential, c2s_shop_resource>};  // a step that lacked something follows the purchase by itself
// Both requests use this rule, so each waits for the other as well as for its own kind.
constexpr When afterSmithy{keys<c2s_equip_promote, c2s_equip_strengthen>};
// The wait for card_pvp_shop runs one way: a purchase or a refresh waits for it, but its own line
// says atOnce, so looking at the shop is never held up by them.
constexpr When afterArenaShop{keys<c2s_card_pvp_shop, c2s_card_pvp_shopbuy, c2s_card_pvp_shoprefresh>};
// Reviving and entering hold each other back, so that a player can't set off both before the first
// is answered.
constexpr When afterNextLife{keys<c2s_dungeon_boss_revive, c2s_dungeon_world_enter>};

template <class M>
constexpr MessageEntry line(MessageForm form, When when, MessagePhase phase) {
    // afterItsKind wins over a given list: c2s_lottery gets a span over its own single key,
    // c2s_equip_promote the two shared keys of afterSmithy. The values follow the order of
    // MessageEntry's members, so a change of that order has to be made here, too.
    return {keyOf<M>(), form, phase, when.afterItsKind ? std::span(keys<M>) : when.after, when.onlyTheSame};
}
// One line serves both directions, because the reply comes under the key of the request.
// fromClient() and fromServer() are therefore both true, and a handler can be registered for the
// key.
template <class M>
constexpr MessageEntry answered(When when, MessagePhase phase = LoggedIn) {
    // A request whose struct names no Reply stops the build here.
    static_assert(requires { typename M::Reply; });
    return line<M>(Answered, when, phase);
}
// Needs a Reply like answered, as the handler has to decode one if it comes, but the form warns
// that nobody may count on it.
template <class M>
constexpr MessageEntry confirmed(When when, MessagePhase phase = LoggedIn) {
    static_assert(requires { typename M::Reply; });
    return line<M>(Confirmed, when, phase);
}
// The opposite check: a struct that names a Reply doesn't compile here. fromServer() is false for
// this form, so Handlers::add throws when someone registers a handler for the key.
template <class M>
constexpr MessageEntry unanswered(When when, MessagePhase phase = LoggedIn) {
    static_assert(!requires { typename M::Reply; });
    return line<M>(Request, when, phase);
}
// There is no rule to choose, as the client doesn't send these. Only the phase can differ:
// s2c_message_err may come before the login and so takes Connected.
template <class M>
constexpr MessageEntry push(MessagePhase phase = LoggedIn) {
    return line<M>(Push, atOnce, phase);
}

// A key may have only one line, as findMessage would never find a second. To join a group that
// waits for one another, a request needs both its struct in the group's keys and the group's rule
// on its line. With the rule alone it waits for the others, but neither they nor a second one of
// its own kind wait for it; with the key alone the others wait, but it doesn't.
constexpr MessageEntry kMsgTable[] = {
    // Login
    answered<c2s_account_connect>(atOnce, Connected),
    answered<c2s_account_login>(atOnce, Connected),
    answered<c2s_account_logout>(atOnce, Connected),
    confirmed<c2s_heart_beat>(atOnce, Connected),
    push<s2c_message_err>(Connected),
    unanswered<c2s_client_error>(atOnce, Connected),
    // The account: figures, name, tutorial, other players
    push<s2c_role_info>(),
    push<s2c_role_attr_change>(),
    push<s2c_cd_reset>(),
    answered<c2s_shop_resource>(afterItsKind),
    answered<c2s_role_change_name>(atOnce),
    answered<c2s_role_new_guilde>(atOnce),
    answered<c2s_guide_info>(atOnce),
    confirmed<c2s_finish_new_guide>(atOnce),
    answered<c2s_vip_take_award>(afterTheSame),
    answered<c2s_role_visit>(atOnce),
    answered<c2s_role_profile>(atOnce),
    unanswered<c2s_gm_cmd>(atOnce),
    unanswered<c2s_role_social_open>(atOnce),
    unanswered<c2s_role_social_refresh_token>(atOnce),
    // Buildings and layouts
    push<s2c_building_index>(),
    confirmed<c2s_create_building>(atOnce),
    confirmed<c2s_operate_building>(atOnce),
    unanswered<c2s_upgrade_building_ex>(atOnce),
    push<s2c_building_timeover>(),
    push<s2c_obstacle_inc_gem>(),
    confirmed<c2s_move_building>(atOnce),
    unanswered<c2s_move_buildings>(atOnce),
    unanswered<c2s_set_build_state>(atOnce),
    unanswered<c2s_remove_tombstone>(atOnce),
    answered<c2s_building_layout>(afterTheSame),
    unanswered<c2s_copy_layout>(atOnce),
    unanswered<c2s_active_layout>(atOnce),
    unanswered<c2s_edit_layout>(atOnce),
    // Troops, spells, research
    answered<c2s_building_produce>(atOnce),
    confirmed<c2s_remove_troop>(atOnce),
    push<s2c_role_train_sync>(),
    // Raids and battle logs
    unanswered<c2s_role_find_match>(atOnce),
    unanswered<c2s_role_revenge>(atOnce),
    push<s2c_fight_data>(),
    unanswered<c2s_fight_begin>(atOnce),
    unanswered<c2s_fight_op>(atOnce),
    unanswered<c2s_sync_fight_scence>(atOnce),
    unanswered<c2s_fight_result>(atOnce),
    unanswered<c2s_fight_result2>(atOnce),
    answered<c2s_replay_fight_vedio>(atOnce),
    answered<c2s_role_battle_log>(atOnce),
    push<s2c_role_new_battle_log>(),
    // Heroes, equipment, items
    answered<c2s_fetch_heros>(atOnce),
    push<s2c_hero_update>(),
    answered<c2s_hero_promote>(afterHeroSteps),
    answered<c2s_hero_promote_star>(afterHeroSteps),
    answered<c2s_hero_promote_potential>(afterHeroSteps),
    answered<c2s_hero_wash_potential>(afterHeroSteps),
    answered<c2s_hero_save_potential>(afterHeroSteps),
    answered<c2s_hero_guard>(afterTheSame),
    answered<c2s_hero_heal>(atOnce),
    answered<c2s_equip_fetch>(atOnce),
    answered<c2s_equip_load>(afterTheSame),
    answered<c2s_equip_unload>(afterTheSame),
    answered<c2s_equip_promote>(afterSmithy),
    answered<c2s_equip_strengthen>(afterSmithy),
    answered<c2s_goods_fetch>(atOnce),
    push<s2c_goods_update>(),
    // Expeditions
    answered<c2s_dungeon_info>(atOnce),
    push<s2c_dungeon_count_reset>(),
    unanswered<c2s_dungeon_enter>(atOnce),
    push<s2c_dungeon_fight>(),
    unanswered<c2s_dungeon_fight_op>(atOnce),
    unanswered<c2s_dungeon_fight_result>(atOnce),
    unanswered<c2s_dungeon_exit>(atOnce),
    answered<c2s_dungeon_result>(atOnce),
    answered<c2s_dungeon_trust>(afterItsKind),
    answered<c2s_dungeon_shop_energy>(afterItsKind),
    answered<c2s_dungeon_section_reward>(afterTheSame),
    answered<c2s_dungeon_section_reward_view>(atOnce),
    // Card expeditions and card arena
    answered<c2s_dungeon_stance>(atOnce),
    answered<c2s_dungeon_card_pull>(atOnce),
    push<s2c_dungeon_battle>(),
    unanswered<c2s_dungeon_next>(atOnce),
    push<s2c_dungeon_relogin>(),
    answered<c2s_dungeon_chest>(atOnce),
    answered<c2s_dungeon_chest_result>(atOnce),
    answered<c2s_dungeon_activity_list>(atOnce),
    push<s2c_dungeon_activity_notice>(),
    answered<c2s_dungeon_world_boss>(atOnce),
    answered<c2s_dungeon_world_enter>(afterNextLife),
    unanswered<c2s_dungeon_world_next>(atOnce),
    answered<c2s_dungeon_boss_revive>(afterNextLife),
    answered<c2s_card_pvp_array>(atOnce),
    unanswered<c2s_card_pvp_setarray>(atOnce),
    answered<c2s_card_pvp_match>(afterItsKind),
    answered<c2s_card_pvp_battle>(atOnce),
    answered<c2s_card_pvp_shop>(atOnce),
    answered<c2s_card_pvp_shopbuy>(afterArenaShop),
    unanswered<c2s_card_pvp_shoprefresh>(afterArenaShop),
    // Clans and their chat
    answered<c2s_clan_basic_info>(atOnce),
    answered<c2s_clan_create>(afterItsKind),
    answered<c2s_clan_modify_info>(atOnce),
    answered<c2s_clan_search>(atOnce),
    confirmed<c2s_clan_join_request>(atOnce),
    confirmed<c2s_clan_approve>(atOnce),
    answered<c2s_clan_resign>(atOnce),
    confirmed<c2s_clan_deal>(afterTheSame),
    push<s2c_notify_role_clan_msg>(),
    answered<c2s_clan_request_troops>(afterItsKind),
    unanswered<c2s_clan_donate_troops>(atOnce),
    push<s2c_clan_update_donate>(),
    answered<c2s_clan_chat_log>(atOnce),
    answered<c2s_chat_msg>(atOnce),
    push<s2c_chat_broadcast>(),
    // Clan wars
    answered<c2s_clan_war_info>(atOnce),
    push<s2c_clan_war_state>(),
    answered<c2s_clan_war_log>(atOnce),
    answered<c2s_clan_war_map>(atOnce),
    push<s2c_clan_war_event_info>(),
    push<s2c_clan_war_donate_troop_info>(),
    push<s2c_clan_war_request_troops>(),
    answered<c2s_clan_war_kick_troop>(atOnce),
    answered<c2s_clan_war_scout>(atOnce),
    unanswered<c2s_clan_war_attack>(atOnce),
    push<s2c_clan_war_fight_start>(),
    push<s2c_clan_war_fight_cancel>(),
    push<s2c_clan_war_fight_event>(),
    push<s2c_clan_war_reward>(),
    // Conquest, friends, rank lists
    answered<c2s_slave_base_info>(atOnce),
    unanswered<c2s_slave_search>(atOnce),
    answered<c2s_slave_against>(atOnce),
    push<s2c_slave_fight_event>(),
    push<s2c_slave_new_relation>(),
    confirmed<c2s_slave_request_help>(atOnce),
    answered<c2s_slave_release>(atOnce),
    answered<c2s_slave_station_troops>(atOnce),
    push<s2c_slave_troops_change>(),
    confirmed<c2s_slave_levy_taxes>(atOnce),
    push<s2c_slave_taxes_change>(),
    answered<c2s_friend_info>(atOnce),
    push<s2c_friend_new_friend>(),
    push<s2c_friend_notify_vit>(),
    answered<c2s_friend_online_info>(atOnce),
    answered<c2s_friend_search>(atOnce),
    unanswered<c2s_friend_operation>(atOnce),
    confirmed<c2s_friend_chat>(atOnce),  // what comes under this key was written by others
    answered<c2s_rank_list>(atOnce),
    // Mail
    answered<c2s_fetch_mailbox>(atOnce),
    push<s2c_notify_new_mail>(),
    confirmed<c2s_read_mail>(atOnce),
    confirmed<c2s_send_mail>(atOnce),
    answered<c2s_get_attach>(afterTheSame),
    // Missions, activities, sign-in, wheel
    answered<c2s_all_achievements>(atOnce),
    push<s2c_update_achievements>(),
    answered<c2s_achieve_take_award>(afterTheSame),
    answered<c2s_all_task>(atOnce),
    push<s2c_update_task>(),
    push<s2c_task_reset>(),
    answered<c2s_task_take_award>(afterTheSame),
    answered<c2s_all_mission>(atOnce),
    push<s2c_update_mission>(),
    answered<c2s_mission_take_award>(afterTheSame),
    answered<c2s_activity_info>(atOnce),
    push<s2c_activity_notice>(),
    push<s2c_activity_count>(),
    push<s2c_activity_daily_reset>(),
    push<s2c_activity_monthcard_time>(),
    answered<c2s_activity_reward>(afterTheSame),
    answered<c2s_activity_vip_award>(afterTheSame),
    answered<c2s_activity_monthcard_award>(afterTheSame),
    confirmed<c2s_activity_first_recharge>(afterTheSame),
    answered<c2s_activity_operations>(afterTheSame),
    answered<c2s_daily_sign_info>(atOnce),
    answered<c2s_daily_sign>(afterItsKind),
    answered<c2s_daily_sign_acc>(afterTheSame),
    push<s2c_daily_sign_reset>(),
    answered<c2s_roulette_lottery>(afterItsKind),
    answered<c2s_lottery>(afterItsKind),
};

}  // namespace

// Compares whole keys. An empty list gives false, and the message's own key is found only if the
// list holds it, which is what spends() builds on.
bool MessageEntry::waitsFor(std::string_view earlier) const { return std::ranges::count(after, earlier) > 0; }

std::span<const MessageEntry> msgTable() { return kMsgTable; }

// Null is an expected answer, as a server may send keys that have no line; ReceiveMsg logs and
// drops those. Other pointers stay valid for the whole run, because the table never moves.
const MessageEntry* findMessage(std::string_view key) {
    // Built at the first call and only read afterwards. The language lets just one thread build it
    // while others wait.
    static const auto byKey = [] {
        std::unordered_map<std::string_view, const MessageEntry*> entries;
        // Views and pointers refer to static data, so the map copies no text. emplace keeps the
        // first entry of a key.
        for (const MessageEntry& entry : kMsgTable) entries.emplace(entry.key, &entry);
        return entries;
    }();
    const auto found = byKey.find(key);
    return found == byKey.end() ? nullptr : found->second;
}

// Handlers::add looks up its key here, so a forgotten line shows up as soon as the handler is
// registered and not when a message gets lost later.
const MessageEntry& lineOf(std::string_view key) {
    if (const MessageEntry* line = findMessage(key)) return *line;
    throw std::logic_error(std::string(key) + " has no line in net/message_table.cpp");
}
