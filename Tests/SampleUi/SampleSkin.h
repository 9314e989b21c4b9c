// Puts the game's skin on plain controls, so that one test or picture serves both looks.
#pragma once

#include "Engine/Controls/Ctl.h"

// Puts it on top of each control in the tree, which must not have been laid out yet.
void SampleSkinApply(FrameId frame);

// The sixteen sample icons.
const HFrameImageList& SampleSkinGetIcons();

// A message box in it.
extern const TFrameProc<CodedString> SampleMsgProc;
