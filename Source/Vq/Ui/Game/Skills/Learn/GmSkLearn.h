// The dialogs in which the player gains a skill. The server opens them, and each sends one answer. On the
// interactive thread.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Panels/Assets.h"
#include "Vq/Ui/Game/Panels/GmDialog.h"
#include "Vq/Ui/Msg/UiMsgItem.h"
#include "Vq/Ui/Msg/UiMsgMerchant.h"

// Chooses one of the skills of fallen bosses.
extern const TFrameProc<UiSkillCapture> GmSkCaptureProc;
inline constexpr GmDialog<UiSkillCapture> DLG_SKILL_CAPTURE(
    {
        .name = u"DlgSkillCapture",
        .title = TEXT_DLG_SKILL_CAPTURE,
        .place = {.width = 500, .height = 560, .least = {360, 0}},
    },
    &UI_MSG_OPEN_SKILL_CAPTURE);
// Chooses a skill for a tome, among those that the account has unlocked.
extern const TFrameProc<UiTomeOpen> GmSkTomeProc;
inline constexpr GmDialog<UiTomeOpen> DLG_SKILL_TOME({
    .name = u"SkillTome",
    .place = {.width = 500, .height = 560, .least = {360, 0}},
    .pref = PREF_WINDOW_SKILL_TOME,
});
// Chooses a slot of the bar for a skill that was just learned or lent.
extern const TFrameProc<UiSkillOffer> GmSkPlaceProc;
inline constexpr GmDialog<UiSkillOffer> DLG_SKILL_PLACE({
    .name = u"DlgSkillPlace",
    .windowFlags = UI_CTL_DLG_CLOSE,
    .place = {760, 200, 0, 0, FRAME_FORM_RIGHT | FRAME_FORM_TOP},
});

// Joins the dialogs to a game view (GmFeature.h).
class IGmView;
void GmSkLearnJoin(IGmView& view);
