// The double click on an item in a bag: it is used, applied to another item, put on, or equipped as a bag.
#pragma once

#include "Engine/Agent/World/AgentTypes.h"
#include "Engine/Frame/Msg/FrameMsg.h"
#include "Vq/Const/ConstItemDefs.h"

// `place` is the slot that shows the item (InvSlot.h). Does nothing if the item has gone.
void InvUseItem(FrameId place, ItemId item);

// Who puts on the item that the player uses. A window that shows equipment answers with its agent; without an
// answer it is the player's character.
inline constexpr TFrameMsg<FrameNothing, AgentId> UI_MSG_INV_USE_TARGET_QUERY;
