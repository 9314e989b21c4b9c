// The score boxes and the clock that the mission client keeps, for panels that come after them. On the
// interactive thread; a record lasts until the next message.
//
//     if (const MsnScore* score = MissionCliFindScore(box)) Show(score->value);
#pragma once

#include "Vq/Mission/MsnScore.h"

const MsnScore* MissionCliFindScore(uint32_t box);
// Has UI_MSG_MISSION_CLOCK sent again, if there is one.
void MissionCliAnnounceClock();
