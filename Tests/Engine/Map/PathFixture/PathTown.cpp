#include "Tests/Engine/Map/PathFixture/PathTown.h"

#include "Engine/Map/Base/CellWindow.h"
#include "Sandbox/Content/Path/PathChunks.h"

namespace {

float GetTownAltitude(Coord2f point) {
    const float river = 864 + point.x * point.x / 12000;
    const bool isFord = point.x > -1200 && point.x < -900;
    const float depth = (isFord ? 25 : 60) * std::clamp(2.0f - std::abs(point.y - river) / 110, 0.0f, 1.0f);
    return depth - std::max(0.0f, 420 - 1.3f * MathLength(point - Coord2f{-1100, 250}));
}

CPathShape MakeBox(Coord2f size, float height) {
    CPathShape shape;
    shape.AddBox({-size.x / 2, -size.y / 2, size.x / 2, size.y / 2}, height);
    return shape;
}

}  // namespace

PathScene::PathScene(int32_t chunks) {
    const float half = float(chunks) * CHUNK_DIMS / 2;
    params.rect = {-half, -half, half, half};
    heights.SetCount(size_t(chunks * chunks) * CHUNK_SIZE * CHUNK_SIZE);
}

void PathScene::SetHeights(const std::function<float(Coord2f)>& getAltitude) {
    const Coord2i dims = MapGetDims(params.rect, XY_DIST);
    MapForEachCell({0, 0, dims.x, dims.y}, [&](Coord2i sample) {
        heights[sample.y * dims.x + sample.x] =
            getAltitude({params.rect.x0 + XY_DIST * sample.x, params.rect.y1 - XY_DIST * sample.y});
    });
}

float PathScene::GetAltitude(Coord2f point) const {
    const Coord2i sample = MapGetCellClamped(params.rect, point + Coord2f{XY_DIST, -XY_DIST} * 0.5f, XY_DIST);
    return heights[sample.y * MapGetDims(params.rect, XY_DIST).x + sample.x];
}

uint32_t PathScene::Place(CPathShape shape, const Coord3f& position, float radians) {
    const auto index = uint32_t(props.Count());
    const StBuildPlacement placement = {.model = index + 1,
                                        .position = position,
                                        .forward = {std::sin(radians), std::cos(radians), 0},
                                        .key = index};
    const auto getPlane = [&](uint8_t layer) { return uint16_t(layer ? planeProps.Count() - 1 + layer : 0); };
    const uint16_t portalBase = portalCount;
    for (const ModelOutlinePoint& point : shape.GetOutlines()) {
        const Coord3f world = placement.GetModelToWorld().Apply(point.position);
        const Coord2f place = {MathRound(world.x), MathRound(world.y)};
        if (!points.IsEmpty() && points.Top().flags & PATH_POINT_PORTAL && !point.layer)
            linkLines.Append(std::array{points.Top().Xy(), place});
        points.Add({place.x, place.y, world.z, getPlane(point.layer), point.flags,
                    uint16_t(portalBase + point.portal), getPlane(point.portalLayer)});
        portalCount = std::max(portalCount, points.Top().portalId);
    }
    for (size_t floor = 0; floor < shape.GetMeshes().Count(); ++floor) planeProps.Add(uint16_t(index));
    props.Add({std::move(shape), placement});
    return index;
}

PathBloatInputs PathScene::GetInputs() const {
    return {params, {MapGetDims(params.rect, XY_DIST), heights}, points, linkLines, planeProps, obstacles};
}

Result<ByteArray> PathScene::BloatPaths() const {
    MsProgress progress;
    ByteWriter bloated;
    TRY(PathBloat(GetInputs(), PathContentWriteUnchecked(startPoints), progress, bloated));
    return bloated.Take();
}

Result<PathState> PathScene::BuildPaths() const {
    const ByteArray chunk = TRY(BloatPaths());
    MsProgress progress;
    return PathLoad(params, chunk, progress);
}

ByteArray PathScene::BloatSight() const {
    TArray<StBuildPlacement> placements;
    for (const Prop& prop : props) placements.Add(prop.placement);
    const auto readSolids = [&](const FilePath& file) {
        StModel model;
        for (const ModelSightSolid& solid : props[file.GetFileId() - 1].shape.GetSolids())
            model.Add({solid.flags, solid.planes});
        return model;
    };
    ByteWriter bloated;
    ASSERT(StBloat({params.rect, placements, readSolids}, PathContentWriteSightChunk(), bloated));
    return bloated.Take();
}

PathScene PathMakeTown() {
    PathScene town(1);
    town.SetHeights(GetTownAltitude);
    town.startPoints = {TOWN_SQUARE.Xy(), TOWN_FAR_BANK.Xy()};
    town.Place(PathContentMakeBridge(1000, 200, 190), {0, 780, 0});
    town.Place(PathContentMakeGate(200, 160, 150, 300), {0, -1000, 0});
    town.Place(PathContentMakeTerrace(300, 160, {500, 360}, 150), {600, -300, 0}, 1.7f);
    town.Place(PathContentMakeJetty(440, 130, 20), {760, 520, 0}, 0.12f);
    // The wall leaves a way round its western end.
    town.Place(MakeBox({1000, 60}, 220), {-740, -1000, 0});
    town.Place(MakeBox({1400, 60}, 220), {940, -1000, 0});
    const struct {
        Coord2f at, size;
        float radians;
    } houses[] = {{{-480, -620}, {340, 240}, 0.1f}, {{-900, -480}, {260, 320}, -0.3f},
                  {{-420, -60}, {300, 220}, 0.5f},  {{400, -700}, {300, 200}, 0},
                  {{420, 120}, {280, 240}, -0.25f}, {{680, 170}, {240, 200}, -0.25f}};
    for (const auto& [at, size, radians] : houses) town.Place(MakeBox(size, 200), {at.x, at.y, 0}, radians);
    town.obstacles = {{{150, -420}, 36}, {{-620, 380}, 24}, {{1150, 330}, 30},
                      {{1280, 200}, 22}, {{520, 1330}, 28}, {{-520, -1300}, 30}};
    return town;
}
