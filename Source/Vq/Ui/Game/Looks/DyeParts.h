// Parts of the dye window (GmDye.h): the slots for dyes, and the preview of their mix.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Const/ConstItemDefs.h"

// The parameter is the dye in the slot.
extern const TFrameProc<ItemId> GmDyeSlotProc;

bool GmDyeIsDye(ItemId item);  // takes any id

inline constexpr TFrameMsg<> DYE_SLOT_MSG_CLEAR;
// The player has changed the slot's dye, or it has gone. 0 for an empty slot.
inline constexpr TFrameNotify<ItemId> DYE_NOTIFY_SLOT_CHANGED;

// The parameter is the item to dye. Needs DOLL_STYLE_BACKGROUND, which shows the colour.
extern const TFrameProc<ItemId> GmDyePreviewProc;

// Takes any id. True only for items that the player can wear.
bool GmDyeCanPreview(ItemId item);

inline constexpr TFrameMsg<uint16_t> DYE_PREVIEW_MSG_SET_MIX;
// The player has changed the item, or it has gone.
inline constexpr TFrameNotify<ItemId> DYE_NOTIFY_ITEM_CHANGED;

// The answer of slot and preview to a drag that they accept.
constexpr int32_t DYE_DROP_TAKEN = 3;
