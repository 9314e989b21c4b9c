// Between the formats in which callers hold pixels and the renderer's own.
#pragma once

#include "Platform/Direct3d/D3dTypes.h"
#include "Platform/Direct3d/Soft/SoftImage.h"

bool D3dFormatServes(ED3dFormat format, ED3dUsage usage);
ESoftTexel D3dFormatGetTexel(ED3dFormat format);
uint32_t D3dFormatGetPitch(ED3dFormat format, uint32_t width);
size_t D3dFormatGetBytes(ED3dFormat format, Coord2u size);

// At least the rectangle, of a picture that is as large as the plane. Its edges aren't repeated yet.
void D3dFormatDecode(ED3dFormat format, const std::byte* picture, const TRect<uint32_t>& rect,
                     const SoftPlane& plane);
// For the formats of render targets.
void D3dFormatEncode(ED3dFormat format, const SoftPlane& plane, std::byte* picture);
