#include "server/services.h"

#include "server/hero/heroes.h"
#include "server/hero/smithy.h"
#include "server/reward/activities.h"
#include "server/reward/daily_tasks.h"
#include "server/reward/gift_codes.h"
#include "server/reward/missions.h"
#include "server/reward/sign_in.h"
#include "server/reward/wheel.h"
#include "server/role/identity.h"
#include "server/role/profiles.h"
#include "server/role/visits.h"
#include "server/village/army.h"
#include "server/village/buildings.h"
#include "server/village/layouts.h"
#include "server/village/shop.h"

void registerServices(Desk& desk, const Files& files) {
    serveIdentity(desk);
    serveVisits(desk);
    serveProfiles(desk);
    serveHeroes(desk);
    serveEquipment(desk);
    serveSignIn(desk);
    serveActivities(desk);
    serveGiftCodes(desk, files);
    serveWheel(desk);
    serveShop(desk);
    serveMissions(desk);
    serveDailyTasks(desk);
    serveLayouts(desk);
    serveArmy(desk);
    serveBuildings(desk);  // last, as it moves the village's time on, by which the others see what has passed
}
