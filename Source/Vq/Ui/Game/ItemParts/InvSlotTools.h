// Tools that are used on a slot's item: upgrades, dyes, kits. For InvSlot.cpp alone.
#pragma once

#include <functional>

#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Gr/Texture/GrTexture.h"
#include "Vq/Ui/Game/ItemParts/InvSlotRules.h"

// Both items must exist. `answer` is the slot's answer to the drag.
void InvSlotUseTool(EInvAnswer answer, ItemId tool, ItemId target);

std::function<void(int32_t answer)> InvSlotGetToolCursors(FrameId source, EGmDrag kind,
                                                          const HGrTexture& overlay);
