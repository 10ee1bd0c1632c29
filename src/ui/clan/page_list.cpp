#include "ui/clan/clan_page.h"

// Each file with pages of the clan window has one such function.
void registerRoleInfoPages(ClanPages& pages);

ClanPages allClanPages() {
    ClanPages pages;
    registerRoleInfoPages(pages);
    return pages;
}
