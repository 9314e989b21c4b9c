// The quartermaster's trade: heroes whom an account unlocks for the yard's points.
#pragma once

#include "Sandbox/Server/Char/Talk.h"

// Opens the window for that.
void RecruitingOffer(CTalk& talk);
// What the player has chosen in it.
void RecruitingAnswer(CPlayer& player, uint32_t code);
