// A page for one kind of equipment: its pieces, the upgrades that fit the chosen piece, and dyes. It is
// filled when it is first visible.
//
//     FrameSendMsg(page, PVP_ITEM_PAGE_MSG_SHOW_AGENT, agent);
//     notify.On(page, PVP_ITEM_PAGE_NOTIFY_CHANGED, [&] { Refresh(); });
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/PvpItem/PvpItemOffer.h"

extern const TFrameProc<EPvpItemPage> PvpItemPageProc;

struct PvpItemChoice {
    std::optional<uint32_t> row;  // 0 for the worn piece, with other upgrades
    TArray<uint32_t> upgrades;
    uint32_t color = 0;
};
// Shows an agent, or nobody for 0, and selects what he wears.
inline constexpr TFrameMsg<AgentId> PVP_ITEM_PAGE_MSG_SHOW_AGENT;
inline constexpr TFrameMsg<FrameNothing, PvpItemChoice> PVP_ITEM_PAGE_MSG_GET_CHOICE;
inline constexpr TFrameMsg<uint32_t> PVP_ITEM_PAGE_MSG_SET_COLOR;  // the dye's index

inline constexpr TFrameNotify<uint32_t> PVP_ITEM_PAGE_NOTIFY_COLOR;
inline constexpr TFrameNotify<> PVP_ITEM_PAGE_NOTIFY_CHANGED;
