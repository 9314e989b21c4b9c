// The parts of the options window. For this folder alone.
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

// A message box with Yes and No (DlgMsg.h). It counts down below its question, and then answers No.
struct DlgTimeout {
    CodedString question;
    uint32_t seconds = 0;
};
extern const TFrameProc<DlgTimeout> DlgTimeoutProc;

// An outline with handles, by which the player moves and resizes the sibling below it. See UiMsgOptions.h.
struct UiCtlPlace {
    uint32_t childCode = 0;
    EPrefWindow pref = PREF_WINDOWS;
};
extern const TFrameProc<UiCtlPlace> UiCtlPlaceProc;

// The description of a style in the window that shows all text styles.
struct ConstTxtStyle;
std::u16string DlgDevTextDescribe(const ConstTxtStyle& style, float height);
