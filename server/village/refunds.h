#pragma once

#include "server/store/account.h"

// Troops and spells that leave a queue unmade give back what was paid for them, even if research has raised their price
// since. The client doesn't know what that was, and follows the server's totals.
namespace server {

void notePaid(Account& account, int building, int type, int count);        // right after they were queued
Missing cancelUnits(Account& account, int building, int type, int count);  // those that are ready by now stay

// Starts an upgrade; the queue of that building is given up.
Missing upgradeAndRefund(Account& account, int building);

}  // namespace server
