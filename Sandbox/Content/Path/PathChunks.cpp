#include "Sandbox/Content/Path/PathChunks.h"

#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/Path/Path.h"
#include "Engine/Map/Sight/SightData.h"
#include "Platform/NavMesh/NavMesh.h"

namespace {

Result<void> CheckReach(PathState& path, std::span<const PathContentSpot> spots) {
    const auto reaches = [&](const PathContentSpot& from, const PathContentSpot& to) {
        AgentPoint firstCorner;
        return PathSearch(path, from.point, to.point, std::numeric_limits<float>::max(), {&firstCorner, 1})
            .reachesGoal;
    };
    for (const PathContentSpot& spot : spots) {
        if (!PathValidatePoint(path, spot.point))
            return Fail("Nobody can stand at %s (%g, %g)", spot.name, spot.point.x, spot.point.y);
        if (!reaches(spots[0], spot) || !reaches(spot, spots[0]))
            return Fail("No way leads between %s and %s (%g, %g)", spots[0].name, spot.name, spot.point.x,
                        spot.point.y);
    }
    return {};
}

}  // namespace

ByteArray PathContentWriteUnchecked(std::span<const Coord2f> startPoints, uint32_t checksum) {
    constexpr uint32_t SEQUENCE = 1;
    ByteWriter writer;
    MsWriteSignature<uint8_t>(writer, PATH_CHUNK_MAGIC, PATH_CHUNK_VERSION);
    writer.Write(SEQUENCE);
    MsChunkWrite(MAP_STAGE_STRIP, writer, PATH_TAG_START_POINTS,
                 [&] { MsWriteList<uint16_t>(writer, startPoints); });
    MsChunkWrite(MAP_STAGE_STRIP, writer, PATH_TAG_SYNC, [&] {
        writer.Write(PathSyncRecord{checksum, false});
    });
    MsChunkWrite(MAP_STAGE_STRIP, writer, MS_TAG_END);
    return writer.Take();
}

Result<ByteArray> PathContentWriteChunk(const PathBloatInputs& inputs, std::span<const Coord2f> startPoints,
                                        std::span<const PathContentSpot> spots) {
    MsProgress converting, loading;
    ByteWriter bloated;
    const uint32_t checksum =
        TRY(PathBloat(inputs, PathContentWriteUnchecked(startPoints), converting, bloated));
    PathState path = TRY(PathLoad(inputs.params, bloated.Bytes(), loading));
    TArray<PathContentSpot> all;
    for (const Coord2f start : startPoints)
        all.Add({StrPrintf("start point %u", all.Count()), {start.x, start.y}});
    all.Append(spots);
    TRY(CheckReach(path, all));
    return PathContentWriteUnchecked(startPoints, checksum);
}

ByteArray PathContentWriteSightChunk() {
    ByteWriter writer;
    MsWriteSignature<uint32_t>(writer, ST_CHUNK_MAGIC, ST_CHUNK_VERSION);
    MsChunkWrite(MAP_STAGE_STRIP, writer, MS_TAG_END);
    return writer.Take();
}

ByteArray PathContentWriteMesh(const RectF& rect, const std::function<bool(Coord2f)>& isOpen,
                               const std::function<float(Coord2f)>& getAltitude) {
    const Coord2i tiles = MapGetDims(rect, XY_DIST);
    ASSERT((tiles.x + 1) * (tiles.y + 1) <= UINT16_MAX);
    const auto getCorner = [&](Coord2i tile) {
        return Coord2f{rect.x0 + XY_DIST * tile.x, rect.y1 - XY_DIST * tile.y};
    };
    NavMeshData mesh;
    MapForEachCell({0, 0, tiles.x + 1, tiles.y + 1}, [&](Coord2i tile) {
        const Coord2f corner = getCorner(tile);
        mesh.vertices.Add(
            {MathRoundToInt(corner.x), MathRoundToInt(corner.y), MathRoundToInt(-getAltitude(corner))});
    });
    MapForEachCell({0, 0, tiles.x, tiles.y}, [&](Coord2i tile) {
        if (!isOpen(getCorner(tile) + Coord2f{XY_DIST, -XY_DIST} * 0.5f)) return;
        const auto getVertex = [&](int32_t right, int32_t down) {
            return uint16_t((tile.y + down) * (tiles.x + 1) + tile.x + right);
        };
        mesh.triangles.Add({getVertex(0, 0), getVertex(0, 1), getVertex(1, 0)});
        mesh.triangles.Add({getVertex(1, 0), getVertex(0, 1), getVertex(1, 1)});
    });
    ASSERT(mesh.triangles.Count() <= NAV_MESH_MAX_TRIANGLES);
    return NavMeshWrite(mesh);
}
