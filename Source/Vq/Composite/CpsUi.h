// Pictures of items, models and capes for the interface. An item's picture is stored in its model file, and
// gets the item's dye. Without one there is a placeholder. On the interactive thread.
//
//     const HGrTexture icon = CpsLoadItemUiTexture(itemId);
#pragma once

#include "Vq/Composite/CpsApi.h"

HGrTexture CpsLoadItemUiTexture(uint32_t itemId);
HGrTexture CpsLoadFileUiTexture(FileId fileId);
// If the flags have ITEM_FLAG_COMPOSITE, the id is a composite id.
HGrTexture CpsLoadFlaggedUiTexture(uint32_t fileId, uint32_t itemFlags);
HGrTexture CpsLoadDyedUiTexture(uint32_t fileId, uint32_t itemFlags, uint16_t dye, uint32_t material);

// An empty texture in a cape's size, and the function that paints it. There must be a team's colour or a
// tabard.
HGrTexture CpsCreateTabardTexture(ECpsResolution resolution);
void CpsBlitTeamColors(const HGrTexture& texture, ECpsResolution resolution, uint32_t teamColorId,
                       const GuildTabard* tabard);
