/*
 * Turns the type, level and state of a building into the names of its figure file, its movement or
 * its wall picture. movementOf deals with decorations first, then looks in the table of special
 * names, and leaves the rest to standingMovement. A level below 1 is drawn as level 1 throughout.
 * Nothing is remembered between calls, and an empty name tells the caller that there is nothing to
 * play.
 */
#include "build/build_movements.h"

#include <fmt/format.h>

#include <algorithm>

#include "common/constants_files.h"
#include "common/game_types.h"

namespace {

constexpr int firstDecoration = 900;  // decorations and obstacles are all movements of one figure

// The movements at each level of buildings that have others than "<figure><level>".
struct OwnNames {
    int type;
    const char* rest;
    const char* work;  // while the building works; null: it has no other one
};
// The braces take the level, and {:02} pads it to two digits: an ARROW_TOWER of level 3 plays
// fy_jt03. A type listed here never reaches the switch in standingMovement.
constexpr OwnNames ownNames[] = {
    {GOLD_MINE, "zy_k{}", "zy_k{}_run"},       {GOLD_STORAGE, "zy_t{}_run", nullptr},
    {WATER_STORAGE, "zy_j{}_run", nullptr},    {OIL_DRILL, "zy_m{}", "zy_m{}_run"},
    {OIL_STORAGE, "zy_y{}_run", nullptr},      {BARRACK, "gn_x{}", "gn_x{}_act"},
    {DARK_BARRACKS, "gn_yj{}", "gn_yj{}_act"}, {LABORATORY, "gn_f{}", "gn_f{}_act"},
    {CANNON, "fy_jn{}_gua1", nullptr},         {MORTAR, "fy_pj{}_gua1", nullptr},
    {ARROW_TOWER, "fy_jt{:02}", nullptr},      {CROSSBOW_TOWER, "fy_ln{}_gua1", nullptr},
};

std::string standingMovement(const BuildLook& look, int level) {
    // Bombs change their look every second level: 1 and 2 give 1, 3 and 4 give 2, 5 and 6 give 3.
    // The min in each case keeps higher levels on the last look, so a BOMB of level 8 gets 3 and
    // not 4.
    const int pair = (level + 1) / 2;
    switch (look.type) {
        case WALL: return "";  // drawn as a picture
        case CLAN_CASTLE: return look.broken ? "gn_sp2" : fmt::format("gn_s{}", level - 1);
        case SMITHY: return "gn_yxsd";
        case HIDDEN_TOWER: return fmt::format("fy_dt{}", level - 1);
        case BOMB: return fmt::format("xh_yz{}", std::min(pair, 3));
        case LARGE_BOMB: return fmt::format("xh_jz{}", std::min(pair, 2));
        case AIR_BOMB: return fmt::format("xh_kz{}_gua", std::min(pair, 2));
        case HOMING_AIR_MINE: return fmt::format("xh_kl{}", std::min(pair, 2));
        case FLING_TRAP: return "act";
        case BUILDER_HUT: return "gn_gr";
        default: {
            const char* figure = jq_build_armature_name(look.type);
            return figure ? fmt::format("{}{}", figure, level) : "";
        }
    }
}

bool alwaysMoves(int type) {
    constexpr int types[] = {CLAN_CASTLE, ARMY_CAMP,  ARROW_TOWER, CROSSBOW_TOWER,
                             BOMB,        LARGE_BOMB, AIR_BOMB,    HOMING_AIR_MINE};
    return std::ranges::find(types, type) != std::end(types);
}

}  // namespace

std::string figureFileOf(int buildType) {
    const char* figure = buildType >= firstDecoration ? "shiping" : jq_build_armature_name(buildType);
    return figure ? fmt::format("res/build/b_animation/{}", figure) : "";
}

BuildMovement movementOf(const BuildLook& look) {
    const int level = std::max(1, look.level);
    if (look.type >= firstDecoration) {
        const char* name = jq_build_armature_name(look.type);
        return {name ? name : "", false};
    }
    // Kept apart from the choice of the name: an ARROW_TOWER has no second movement for work, yet
    // it runs at all times.
    const bool runs = look.working || alwaysMoves(look.type);
    const auto found = std::ranges::find(ownNames, look.type, &OwnNames::type);
    if (found == std::end(ownNames)) return {standingMovement(look, level), runs};
    const bool works = look.working && found->work;
    // The pattern is picked while the program runs, which fmt accepts only through fmt::runtime. A
    // GOLD_MINE of level 2 gives zy_k2_run while it works and zy_k2 otherwise.
    return {fmt::format(fmt::runtime(works ? found->work : found->rest), level), runs};
}

// Joints count from 0 but the pictures from 1: level 2 with joint 0 is fy_cq2_1.png.
std::string wallPicture(int level, int joint) { return fmt::format("fy_cq{}_{}.png", std::max(1, level), joint + 1); }

std::string weaponMovement(const BuildLook& look, int facing, std::string_view doing) {
    return fmt::format("{}{}_{}{}", jq_build_armature_name(look.type), std::max(1, look.level), doing, facing);
}
