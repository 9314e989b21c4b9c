// The picture of a weapon set: both weapons in one slot. For this folder alone.
#pragma once

#include "Engine/Frame/FrameEngineMsg.h"
#include "Vq/Item/Cli/ItemCli.h"

// For OnFrameUpdateContent. The last parameter says from 0 to 1 how far the set is in use.
void WeaponPictureDraw(FrameId frame, const FrameMsgUpdateContent& update, const RectF& rect,
                       const ItemWeaponSet& set, float active);
