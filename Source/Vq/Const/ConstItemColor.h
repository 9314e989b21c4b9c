// The colours of items. An item's 16 bits are up to four dyes, a nibble each from the lowest, when its flags
// have ITEM_FLAG_DYED; else they are an adjustment itself, coarsely.
//
//     if (!ConstItemColorIsIdentity(item.dye, item.flags))
//         GrTextureAdjust(texture, ConstItemColorGetAdjust(item.dye, item.flags, item.material));
#pragma once

#include "Vq/Const/ConstColor.h"

constexpr uint32_t ITEM_COLORS = 14, ITEM_MATERIALS = 50;
constexpr uint32_t ITEM_FLAG_DYED = 0x20000000;
constexpr uint16_t ITEM_COLOR_IDENTITY = 0, ITEM_COLOR_IDENTITY_UNDYED = 57400;

DyeColor ConstItemGetMaterialColor(uint32_t color, uint32_t material);
TextId ConstItemGetColorText(uint32_t color);

// These take what a server sends: without a dye that exists the item stays as it is, and an unknown material
// counts as material 1.
bool ConstItemColorIsIdentity(uint16_t packed, uint32_t itemFlags);
GrColorAdjust ConstItemColorGetAdjust(uint16_t packed, uint32_t itemFlags, uint32_t material);
GrColorAdjust ConstItemColorToHsv(uint16_t dyes, uint32_t material);
