// Converts pixels between the callers' formats and the renderer's own.
#pragma once

#include "Platform/Direct3d/D3dTypes.h"
#include "Platform/Direct3d/Soft/SoftImage.h"

bool D3dFormatServes(ED3dFormat format, ED3dUsage usage);
ESoftTexel D3dFormatGetTexel(ED3dFormat format);
uint32_t D3dFormatGetPitch(ED3dFormat format, uint32_t width);
size_t D3dFormatGetBytes(ED3dFormat format, Coord2u size);

// Decodes at least the rectangle, from a picture with the plane's size. The caller must then repeat the
// plane's edges.
void D3dFormatDecode(ED3dFormat format, const std::byte* picture, const TRect<uint32_t>& rect,
                     const SoftPlane& plane);
// Only for the formats of render targets.
void D3dFormatEncode(ED3dFormat format, const SoftPlane& plane, std::byte* picture);
