// The parts of the inventory window, and what they say to it. For this folder alone.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Controls/UiPanel.h"

// The bags that the player carries. Numbers are their slots.
extern const TFrameProc<> InvBagsProc;
inline constexpr TFrameMsg<uint32_t> INV_BAGS_MSG_SET_CURRENT{84};  // or ITEM_BAG_SLOTS
inline constexpr TFrameNotify<uint32_t> INV_BAGS_NOTIFY_CHOSEN{7};
inline constexpr TFrameNotify<uint32_t> INV_BAGS_NOTIFY_HOVERED{8};  // by something that is being dragged

// What somebody wears. It takes GM_MSG_SET_AGENT.
extern const TFrameProc<> InvEquipmentProc;
inline constexpr TFrameNotify<> INV_EQUIPMENT_NOTIFY_SETS{7};
inline constexpr TFrameNotify<> INV_EQUIPMENT_NOTIFY_PVP_ITEMS{8};

// Where a piece of the player's clothes is to be seen.
enum EInvVisibility : uint32_t {
    INV_VISIBILITY_CAPE,
    INV_VISIBILITY_HELM,
    INV_VISIBILITY_COSTUME,
    INV_VISIBILITY_COSTUME_HAT,
    INV_VISIBILITIES,
};
extern const TFrameProc<EInvVisibility> InvVisibilityToggleProc;
