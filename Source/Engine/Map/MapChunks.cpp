#include "Engine/Map/MapChunks.h"

#include "Base/Rtl/Log.h"
#include "Engine/Map/Layers/MapLights.h"
#include "Engine/Map/MapRecord.h"
#include "Engine/Map/Sight/SightBloat.h"
#include "Engine/Model/Format/ModelInfo.h"

namespace {

using Input = const MapChunkInput&;

// The conversion doesn't know by which name the map will be opened, and has no use for its GUID.
constexpr std::u16string_view CONVERSION_NAME = u"JTJA";
// The first levels of the ground cover that block sight, and walkers.
constexpr uint32_t COVER_LEVEL_SIGHT = 1, COVER_LEVEL_OBSTACLES = 2;

// For a layer whose default is what the record begins with.
void LeaveEmpty(MapRecord&) {}
Result<void> Ignore(Input, MapRecord&) { return {}; }

template <class Layer, class Loaded>
Result<void> Store(Layer& layer, Result<Loaded> loaded) {
    layer = TRY(std::move(loaded));
    return {};
}

Result<void> CheckHeader(Input input, MapRecord&) {
    ByteCursor cursor(input.data);
    if (cursor.Read<uint32_t>() != MAP_HEADER_MAGIC) return Fail("wrong magic number");
    const uint32_t version = TRY(MsRead<uint32_t>(cursor));
    if (version == MAP_HEADER_VERSION) return {};
    LogPrintf(LOG_ERROR, "Map incorrect header version (found %u, expected %u)", version, MAP_HEADER_VERSION);
    return Fail("wrong version");
}

// Parameters. The layers behind them make materials, which depend on the models' mode.

void CreateParams(MapRecord& map) {
    map.params = MapParamsCreateDefault(map.params.rect.Size());
    ModelSetModulate2x(map.params.WantsModulate2x());
}

Result<void> LoadParams(Input input, MapRecord& map) {
    map.params = TRY(MapParamsRead(input.data, input.filename.GetCoded()));
    ModelSetModulate2x(map.params.WantsModulate2x());
    return {};
}

Result<void> BloatParams(Input input, MapBloatState& state, ByteWriter&) {
    return Store(state.params, MapParamsRead(input.data, CONVERSION_NAME));
}

// Props

auto GetCubeMapSource(const MapRecord& map) {
    return [&map](const Coord3f& point) { return CubeMapGetNearest(map.cubeMaps, point); };
}

void CreateProps(MapRecord& map) { map.props = PrCreate(map.params.rect, {}, GetCubeMapSource(map)); }

Result<void> LoadProps(Input input, MapRecord& map) {
    const PrData data = TRY(PrDataImport(input.data, input.files));
    map.props = PrCreate(map.params.rect, data, GetCubeMapSource(map));
    return {};
}

Result<void> BloatProps(Input input, MapBloatState& state, ByteWriter& bloated) {
    return input.progress.RunSteps(
        {{0.9f, [&] { return PrBloat(input.data, input.files, state.models, input.progress, bloated); }},
         {0.1f, [&] { return Store(state.props, PrDataImport(bloated.Bytes(), input.files)); }}});
}

// Ground cover

void CreateZones(MapRecord& map) { map.zones = ZnCreate({map.params.rect}, map.params.flags); }

Result<void> LoadZones(Input input, MapRecord& map) {
    return Store(map.zones, ZnLoad(map.params.rect, map.params.flags, input.data, input.files));
}

Result<void> BloatZones(Input input, MapBloatState& state, ByteWriter& bloated) {
    TRY(ZnBloat(state.params.rect, input.data, bloated));
    return Store(state.zones, ZnDataImport(state.params.rect, bloated.Bytes(), input.files));
}

// What of it has a width, from a level up.
TArray<ZnPlacement> GetSolidCover(const MapBloatState& state, uint32_t firstLevel) {
    if (!state.ground) return {};
    const auto getInfo = [&](const FilePath& model) {
        const Result<ByteArray> info = state.models(model);
        return info ? ZnModelReadInfo(*info) : ZnModelInfo();
    };
    return ZnQueryPlacements(state.zones, *state.ground, getInfo, firstLevel, true);
}

// Terrain

void CreateTerrain(MapRecord& map) {
    map.terrain = TrnCreate(map.params.rect, map.params.flags);
    ZnSetTerrain(*map.zones, *map.terrain);
}

Result<void> LoadTerrain(Input input, MapRecord& map) {
    map.terrain = TRY(TrnLoad(map.params.rect, map.params.flags, input.data, input.files, input.progress));
    TrnTexSetCubeMaps(*map.terrain, GetCubeMapSource(map));
    ZnSetTerrain(*map.zones, *map.terrain);
    return {};
}

Result<void> BloatTerrain(Input input, MapBloatState& state, ByteWriter& bloated) {
    const MapParams& params = state.params;
    const auto import = [&] {
        return Store(state.ground,
                     TrnDataImport(params.rect, params.flags, bloated.Bytes(), input.files, input.progress));
    };
    return input.progress.RunSteps(
        {{0.5f, [&] { return TrnBloat(params.rect, input.data, input.progress, bloated); }}, {0.5f, import}});
}

// Paths and sight

void CreatePath(MapRecord& map) { map.path = PathCreateDefault(map.params, std::array{Coord2f{0, 0}}); }

Result<void> BloatPath(Input input, MapBloatState& state, ByteWriter& bloated) {
    const MapPathSources sources = TRY(MapGetPathSources(state));
    TRY(PathBloat(sources.GetInputs(), input.data, input.progress, bloated));
    return {};
}

Result<void> BloatSight(Input input, MapBloatState& state, ByteWriter& bloated) {
    if (!state.props) return Fail("sight needs the props");
    TArray<StBuildPlacement> placements;
    for (const auto& [model, pose, flags, id, texture] : state.props->props)
        placements.Add({model, pose.position, pose.forward, pose.up, pose.scale, id, flags});
    for (const auto& [model, prop, radius] : GetSolidCover(state, COVER_LEVEL_SIGHT))
        placements.Add({.model = model, .position = prop.position, .up = prop.axes.up, .scale = prop.scale});
    const auto readSolids = [&](const FilePath& file) {
        StModel model;
        if (const Result<ByteArray> info = state.models(file))
            for (ModelSightSolid& solid : ModelReadSightSolids(*info))
                model.Add({solid.flags, std::move(solid.planes)});
        return model;
    };
    return StBloat({state.params.rect, placements, readSolids}, input.data, bloated);
}

// Environment, shore and sounds

void CreateEnvironment(MapRecord& map) {
    map.environment.emplace(map.params.rect, EnvData(), nullptr, *map.water);
}

Result<void> LoadEnvironment(Input input, MapRecord& map) {
    EnvData data = TRY(EnvImport(input.data, input.files));
    map.environment.emplace(map.params.rect, std::move(data), &map.GetGround(), *map.water);
    return {};
}

Result<void> LoadSound(Input input, MapRecord& map) {
    map.sound = CMapSound(TRY(MapSoundLoad(input.data, input.files)));
    return {};
}

// The small ones

Result<void> BloatLocations(Input input, MapBloatState&, ByteWriter& bloated) {
    bloated.WriteBytes(
        MapLocationsWrite(MAP_STAGE_BLOAT, TRY(MapLocationsRead(MAP_STAGE_STRIP, input.data))));
    return {};
}

Result<void> LoadLights(Input input, MapRecord& map) {
    map.lights = MapLightsCreate(TRY(MapLightsRead(input.data)));
    return {};
}

// Without its data, a map only draws less of what stands behind hills.
Result<void> LoadVis(Input input, MapRecord& map) {
    Result<MapVisData> data = MapVisDataLoad(map.params.rect, input.data);
    if (!data) LogPrintf(LOG_ERROR, "The map's visibility data is left out: %s", data.Error());
    map.vis.emplace(map.GetGround(), data ? std::move(*data) : MapVisData());
    return {};
}

constexpr MapChunkInfo s_chunkInfo[] = {
    {MAP_CHUNK_HEADER, "Header", nullptr, CheckHeader},
    {MAP_CHUNK_PARAMS, "Map Parameters", CreateParams, LoadParams, BloatParams},
    {MAP_CHUNK_PROPS, "Props", CreateProps, LoadProps, BloatProps},
    {MAP_CHUNK_ZONES, "Zones", CreateZones, LoadZones, BloatZones},
    // Only the paths are made from it.
    {MAP_CHUNK_COLLISION, "Collision", LeaveEmpty, Ignore,
     [](Input input, MapBloatState& state, ByteWriter&) {
         return Store(state.collision, CollRead(input.data));
     }},
    {MAP_CHUNK_CUBE_MAP, "CubeMap", LeaveEmpty,
     [](Input input, MapRecord& map) { return Store(map.cubeMaps, CubeMapLoad(input.data)); }},
    {MAP_CHUNK_TERRAIN, "Terrain", CreateTerrain, LoadTerrain, BloatTerrain},
    {MAP_CHUNK_MISSION, "Mission", [](MapRecord& map) { map.mission = MapMissionCreateDefault(); },
     [](Input input, MapRecord& map) { return Store(map.mission, MapMissionRead(input.data)); }},
    {MAP_CHUNK_WATER, "Water", [](MapRecord& map) { map.water = MapWaterCreate(); },
     [](Input input, MapRecord& map) { return Store(map.water, MapWaterLoad(input.data, input.files)); }},
    {MAP_CHUNK_PATH, "Path", CreatePath,
     [](Input input, MapRecord& map) {
         return Store(map.path, PathLoad(map.params, input.data, input.progress));
     },
     BloatPath},
    {MAP_CHUNK_ENVIRONMENT, "Environment", CreateEnvironment, LoadEnvironment},
    {MAP_CHUNK_LOCATIONS, "Locations", LeaveEmpty,
     [](Input input, MapRecord& map) {
         return Store(map.locations, MapLocationsRead(MAP_STAGE_BLOAT, input.data));
     },
     BloatLocations},
    {MAP_CHUNK_LIGHT, "Light", LeaveEmpty, LoadLights},
    {MAP_CHUNK_SHORE, "Shore", [](MapRecord& map) { map.shore = ShrCreate(map.params); },
     [](Input input, MapRecord& map) {
         return Store(map.shore, ShrLoad(map.params, input.data, input.files));
     }},
    {MAP_CHUNK_SIGHT, "Sight", LeaveEmpty,
     [](Input input, MapRecord& map) { return Store(map.sight, StLoad(input.data)); }, BloatSight},
    {MAP_CHUNK_SOUND, "Sound", LeaveEmpty, LoadSound},
    {MAP_CHUNK_VIS_DATA, "VisData", [](MapRecord& map) { map.vis.emplace(map.GetGround(), MapVisData()); },
     LoadVis},
    {MAP_CHUNK_OCCLUDERS, "Occluders", LeaveEmpty,
     [](Input input, MapRecord& map) { return Store(map.occluders, OccludersLoad(input.data)); }},
    {MAP_CHUNK_PATH_ENGINE, "PathEngine", LeaveEmpty,
     [](Input input, MapRecord& map) { return Store(map.mesh, PeLoad(input.data)); }},
};

}  // namespace

std::span<const MapChunkInfo> MapGetChunkInfos() { return s_chunkInfo; }

Result<MapPathSources> MapGetPathSources(const MapBloatState& state) {
    if (!state.ground || !state.props) return Fail("paths need the terrain and the props");
    const PrBuildData& props = state.props->build;
    MapPathSources sources = {.params = state.params,
                              .dims = state.ground->dims,
                              .heights = TrnMapCopyHeights(*state.ground),
                              .planeProps = props.planeProps};
    CollAddPathingPoints(state.collision, sources.points, sources.linkLines);
    sources.points.Append(props.collisionPoints);
    sources.linkLines.Append(props.portalPoints);
    for (const ZnPlacement& placement : GetSolidCover(state, COVER_LEVEL_OBSTACLES))
        sources.obstacles.Add({placement.prop.Xy(), placement.radius});
    return sources;
}
