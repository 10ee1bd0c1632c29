#pragma once

namespace server {

struct Account;

int arenaLevelOf(const Account& account);  // the points won there; a neighbour's follow from his town hall

}  // namespace server
