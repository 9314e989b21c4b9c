// The window in which the player tries up to four dyes on a piece of clothing, and then dyes it for good. On
// the interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgGame.h"

extern const TFrameProc<UiDyeOpen> GmDyeProc;
inline constexpr GmDialog<UiDyeOpen> DLG_DYE(
    {
        .name = u"Dye",
        .title = TEXT_DLG_DYE,
        .place = {272, 52, 0, 0, FRAME_FORM_RIGHT | FRAME_FORM_TOP},
        .pref = PREF_WINDOW_DYE,
    },
    &UI_MSG_DYE_OPEN);

// Colours are packed as in a dye: four bits each, from the lowest. 0 is no colour.

// How often each colour occurs. The same for any order of the colours.
uint32_t GmDyeColorCounts(uint32_t colors);
// Mixes dyes: the colours of each go below those of the dyes before. Only the last four colours count.
uint16_t GmDyeMix(std::span<const uint32_t> dyes);
