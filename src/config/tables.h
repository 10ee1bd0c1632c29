#pragma once
#include "common/word_filter.h"
#include "config/rows_army.h"
#include "config/rows_building.h"
#include "config/rows_card.h"
#include "config/rows_clan.h"
#include "config/rows_expedition.h"
#include "config/rows_hero.h"
#include "config/rows_item.h"
#include "config/rows_player.h"
#include "config/rows_reward.h"
#include "config/rows_sound.h"

#include <string>
#include <unordered_map>
#include <vector>

class Files;

// Finds the rows of a table by id.
template <class Row>
class RowIndex {
public:
    // Rows of levelled things have the id type x 100 + level.
    const Row* find(int id) const {
        const auto found = places_.find(id);
        return found == places_.end() ? nullptr : first_ + found->second;
    }

    // Of two rows with one id the later one counts. The rows must stay where they are.
    void build(const std::vector<Row>& rows) {
        first_ = rows.data();
        places_.clear();
        places_.reserve(rows.size());
        for (const Row& row : rows) places_[row.id] = &row - first_;
    }

private:
    const Row* first_ = nullptr;
    std::unordered_map<int, std::ptrdiff_t> places_;  // of one type for all tables, which compiles faster
};

template <class Row>
using RowList = std::vector<Row>;

// Every design table under its key, once as lists and once as indexes.
template <template <class> class Shape>
struct DesignTables {
    Shape<AchieveRow> achieve;
    Shape<BuildRow> build;
    Shape<ShopRow> shop;
    Shape<SoldierRow> soldier;
    Shape<ImageRow> image;
    Shape<BuildLimitRow> buildlimit;
    Shape<SpellRow> spell;
    Shape<LabRow> lab;
    Shape<SoldierActionRow> soldierAction;
    Shape<CupIconRow> cupicon;
    Shape<ClanFlagRow> clanflag;
    Shape<ClanLocationRow> clanlocation;
    Shape<ClanWarRegulationRow> clanwarregulation;
    Shape<ClanWarPositionRow> clanwarposition;
    Shape<ClanWarTextureRow> clanwartexture;
    Shape<BuildOperationIconRow> buildoperationicon;
    Shape<BuildResRow> buildres;
    Shape<BuildPositionRow> buildposition;
    Shape<StartBuildingRow> startVillage;
    Shape<CardFieldRow> cardField;
    Shape<ExpRow> exp;
    Shape<NewbieChatRow> newbiechat;
    Shape<SoundEffectRow> soundeffect;
    Shape<SoundMusicRow> soundmusic;
    Shape<SoundArmyRow> soundarmy;
    Shape<SoundBuildRow> soundbuild;
    Shape<SoundSkillRow> soundskill;
    Shape<SoundSceneRow> soundscene;
    Shape<EquipRow> equip;
    Shape<EquipStrengthenRow> equip_strengthen;
    Shape<HeroRow> hero;
    Shape<HeroProRow> heroPro;
    Shape<HeroColorRow> heroColor;
    Shape<HeroCombinationRow> heroCombination;
    Shape<HeroUpgradeRow> heroUpgrade;
    Shape<HeroEvolutionRow> heroEvolution;
    Shape<HeroStarUpRow> heroStarUp;
    Shape<HeroAptAddRow> heroAptAdd;
    Shape<HeroAptDisRow> heroAptDis;
    Shape<HeroCommandRow> hero_command;
    Shape<HeroSkillRow> skillvyn;  // skill_vyn.csv stands under two keys, this one and heroSkill
    Shape<HeroSkillRow> heroSkill;
    Shape<HeroMaterialRow> heroMaterial;
    Shape<ExpeditionRow> expedition;
    Shape<ExpeditionPageRow> expeditionPage;
    Shape<RewardRow> reward;
    Shape<MonsterDropRow> monsterDrop;
    Shape<ExpeditionVillageRow> jq_fb_map;
    Shape<DailyTaskRow> dailyTask;
    Shape<MainMissionRow> mainMission;
    Shape<DailySignRow> dailySign;
    Shape<DailySignAccRow> dailySignAcc;
    Shape<VipRow> vip;
    Shape<ScheduleRewardRow> schedule_reward;
    Shape<ActivePageRow> activePage;
    Shape<RouletteIconRow> roulette_icon;
    Shape<RouletteLotteryRow> roulette_lottery;
    Shape<DungeonRow> dungeon;
    Shape<DungeonPageRow> dungeonPage;
    Shape<ActiveDungeonRow> activeDungeon;
    Shape<MonsterRow> monster;
    Shape<CardFigureRow> monsteraction;
    Shape<CardFigureRow> heroaction;
    Shape<CardSkillRow> skill;
};

using CSVConfig = DesignTables<RowList>;
using CSVHashConfig = DesignTables<RowIndex>;

// The game's rules and texts as designers tune them in res/data/*.csv. Filled once by InitCSVRead,
// before anything else starts, and only read afterwards.
extern CSVConfig g_CSVConfig;          // rows in the order of the file
extern CSVHashConfig g_CSVHashConfig;  // rows by id

// The words that no name and no chat text may hold: g_WordFilter.checkWord(text). Read with the tables.
extern WordFilter g_WordFilter;

// Rows that break the format or their columns are left out, each with a log line that names table and line.
// Also writes all tables as one text into the writable folder, for people and tools; nothing reads it back.
void InitCSVRead(const Files& files);
