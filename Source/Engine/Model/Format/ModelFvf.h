// The exporter's vertex formats, which model files hold, and how vertices are put together from them.
//
//     const uint32_t fvf = ModelFvfToGrFvf(ModelFvfMake(components, false));
//     const ByteArray vertices = ModelFvfWriteVertices(fvf, components);
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Geom/GrFvf.h"

// Position, group, normal and diffuse colour have the bits of EGrFvf.
enum EModelFvf : uint32_t {
    MDLEXP_FVF_SHARED_MASK = 0xF,
    MDLEXP_FVF_TEXCOORDS_MASK = 0xFF0,
    MDLEXP_FVF_TANGENT = 0x1000,
    MDLEXP_FVF_BITANGENT = 0x2000,
};

constexpr uint32_t ModelFvfToGrFvf(uint32_t format) {
    return (format & MDLEXP_FVF_SHARED_MASK) | (format & MDLEXP_FVF_TEXCOORDS_MASK) << 4 |
           (format & (MDLEXP_FVF_TANGENT | MDLEXP_FVF_BITANGENT)) >> 8;
}

// Each array is empty, or has a value for every position.
struct ModelVertexComponents {
    TArray<Coord3f> positions, normals, tangents, bitangents;
    TArray<Coord2f> texCoords;    // at most eight sets, one whole set after the other
    TArray<uint16_t> groupSizes;  // how many vertices are in each group; the rest are in the last
};
// The exporter's format for these. A single group needs no component, unless it is forced.
uint32_t ModelFvfMake(const ModelVertexComponents& components, bool forceGroup);
ByteArray ModelFvfWriteVertices(uint32_t grFvf, const ModelVertexComponents& components);

// Whether all texture coordinates of two vertices agree within 1/256. The format has some.
bool ModelFvfTexcoordsEqual(uint32_t grFvf, const std::byte* a, const std::byte* b);
