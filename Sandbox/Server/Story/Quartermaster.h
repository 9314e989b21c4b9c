// The quartermaster, who unlocks heroes, upgrades and skills for the account.
//
//     talk.Offer(TALK_ICON_TRADE, Words(TEXT_UNLOCK), QuartermasterOpen);
//     speaker.onCode = QuartermasterAnswer;
#pragma once

#include "Sandbox/Server/Char/Talk.h"

void QuartermasterOpen(CTalk& talk);
// What his window asks for.
void QuartermasterAnswer(CPlayer& player, uint32_t code);
