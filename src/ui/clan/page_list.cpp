/*
 * Collects the recipes for the clan window's pages by passing one `ClanPages` through the register
 * functions, and returns it to the caller, who owns it.
 */
#include "ui/clan/clan_page.h"

// Each file with pages of the clan window has one such function.
void registerRoleInfoPages(ClanPages& pages);
void registerClanInfoPages(ClanPages& pages);
void registerSearchPages(ClanPages& pages);
void registerCreatePages(ClanPages& pages);
void registerPickerPages(ClanPages& pages);
void registerLeaguePage(ClanPages& pages);
void registerRankingPages(ClanPages& pages);
void registerWarRosterPages(ClanPages& pages);
void registerWarReviewPages(ClanPages& pages);
void registerWarLogPage(ClanPages& pages);

ClanPages allClanPages() {
    // A new register function has to be declared above and also called here. The order matters
    // only if two functions add the same tag: the later recipe wins.
    ClanPages pages;
    registerRoleInfoPages(pages);
    registerClanInfoPages(pages);
    registerSearchPages(pages);
    registerCreatePages(pages);
    registerPickerPages(pages);
    registerLeaguePage(pages);
    registerRankingPages(pages);
    registerWarRosterPages(pages);
    registerWarReviewPages(pages);
    registerWarLogPage(pages);
    return pages;
}
