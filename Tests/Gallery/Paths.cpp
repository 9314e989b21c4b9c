// Navigation in a small town made in code.

#include <map>

#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Map/Base/CellWindow.h"
#include "Engine/Map/Path/PathData.h"
#include "Engine/Map/PathDebug/PathDebug.h"
#include "Engine/Map/Route/Route.h"
#include "Tests/Engine/Map/PathFixture/PathTown.h"
#include "Tests/Gallery/Gallery.h"
#include "Tests/Gallery/Stage.h"

namespace {

constexpr uint32_t GRASS = 0xFF6E9650, ROCK = 0xFF8A8478, SAND = 0xFFB0A070, WATER = 0xFF3C6E9C;
constexpr uint32_t PLASTER = 0xFFD8C8A8, PLANKS = 0xFFB07C48, INK = 0xFF1C2418;
constexpr uint32_t YELLOW = 0xFFFFE040, RED = 0xFFF04030, CYAN = 0xFF50F0F0, MAGENTA = 0xFFFF50E0,
                   WHITE = 0xFFFFFFFF;

// Flat-shaded triangles in a few colours.
class CSketch {
public:
    void AddTriangle(uint32_t color, const Coord3f& a, const Coord3f& b, const Coord3f& c) {
        const Coord3f normal = MathNormalize(MathCross(b - a, c - a));
        for (const Coord3f& corner : {a, b, c}) m_vertices[color].Add({corner, normal});
    }
    void AddQuad(uint32_t color, const Coord3f& a, const Coord3f& b, const Coord3f& c, const Coord3f& d) {
        AddTriangle(color, a, b, c);
        AddTriangle(color, a, c, d);
    }
    void AddLine(uint32_t color, const PathLine& line, float z, float width) {
        const Coord2f along = MathNormalize(line.Vector()) * (width / 2);
        const Coord3f across = {-along.y, along.x, 0}, from = At(line.from - along, z),
                      to = At(line.to + along, z);
        AddQuad(color, from - across, from + across, to + across, to - across);
    }
    // The faces of a convex solid.
    void AddSolid(uint32_t color, const StSolid& solid, const StTransform& toWorld) {
        for (const Plane& plane : solid.planes) {
            TArray<Coord3f> face;
            for (const StCorner& corner : StFindCorners(solid))
                if (std::abs(plane.Distance(corner.position)) < 0.1f) face.Add(corner.position);
            std::sort(face.begin() + 1, face.end(), [&](const Coord3f& a, const Coord3f& b) {
                return MathDot(MathCross(a - face[0], b - face[0]), plane.normal) > 0;
            });
            for (size_t i = 2; i < face.Count(); ++i)
                AddTriangle(color, toWorld.Apply(face[0]), toWorld.Apply(face[i - 1]),
                            toWorld.Apply(face[i]));
        }
    }
    HGrModel Finish() const {
        TArray<GrSubmodelDesc> parts;
        for (const auto& [color, vertices] : m_vertices) {
            TArray<uint16_t> indices;
            while (indices.Count() < vertices.Count()) indices.Add(uint16_t(indices.Count()));
            parts.Add({GrGeosetCreate(GR_FVF_POSITION | GR_FVF_NORMAL, vertices, indices),
                       GrMaterialCreate({{.texture = GrBuildColorTexture(color), .flags = LIT}},
                                        GR_MATERIAL_DISABLE_CULLING)});
        }
        const HGrModel model = GrModelCreate(parts);
        Place(model, {0, 0, 0});
        return model;
    }
    static Coord3f At(Coord2f point, float z) { return {point.x, point.y, z}; }

private:
    struct Vertex {
        Coord3f position, normal;
    };
    std::map<uint32_t, TArray<Vertex>> m_vertices;
};

void SketchLand(CSketch& sketch, const PathScene& town) {
    const RectF& rect = town.params.rect;
    MapForEachCell({0, 0, CHUNK_SIZE, CHUNK_SIZE}, [&](Coord2i tile) {
        const RectF cell = MapGetCellRect(rect, tile, XY_DIST);
        const auto corner = [&](float x, float y) { return Coord3f{x, y, town.GetAltitude({x, y})}; };
        const Coord3f topRight = corner(cell.x1, cell.y1), bottomLeft = corner(cell.x0, cell.y0);
        for (const auto& [a, b, c] : {std::array{corner(cell.x0, cell.y1), topRight, bottomLeft},
                                      std::array{corner(cell.x1, cell.y0), bottomLeft, topRight}}) {
            const auto [highest, lowest] = std::minmax({a.z, b.z, c.z});
            sketch.AddTriangle(highest > 40    ? WATER
                               : lowest > 10   ? SAND
                               : highest < -50 ? ROCK
                                               : GRASS,
                               a, b, c);
        }
    });
}

void SketchProps(CSketch& sketch, const PathScene& town) {
    for (const auto& [shape, placement] : town.props) {
        const StTransform toWorld = placement.GetModelToWorld();
        const auto onFloor = [&](const Coord3f& point) { return toWorld.Apply(point) + UP * 2; };
        for (const ModelSightSolid& solid : shape.GetSolids())
            if (placement.key != TOWN_BRIDGE) sketch.AddSolid(PLASTER, {solid.flags, solid.planes}, toWorld);
        for (const auto& [indices, positions] : shape.GetMeshes())
            for (size_t i = 0; i < indices.Count(); i += 3)
                sketch.AddTriangle(PLANKS, onFloor(positions[indices[i]]), onFloor(positions[indices[i + 1]]),
                                   onFloor(positions[indices[i + 2]]));
    }
}

// From the start on.
TArray<AgentPoint> FindRoute(PathState& path, const AgentPoint& start, const AgentPoint& goal) {
    std::array<AgentPoint, 30> corners;
    PeObject noMesh = PeCreateDefault();
    TArray<AgentPoint> route = {start};
    route.Append(std::span(corners).first(RouteFind(path, noMesh, start, goal, 1e4f, corners)));
    return route;
}

// Over all else, each kind of line at a height of its own.
void SketchPlan(CSketch& sketch, const PathScene& town, bool isGateShut) {
    PathState path = *town.BuildPaths();
    StSight sight = *StLoad(town.BloatSight());
    if (isGateShut) PathMapDisable(path, PATH_TOWN_PLANE_GATE);
    StSetEnabled(sight, TOWN_GATE, isGateShut ? 2 : 1);

    constexpr float Z = -500, PIXEL = 10;
    for (const PathTrapezoid& trapezoid : path.data->trapezoids) {
        sketch.AddLine(0xFF50743C, trapezoid.GetEdge(EDGE_TOP), Z, PIXEL);
        PathForEachWall(*path.data, trapezoid, [&](Coord2f from, Coord2f to) {
            sketch.AddLine(INK, {from, to}, Z - 10, 1.4f * PIXEL);
        });
        for (const EPathEdge side : {EDGE_LEFT, EDGE_RIGHT})
            if (trapezoid.GetPortal(side) != PATH_NONE)
                sketch.AddLine(MAGENTA, trapezoid.GetEdge(side), Z - 20, 2.5f * PIXEL);
    }
    for (const auto& [color, start, goal] :
         {std::tuple(YELLOW, TOWN_BEFORE_GATE, TOWN_FAR_BANK),
          std::tuple(CYAN, TOWN_ON_TERRACE, TOWN_ON_JETTY),
          std::tuple(WHITE, AgentPoint{-1000, -800}, AgentPoint{-1300, 1300})}) {
        const TArray<AgentPoint> route = FindRoute(path, start, goal);
        for (size_t i = 1; i < route.Count(); ++i)
            sketch.AddLine(color, {route[i - 1].Xy(), route[i].Xy()}, Z - 30, 2 * PIXEL);
    }
    const Coord2f eye = {-60, -1450}, view = {20, 1300};
    const float seen = StQuery(sight, CSketch::At(eye, -60), CSketch::At(eye + view, -60), 0).value_or(1);
    sketch.AddLine(RED, {eye, eye + view * seen}, Z - 40, 2 * PIXEL);
}

// The altitude of what the point stands on. An arch is convex, so it lies on the lowest of its triangles'
// planes.
float GetAltitude(const PathScene& town, const PathState& path, const AgentPoint& point) {
    if (point.plane == AGENT_PLANE_GROUND) return town.GetAltitude(point.Xy());
    const PathProp prop = PathGetProp(path, point.plane);
    const StTransform toWorld = town.props[prop.index].placement.GetModelToWorld();
    const auto& [indices, positions] = town.props[prop.index].shape.GetMeshes()[prop.layer];
    float lowest = -std::numeric_limits<float>::infinity();
    for (size_t i = 0; i < indices.Count(); i += 3) {
        const Plane plane = MathPlaneFromPoints(toWorld.Apply(positions[indices[i]]),
                                                toWorld.Apply(positions[indices[i + 1]]),
                                                toWorld.Apply(positions[indices[i + 2]]));
        lowest = std::max(lowest, -plane.Distance(CSketch::At(point.Xy(), 0)) / plane.normal.z);
    }
    return lowest;
}

GalleryScene ShowPaths(TArray<HGrModel> models, const Coord3f& eye, const Coord3f& target) {
    Look(eye, target);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspectiveScreen(GR_TRANSFORM_PROJECTION, 0.7f, 10000, GR_PERSPECTIVE_VERTICAL);
    GrModelListSetCamera(models);
    const std::array lights = {MakeSun({0.5f, 0.35f, 0.8f}, WHITE, 0.85f),
                               MakeSun({-0.7f, 0.5f, 0.3f}, 0xFFC0D0FF, 0.4f),
                               MakeSun({-0.8f, -0.5f, 0.1f}, WHITE, 0.45f)};
    return {.draw = [models, lights] { GrDeviceRenderModels(models); }};
}

}  // namespace

