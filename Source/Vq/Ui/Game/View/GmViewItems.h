// Throwing gold and items on the ground. For the game view alone.
#pragma once

#include "Vq/Ui/Game/View/IGmView.h"

bool GmViewCanDrop(const GmView& view, const FrameMsgDrag& drag);
// Both ask first where that is needed.
void GmViewDropGold(GmView& view);
void GmViewDropItem(GmView& view, ItemId item);
