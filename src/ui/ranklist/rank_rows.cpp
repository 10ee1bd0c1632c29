#include "ui/ranklist/rank_rows.h"

#include <fmt/format.h>

#include "config/tables.h"
#include "core/time_text.h"
#include "engine/layout/bind.h"
#include "engine/widget/image_view.h"
#include "engine/widget/label.h"
#include "engine/widget/list_view.h"
#include "guild/clan_rules.h"
#include "guild/rank_lookups.h"
#include "player/player.h"
#include "ui/common/icons.h"
#include "ui/common/pieces/inner.h"
#include "ui/common/pieces/marks.h"
#include "ui/common/pieces/row_layout.h"
#include "ui/common/pieces/unit_cells.h"

namespace {

constexpr std::size_t heroSlots = 3;

void setNumber(Widget& row, std::string_view name, int number) { inner::setText(row, name, std::to_string(number)); }

void setColor(Widget& row, std::string_view name, std::uint32_t rgb) {
    const auto part = [rgb](int shift) { return static_cast<unsigned char>(rgb >> shift); };
    if (auto* label = inner::named<Label>(row, name)) label->setTextColor({part(16), part(8), part(0)});
}

void showPictureOrNone(Widget& row, std::string_view name, std::string_view picture) {
    inner::setPicture(row, name, picture);
    inner::show(row, name, !picture.empty());
}

// What the rows of clans and of players have in common.
void showPlace(Widget& row, const auto& entry, bool isOwn) {
    inner::show(row, "Panel_WindowBG", !isOwn);
    inner::show(row, "Panel_WindowBG_s", isOwn);
    const std::string badge = GetRanklistTexture(entry.rank);  // it has the number on it
    showPictureOrNone(row, "Image_ChampImg", badge);
    inner::show(row, "Label_Ranking", badge.empty());
    setNumber(row, "Label_Ranking", entry.rank);
    const Trend trend = GetRanklistTrendTexture(entry.rank_change);
    inner::setPicture(row, "Image_ChangeTrend", trend.picture);
    setNumber(row, "Label_Change", entry.rank_change);
    setColor(row, "Label_Change", trend.color);
    showPictureOrNone(row, "Image_GuildLogo", getClanFlagIcon(entry.clan_flag));
    inner::setText(row, "Label_GuildName", entry.clan_name);
    setNumber(row, "Label_PlayerCup", entry.trophy);
}

void showVip(Widget& row, int level) {
    if (Widget* sign = inner::named(row, "Image_VIP")) sign->setGray(level <= 0);
    inner::show(row, "Label_VIP_Level", level > 0);
    setNumber(row, "Label_VIP_Level", level);
    setColor(row, "Label_VIP_Level", GetVipNumberColor(level));
}

void updateHeroIcon(Widget& slot, const p_hero_icon& icon) {
    const HeroRow* hero = g_CSVHashConfig.hero.find(icon.type_id);
    slot.setVisible(hero != nullptr);
    if (!hero) return;
    showHero(slot, {.type = hero->id, .color = hero->color, .level = std::max(icon.level, 1)});
    inner::show(slot, "level_plate", icon.level > 0);
}

// The names of what a league's card shows.
struct Card {
    const char *emblem, *grade, *bonus, *gold, *water, *oil;
};
constexpr Card ownCard{"Image_MyCup",      "Image_MyCupLvl",    "Label_Bonus",
                       "Label_RewardGold", "Label_RewardWater", "Label_RewardOil"};
constexpr Card nextCard{"Image_NextCup",        "Image_NextCupLvl",      "Label_NextBonus",
                        "Label_NextRewardGold", "Label_NextRewardWater", "Label_NextRewardOil"};

void showCard(const Bind& page, const Card& card, const CupIconRow& league) {
    page.image(card.emblem).setPicture(league.logo1);
    page.image(card.grade).setPicture(league.logo2);
    const std::pair<const char*, int> bonus[] = {
        {card.gold, league.reward_gold}, {card.water, league.reward_water}, {card.oil, league.reward_oil}};
    bool pays = false;
    for (const auto& [name, amount] : bonus) {
        Label& figure = page.label(name);
        figure.setNumber(amount);
        figure.parent()->setVisible(amount > 0);
        pays |= amount > 0;
    }
    page.label(card.bonus).setText(pays ? "每场三星胜利的联赛奖励" : "这个段位没有联赛奖励");
}

}  // namespace

