// Textures that composites share: each part's picture is loaded only once, and each monster's skin recoloured
// only once. They are kept until the last composite is destroyed.
#pragma once

#include "Vq/Composite/CpsApi.h"

enum ECpsCacheFlags : uint32_t {
    CPS_CACHE_HALF = 0x1,         // loads the file's companion, which has the next id
    CPS_CACHE_PLACEHOLDER = 0x2,  // shows the enlarged companion until the file has come
    CPS_CACHE_HALVED = CPS_CACHE_HALF | CPS_CACHE_PLACEHOLDER,  // the file itself, without its top level
};

// The texture is shared, so change only a duplicate.
struct CpsCachedTexture {
    HGrTexture texture;
    bool isPlaceholder = false;
};
CpsCachedTexture CpsCacheGetTexture(FileId fileId, uint32_t flags);

// The look of a monster, from its class and agent.
struct CpsMonsterLook {
    uint32_t classId = 0;  // for the log
    FileId model = 0, skin = 0;
    int8_t hue = 0, saturation = 0, value = 0;  // shifts in per cent
    uint32_t modelFlags = 0;
    TArray<FileId> parts = {};  // if there are any, `model` is only their skeleton
};
HModel CpsCacheCreateMonsterModel(const CpsMonsterLook& look, const Coord3f& position);

void CpsCacheClear();
