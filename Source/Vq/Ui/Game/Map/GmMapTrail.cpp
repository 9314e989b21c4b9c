#include "Vq/Ui/Game/Map/GmMapTrail.h"

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/AgentView/Fx/AvFootprint.h"
#include "Vq/Ui/Game/Chart/Assets.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"
#include "Vq/Ui/Game/Map/GmMapTiles.h"

namespace {

constexpr uint32_t PRINT_FVF = GR_FVF_POSITION | GR_FVF_TEXCOORDS(1);

}  // namespace

CGmMapTrail::CGmMapTrail() : m_prints(GrDynasetCreate(PRINT_FVF)) {
    const HGrTexture texture = GrTextureCreateFromFile(PICTURE_MAP_FOOTPRINT, GR_TEXTURE_FULL_DETAIL);
    m_model = GrBuildModel(m_prints,
                           GrMaterialCreate({{texture, GR_TEXOP_BLEND, GR_TEXFLAG_FADED | GR_TEXFLAG_CLAMP}},
                                            MAP_MATERIAL_FLAGS));
}

void CGmMapTrail::Update(const WorldMapRect& map, Coord2f player) {
    constexpr float CELL = 12, HALF_SIZE = 4;
    const CAvTrail* trail = AvFootprintGetTrail();
    const Coord2i cell = {MathFloorToInt(player.x / CELL), MathFloorToInt(player.y / CELL)};
    if (!trail || cell == m_cell) return;
    m_cell = cell;

    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    const Coord2i dims = trail->GetDims();
    for (int32_t i = 0; i < dims.x * dims.y; ++i) {
        const std::optional<Coord2f> point = trail->GetPoint({i % dims.x, i / dims.x});
        if (!point) continue;
        const Coord3f at = GmMapToModel(GmMapWorldToMap(map, *point));
        for (const uint16_t step : {0, 1, 2, 2, 1, 3}) indices.Add(uint16_t(vertices.Count() + step));
        for (const Coord2f uv : {Coord2f{0, 0}, Coord2f{0, 1}, Coord2f{1, 0}, Coord2f{1, 1}})
            vertices.Add({at + Coord3f{(2 * uv.x - 1) * HALF_SIZE, (1 - 2 * uv.y) * HALF_SIZE, 0}, uv});
    }
    std::ranges::copy(vertices, GrDynasetLockVertices<Vertex>(m_prints, vertices.Count()).begin());
    const RectF area = GmMapToModel(RectF{float(map.x0), float(map.y0), float(map.x1), float(map.y1)});
    GrDynasetUnlockVertices(m_prints, {area.x0, area.y0, 0}, {area.x1, area.y1, 0});
    GrDynasetSetIndices(m_prints, indices);
}
