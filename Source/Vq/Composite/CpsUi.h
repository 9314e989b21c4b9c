// Pictures of items, models and capes for the interface. An item's is the one that its model file holds, in
// the item's dye; where there is none, a stand-in is given. On the interactive thread.
//
//     const HGrTexture icon = CpsLoadItemUiTexture(itemId);
#pragma once

#include "Vq/Composite/CpsApi.h"

HGrTexture CpsLoadItemUiTexture(uint32_t itemId);
HGrTexture CpsLoadFileUiTexture(FileId fileId);
// With ITEM_FLAG_COMPOSITE among the flags, the id is a composite id.
HGrTexture CpsLoadFlaggedUiTexture(uint32_t fileId, uint32_t itemFlags);
HGrTexture CpsLoadDyedUiTexture(uint32_t fileId, uint32_t itemFlags, uint16_t dye, uint32_t material);

// An empty texture of a cape's size, and the painting of it. There is a team's colour, a tabard, or both.
HGrTexture CpsCreateTabardTexture(ECpsResolution resolution);
void CpsBlitTeamColors(const HGrTexture& texture, ECpsResolution resolution, uint32_t teamColorId,
                       const GuildTabard* tabard);
