#include "Engine/Map/PathDebug/PathDebug.h"

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr float WALL_HEIGHT = 100;  // above the terrain, and as much below
constexpr uint32_t CYLINDER_SIDES = 16;
constexpr size_t MAX_INDICES = 60000;

class CWallBatches {
public:
    explicit CWallBatches(HGrMaterial material) : m_material(std::move(material)) {}

    // Upright over the line between two points of the terrain.
    void Add(const Coord3f& from, const Coord3f& to, float bottom) {
        if (m_indices.Count() == MAX_INDICES) Flush();
        for (const uint16_t corner : {0, 1, 2, 2, 1, 3}) m_indices.Add(uint16_t(m_vertices.Count() + corner));
        for (const Coord3f& end : {from, to})
            for (const float z : {-WALL_HEIGHT, bottom}) m_vertices.Add(end + Coord3f{0, 0, z});
    }
    HGrModel Finish() {
        Flush();
        return m_submodels.IsEmpty() ? HGrModel() : GrModelCreate(m_submodels);
    }

private:
    void Flush() {
        if (m_indices.IsEmpty()) return;
        m_submodels.Add({GrGeosetCreate(GR_FVF_POSITION, m_vertices, m_indices), m_material});
        m_vertices.Clear();
        m_indices.Clear();
    }

    HGrMaterial m_material;
    TArray<Coord3f> m_vertices;
    TArray<uint16_t> m_indices;
    TArray<GrSubmodelDesc> m_submodels;
};

HGrModel BuildModel(const PathStaticData& data, uint32_t color, const PathAltitudeFunction& getAltitude) {
    CWallBatches walls(GrBuildColorMaterial(color, GR_MATERIAL_DISABLE_CULLING | GR_MATERIAL_NO_DEPTH_WRITE));
    const auto onTerrain = [&](Coord2f point) { return Coord3f{point.x, point.y, getAltitude(point)}; };
    if (!data.maps.IsEmpty())
        for (const PathTrapezoid& trapezoid : data.GetTrapezoids(AGENT_PLANE_GROUND))
            PathForEachWall(data, trapezoid, [&](Coord2f from, Coord2f to) {
                walls.Add(onTerrain(from), onTerrain(to), WALL_HEIGHT);
            });

    for (const PathObstacle& circle : data.obstacles.circles) {
        const Coord3f center = onTerrain(circle.center);
        const auto onRim = [&](uint32_t side) {
            const float angle = 2 * MATH_PI * float(side) / CYLINDER_SIDES;
            return center + Coord3f{std::cos(angle), std::sin(angle), 0} * circle.radius;
        };
        for (uint32_t side = 0; side < CYLINDER_SIDES; ++side) walls.Add(onRim(side), onRim(side + 1), 0);
    }
    return walls.Finish();
}

}  // namespace

void PathDebugToggle(PathDebugView& view, const PathStaticData& data, uint32_t color,
                     const PathAltitudeFunction& getAltitude) {
    view = view.isOn ? PathDebugView() : PathDebugView{true, BuildModel(data, color, getAltitude)};
    if (!view.model) return;
    GrTransformPush(GR_TRANSFORM_WORLD);
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrModelSetTransform(view.model, 0);
    GrTransformPop(GR_TRANSFORM_WORLD);
}

void PathDebugAddModel(const PathDebugView& view, TArray<HGrModel>& models) {
    if (view.model) models.Add(view.model);
}
