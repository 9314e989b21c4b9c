// Writes cloth vertices in their format: position, normal and one to four sets of texture coordinates.
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"

constexpr uint32_t CLOTH_TEXCOORDS_MAX = 4;

// The arrays hold `count` positions and normals, and for each vertex all its texture coordinates. `out` has
// room for them.
using ClothVertexWriter = void (*)(std::byte* out, const Coord3f* positions, const Coord3f* normals,
                                   const Coord2f* texCoords, size_t count);

// The one for a number of texture-coordinate sets; at the cloth's back the normals point the other way. Null
// when a vertex can't have so many.
ClothVertexWriter ClothVertexGetWriter(uint32_t texCoordCount, bool isBack);
