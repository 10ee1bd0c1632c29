#pragma once

#include "server/desk.h"

void serveLayouts(Desk& desk);
