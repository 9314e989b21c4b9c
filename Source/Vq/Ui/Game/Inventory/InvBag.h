// The window of one bag, by its slot: a grid of places. The player moves items by it, and a double click uses
// them. On the interactive thread.
//
//     Create(bagSlot, InvBagProc(bagSlot), FRAME_STYLE_MEASURED);
//     notify.On(bagSlot, INV_BAG_NOTIFY_DRAG_DONE, [&] { CloseOtherBags(); });
#pragma once

#include "Vq/Ui/Game/Inventory/InvPlaces.h"

extern const TFrameProc<uint32_t> InvBagProc;

constexpr uint32_t INV_BAG_STYLE_NO_TITLE = 0x1000;
constexpr uint32_t INV_BAG_STYLE_FLEX_COLUMNS = 0x2000;  // as many as there is room for, and not five
// Its first row goes on where the bags of the lower slots end, so that several read as one grid.
constexpr uint32_t INV_BAG_STYLE_CONTINUOUS = 0x4000;

// Materials in storage, with a place of its own for each kind. It takes ITEM_BAG_SLOT_EXTRA.
extern const TFrameProc<uint32_t> InvElementBagProc;
