// A page for one kind of equipment: its pieces, the upgrades that fit the chosen one, and dyes. It is filled
// when it is first seen.
//
//     FrameSendMsg(page, PVP_ITEM_PAGE_MSG_SHOW_AGENT, agent);
//     notify.On(page, PVP_ITEM_PAGE_NOTIFY_CHANGED, [&] { Refresh(); });
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/PvpItem/PvpItemOffer.h"

extern const TFrameProc<EPvpItemPage> PvpItemPageProc;

struct PvpItemChoice {
    std::optional<uint32_t> row;  // 0 for what is worn, with other upgrades
    TArray<uint32_t> upgrades;
    uint32_t color = 0;
};
// What he wears is chosen, whatever was before. He may be 0.
inline constexpr TFrameMsg<AgentId> PVP_ITEM_PAGE_MSG_SHOW_AGENT{84};
inline constexpr TFrameMsg<FrameNothing, PvpItemChoice> PVP_ITEM_PAGE_MSG_GET_CHOICE{85};
inline constexpr TFrameMsg<uint32_t> PVP_ITEM_PAGE_MSG_SET_COLOR{87};  // its place among the dyes

inline constexpr TFrameNotify<uint32_t> PVP_ITEM_PAGE_NOTIFY_COLOR{7};
inline constexpr TFrameNotify<> PVP_ITEM_PAGE_NOTIFY_CHANGED{8};
