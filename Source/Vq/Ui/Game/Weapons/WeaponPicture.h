// The picture of a weapon set: both weapons in one slot. For this folder alone.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Engine/Frame/Msg/FrameId.h"
#include "Vq/Item/Cli/ItemCli.h"

// From 0 to 1, how far the set is in use. It takes the layer for itself.
void WeaponPictureDraw(FrameId frame, const RectF& rect, const ItemWeaponSet& set, float active,
                       uint32_t layer);
