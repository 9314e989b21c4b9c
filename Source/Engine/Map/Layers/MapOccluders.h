// Large flat quadrilaterals inside walls and cliffs: what lies wholly behind one isn't drawn. Plain values;
// any thread.
//
//     OccludersCollect(occluders, eye, corners);
//     GrCameraSetOccluders(corners);
#pragma once

#include <array>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Result.h"

using Occluder = std::array<Coord3f, 4>;  // convex, in either direction

Result<TArray<Occluder>> OccludersLoad(std::span<const std::byte> chunk);
ByteArray OccludersWrite(std::span<const Occluder> occluders);
// Checks the editor's form of the chunk, which hasn't changed, and copies it.
Result<ByteArray> OccludersConvert(std::span<const std::byte> raw);

// Appends the corners of those that are near enough to count.
void OccludersCollect(std::span<const Occluder> occluders, const Coord3f& eye, TArray<Coord3f>& corners);
