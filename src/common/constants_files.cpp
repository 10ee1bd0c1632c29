/*
 * Finds the name of the figure for a building type, obstacle or decoration. Numbers in the themed
 * block are worked out from their position, and the others are looked up one by one.
 */
#include "common/constants_files.h"

#include "common/by_id.h"

namespace {

// The block covers 920 to 959: five themes of eight figures without a hole. A new theme needs its
// row below and a higher count here.
constexpr int firstTheme = 920, themeSize = 8, themes = 5;

constexpr const char* themed[themes][themeSize] = {
    {"ty1_shi1", "ty1_shi2", "ty1_shi3", "ty1_gm", "ty1_shu1", "ty1_shu2", "ty1_shu3", "ty1_hc"},
    {"ty2_shi1", "ty2_shi2", "ty2_shi3", "ty2_gm", "ty2_shu1", "ty2_shu2", "ty2_shu3", "ty2_hc"},
    {"ty3_shi1", "ty3_shi2", "ty3_shi3", "ty3_gm", "ty3_shu1", "ty3_shu2", "ty3_shu3", "ty3_hc"},
    {"ty4_shi1", "ty4_shi2", "ty4_shi3", "ty4_gm", "ty4_shu1", "ty4_shu2", "ty4_shu3", "ty4_hc"},
    {"ty5_shi1", "ty5_shi2", "ty5_shi3", "ty5_gm", "ty5_shu1", "ty5_shu2", "ty5_shu3", "ty5_hc"},
};

// Several numbers may share a figure, as 901 and 902 do, so a name doesn't lead back to one type.
constexpr auto names = byId<const char*>({
    {1, "gn_b"},      {2, "gn_s5"},     {3, "zy_k"},      {4, "zy_t"},      {5, "zy_t"},      {6, "zy_j"},
    {7, "zy_m"},      {8, "zy_y"},      {9, "gn_j"},      {10, "gn_x"},     {11, "gn_yj"},    {12, "gn_f"},
    {13, "gn_w"},     {14, "gn_y"},     {15, "gn_yxsd"},  {16, "fy_jn"},    {17, "fy_pj"},    {18, "fy_cq"},
    {19, "fy_jt"},    {20, "fy_fk"},    {21, "fy_fs"},    {22, "fy_dt"},    {23, "fy_ln"},    {24, "fy_dy"},
    {25, "xh_yz"},    {26, "xh_jz"},    {27, "fy_kz"},    {28, "xh_kl"},    {29, "xh_th"},    {31, "gn_gr"},
    {900, "ty_bz"},   {901, "ty_shi1"}, {902, "ty_shi1"}, {903, "ty_shi2"}, {904, "ty_shi2"}, {905, "ty_shi2"},
    {906, "ty_shi3"}, {907, "ty_shi3"}, {908, "ty_shi3"}, {909, "ty_gm"},   {910, "ty_shu1"}, {911, "ty_shu3"},
    {912, "ty_shu2"}, {913, "ty_hc"},   {918, "ty_tk"},
});

}  // namespace

const char* jq_build_armature_name(int buildType) {
    // Type 931 is place 11, which is row 1, column 3: "ty2_gm". Types below 920 give a negative
    // place and must not reach the themed table.
    const int place = buildType - firstTheme;
    return place >= 0 && place < themes * themeSize ? themed[place / themeSize][place % themeSize] : names[buildType];
}
