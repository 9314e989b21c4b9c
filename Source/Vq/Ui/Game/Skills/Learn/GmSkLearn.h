// The dialogs in which the player gains a skill. The server opens them, and each sends one answer. On the
// interactive thread.
//
//     panels.dialogs[DLG_SKILL_TOME] = &GmSkTomeProc;
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

// Chooses one of the skills of fallen bosses.
extern const TFrameProc<UiSkillCapture> GmSkCaptureProc;
// Chooses a skill for a tome, among those that the account has unlocked.
extern const TFrameProc<UiTomeOpen> GmSkTomeProc;
// Chooses a slot of the bar for a skill that was just learned or lent.
extern const TFrameProc<UiSkillOffer> GmSkPlaceProc;

// Joins the dialogs to a game view (GmFeature.h).
class IGmView;
void GmSkLearnJoin(IGmView& view);
