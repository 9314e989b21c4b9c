// The window of one bag, by its bag slot: a grid of slots. The player drags items in and out, and a double
// click uses them. On the interactive thread.
//
//     Create(bagSlot, InvBagProc(bagSlot), FRAME_STYLE_MEASURED);
//     notify.On(bagSlot, INV_BAG_NOTIFY_DRAG_DONE, [&] { CloseOtherBags(); });
#pragma once

#include "Vq/Ui/Game/Inventory/InvPlaces.h"

extern const TFrameProc<uint32_t> InvBagProc;

constexpr uint32_t INV_BAG_STYLE_NO_TITLE = 0x1000;
constexpr uint32_t INV_BAG_STYLE_FLEX_COLUMNS = 0x2000;  // as many columns as fit, instead of five
// The first row continues the last one of the bag before, so that several bags look like one grid.
constexpr uint32_t INV_BAG_STYLE_CONTINUOUS = 0x4000;

// The materials in storage, with a slot for each kind. The parameter is ITEM_BAG_SLOT_EXTRA.
extern const TFrameProc<uint32_t> InvElementBagProc;
