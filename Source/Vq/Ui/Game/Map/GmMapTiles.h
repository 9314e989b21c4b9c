// Flat geometry for pictures of the world. On the interactive thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

// Of all materials that lie on the map: a pixel shows what is in its middle, not at its corner.
constexpr uint32_t MAP_MATERIAL_FLAGS = GR_MATERIAL_INTERFACE & ~uint32_t{GR_MATERIAL_PIXEL_EXACT};

// One picture over an area of the map; `uv` is the part of it.
HGrModel GmMapBuildQuad(const RectF& area, const HGrMaterial& material, const RectF& uv = {0, 0, 1, 1});
// Square pictures side by side, a submodel for each, row by row from the north-west. Without shared texels a
// row fills the area's width. With them, neighbours meet in the middle of those that both have at their edge.
HGrModel GmMapBuildTileGrid(const RectF& area, Coord2u tiles, uint32_t texels, uint32_t sharedTexels,
                            std::span<const HGrMaterial> materials);
