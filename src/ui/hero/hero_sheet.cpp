#include "ui/hero/hero_sheet.h"

#include <fmt/format.h>

#include "config/design_config.h"
#include "hero/hero_attributes.h"
#include "hero/hero_growth.h"
#include "player/village.h"

namespace {

constexpr int skillLevels = 4;

int damagePerSecond(const HeroAttributes& hero) {
    if (hero.attack_speed <= 0) return 0;
    return static_cast<int>((std::int64_t{hero.damage} * 1000 + hero.attack_speed - 1) / hero.attack_speed);
}

std::string skillPicture(int type) {
    const HeroRow* row = g_CSVHashConfig.hero.find(type);
    return row ? fmt::format("skill_{}.png", row->skill2) : "";
}

FigureBar damageBar(const HeroAttributes& now, const HeroAttributes& top) {
    return {std::to_string(damagePerSecond(now)), percentOf(now.damage, top.damage)};
}

FigureBar lifeBar(const HeroAttributes& now, const HeroAttributes& top) {
    return {std::to_string(now.hp), percentOf(now.hp, top.hp)};
}

FigureBar skillBar(int type) {
    const HeroSkillRow* skill = skillOf(type);
    if (!skill) return {};
    return {.desc = fmt::format("{}（Lv {}/{}）", skill->name, skill->level, skillLevels),
            .progress = percentOf(skill->level, skillLevels),
            .icon = skillPicture(type)};
}

FigureBar nextSkillBar(int type, int nextType) {
    const HeroSkillRow *skill = skillOf(type), *next = skillOf(nextType);
    const int level = skill ? skill->level : 1, nextLevel = next ? next->level : 1;
    return {fmt::format("{} Lv{} -> Lv{}", skill ? skill->name : "", level, nextLevel), percentOf(level, skillLevels),
            percentOf(nextLevel, skillLevels), skillPicture(type)};
}

FigureBar aptitudeBar(const Hero& hero) {
    const int total = hero.potentials.total;
    return {aptitudeText(total), percentOf(total, g_DesignConfig.hero_max_aptitude_num)};
}

FigureBar change(const FigureBar& now, const FigureBar& next) {
    return {now.desc + " -> " + next.desc, now.progress, next.progress};
}

FigureBar change(int now, int next, int top) {
    return {fmt::format("{} -> {}", now, next), percentOf(now, top), percentOf(next, top)};
}

}  // namespace

HeroBars developBars(const EquipMgr& equips, const Hero& hero) {
    const HeroAttributes now = GetHeroAttributeData(equips, hero), top = GetHeroUltraAttributeData(equips, hero);
    return {damageBar(now, top), lifeBar(now, top), skillBar(hero.type_id), aptitudeBar(hero)};
}

HeroBars evolutionBars(const EquipMgr& equips, const Hero& hero) {
    const Hero after = evolved(hero);
    const HeroAttributes now = GetHeroAttributeData(equips, hero), next = GetHeroAttributeData(equips, after),
                         top = GetHeroUltraAttributeData(equips, hero);
    return {change(damageBar(now, top), damageBar(next, top)), change(now.hp, next.hp, top.hp),
            nextSkillBar(hero.type_id, after.type_id), aptitudeBar(hero)};
}

HeroBars garrisonBars(const Village& village, HeroLine line) {
    HeroBars bars{FigureBar{"0", 100}, {"0", 100}, {"0秒", 100}, {"", 100}};
    if (skillOf(line.type)) bars[3] = skillBar(line.type);
    const Hero* hero = GetHeroData(village, line.id);
    const HeroProRow* beginner = GetAttributeCfg(line.type, 1);
    if (!hero && !beginner) return bars;
    const HeroAttributes now = hero ? GetHeroAttributeData(village.equips, *hero) : *beginner;
    const HeroAttributes top = GetHeroUltraAttributeData(village.equips, hero ? *hero : Hero{.type_id = line.type});
    bars[0] = damageBar(now, top);
    bars[1] = lifeBar(now, top);
    return bars;
}

std::array<AptitudeShare, 3> aptitudeShares(const EquipMgr& equips, const Hero& hero) {
    Hero after = hero;
    if (hero.proposal) takeSplit(after, *hero.proposal);
    const Potentials &split = hero.potentials, &proposed = after.potentials;
    const HeroAttributes now = GetHeroAttributeData(equips, hero), next = GetHeroAttributeData(equips, after),
                         top = GetHeroUltraAttributeData(equips, hero);
    return {{{split.damage, proposed.damage, change(damagePerSecond(now), damagePerSecond(next), damagePerSecond(top))},
             {split.hp, proposed.hp, change(now.hp, next.hp, top.hp)},
             {split.speed, proposed.speed, change(now.move_speed, next.move_speed, top.move_speed)}}};
}

Hero evolved(Hero hero) {
    if (hero.color < g_DesignConfig.hero_max_color_num) evolve(hero);
    return hero;
}

const HeroSkillRow* skillOf(int type) {
    const HeroRow* row = g_CSVHashConfig.hero.find(type);
    return row ? g_CSVHashConfig.skillvyn.find(row->skill) : nullptr;
}

std::string aptitudeText(int tenths) { return fmt::format("{:.1f}", tenths / 10.0); }
