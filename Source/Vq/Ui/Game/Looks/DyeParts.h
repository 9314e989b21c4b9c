// The places for dyes, and the picture of what they will do: parts of the window that GmDye.h tells of.
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Const/ConstItemDefs.h"

// From the dye that lies in it.
extern const TFrameProc<ItemId> GmDyeSlotProc;

bool GmDyeIsDye(ItemId item);  // takes any id

inline constexpr TFrameMsg<> DYE_SLOT_MSG_CLEAR{91};
// By the player, or because the dye has gone. 0 when there is none any more.
inline constexpr TFrameNotify<ItemId> DYE_NOTIFY_SLOT_CHANGED{7};

// From the item that is to be dyed. It needs DOLL_STYLE_BACKGROUND, which shows the colour.
extern const TFrameProc<ItemId> GmDyePreviewProc;

// Takes any id. Only for what the player can wear.
bool GmDyeCanPreview(ItemId item);

inline constexpr TFrameMsg<uint16_t> DYE_PREVIEW_MSG_SET_MIX{99};
inline constexpr TFrameNotify<ItemId> DYE_NOTIFY_ITEM_CHANGED{9};  // for the same reasons

// The answer of both to what they would take.
constexpr int32_t DYE_DROP_TAKEN = 3;
