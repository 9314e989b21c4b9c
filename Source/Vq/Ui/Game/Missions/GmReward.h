// The result of a quest or a mission: a turning emblem, notes, and the rewards, which also go into the chat.
// The frame destroys itself after some time; until then it also shows the next result. On the interactive
// thread.
//
//     FrameSendMsg(Create(REWARD, GmRewardProc()), UI_MSG_QUEST_REWARD, completion);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmRewardProc;
