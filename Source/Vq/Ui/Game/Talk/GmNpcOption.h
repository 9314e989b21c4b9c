// One reply in the conversation window: an icon for its kind, and its text.
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"
#include "Vq/Ui/Msg/UiMsgCharTalk.h"

extern const TFrameProc<UiNpcOption> GmNpcOptionProc;
inline constexpr TFrameNotify<UiNpcOption> NPC_OPTION_NOTIFY_CHOSEN;  // the option without its text