// Trapezoids, walls, portals, three routes and a red line of sight. On the right the gate is shut.
GALLERY_SCENE(PathPlan) {
    const PathScene town = PathMakeTown();
    constexpr float HALF_WIDTH = 3200, HALF_HEIGHT = HALF_WIDTH * GALLERY_SIZE.y / GALLERY_SIZE.x;
    Look({0, 0, -2000}, {0, 0, 0}, {0, 1, 0});
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {-HALF_WIDTH, -HALF_HEIGHT, HALF_WIDTH, HALF_HEIGHT}, 4000);
    TArray<HGrModel> models;
    for (const bool isGateShut : {false, true}) {
        CSketch sketch;
        SketchLand(sketch, town);
        SketchProps(sketch, town);
        SketchPlan(sketch, town, isGateShut);
        models.Add(sketch.Finish());
        Place(models.Top(), {isGateShut ? HALF_WIDTH / 2 : -HALF_WIDTH / 2, 0, 0});
    }
    GrModelListSetCamera(models);
    return {.draw = [models, sun = MakeSun({0, 0, 1})] { GrDeviceRenderModels(models); }};
}

// A figure at each third of a second: yellow as it runs over the bridge, then red along the bank and under
// it.
GALLERY_SCENE(PathBridge) {
    constexpr float STRIDE = 100;
    const PathScene town = PathMakeTown();
    PathState path = *town.BuildPaths();
    CSketch sketch;
    SketchLand(sketch, town);
    SketchProps(sketch, town);
    TArray<HGrModel> models = {sketch.Finish()};
    const auto run = [&](uint32_t color, AgentPoint at, const AgentPoint& goal) {
        while (MathLength(goal.Xy() - at.Xy()) > STRIDE / 2) {
            const Coord3f feet = CSketch::At(at.Xy(), GetAltitude(town, path, at));
            models.Add(GrBuildRingModel({0, 0}, 13, -52, 0, 12, MakeLit(color)));
            Place(models.Top(), feet);
            models.Add(GrModelCreate({{MakeSphere(), MakeLit(color)}}));
            Place(models.Top(), feet + UP * 62);
            GrTransformScaleUniform(GR_TRANSFORM_WORLD, 11);
            GrModelSetTransform(models.Top(), 0);

            const TArray<AgentPoint> route = FindRoute(path, at, goal);
            const AgentPoint& next = route[route[1].Xy() == at.Xy() ? 2 : 1];
            std::array<AgentPoint, 9> points;
            at =
                points[PathWalk(path, at, MathNormalize(next.Xy() - at.Xy()), STRIDE, PATH_WALK_SLIDE, points)
                           .value() -
                       1];
        }
    };
    run(YELLOW, {20, 1440}, {-20, 130});
    run(RED, {-130, 170}, {-220, 620});
    run(RED, {-220, 620}, {520, 640});
    return ShowPaths(models, {1150, 820, -420}, {0, 760, -50});
}

GALLERY_SCENE(PathWalls) {
    const PathScene town = PathMakeTown();
    CSketch sketch;
    SketchLand(sketch, town);
    SketchProps(sketch, town);
    TArray<HGrModel> models = {sketch.Finish()};
    PathDebugView view;
    PathDebugToggle(view, *town.BuildPaths()->data, 0x70FF3020,
                    [&](Coord2f at) { return town.GetAltitude(at); });
    PathDebugAddModel(view, models);
    return ShowPaths(models, {900, -2900, -2300}, {0, -230, 0});
}
