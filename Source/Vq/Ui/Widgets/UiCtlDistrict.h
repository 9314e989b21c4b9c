// The district picker: a drop list of a map's districts, with a dialog for other regions and languages.
// Before it opens, it asks the server for the number of districts. On the interactive thread.
//
//     UiCtlDistrictSet(Create(DISTRICT, UiCtlDistrictProc()), UiGetPreferredDistrict(mission));
//     notify.On(DISTRICT, UI_CTL_DISTRICT_NOTIFY_CHOSEN, [&](const UiDistrict& district) { m_target = district; });
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Msg/UiMsgRoot.h"

extern const TFrameProc<> UiCtlDistrictProc;
constexpr uint32_t UI_CTL_DISTRICT_STYLE_FULL_WIDTH = 0x1000;
// Asks the player and takes him to the chosen district, instead of notifying.
constexpr uint32_t UI_CTL_DISTRICT_STYLE_TRAVEL = 0x2000;

inline constexpr TFrameNotify<UiDistrict> UI_CTL_DISTRICT_NOTIFY_CHOSEN;

// A mission, territory or language that doesn't exist is logged, and the message ignored.
inline constexpr TFrameMsg<UiDistrict> UI_CTL_DISTRICT_MSG_SET;
inline void UiCtlDistrictSet(FrameId picker, const UiDistrict& district) {
    FrameSendMsg(picker, UI_CTL_DISTRICT_MSG_SET, district);
}
