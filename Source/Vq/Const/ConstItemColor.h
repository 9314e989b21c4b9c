// Colours of items, in 16 bits. If the item's flags have ITEM_FLAG_DYED, these are up to four dyes, one in
// each nibble, beginning with the lowest. Otherwise they are a coarse colour adjustment.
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

// These accept unchecked values from a server. Dyes that don't exist change nothing, and an unknown material
// counts as material 1.
bool ConstItemColorIsIdentity(uint16_t packed, uint32_t itemFlags);
GrColorAdjust ConstItemColorGetAdjust(uint16_t packed, uint32_t itemFlags, uint32_t material);
GrColorAdjust ConstItemColorToHsv(uint16_t dyes, uint32_t material);
