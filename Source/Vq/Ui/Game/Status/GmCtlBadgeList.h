// A character's badges, side by side and as large as they fit. On the interactive thread.
//
//     Create(BADGES, GmCtlBadgeListProc(CharCliPlayerGetBadges(player)));
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Engine/Text/CodedString.h"

// The parameter has a bit for each badge.
extern const TFrameProc<uint32_t> GmCtlBadgeListProc;

struct GmBadgeTip {
    uint32_t badge;
    CodedView text;
};
inline constexpr TFrameMsg<uint32_t> GM_BADGE_LIST_MSG_SET_BADGES;
inline constexpr TFrameMsg<bool> GM_BADGE_LIST_MSG_ENABLE_TIPS;  // the badges' usual tips
inline constexpr TFrameMsg<GmBadgeTip> GM_BADGE_LIST_MSG_SET_TIP;
