#include "Vq/AgentView/Fx/AvFootprint.h"

#include "Base/Rtl/Random.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Effects/EffectBox.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Engine/Map/Map.h"
#include "Vq/AgentView/Fx/Assets.h"
#include "Vq/AgentView/Fx/AvFootprintShape.h"
#include "Vq/AgentView/Fx/AvMap.h"

namespace {

constexpr float HALF_WIDTH = 3.5f, HALF_LENGTH = 7, SPACING_MIN = 3;
constexpr float CELL_SIZE = 3072;
constexpr size_t CELL_VERTICES_MAX = 512, CELLS_MAX = 256;
constexpr uint32_t SORT_ORDER = 4;

// Surfaces by tile type. Without relief shading, prints use the texture's row for soft ground or the other
// one.
constexpr struct Surface {
    bool takesPrints = true;
    float relief = 1;
    bool isSnow = false, isSoft = false;
} SURFACES[] = {
    {.relief = 0},
    {},
    {.takesPrints = false},
    {.takesPrints = false},
    {.relief = 4},
    {},
    {.relief = 0.1f, .isSoft = true},
    {.takesPrints = false},
    {},
    {},
    {.takesPrints = false},
    {.relief = 0.15f, .isSoft = true},
    {.relief = 4, .isSnow = true, .isSoft = true},
};

// A slope along one of the print's two axes is brightened by the sun's direction along that axis.
constexpr char RELIEF_VERTEX_PROGRAM[] = R"(vs_1_1
    constant grWorldViewProj c0 4
    constant footprintSun c4
    def c5, 0, 1, 0, 0
    dcl_position v0
    dcl_tangent v1
    dcl_binormal v2
    dcl_texcoord0 v3
    m4x4 oPos, v0, c0
    mov oT0.xy, v3
    dp3 oT1.x, v1, c4
    dp3 oT1.y, v2, c4
    mov oFog, c5.y
)";
// The texture's blue is the print's own shade. The result is doubled and multiplied with the ground, so 0.5
// leaves the ground unchanged.
constexpr char RELIEF_PIXEL_PROGRAM[] = R"(ps_2_0
    def c0, -0.5, 0.5, 0.22, -0.22
    dcl t0.xy
    dcl t1.xy
    dcl_2d s0
    texld r0, t0, s0
    add r1.xy, r0, c0.x
    mul r1.xy, r1, t1
    add r1.x, r1.x, r1.y
    min r1.x, r1.x, c0.z
    max r1.x, r1.x, c0.w
    add r1, r1.x, r0.z
    lrp r2, r0.a, r1, c0.y
    mov oC0, r2
)";

struct Vertex {
    Coord3f position, normal, tangent, bitangent;
    Coord2f uv;
};
constexpr uint32_t FVF =
    GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TANGENT | GR_FVF_BITANGENT | GR_FVF_TEXCOORDS(1);

// Null if the device can't render relief.
HGrMaterial MakeReliefMaterial() {
    constexpr uint32_t PROGRAM_CAPS = GR_CAPS_VERTEX_SHADER_1_1 | GR_CAPS_PIXEL_SHADER_2_0;
    if ((GrDeviceGetMetric(GR_METRIC_CAPS) & (PROGRAM_CAPS | GR_CAPS_PROGRAMS)) != PROGRAM_CAPS) return {};
    enum { PIXEL, VERTEX };
    const MaterialPass pass = {.states = MaterialModulate2x(),
                               .textures = {0},
                               .pixelProgram = PIXEL,
                               .vertexProgram = VERTEX,
                               .flags = MATERIAL_PASS_DEPTH_LESS_EQUAL};
    const ByteArray file = MaterialWrite(
        {.textureCount = 1, .texArrayRange = 1, .sortCode = SORT_ORDER, .bits = MATERIAL_BIT_TRANSLUCENT},
        {.textures = {MaterialClampedTexture(0)},
         .programs = {*ShaderAssemble(RELIEF_PIXEL_PROGRAM), *ShaderAssemble(RELIEF_VERTEX_PROGRAM)},
         .techniques = {{.name = "low", .passes = {pass}, .pixelVersion = 0x200}}});
    const HGrTexture texture = GrTextureCreateFromFile(PICTURE_FOOTPRINT_RELIEF, GR_TEXTURE_FULL_DETAIL);
    const HGrMaterial material = GrMaterialCreateFromData(
        file, {&texture, 1}, {}, GR_MATERIAL_NO_DEPTH_WRITE | GR_MATERIAL_WAIT_FOR_TEXTURES);
    return material && GrDeviceValidateMaterial(material, FVF) ? material : nullptr;
}

