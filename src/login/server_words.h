#pragma once

#include <string>

class Game;
struct FileFault;
struct s2c_message_err;

// What the player is told when the server refuses something, sends the player away, or isn't there, and when the device
// can't know its village.
void recv_message_err(Game& game, const s2c_message_err& error);
std::string disconnectText(int logoutReason);
void showDisconnectDialog(Game& game, int logoutReason);   // its button leads back to the login screen
void showNoServer(Game& game);                             // likewise
void showNoAccountName(Game& game);                        // likewise
void showDeviceFault(Game& game, const FileFault& fault);  // its button ends the game
