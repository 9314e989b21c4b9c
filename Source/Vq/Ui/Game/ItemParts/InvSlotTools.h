// Tools that are used on the item in a place: upgrades, dyes, kits. For InvSlot.cpp alone.
#pragma once

#include "Engine/Frame/Msg/FrameId.h"
#include "Engine/Gr/Texture/GrTexture.h"
#include "Vq/Ui/Game/ItemParts/InvSlotRules.h"

// Both must exist. The answer is the place's to this drag.
void InvSlotUseTool(EInvAnswer answer, ItemId tool, ItemId target);

std::function<void(int32_t answer)> InvSlotGetToolCursors(FrameId source, EGmDrag kind,
                                                          const HGrTexture& overlay);
