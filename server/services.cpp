#include "server/services.h"

#include "server/identity.h"

void registerServices(Desk& desk) {
    serveIdentity(desk);
}
