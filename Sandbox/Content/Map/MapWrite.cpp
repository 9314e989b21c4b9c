#include <map>

#include "Base/Services/Riff.h"
#include "Engine/Map/Base/MapDependencies.h"
#include "Engine/Map/MapFile.h"
#include "Engine/Map/Terrain/Ground/TrnQuery.h"
#include "Engine/Model/Expand/MdlDecomp.h"
#include "Sandbox/Content/Catalog/Catalog.h"
#include "Sandbox/Content/Land/TerrainWriter.h"
#include "Sandbox/Content/Map/MapSteps.h"

namespace {

void Put(CRiffWriter& riff, const MapChunkDesc& chunk) {
    riff.Set(MapChunkId(chunk.chunk, MAP_STAGE_STRIP), chunk.data);
    if (!chunk.files.IsEmpty())
        riff.Set(MapChunkId(chunk.chunk, MAP_STAGE_STRIP, MAP_CHUNK_DEPENDENCIES), MapPathWrite(chunk.files));
}

ByteArray WriteHeader() {
    ByteWriter writer;
    MsWriteSignature<uint32_t>(writer, MAP_HEADER_MAGIC, MAP_HEADER_VERSION);
    return writer.Take();
}

ByteArray WriteParams(const MapDesc& map) {
    return MapParamsWrite({map.ground.mapRect, map.ground.flags, {map.fileId}},
                          FilePath(map.fileId).GetCoded());
}

// The checksum must match what the client builds, so this first converts the map as the client does.
Result<void> PutPaths(CRiffWriter& riff, const MapDesc& map, const PrModelSource& models) {
    MapBloatState state = {models};
    MsProgress progress;
    TRY(MapDataBloat(map.fileId, riff.Save(), state, progress));

    TArray<Coord2f> starts;
    for (const TArray<MapStartPoint>& points : map.mission.startPoints)
        for (const MapStartPoint& start : points) starts.Add(start.position);
    for (const PathContentSpot& spot : map.spots)
        if (spot.point.plane == AGENT_PLANE_GROUND) starts.Add(spot.point.Xy());
    if (starts.IsEmpty()) return {};
    const MapPathSources sources = TRY(MapGetPathSources(state));
    Put(riff, {MAP_CHUNK_PATH, TRY(PathContentWriteChunk(sources.GetInputs(), starts, map.spots))});
    return {};
}

}  // namespace

Coord3f MapDesc::OnGround(Coord2f at, float height) const {
    return {at.x, at.y, TrnQueryAltitude(ground, {at}).value_or(0) - height};
}

PrModelSource MapModelsOfCatalog(const CCatalog& catalog) {
    // Caches models, since each is requested several times, and expanding it takes long.
    return [&catalog,
            known = std::map<FilePath, ByteArray>()](const FilePath& model) mutable -> Result<ByteArray> {
        if (!known.contains(model)) {
            const ByteArray compact = TRY(catalog.Read(model.GetFileId()));
            known[model] = TRY(MdlDecomp(model, compact)).info;
        }
        return known[model];
    };
}

Result<ByteArray> MapWrite(const MapDesc& map, const PrModelSource& models) {
    const ByteArray visData = TRY(MapWriteVisData(map, models));
    const MapChunkDesc chunks[] = {
        {MAP_CHUNK_HEADER, WriteHeader()},
        {MAP_CHUNK_PARAMS, WriteParams(map)},
        MapWriteProps(map.props),
        {MAP_CHUNK_COLLISION, CollWrite(map.collisionLines)},
        {MAP_CHUNK_CUBE_MAP, MapWriteCubeMaps(map)},
        {MAP_CHUNK_TERRAIN, TerrainWriteStripped(map.ground), TerrainGetFiles(map.ground)},
        {MAP_CHUNK_MISSION, MapMissionWrite(map.mission)},
        {MAP_CHUNK_LOCATIONS, MapLocationsWrite(MAP_STAGE_STRIP, map.locations)},
        {MAP_CHUNK_LIGHT, MapLightsWrite(map.lights)},
        {MAP_CHUNK_VIS_DATA, visData},
        {MAP_CHUNK_OCCLUDERS, OccludersWrite(map.occluders)},
    };
    CRiffWriter riff(RIFF_TYPE_MAP_BLOATED);
    for (const MapChunkDesc& chunk : chunks) Put(riff, chunk);
    for (const MapChunkDesc& chunk : map.chunks) Put(riff, chunk);
    TRY(PutPaths(riff, map, std::cref(models)));
    Put(riff, {MAP_CHUNK_SIGHT, PathContentWriteSightChunk()});
    return riff.Save();
}
