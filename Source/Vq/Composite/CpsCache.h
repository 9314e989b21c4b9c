// The textures that composites share: each part's picture is loaded once, and each monster's skin is
// recoloured once. They stay until the last composite has gone.
#pragma once

#include "Vq/Composite/CpsApi.h"

enum ECpsCacheFlags : uint32_t {
    CPS_CACHE_HALF = 0x1,         // the file's companion, under the next id
    CPS_CACHE_PLACEHOLDER = 0x2,  // until the file has come, its companion is enlarged
    CPS_CACHE_HALVED = CPS_CACHE_HALF | CPS_CACHE_PLACEHOLDER,  // the file itself, without its top level
};

// The texture is shared: change only a duplicate.
struct CpsCachedTexture {
    HGrTexture texture;
    bool isPlaceholder = false;
};
CpsCachedTexture CpsCacheGetTexture(FileId fileId, uint32_t flags);

// What a monster's class and agent say of its looks.
struct CpsMonsterLook {
    uint32_t classId = 0;  // for the log
    FileId model = 0, skin = 0;
    int8_t hue = 0, saturation = 0, value = 0;  // shifts, in per cent
    uint32_t modelFlags = 0;
    TArray<FileId> parts = {};  // with some, the model is only their skeleton
};
HModel CpsCacheCreateMonsterModel(const CpsMonsterLook& look, const Coord3f& position);

void CpsCacheClear();
