// What a quest or a mission has brought: an emblem that turns, the notes, and the rewards. They also go into
// the chat. It ends by itself, and until then shows whatever comes next. On the interactive thread.
//
//     FrameSendMsg(Create(REWARD, GmRewardProc()), UI_MSG_QUEST_REWARD, completion);
#pragma once

#include "Engine/Frame/FrameRecipe.h"

extern const TFrameProc<> GmRewardProc;
