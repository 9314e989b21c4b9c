// The parts of the options window.
#pragma once

#include "Engine/Frame/FrameNotify.h"
#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Pref/PrefIds.h"

// The pages
extern const TFrameProc<> DlgOptGeneralProc, DlgOptGrProc, DlgOptSoundProc, DlgKeyProc, DlgCustomizeProc,
    DlgOptGamepadProc;
// The lower half of the graphics page.
extern const TFrameProc<> DlgOptGrAdvancedProc;

// A message box with Yes and No (DlgMsg.h) that counts down below its question, and then answers No itself.
struct DlgTimeout {
    CodedString question;
    uint32_t seconds = 0;
};
extern const TFrameProc<DlgTimeout> DlgTimeoutProc;

// An outline with handles over a sibling, by which the player moves and resizes that. See UiMsgOptions.h.
struct UiCtlPlace {
    uint32_t childCode = 0;
    EPrefWindow pref = PREF_WINDOWS;
};
extern const TFrameProc<UiCtlPlace> UiCtlPlaceProc;

// What the window of text styles says about one.
struct ConstTxtStyle;
std::u16string DlgDevTextDescribe(const ConstTxtStyle& style, float height);
