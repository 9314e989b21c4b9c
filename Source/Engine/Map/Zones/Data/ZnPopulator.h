// Works out what stands in a cell. That depends on the zones, the ground and the cell, and on nothing else:
// each client finds the same plants at every visit, and the paths have their obstacles where the trees are
// drawn. An object serves one thread at a time; the data and the ground stay the caller's.
//
//     CZnPopulator populator(data, ground);
//     for (const ZnProp& prop : populator.GetProps(level, cell)) ...
//     const TArray<ZnPlacement> obstacles = ZnQueryPlacements(data, ground, readInfo, 2, true);
#pragma once

#include <functional>

#include "Base/Spatial/Partition.h"
#include "Engine/Map/Zones/Data/ZnData.h"
#include "Engine/Map/Zones/Data/ZnSite.h"

constexpr uint32_t SLOTS_PER_CHUNK = 5;  // the most that stands in a cell

struct ZnProp {
    const ZnLayer* layer = nullptr;
    const ZnChoice* choice = nullptr;
    Coord3f position{};
    ZnAxes axes{};
    float scale = 1;

    Coord2f Xy() const { return {position.x, position.y}; }
    bool operator==(const ZnProp&) const = default;
};

class CZnPopulator {
public:
    CZnPopulator(const ZnData& data, const TrnGround& ground);

    // Valid until the next call. Nothing stands outside the map.
    std::span<const ZnProp> GetProps(uint32_t level, Coord2i cell) { return GetCell(level, cell).GetProps(); }

private:
    struct Cell {
        std::optional<Coord2i> at;
        uint32_t slots = 0;  // a bit for each that is filled
        std::array<ZnProp, SLOTS_PER_CHUNK> props;

        std::span<const ZnProp> GetProps() const { return std::span(props).first(MathBitCount(slots)); }
    };
    struct Level {
        RectI rect;
        TArray<Cell> recent;          // finer cells ask for the same ones again and again
        TArray<const ZnZone*> zones;  // near the cell that is being filled
    };
    struct Filed {
        const ZnZone* zone;
        PartitionEntry entry;
    };
    class CFiller;

    const Cell& GetCell(uint32_t level, Coord2i at);
    std::span<const ZnZone* const> FindZones(uint32_t level, Coord2i at);

    const ZnData& m_data;
    const TrnGround& m_ground;
    std::array<Level, ZONE_LEVEL_COUNT> m_levels;
    TPartition<Filed, &Filed::entry> m_partition;
    std::vector<Filed> m_filed;
};

// What ground cover needs to know of a model's file.
struct ZnModelInfo {
    float width = 0;  // the radius of the obstacle that it is: its second cylinder's
    float height = 0;
    float impostorDistance = 3000;
    bool neverFades = false;  // in the camera's way
};
// From its information stream, which may be empty.
ZnModelInfo ZnModelReadInfo(std::span<const std::byte> info);

struct ZnPlacement {
    FilePath model;
    ZnProp prop;
    float radius;
};
// All that stands on the map from a level up, but for what is no obstacle. Each model is asked about once.
TArray<ZnPlacement> ZnQueryPlacements(const ZnData& data, const TrnGround& ground,
                                      const std::function<ZnModelInfo(const FilePath& model)>& getInfo,
                                      uint32_t minMipLevel, bool skipZeroRadius);
