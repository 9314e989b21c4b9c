// The parts of the inventory window, with their messages. For this folder alone.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Vq/Ui/Controls/UiPanel.h"

// The bags that the player carries. Messages and notifications hold their bag slots.
extern const TFrameProc<> InvBagsProc;
inline constexpr TFrameMsg<uint32_t> INV_BAGS_MSG_SET_CURRENT;  // ITEM_BAG_SLOTS for none
inline constexpr TFrameNotify<uint32_t> INV_BAGS_NOTIFY_CHOSEN;
inline constexpr TFrameNotify<uint32_t> INV_BAGS_NOTIFY_HOVERED;  // something is held over the bag

// The equipment of the player's character or a hero. It takes GM_MSG_SET_AGENT.
extern const TFrameProc<> InvEquipmentProc;
inline constexpr TFrameNotify<> INV_EQUIPMENT_NOTIFY_SETS;
inline constexpr TFrameNotify<> INV_EQUIPMENT_NOTIFY_PVP_ITEMS;

// Pieces of the player's clothes whose visibility he can choose.
enum EInvVisibility : uint32_t {
    INV_VISIBILITY_CAPE,
    INV_VISIBILITY_HELM,
    INV_VISIBILITY_COSTUME,
    INV_VISIBILITY_COSTUME_HAT,
    INV_VISIBILITIES,
};
extern const TFrameProc<EInvVisibility> InvVisibilityToggleProc;
