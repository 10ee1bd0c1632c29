#pragma once

namespace server {

struct Account;

// The village has no window for putting equipment on, and the smithy takes only what is worn. So whenever a piece or a
// hero is won, each hero, the highest first, takes from the bag what he may wear and what is better than his own. The
// new piece takes over what was improved on the old one, which loses it. What the player has taken off stays off.
void dressHeroes(Account& account);

}  // namespace server
