// What a double click on an item in a bag does: it is used, begins to be used on another, is put on, or is
// hung up as a bag.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Const/ConstItemDefs.h"

// The place is the one that shows it (InvSlot.h). An item that has gone does nothing.
void InvUseItem(FrameId place, ItemId item);

// Who puts on what the player uses; whoever shows somebody's equipment answers. None: the player's character.
inline constexpr TFrameMsg<FrameNothing, AgentId> UI_MSG_INV_USE_TARGET_QUERY{UI_MSG_FIRST + 0x1A1};
