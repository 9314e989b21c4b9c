// Two prompts, one for how many of a stack and one for how much gold. Either answers its parent with
// SPLIT_NOTIFY_CHOSEN, and goes; when the item or the gold does, it goes without an answer. Whoever creates
// one puts a window on top. On the interactive thread.
//
//     const FrameId prompt = Create(HOW_MANY, GmItemSplitProc({item, TEXT_OFFER_HOW_MANY, TEXT_OFFER}));
//     FrameAddClass(prompt, UiCtlDlgProc());
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/GmInventoryMsg.h"

extern const TFrameProc<GmSplit> GmItemSplitProc;  // for a stack of two or more
// It takes the styles of GmGoldEdit.h, and offers what the player carries without one.
extern const TFrameProc<GmSplit> GmGoldSplitProc;
