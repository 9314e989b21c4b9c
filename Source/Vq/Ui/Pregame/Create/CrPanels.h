// The panels of character creation, and what they share. For this folder alone.
#pragma once

#include "Engine/Frame/Draw/FrameContent.h"
#include "Engine/Frame/FrameClass.h"
#include "Engine/Frame/FrameForm.h"
#include "Engine/Frame/Input/FrameMouse.h"
#include "Engine/Frame/Layout/FrameMargins.h"
#include "Engine/Frame/Layout/FrameRect.h"
#include "Vq/Const/ConstTxtStyle.h"
#include "Vq/Ui/Common/Assets.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Controls/UiCtlText.h"
#include "Vq/Ui/Pregame/Cards/Assets.h"
#include "Vq/Ui/Pregame/Create/Assets.h"
#include "Vq/Ui/Pregame/Create/CrContext.h"

using CrPanelProc = TFrameProc<CrContext*>;
extern const CrPanelProc CrChapterProc, CrProfessionProc, CrSexProc;
extern const CrPanelProc CrAppearanceProc, CrBodyScaleProc, CrItemColorProc;
extern const CrPanelProc CrNameProc, CrModesProc, CrCameraHelpProc;
extern const CrPanelProc CrStateProc, CrAppearanceDollProc;

inline constexpr TFrameNotify<> CR_NOTIFY_STEP_DONE;
enum : uint32_t {
    CR_NAME_LABEL,
    CR_NAME_ENTRY
};  // children of the name's panel; the second is a UiNameCreator

// A golden heading on a ribbon that fades out to the right.
extern const TFrameProc<CodedString> CrLabelProc;

// The opacity of panels while the pointer is over another.
constexpr float CR_RESTING_OPACITY = 0.1f;
// The child that the pointer has entered, if its code is below `count`.
std::optional<uint32_t> CrFindPointedChild(FrameId parent, uint32_t count,
                                           const FrameMsgMouseFocusChanged& change);
