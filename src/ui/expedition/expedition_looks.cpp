#include "ui/expedition/expedition_looks.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "config/design_config.h"
#include "engine/widget/panel.h"
#include "player/reward/vip.h"
#include "player/village.h"

namespace {

std::string pictureIn(std::string_view folder, const ExpeditionRow& expedition) {
    if (expedition.point_icon == "0") return g_DesignConfig.img_unlock_dungeon_btn;
    return std::string(folder) + expedition.point_icon;
}

}  // namespace

int chapterAt(float mapX) {
    return std::clamp(static_cast<int>(mapX / chapterWidth) + 1, 1, g_DesignConfig.expedition_normal_chapter_count);
}

int chapterOf(const ExpeditionRow& expedition) { return chapterAt(static_cast<float>(expedition.map_pos[0])); }

// The card dungeons lie in the same lands, and their table names them.
std::string chapterTitle(int chapter) {
    constexpr const char* numerals[] = {"", "一", "二", "三", "四", "五", "六", "七", "八", "九"};
    const ExpeditionPageRow* page = expeditionPageOf(DungeonType::Normal, chapter);
    const DungeonPageRow* land = page ? g_CSVHashConfig.dungeonPage.find(page->id) : nullptr;
    if (!land || chapter >= std::ssize(numerals)) return "远征";
    return fmt::format("第{}章 · {}", numerals[chapter], land->name);
}

std::string smallPictureOf(const ExpeditionRow& expedition) { return pictureIn("res/ui/newui/", expedition); }
std::string largePictureOf(const ExpeditionRow& expedition) { return pictureIn("res/ui/building/", expedition); }

std::string townHallNeeded(const ExpeditionRow& expedition) {
    return fmt::format("需要大本营提升到{}级", expedition.require_halltown);
}

std::string whyLocked(const ExpeditionRules& rules, const ExpeditionRow& expedition) {
    const ExpeditionRow* before = getDungeonCSVConfig(expedition.require_dungeon);
    if (!before || rules.village.buildModel.townHallLevel() < expedition.require_halltown)
        return townHallNeeded(expedition);
    return fmt::format("需要通关“{}”", before->name);
}

std::string entriesLeftText(const ExpeditionRules& rules, const ExpeditionRow& expedition) {
    if (!expedition.max_count) return "次数不限";
    return fmt::format("今日剩余 {}/{} 次", rules.getRemainEnterDungeonCount(expedition.id), expedition.max_count);
}

std::string freeSweepsText(const ExpeditionRules& rules) {
    if (getVipAccByType(rules.vipLevel, VIP_ACC_TYPE::FREE_TRUST_COUNT) == sweepsWithoutLimit) return "无上限";
    return std::to_string(freeSweepsLeft(rules.state, rules.vipLevel));
}

void layRoad(Ui& ui, Node& road, Vec2 from, Vec2 to) {
    constexpr float roadStep = 24;
    const Vec2 way = to - from;
    const int steps = static_cast<int>(std::hypot(way.x, way.y) / roadStep);
    for (int step = 1; step < steps; ++step) {
        Panel& dot = road.make<Panel>(ui);
        dot.setBox("road_dot");
        dot.setSize({14, 14});
        dot.setScale(Vec2{1, 0.75f});
        dot.setPosition(from + way * (static_cast<float>(step) / static_cast<float>(steps)) - Vec2{0, roadBelowMiddle});
    }
}