std::string_view rowLayoutOf(EnumRankType kind) {
    switch (kind) {
        case typeClanTrophy: return "res/ui/newui/league_guilditem.json";
        case typeRoleLevel: return "res/ui/newui/league_playeritem_lvl.json";
        case typeRoleGem: return "res/ui/newui/league_playeritem_gem.json";
        case typeRoleFp: return "res/ui/newui/league_playeritem_hero.json";
        default: return "res/ui/newui/league_playeritem_cup.json";
    }
}

bool isOwn(const RankEntry& entry, const Player& viewer) {
    if (const auto* role = std::get_if<p_role_rank>(&entry)) return role->role_id == viewer.pId;
    return viewer.clanData && viewer.clanData->clan_id == std::get<p_clan_rank>(entry).clan_id;
}

void showRank(Widget& row, const p_clan_rank& clan, const Player& viewer) {
    showPlace(row, clan, isOwn(clan, viewer));
    inner::setText(row, "Label_DefWinValue", fmt::format("{} / {}", clan.role_num, clanMemberLimit));
}

void showRank(Widget& row, const p_role_rank& role, const Player& viewer) {
    showPlace(row, role, isOwn(role, viewer));
    showVip(row, role.vip);
    if (Widget* league = inner::named(row, "Panel_League")) showLeague(*league, role.trophy);
    inner::setText(row, "Label_PlayerName", role.name);
    setNumber(row, "AtlasLabel_Level", role.level);
    setNumber(row, "Label_AtkWinValue", role.attack_won);
    setNumber(row, "Label_DefWinValue", role.defence_won);
    setNumber(row, "Label_PlayerGem", role.gem);
    setNumber(row, "Label_PlayerHeroScore", role.fp);
    for (std::size_t i = 0; i < heroSlots; ++i)
        if (Widget* slot = inner::named(row, numbered("Panel_Hero", static_cast<int>(i) + 1)))
            updateHeroIcon(*slot, i < role.hero_icons.size() ? role.hero_icons[i] : p_hero_icon{});
}

void showTournament(Widget& row, std::int64_t secondsLeft) {
    const bool runs = secondsLeft > 0;
    inner::setText(row, "Label_LastTimeWord", runs ? "联盟锦标赛结束还有：" : "联盟锦标赛已结束，等待下次开启！");
    inner::setText(row, "Label_LastTime", runs ? getFormatTimeStrBySec(static_cast<double>(secondsLeft)) : "");
    inner::show(row, "Label_LastTime", runs);
    setNumber(row, "AtlasLabel_1stReward", tournamentGems[0]);
    setNumber(row, "AtlasLabel_2ndReward", tournamentGems[1]);
    setNumber(row, "AtlasLabel_3rdReward", tournamentGems[2]);
}

void showOwnLeague(const Bind& page, const CupIconRow& league, std::string_view trophyRange) {
    showCard(page, ownCard, league);
    page.label("Label_MyCupLevelWord").setText(league.name);
    page.label("Label_MyCupLevelInterval").setText(trophyRange);
}

void showNextLeague(const Bind& page, const CupIconRow& league, std::string_view toGo) {
    showCard(page, nextCard, league);
    page.label("Label_NextLeagueName").setText(league.name);
    page.label("Label_CupsToGo").setText(toGo);
}

void showPassedLeagues(Ui& ui, const Bind& page, std::vector<int> leagues) {
    std::erase_if(leagues, [](int id) { return !g_CSVHashConfig.cupicon.find(id); });
    ListView& list = page("ListView_OverGrade");
    list.show(leagues, std::identity{}, [&ui](int id, Widget& cell) {
        const CupIconRow& league = *g_CSVHashConfig.cupicon.find(id);
        holdLayout(ui, cell, "res/ui/newui/league_overgrade.json");
        inner::setPicture(cell, "Image_CupLogo", league.logo1);
        inner::setPicture(cell, "Image_CupLvl", league.logo2);
        inner::setText(cell, "Label_CupName", league.name);
    });
    list.scrollTo(0);
}
