// The second half of drawing: fills one tile with the triangles that touch it, in their order. A tile's
// pixels stay in the cache meanwhile, and no other thread touches them.
#pragma once

#include "Platform/Direct3d/Soft/SoftDraw.h"

RectI SoftGetTileRect(const SoftPass& pass, uint32_t tile);
void SoftDrawTile(const SoftPass& pass, std::span<const SoftParcel> parcels, uint32_t tile,
                  CSoftRegisters& registers);
