// Writes a map's Zones chunk in the Stripped format.
//
//     ZonesDesc zones;
//     const uint32_t meadow = zones.AddDef({{.radius = 2, .density = 4, .choices = {{GRASS, 3}, {DAISIES}}}});
//     zones.zones.Add({meadow, clockwiseCorners});
//     zones.textureDims[GRASS] = zones.textureDims[DAISIES] = {256, 128};
//     map.chunks.Add({MAP_CHUNK_ZONES, ZonesWrite(zones), ZonesGetFiles(zones)});
#pragma once

#include <map>

#include "Engine/Map/Zones/Data/ZnData.h"
#include "Engine/Map/Zones/Data/ZnFormat.h"

struct ZoneChoiceDesc {
    FileId model;
    float weight = 1;
    uint32_t flags = 0;  // EZnPlaceFlags, in addition to the layer's
};

// ZnLayer describes the members.
struct ZoneLayerDesc {
    float radius;
    float density;
    float scale = 0;
    EZnPattern pattern = ZN_PATTERN_SCATTERED;
    uint32_t flags = 0;
    TArray<ZoneChoiceDesc> choices = {};
    uint32_t fadeClass = ZN_FADE_MEDIUM;
};

struct ZoneDesc {
    uint32_t defId;
    TArray<Coord2f> corners;
    uint8_t seed = 0;
    uint16_t altitudeCode = ZN_ALTITUDE_CODE_ZERO;
};

struct ZonesDesc {
    TArray<TArray<ZoneLayerDesc>> defs = {};
    TArray<ZoneDesc> zones = {};
    std::map<FileId, Coord2u> textureDims = {};  // for tufts

    uint32_t AddDef(TArray<ZoneLayerDesc> layers) { return uint32_t(defs.Add(std::move(layers))) + 1; }
};

ByteArray ZonesWrite(const ZonesDesc& desc);
TArray<FilePath> ZonesGetFiles(const ZonesDesc& desc);
// Converts the zones as the client does.
Result<ZnData> ZonesConvert(const ZonesDesc& desc, const RectF& mapRect);
