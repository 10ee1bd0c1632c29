#pragma once

class Handlers;
class Player;

// Asks for what the clan has said, and for its open requests for troops.
void load_chat_logs(Player& player);

void registerChatHandlers(Handlers& handlers, Player& player);
