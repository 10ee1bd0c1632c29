#include "server/services.h"

#include "server/activities.h"
#include "server/army.h"
#include "server/buildings.h"
#include "server/daily_tasks.h"
#include "server/equipment.h"
#include "server/gift_codes.h"
#include "server/heroes.h"
#include "server/identity.h"
#include "server/layouts.h"
#include "server/missions.h"
#include "server/profiles.h"
#include "server/shop.h"
#include "server/sign_in.h"
#include "server/visits.h"
#include "server/wheel.h"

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
