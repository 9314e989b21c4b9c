// Two prompts, one for how many of a stack and one for how much gold. Either answers its parent with
// SPLIT_NOTIFY_CHOSEN, and goes; when the item or the gold does, it goes without an answer. On the
// interactive thread.
//
//     GmSplitShow(m_frame, HOW_MANY, {item, TEXT_OFFER_HOW_MANY, TEXT_OFFER});
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"

extern const TFrameProc<GmSplit> GmItemSplitProc;  // for a stack of two or more
// It takes the styles of GmGoldEdit.h, and offers what the player carries without one.
extern const TFrameProc<GmSplit> GmGoldSplitProc;
// The one that the record asks for, in a window and in the place of a child that has the code.
FrameId GmSplitShow(FrameId parent, uint32_t childCode, const GmSplit& split, uint32_t styles = 0);
