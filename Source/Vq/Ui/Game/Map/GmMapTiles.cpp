#include "Vq/Ui/Game/Map/GmMapTiles.h"

#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/Ui/Game/Chart/GmMapChart.h"

namespace {

HGrGeoset BuildQuadGeoset(const RectF& area, const RectF& uv) {
    struct Vertex {
        Coord3f position;
        Coord2f uv;
    };
    constexpr uint16_t INDICES[] = {0, 1, 2, 2, 1, 3};
    const auto corner = [&](Coord2f at, Coord2f texel) { return Vertex{GmMapToModel(at), texel}; };
    return GrGeosetCreate(
        GR_FVF_POSITION | GR_FVF_TEXCOORDS(1),
        std::array{corner({area.x0, area.y0}, {uv.x0, uv.y0}), corner({area.x0, area.y1}, {uv.x0, uv.y1}),
                   corner({area.x1, area.y0}, {uv.x1, uv.y0}), corner({area.x1, area.y1}, {uv.x1, uv.y1})},
        INDICES);
}

}  // namespace

HGrModel GmMapBuildQuad(const RectF& area, const HGrMaterial& material, const RectF& uv) {
    return GrBuildModel(BuildQuadGeoset(area, uv), material);
}

HGrModel GmMapBuildTileGrid(const RectF& area, Coord2u tiles, uint32_t texels, uint32_t sharedTexels,
                            std::span<const HGrMaterial> materials) {
    ASSERT(materials.size() == size_t{tiles.x} * tiles.y);
    const float texel = area.Width() / float(texels * tiles.x), side = float(texels - sharedTexels) * texel;
    const float inset = 0.5f / float(texels);
    TArray<GrSubmodelDesc> submodels;
    for (uint32_t tile = 0; tile < materials.size(); ++tile) {
        const float x = area.x0 + float(tile % tiles.x) * side, y = area.y0 + float(tile / tiles.x) * side;
        submodels.Add({BuildQuadGeoset({x, y, x + side, y + side}, {inset, inset, 1 - inset, 1 - inset}),
                       materials[tile]});
    }
    const HGrModel model = GrModelCreate(submodels);
    GrModelPlace(model, {});
    return model;
}
