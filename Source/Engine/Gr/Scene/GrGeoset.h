// Geometry: what a submodel can draw. A geoset is static and is uploaded once; a dynaset's vertices are
// written anew whenever they change. Cloth, particle clouds, lightning and streaks are geometry too. All are
// triangle lists; what is clockwise to the viewer faces him. On the interactive thread.
//
//     struct Vertex { Coord3f position; Coord2f uv; };
//     const HGrGeoset quad = GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices);
#pragma once

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Handle.h"
#include "Base/Rtl/SharedBytes.h"
#include "Engine/Gr/Geom/GrBound.h"
#include "Engine/Gr/Geom/GrFvf.h"

class CGrGeometry;
using HGrGeometry = THandle<CGrGeometry>;
class CGrGeoset;
using HGrGeoset = THandle<CGrGeoset>;
class CGrDynaset;
using HGrDynaset = THandle<CGrDynaset>;
template <>
inline constexpr bool HANDLE_IS_A<CGrGeoset, CGrGeometry> = true;
template <>
inline constexpr bool HANDLE_IS_A<CGrDynaset, CGrGeometry> = true;

// Geosets

struct GrGeosetDesc {
    uint32_t fvf;  // EGrFvf; always with a position
    SharedBytes vertices;
    TArray<uint16_t> indices;
    // For a format with GR_FVF_GROUP: how many of the model's transforms move each group (1 to 4, blended
    // evenly), and which, for one group after the other. Without counts each group has one. The vertices
    // stand in the order of their groups.
    TArray<uint32_t> groupTransformCounts;
    TArray<uint32_t> transformIndices;
};
// Null, with the reason in the log, when an index or a group points nowhere.
HGrGeoset GrGeosetCreate(GrGeosetDesc desc);
HGrGeoset GrGeosetCreate(uint32_t fvf, std::span<const std::byte> vertices,
                         std::span<const uint16_t> indices);
// From an array of vertex records, which have the format's size.
template <class Vertices>
HGrGeoset GrGeosetCreate(uint32_t fvf, const Vertices& vertices, std::span<const uint16_t> indices) {
    const std::span records(vertices);
    ASSERT(sizeof(records[0]) == GrVertexSize(fvf));
    return GrGeosetCreate(fvf, std::span<const std::byte>(std::as_bytes(records)), indices);
}
// With other indices. Both share the vertices.
HGrGeoset GrGeosetCreateCopy(const HGrGeoset& source, TArray<uint16_t> indices);
// Also how many of the vertices they use, counted from the first.
void GrGeosetSetIndices(const HGrGeoset& geoset, TArray<uint16_t> indices, uint32_t usedVertexCount);

// Against the triangles that face the ray, with the geoset where the current world transform puts it. They
// return whether something is nearer than `distance`, which becomes the hit's. `direction` is a unit vector.
bool GrGeosetIntersectRay(const HGrGeoset& geoset, const Coord3f& origin, const Coord3f& direction,
                          float slope, float& distance);  // a cone, when the slope isn't 0
bool GrGeosetIntersectRayEx(const HGrGeoset& geoset, const Coord3f& origin, const Coord3f& direction,
                            float radius, float& distance);  // a cylinder, when the radius isn't 0
// Appends the corners of all triangles that the ray or cylinder touches, as the geoset holds them.
void GrGeosetSweep(const HGrGeoset& geoset, const Coord3f& origin, const Coord3f& direction, float radius,
                   TArray<Coord3f>& contacts);

// Dynasets. Lock, write, unlock; the lock keeps what the array held before. Each draw shows the contents of
// the moment in which the sub-frame is sent.

HGrDynaset GrDynasetCreate(uint32_t fvf, uint32_t transformIndex = 0);
std::span<std::byte> GrDynasetLockVertices(const HGrDynaset& dynaset, size_t count);
template <class Vertex>
std::span<Vertex> GrDynasetLockVertices(const HGrDynaset& dynaset, size_t count) {
    const std::span<std::byte> bytes = GrDynasetLockVertices(dynaset, count);
    ASSERT(bytes.size() == count * sizeof(Vertex));
    return {reinterpret_cast<Vertex*>(bytes.data()), count};
}
// With the box that holds the vertices.
void GrDynasetUnlockVertices(const HGrDynaset& dynaset, const Coord3f& low, const Coord3f& high);
std::span<uint16_t> GrDynasetLockIndices(const HGrDynaset& dynaset, size_t count);
void GrDynasetUnlockIndices(const HGrDynaset& dynaset);
void GrDynasetSetIndices(const HGrDynaset& dynaset, std::span<const uint16_t> indices);
