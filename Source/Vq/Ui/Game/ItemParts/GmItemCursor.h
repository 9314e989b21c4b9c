// Dragging items, with their picture at the pointer.
#pragma once

#include "Vq/Const/ConstItemDefs.h"
#include "Vq/Ui/Game/Controls/GmDrag.h"

// Drags an item, which must exist, out of the frame that shows it.
void GmItemBeginDrag(CGmDrag& drag, ItemId item);
// Drags some of an item out of the player's offer in a trade.
void GmItemBeginTradeDrag(CGmDrag& drag, ItemId item, uint32_t quantity);
