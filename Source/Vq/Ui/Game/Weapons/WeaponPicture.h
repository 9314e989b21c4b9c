// The picture of a weapon set, with both weapons in one slot. For this folder alone.
#pragma once

#include "Engine/Frame/FrameEngineMsg.h"
#include "Vq/Item/Cli/ItemCli.h"

// To be called in OnFrameUpdateContent. `active` goes from 0 to 1 for the set in use.
void WeaponPictureDraw(FrameId frame, const FrameMsgUpdateContent& update, const RectF& rect,
                       const ItemWeaponSet& set, float active);
