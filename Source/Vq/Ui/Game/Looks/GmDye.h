// The window in which the player tries up to four dyes on a piece of his clothing, and then mixes them for
// good. On the interactive thread.
//
//     panels.dialogs[DLG_DYE] = &GmDyeProc;
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

extern const TFrameProc<UiDyeOpen> GmDyeProc;

// Colours are packed like those of a dye, a nibble each from the lowest; 0 is none.

// How often each occurs. It is the same for every order of them.
uint32_t GmDyeColorCounts(uint32_t colors);
// Each dye's colours go in below those before it. Only the last four count.
uint16_t GmDyeMix(std::span<const uint32_t> dyes);
