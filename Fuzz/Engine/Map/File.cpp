// One chunk of a small map, at either stage, through conversion, loading, a few frames and questions. The
// first byte says which chunk the rest is.
#include "Base/File/File.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Map/MapOverlay.h"
#include "Fuzz/Fuzz.h"
#include "Tests/Engine/Map/Fixture/MapStage.h"
#include "Tests/Engine/Map/Zones/Fixture/CoverFixture.h"

namespace {

MapDesc Describe() {
    MapDesc map = MapDescribePlain(1);
    map.props = {{.model = YARD_FILE_BRIDGE, .position = {1500, 1500, 0}, .id = 1},
                 {.model = YARD_FILE_BANNER, .position = {1300, 900, 0}, .id = 2, .texture = TEST_TEXTURE},
                 {.model = YARD_FILE_BALL,
                  .position = {1800, 900, 0},
                  .flags = PR_FLAG_MIRRORS,
                  .outline = {{1790, 890}, {1810, 890}, {1800, 910}}}};
    map.mission.startPoints[0] = {{{1500, 500}}};
    map.collisionLines = {{{100, 100, COLL_PORTAL_LEFT}, {100, 600}, {400, 600}}};
    map.locations[1] = {{{5, 5}, 3, 1}};
    map.lights = {{{1500, 900, -100}, 0xFFFFFF, 1, 50, 500}};
    map.occluders = {{{{1000, 1000, 0}, {1200, 1000, 0}, {1200, 1000, -200}, {1000, 1000, -200}}}};
    map.cubeMaps = {{1500, 900, -100}};
    map.coverHeight = 100;
    const ZonesDesc cover = MakeCoverZones(map.ground.mapRect);
    map.chunks.Add({MAP_CHUNK_ZONES, ZonesWrite(cover), ZonesGetFiles(cover)});
    return map;
}

struct Stage : CMapStage {
    struct Chunk {
        EMapStream stream;
        uint32_t id;
        ByteArray data;
    };

    const FileId id = Store(Describe());
    const ByteArray files[2] = {*FileRead({id, MAP_STREAM_STRIPPED}), *FileRead({id, MAP_STREAM_BLOATED})};
    TArray<Chunk> chunks;

    Stage() {
        for (const EMapStream stream : {MAP_STREAM_STRIPPED, MAP_STREAM_BLOATED}) {
            const CRiffReader file = *CRiffReader::Open(files[stream]);
            for (const RiffChunk& chunk : file.GetChunks())
                chunks.Add({stream, chunk.id, ByteArray(chunk.data)});
        }
    }

    void Run() {
        MapCreate(id);
        const HMapOverlay overlay = MapOverlayCreate(50, {{GrBuildColorTexture(~0u)}});
        MapPropSetColor(2, {.hue = 1});
        MapPropSetPathEnabled(1, 0, false);
        for (uint32_t plane = 0; plane < 2; ++plane) {
            const AgentPoint point = {1500, 1500, plane};
            const MapCamera camera = {{1500, 200, -400}, {1500, 1500, -100}};
            MapOverlaySetPosition(overlay, point);
            Frame(camera, 1);
            MapQueryAltitude(point, 10);
            MapGetSurfaceType(point);
            const Coord3f direction = MathNormalize(camera.target - camera.position);
            float distance = 5000;
            MapQueryIntersect(camera.position, direction);
            MapQueryPropHit(camera.position, direction, distance);
            MapQuerySight(camera.position, camera.target, ST_FLAG_SIGHT | ST_FLAG_TERRAIN);
            MapGetPathLength({1500, 500}, point, 5000, false);
        }
        MapRenderPreview(MapGetPreviewCamera());
        drawn.Clear();
        MapDestroy();
    }
};

Stage& GetStage() {
    static Stage& s_stage = *new Stage;
    return s_stage;
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    if (input.empty()) return;
    Stage& stage = GetStage();
    const Stage::Chunk& chunk = stage.chunks[size_t(input[0]) % stage.chunks.Count()];
    for (const EMapStream stream : {MAP_STREAM_STRIPPED, MAP_STREAM_BLOATED})
        (void)FileDelete({stage.id, stream});
    ASSERT(FileWrite({stage.id, chunk.stream},
                     MapReplaceChunk(stage.files[chunk.stream], chunk.id, input.subspan(1))));
    stage.Run();
}

std::vector<ByteArray> FuzzSeeds() {
    std::vector<ByteArray> seeds;
    for (const Stage::Chunk& chunk : GetStage().chunks) {
        seeds.push_back({std::byte(seeds.size())});
        seeds.back().Append(chunk.data);
    }
    return seeds;
}