HGrMaterial MakePlainMaterial() {
    const HGrTexture texture = GrTextureCreateFromFile(PICTURE_FOOTPRINTS, GR_TEXTURE_FULL_DETAIL);
    return GrMaterialCreate({{texture, GR_TEXOP_MODULATE_2X, GR_TEXFLAG_CLAMP}},
                            GR_MATERIAL_NO_DEPTH_WRITE | GR_MATERIAL_WAIT_FOR_TEXTURES, SORT_ORDER);
}

// The prints of one square of the map, in one mesh.
class CCell {
public:
    CCell(Coord2i place, const HGrMaterial& material)
        : at(place), model(GrBuildModel(m_mesh, material, GR_MODEL_LAYER_EFFECTS)) {
        const Coord3f sun = MapGetSunParams(MAP_SUN_GLOBAL).GetSunDirection() * (-1 / HALF_LENGTH);
        GrModelSetSubmodelConstant(model, 0, GrMaterialConstantGetId("footprintSun"),
                                   {sun.x, sun.y, sun.z, 0});
    }

    void Add(std::span<const Vertex> vertices, std::span<const uint16_t> indices) {
        while (m_vertices.Count() + vertices.size() > CELL_VERTICES_MAX) RemoveOldest();
        for (const uint16_t index : indices) m_indices.Add(uint16_t(m_vertices.Count() + index));
        m_vertices.Append(vertices);
        m_prints.Add({vertices.size(), indices.size()});

        EffectBox box;
        for (const Vertex& vertex : m_vertices) box.Add(vertex.position);
        std::ranges::copy(m_vertices, GrDynasetLockVertices<Vertex>(m_mesh, m_vertices.Count()).begin());
        GrDynasetUnlockVertices(m_mesh, box.low, box.high);
        GrDynasetSetIndices(m_mesh, m_indices);
    }

private:
    void RemoveOldest() {
        const auto [vertexCount, indexCount] = m_prints[0];
        m_prints.RemoveAt(0, 1);
        m_vertices.RemoveAt(0, vertexCount);
        m_indices.RemoveAt(0, indexCount);
        for (uint16_t& index : m_indices) index = uint16_t(index - vertexCount);
    }

    HGrDynaset m_mesh = GrDynasetCreate(FVF);
    TArray<Vertex> m_vertices;
    TArray<uint16_t> m_indices;
    TArray<std::pair<size_t, size_t>> m_prints;  // vertex and index counts of each print; the oldest first

public:
    Coord2i at;
    HGrModel model;
    uint64_t lastUse = 0;
};

Coord2i GetCellAt(const Coord3f& point) {
    return {MathFloorToInt(point.x / CELL_SIZE), MathFloorToInt(point.y / CELL_SIZE)};
}

class CFootprints {
public:
    void Add(const AvFootprint& print) {
        const RectF map = MapGetRect();
        const Coord3f& foot = print.foot;
        const float reach = HALF_LENGTH * print.scale;
        const bool isInside = foot.x - reach >= map.x0 && foot.x + reach <= map.x1 &&
                              foot.y - reach >= map.y0 && foot.y + reach <= map.y1;
        if (!isInside || !(reach > 0) || MathLength(foot - m_lastFoot) < SPACING_MIN) return;
        m_lastFoot = foot;
        const uint32_t tileType = print.walker.plane ? 0 : MapGetSurfaceType(print.walker) / 4;
        const Surface surface = tileType < std::size(SURFACES) ? SURFACES[tileType] : Surface();
        if (print.walker.plane || !surface.takesPrints) return;

        Build(print, surface);
        if (!m_vertices.IsEmpty() && m_vertices.Count() < CELL_VERTICES_MAX)
            GetCell(GetCellAt(foot)).Add(m_vertices, m_indices);
    }

