// The score boxes that the mission client keeps. On the interactive thread; a record lasts until the next
// message.
//
//     if (const MsnScore* score = MissionCliFindScore(box)) Show(score->value);
#pragma once

#include "Vq/Mission/MsnScore.h"

const MsnScore* MissionCliFindScore(uint32_t box);
