// A small skin that answers everything the controls ask of one: slate and brass, from the sample pictures.
#pragma once

#include "Engine/Controls/Ctl.h"

// Puts it on top of each control in the tree, which must not have been laid out yet.
void SampleSkinApply(FrameId frame);

// The sixteen sample icons.
const HFrameImageList& SampleSkinGetIcons();

// A message box in it.
extern const TFrameProc<CodedString> SampleMsgProc;
