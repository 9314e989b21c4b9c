// Two prompts: how many of a stack, and how much gold. Each notifies its parent of SPLIT_NOTIFY_CHOSEN, and
// closes. When the item or the gold is gone, it closes without a notification. On the interactive thread.
//
//     GmSplitShow(m_frame, HOW_MANY, {item, TEXT_OFFER_HOW_MANY, TEXT_OFFER});
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"

extern const TFrameProc<GmSplit> GmItemSplitProc;  // for a stack of two or more
// Takes the styles of GmGoldEdit.h. Without one the maximum is what the player carries.
extern const TFrameProc<GmSplit> GmGoldSplitProc;
// Creates the prompt that the record asks for, in a window. It replaces a child with the same code.
FrameId GmSplitShow(FrameId parent, uint32_t childCode, const GmSplit& split, uint32_t styles = 0);
