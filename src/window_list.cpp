/*
 * Fills a registry of windows by passing it to one function after another, each of which brings
 * the windows of one family. The first list holds the game's own windows, the second adds those
 * for developers to whatever the registry already has. Nothing is kept here: the registry is the
 * caller's, and a new family needs its call in one of the two lists.
 */
#include "window_list.h"

#include "devtools/console.h"
#include "guideline/naming_window.h"
#include "ui/arena/pages.h"
#include "ui/army/pages.h"
#include "ui/building/pages.h"
#include "ui/clan/pages.h"
#include "ui/clan_war/pages.h"
#include "ui/dungeon/pages.h"
#include "ui/earlier/pages.h"
#include "ui/expedition/pages.h"
#include "ui/hero/pages.h"
#include "ui/hud/pages.h"
#include "ui/lottery/pages.h"
#include "ui/mail/pages.h"
#include "ui/mission/pages.h"
#include "ui/reward/pages.h"
#include "ui/search/pages.h"
#include "ui/shop/pages.h"
#include "ui/social/pages.h"

void registerWindows(WindowRegistry& windows) {
    registerHudWindows(windows);
    registerBuildingWindows(windows);
    registerShopWindows(windows);
    registerSearchWindows(windows);
    registerMailWindows(windows);
    registerMissionWindow(windows);
    registerRewardWindows(windows);
    registerArmyWindows(windows);
    registerExpeditionWindows(windows);
    registerHeroWindows(windows);
    registerArenaWindows(windows);
    registerNamingWindow(windows);
    registerDungeonWindows(windows);
    registerClanFramework(windows);
    registerFriendWindow(windows);
    registerConquestWindows(windows);
    registerClanMailWindow(windows);
    registerClanTroopWindows(windows);
    registerWarRulesWindow(windows);
    registerWarCastleWindows(windows);
}

// The lottery, for one, isn't in the list above, so a registry that went only through that one
// gets no lottery windows from here.
void registerDeveloperWindows(WindowRegistry& windows) {
    registerLotteryWindows(windows);
    registerLeagueWindow(windows);
    registerPlayerInfoWindow(windows);
    registerGMCmdWindow(windows);
    registerConsole(windows);
}
