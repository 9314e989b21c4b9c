// A map's ground cover as its chunk holds it: polygons, and what grows in each. It doesn't change after
// loading, so any thread may read it. ZnPopulator.h works out where each plant stands.
//
//     TRY(ZnBloat(params.rect, stripped, bloated));
//     const ZnData data = TRY(ZnDataImport(params.rect, bloated.Bytes(), files));
#pragma once

#include <optional>

#include "Base/File/FilePath.h"
#include "Base/Rtl/ByteCursor.h"
#include "Engine/Map/Zones/Data/ZnDef.h"
#include "Engine/Map/Zones/Data/ZnRaster.h"

struct ZnModel {
    FilePath file;
    std::optional<uint32_t> textureClass = {};  // of its size; a tuft without one isn't drawn
};

// What grows in a kind of zone: its layers, by their levels.
using ZnDef = std::array<TArray<ZnLayer>, ZONE_LEVEL_COUNT>;

struct ZnZone {
    uint32_t def;  // an index
    uint8_t seed;
    float altitude;  // the z of its water
    RectF bounds;
    CZnBsp polygon;
    ZnRaster raster;
};

struct ZnData {
    RectF mapRect{};
    TArray<ZnModel> models = {};  // each file once
    TArray<ZnDef> defs = {};
    TArray<ZnZone> zones = {};  // the first has the first choice of a cell's slots
    ByteArray rasters = {};

    // The models of the zones' layers at the levels from `first` up to `end`, each once.
    TArray<uint32_t> CollectModels(uint32_t firstLevel, uint32_t endLevel) const;
};

// Reads the Bloated chunk; `files` is its dependency list. Zones that can't be used are logged and left out.
Result<ZnData> ZnDataImport(const RectF& mapRect, std::span<const std::byte> bloated,
                            std::span<const FilePath> files);
// Expands the Stripped chunk by the zones' rasters. After a failure `bloated` holds a part of it.
Result<void> ZnBloat(const RectF& mapRect, std::span<const std::byte> stripped, ByteWriter& bloated);

// The box round a zone's corners; nothing when they are too few, too many, or no places.
std::optional<RectF> ZnGetBounds(std::span<const Coord2f> corners);
