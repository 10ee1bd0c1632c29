#include "server/services.h"

#include "server/army.h"
#include "server/buildings.h"
#include "server/equipment.h"
#include "server/heroes.h"
#include "server/identity.h"
#include "server/layouts.h"
#include "server/missions.h"
#include "server/sign_in.h"

void registerServices(Desk& desk) {
    serveIdentity(desk);
    serveHeroes(desk);
    serveEquipment(desk);
    serveSignIn(desk);
    serveMissions(desk);
    serveLayouts(desk);
    serveArmy(desk);
    serveBuildings(desk);  // last, as it moves the village's time on, by which the others see what has passed
}
