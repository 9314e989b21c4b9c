#include "Engine/Map/Vis/MapVisDebug.h"

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr int32_t CHART_SIDE = 256;  // pixels, and blocks
constexpr float CHART_MARGIN = 8;
constexpr uint16_t WATER_COLOR = 13201, UNKNOWN_COLOR = 0xFFFF;
constexpr int32_t BOX_REACH = 16;  // blocks
constexpr uint32_t SEEN_COLOR = 0xFF00FF00, HIDDEN_COLOR = 0xFFFF0000, CAMERA_COLOR = 0xFF0000FF;
constexpr float LINE_WIDTH_RADIANS = 0.002f;

uint16_t Dim(uint16_t color) {
    constexpr uint16_t LOWER_BITS = 0x7BEF;  // all but the highest of each channel
    return color >> 1 & LOWER_BITS;
}

uint16_t GetChartColor(const CMapVis& vis, std::span<const uint16_t> tileColors, Coord2i block) {
    const TrnGround& ground = vis.GetGround();
    const Coord2i sample = block * MAP_VIS_TILES_PER_BIT_XY;
    if (!MathRectContains({0, 0, ground.dims.x, ground.dims.y}, sample)) return 0;
    const uint8_t tile = ground.tileIds[sample];
    uint16_t color = tile < tileColors.size() ? tileColors[tile] : UNKNOWN_COLOR;
    if (ground.heights[sample] >= vis.GetWaterZ()) color = WATER_COLOR;
    for (const uint32_t level : {0u, MAP_VIS_LEVEL_CHUNKS})
        if (!vis.GetBits().Test(MAP_VIS_NORMAL, level, {block.x >> level, block.y >> level}))
            color = Dim(color);
    return color;
}

// Lines, as narrow bands that face the eye.
struct Lines {
    struct Vertex {
        Coord3f position;
        uint32_t color;
        Coord2f uv = {};
    };

    Coord3f eye;
    TArray<Vertex> vertices = {};
    TArray<uint16_t> indices = {};

    void Add(const Coord3f& from, const Coord3f& to, uint32_t color) {
        for (const uint16_t corner : {0, 1, 2, 2, 1, 3}) indices.Add(uint16_t(vertices.Count() + corner));
        const Coord3f side = MathNormalize(MathCross(to - from, from - eye)) * (LINE_WIDTH_RADIANS / 2);
        for (const Coord3f& end : {from, to})
            for (const Coord3f& way : {side, -side}) vertices.Add({end + way * MathLength(end - eye), color});
    }
    void AddBox(const RectF& rect, const MapVisBlock& block, uint32_t color) {
        const Coord2f corners[] = {
            {rect.x0, rect.y0}, {rect.x1, rect.y0}, {rect.x1, rect.y1}, {rect.x0, rect.y1}};
        for (size_t i = 0; i < std::size(corners); ++i) {
            const Coord2f a = corners[i], b = corners[(i + 1) % std::size(corners)];
            for (const float z : {block.top, block.bottom}) Add({a.x, a.y, z}, {b.x, b.y, z}, color);
            Add({a.x, a.y, block.top}, {a.x, a.y, block.bottom}, color);
        }
    }
};

HGrModel PlaceAtOrigin(HGrModel model) {
    const CGrTransformScope world(GR_TRANSFORM_WORLD);
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrModelSetTransform(model, 0);
    return model;
}

}  // namespace

HGrModel MapVisDebugGetModel(const CMapVis& vis, std::span<const uint16_t> tileColors) {
    const Coord2i first = vis.GetOrigin() + vis.GetCameraCell() - Coord2i{CHART_SIDE / 2, CHART_SIDE / 2};
    TArray<uint16_t> pixels;
    MapForEachCell({0, 0, CHART_SIDE, CHART_SIDE},
                   [&](Coord2i pixel) { pixels.Add(GetChartColor(vis, tileColors, first + pixel)); });
    const ImgConstView image(GR_FORMAT_RGB565, {CHART_SIDE, CHART_SIDE},
                             std::as_bytes(std::span(pixels)).data());
    // Blended, so that it is drawn after the scene.
    const HGrMaterial material =
        GrMaterialCreate({{GrTextureCreate(image, GR_TEXTURE_NO_MIPS), GR_TEXOP_BLEND, GR_TEXFLAG_FADED}},
                         GR_MATERIAL_INTERFACE);
    const RectF rect = {CHART_MARGIN, CHART_MARGIN, CHART_MARGIN + CHART_SIDE, CHART_MARGIN + CHART_SIDE};
    const HGrModel model = PlaceAtOrigin(GrBuildQuadModel(rect, 0, GR_BUILD_UV_TEXTURE, material));

    const CGrTransformScope projection(GR_TRANSFORM_PROJECTION), view(GR_TRANSFORM_VIEW);
    GrTransformPixels();
    GrModelSetCamera(model);
    return model;
}

HGrModel MapVisDebugGetGeometry(const CMapVis& vis, const Coord3f& eye) {
    const Coord2i middle = vis.GetCameraCell();
    const std::span<const uint32_t> seen = vis.GetHorizon().GetSeen(MAP_VIS_NORMAL);
    Lines lines = {eye};
    const RectI cells = {middle.x - BOX_REACH, middle.y - BOX_REACH, middle.x + BOX_REACH + 1,
                         middle.y + BOX_REACH + 1};
    MapForEachCell(cells, [&](Coord2i cell) {
        const MapVisBlock& block = vis.GetHorizon().Get(cell);
        if (block.top == CMapHorizon::WALL.top) return;
        const bool isSeen = seen[cell.y * CMapHorizon::ROW_WORDS + cell.x / 32] >> cell.x % 32 & 1;
        const uint32_t color = isSeen ? SEEN_COLOR : HIDDEN_COLOR;
        lines.AddBox(MapGetCellRect(vis.GetGround().mapRect, vis.GetOrigin() + cell, MapVisGetCellSize(0)),
                     block, cell == middle ? CAMERA_COLOR : color);
    });
    const GrLayer layer = {.texture = GrBuildColorTexture(0xFFFFFFFF), .flags = GR_TEXFLAG_LIT};
    return PlaceAtOrigin(
        GrModelCreate({{GrGeosetCreate(GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1), lines.vertices,
                                       lines.indices),
                        GrMaterialCreate({layer}, GR_MATERIAL_DISABLE_CULLING | GR_MATERIAL_NO_HAZE)}}));
}
