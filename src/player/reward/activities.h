#pragma once

#include "messages/activity.h"

class Handlers;
class Player;

// Timed events, the month card, VIP awards, gift codes, the lucky wheel and the broadcasts of the system.
void sendActiveInfo(Player& player);
void sendGetActiveReward(Player& player, int id, int count);
void sendGetVipReward(Player& player, int vipLevel);
void takeVipAward(Player& player, int vipLevel);  // of a level reached, once
void sendGetMonthCard(Player& player);
void send_first_pay(Player& player);
void send_key_string(Player& player, const std::string& code);
void goLottery(Player& player, int times);

void registerActivityHandlers(Handlers& handlers, Player& player);
