// The score boxes and the clock that the mission client keeps, for panels that are opened later. For the
// interactive thread. Records are valid until the next message.
//
//     if (const MsnScore* score = MissionCliFindScore(box)) Show(score->value);
#pragma once

#include "Vq/Mission/MsnScore.h"

const MsnScore* MissionCliFindScore(uint32_t box);
// Sends UI_MSG_MISSION_CLOCK again, if there is a clock.
void MissionCliAnnounceClock();