    void Render(const Coord3f& eye, TArray<HGrModel>& models) {
        const Coord2i middle = GetCellAt(eye);
        for (CCell& cell : m_cells) {
            if (std::abs(cell.at.x - middle.x) > 1 || std::abs(cell.at.y - middle.y) > 1) continue;
            cell.lastUse = ++m_uses;
            models.Add(cell.model);
        }
    }

    CAvTrail trail{MapGetRect()};

private:
    void Build(const AvFootprint& print, const Surface& surface) {
        const Coord3f normal = MapQueryGroundNormal(print.walker, 0);
        const Coord3f forward =
            MathNormalize(MathCross(normal, MathCross({print.facing.x, print.facing.y, 0}, normal)));
        const Coord3f along = forward * (HALF_LENGTH * print.scale);
        const Coord3f across = MathCross(normal, forward) * (HALF_WIDTH * print.scale);

        const auto column = float((print.isSmall ? 2 : 0) + RandomGetRange(0, 2));
        const float row = m_relief ? surface.isSnow : !surface.isSoft;
        const float mirror = print.isSecondFoot ? -1 : 1;
        const auto getCorner = [&](float side, float front) {
            const Coord3f point = print.foot + across * side + along * front;
            return AvDecalCorner{{point.x, point.y},
                                 {(column + (1 + side * mirror) / 2) / 4, (row + (1 - front) / 2) / 2}};
        };
        m_corners.Clear();
        m_indices.Clear();
        m_vertices.Clear();
        AvDecalCut({getCorner(-1, 1), getCorner(1, 1), getCorner(1, -1), getCorner(-1, -1)}, m_corners,
                   m_indices);
        for (const auto& [position, uv] : m_corners)
            m_vertices.Add({AvMapGroundPointBelow(position), normal, across * (mirror * surface.relief),
                            along * -surface.relief, uv});
    }

    CCell& GetCell(Coord2i at) {
        if (const auto cell = std::ranges::find(m_cells, at, &CCell::at); cell != m_cells.end()) return *cell;
        if (m_cells.Count() == CELLS_MAX)
            m_cells.RemoveAt(size_t(std::ranges::min_element(m_cells, {}, &CCell::lastUse) - m_cells.begin()),
                             1);
        m_cells.Add(CCell(at, m_material));
        m_cells.Top().lastUse = ++m_uses;
        return m_cells.Top();
    }

    const HGrMaterial m_relief = MakeReliefMaterial();
    const HGrMaterial m_material = m_relief ? m_relief : MakePlainMaterial();
    TArray<CCell> m_cells;
    uint64_t m_uses = 0;
    Coord3f m_lastFoot = {INFINITY, 0, 0};

    // Buffers for the print that is being made.
    TArray<AvDecalCorner> m_corners;
    TArray<Vertex> m_vertices;
    TArray<uint16_t> m_indices;
};

std::optional<CFootprints> s_footprints;

}  // namespace

void AvFootprintInit() { s_footprints.emplace(); }
void AvFootprintShutdown() { s_footprints.reset(); }
void AvFootprintAdd(const AvFootprint& print) { s_footprints->Add(print); }
void AvFootprintRender(const Coord3f& eye, TArray<HGrModel>& models) { s_footprints->Render(eye, models); }
void AvFootprintRecordTrail(Coord2f point) { s_footprints->trail.Record(point); }
const CAvTrail* AvFootprintGetTrail() { return s_footprints ? &s_footprints->trail : nullptr; }
