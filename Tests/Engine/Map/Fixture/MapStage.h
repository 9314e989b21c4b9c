// Where maps live in tests, benchmarks and fuzz targets: the models' stage, with a game's frame around it.
#pragma once

#include "Engine/Map/Map.h"
#include "Sandbox/Content/Yard/Yard.h"
#include "Tests/Engine/Model/Fixture/ModelStage.h"

class CMapStage : public CModelStage {
public:
    ~CMapStage() override;

    // Puts the map into the archive as if it had been downloaded, and returns its id.
    static FileId Store(MapDesc map);
    using CModelStage::Store;

    static void SetCamera(const MapCamera& camera);
    // Leaves what is to be drawn in `drawn`.
    void Collect(const MapCamera& camera, float seconds = 0.02f);
    // And draws it.
    void Frame(const MapCamera& camera, float seconds = 0.02f);
};

// Level at z = 0 and around the origin. Like the next, it has no terrain textures, which take long to
// prepare.
MapDesc MapDescribePlain(int32_t chunks);
MapDesc MapDescribeWhiteYard();

// A copy of a map file with one chunk changed; no bytes take it out.
ByteArray MapReplaceChunk(std::span<const std::byte> file, uint32_t chunkId, std::span<const std::byte> data);
