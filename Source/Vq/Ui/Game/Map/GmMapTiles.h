// Flat geometry for pictures of the world. On the interactive thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

// For all materials that lie on the map. Without GR_MATERIAL_PIXEL_EXACT a pixel shows what is at its middle,
// not at its corner.
constexpr uint32_t MAP_MATERIAL_FLAGS = GR_MATERIAL_INTERFACE & ~uint32_t{GR_MATERIAL_PIXEL_EXACT};

// One picture over an area of the map. `uv` is the part of the picture.
HGrModel GmMapBuildQuad(const RectF& area, const HGrMaterial& material, const RectF& uv = {0, 0, 1, 1});
// A grid of square pictures, each a submodel, row by row from the north-west. Without shared texels a row
// fills the area's width. With them neighbours overlap: they meet in the middle of the texels that both have.
HGrModel GmMapBuildTileGrid(const RectF& area, Coord2u tiles, uint32_t texels, uint32_t sharedTexels,
                            std::span<const HGrMaterial> materials);
