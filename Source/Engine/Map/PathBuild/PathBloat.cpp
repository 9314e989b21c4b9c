#include "Engine/Map/PathBuild/PathBloat.h"

#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Log.h"
#include "Engine/Map/Path/Path.h"
#include "Engine/Map/PathBuild/PathBuildMap.h"

namespace {

// What a Bloated chunk is made from.
struct Contents {
    uint32_t sequence = 0;
    TArray<Coord2f> startPoints;
    TArray<PathOutlines> planes;
    std::span<const uint16_t> planeProps;
    PathObstacleGrid obstacles;
    std::optional<uint32_t> serverChecksum;
};

Result<Contents> ReadStripped(std::span<const std::byte> stripped) {
    ByteCursor cursor(stripped);
    Contents contents;
    TRY(MsReadSignature<uint8_t>(cursor, PATH_CHUNK_MAGIC, PATH_CHUNK_VERSION));
    contents.sequence = TRY(MsRead<uint32_t>(cursor));
    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, PATH_TAG_START_POINTS));
    contents.startPoints = TRY(MsReadList<uint16_t, Coord2f>(cursor));
    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, PATH_TAG_SYNC));
    contents.serverChecksum = uint32_t(TRY(MsRead<PathSyncRecord>(cursor)).checksum);
    TRY(MsChunkRead(MAP_STAGE_STRIP, cursor, MS_TAG_END));
    return contents;
}

Failure FailWithoutSegments(size_t planeCount, size_t plane) {
    LogPrintf(
        LOG_ERROR,
        "This map has %u pathable props but only %u pathing maps were built. This can happen when there are "
        "props that have nothing but degenerate pathing segments. Check for props that have been placed in "
        "ways that would invalidate their pathing.  For example a horizontal walkable plane that has been "
        "rotated making it vertical would cause this error.Check DedIvoz.log for the locations of the "
        "degenerate pathing data.",
        planeCount, plane);
    return Fail("Path map %u has no segments", plane);
}

Result<void> PathBuildMaps(std::span<const PathOutlines> planes, MsProgress& progress, ByteWriter& writer) {
    writer.Write(uint32_t(planes.size()));
    PathPortalExtents extents;
    for (size_t plane = 0; plane < planes.size(); ++plane) {
        if (planes[plane].segments.IsEmpty()) return FailWithoutSegments(planes.size(), plane);
        MsProgress unreported;  // the props' planes take no time beside the ground
        const Result<PathMapRecords> map = PathBuildMap(uint16_t(plane), planes[plane], extents,
                                                        plane == AGENT_PLANE_GROUND ? progress : unreported);
        if (!map) {
            LogWrite(LOG_ERROR, map.Error());
            LogPrintf(LOG_ERROR, "Failed to build path map for map index %d", plane);
            return Fail("Path map %u: %s", plane, map.Error());
        }
        PathMapWrite(*map, writer);
    }
    return {};
}

// Returns the checksum.
Result<uint32_t> WriteBloated(const Contents& contents, MsProgress& progress, ByteWriter& writer) {
    const size_t start = writer.Position();
    MsWriteSignature<uint32_t>(writer, PATH_CHUNK_MAGIC, PATH_CHUNK_VERSION);
    writer.Write(contents.sequence);
    MsChunkWrite(MAP_STAGE_BLOAT, writer, PATH_TAG_START_POINTS,
                 [&] { MsWriteList<uint16_t>(writer, contents.startPoints); });

    const size_t maps = MsChunkWrite(MAP_STAGE_BLOAT, writer, PATH_TAG_MAPS);
    TRY(PathBuildMaps(contents.planes, progress, writer));
    MsChunkEnd(MAP_STAGE_BLOAT, writer, maps);
    uint32_t checksum = CrcCompute(0, writer.Bytes().subspan(maps));

    TArray<uint16_t> props(contents.planeProps);
    props.SetCount(contents.planes.Count());
    MsChunkWrite(MAP_STAGE_BLOAT, writer, PATH_TAG_PROPS, [&] { MsWriteList<uint16_t>(writer, props); });

    const size_t obstacles = MsChunkWrite(MAP_STAGE_BLOAT, writer, PATH_TAG_OBSTACLES);
    ObstacleGridWrite(contents.obstacles, writer);
    MsChunkEnd(MAP_STAGE_BLOAT, writer, obstacles);
    checksum ^= CrcCompute(0, writer.Bytes().subspan(obstacles));

    const uint32_t expected = contents.serverChecksum.value_or(checksum);
    MsChunkWrite(MAP_STAGE_BLOAT, writer, PATH_TAG_SYNC, [&] {
        writer.Write(PathSyncRecord{expected, expected != checksum});
    });
    MsChunkWrite(MAP_STAGE_BLOAT, writer, MS_TAG_END);

    // Portals are paired only by the loader. A chunk that it refuses must never be stored.
    MsProgress unreported;
    TRY(PathLoad({}, writer.Bytes().subspan(start), unreported));
    return checksum;
}

}  // namespace

Result<uint32_t> PathBloat(const PathBloatInputs& inputs, std::span<const std::byte> stripped,
                           MsProgress& progress, ByteWriter& bloated) {
    Contents contents = TRY(ReadStripped(stripped));
    contents.planeProps = inputs.planeProps;
    contents.obstacles = TRY(ObstacleGridBuild(inputs.params.rect, inputs.obstacles));
    uint32_t checksum = 0;
    const auto gather = [&]() -> Result<void> {
        contents.planes = TRY(PathGatherSegments(inputs, contents.startPoints));
        return {};
    };
    const auto build = [&]() -> Result<void> {
        checksum = TRY(WriteBloated(contents, progress, bloated));
        return {};
    };
    TRY(progress.RunSteps({{0.2f, gather}, {0.8f, build}}));
    return checksum;
}

Result<ByteArray> PathBuildFromOutlines(std::span<const PathPoint> points) {
    Contents contents;
    TRY(PathAddPoints(points, contents.planes));
    MsProgress unreported;
    ByteWriter writer;
    TRY(WriteBloated(contents, unreported, writer));
    return writer.Take();
}
