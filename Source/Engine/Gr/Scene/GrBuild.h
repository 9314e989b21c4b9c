// Simple geometry and solid colours, for what needs no data file. Colours are ARGB 8888.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Gr/Texture/GrTextureSheet.h"

HGrTexture GrBuildColorTexture(uint32_t color, uint32_t textureFlags = 0);
HGrTexture GrBuildColorCubeTexture(uint32_t color, uint32_t textureFlags = 0);
// With GR_MATERIAL_INTERFACE it fades as its frame does.
HGrMaterial GrBuildColorMaterial(uint32_t color, uint32_t materialFlags = 0);

// Texture coordinates over the whole shape: the texture once, or −1 to 1 from its centre.
enum EGrBuildUv : uint8_t { GR_BUILD_UV_CENTERED, GR_BUILD_UV_TEXTURE };

HGrGeoset GrBuildBox(const Coord3f& low, const Coord3f& high);
HGrGeoset GrBuildQuad(const RectF& rect, float z, EGrBuildUv uv);
HGrModel GrBuildQuadModel(const RectF& rect, float z, EGrBuildUv uv, const HGrMaterial& material);
// Sides are at least 3.
HGrModel GrBuildDiscModel(const Coord3f& center, float radius, uint32_t sides, EGrBuildUv uv,
                          const HGrMaterial& material);
// An image flat on the screen, in the model's colour and alpha. `rect` is in pixels (see GrTransformPixels);
// where it has the image's size, each pixel is a texel.
HGrModel GrBuildImageModel(const RectF& rect, float z, const GrSheetPlace& image);
// A closed upright cylinder between two heights.
HGrGeoset GrBuildRingGeoset(Coord2f center, float radius, float bottom, float top, uint32_t sides);
HGrModel GrBuildRingModel(Coord2f center, float radius, float bottom, float top, uint32_t sides,
                          const HGrMaterial& material);
