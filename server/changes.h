#pragma once

#include "server/desk.h"

// Tells the client which figures and items of its account have other totals than before.
void tellChanges(Session& session, const Account& now, const Account& before);
