#pragma once

#include <cstdint>

class Player;
struct FriendMessage;

// What was written to and by friends, as the device keeps it in one setting for each account. Records are joined by
// "$", each of them "partner#time#text#direction", the direction 1 for received and 2 for sent.

// Adds the stored messages of present friends to their threads, as read. False: a damaged history has been emptied.
bool loadMemoryChat(Player& player);
void resetMemoryChat(Player& player);  // writes it anew from the friends' threads, the newest messages only
// Adds a message with the next saveMemoryChat(), which runs once a second and at the game's end: each writes a file.
void pushMemoryChat(Player& player, std::int64_t partner, FriendMessage message);
void saveMemoryChat(Player& player);
