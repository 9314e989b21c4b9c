// The dialogs in which the player gains a skill. The server opens them, and each answers it once. On the
// interactive thread.
//
//     panels.dialogs[DLG_SKILL_TOME] = &GmSkTomeProc;
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Msg/UiMsgVendor.h"

// One of the skills of fallen bosses.
extern const TFrameProc<UiSkillCapture> GmSkCaptureProc;
// One that the account has unlocked, for a tome.
extern const TFrameProc<UiTomeOpen> GmSkTomeProc;
// A slot of the bar, for a skill that was just learned or lent.
extern const TFrameProc<UiSkillOffer> GmSkPlaceProc;

// In each game view.
class IGmView;
void GmSkLearnJoin(IGmView& view);
