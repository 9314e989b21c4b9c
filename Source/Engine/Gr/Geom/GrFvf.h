// Vertex formats: a word that says what each vertex of an array holds, and the conversions between them. The
// components stand in a vertex in the order of their bits, without padding.
#pragma once

#include <bit>
#include <cstddef>
#include <cstdint>
#include <span>

#include "Engine/Gr/Geom/GrMatrix.h"

enum EGrFvf : uint32_t {
    GR_FVF_POSITION = 0x1,    // three floats
    GR_FVF_GROUP = 0x2,       // u32: the skinning group, which names the matrix that moves the vertex
    GR_FVF_NORMAL = 0x4,      // three floats
    GR_FVF_DIFFUSE = 0x8,     // ARGB 8888
    GR_FVF_TANGENT = 0x10,    // three floats
    GR_FVF_BITANGENT = 0x20,  // three floats
    GR_FVF_TANGENT_FRAME =
        0x40,  // normal, tangent and bitangent as one packed word each; see GrFvfPackVector
    GR_FVF_TEXCOORDS_MASK = 0xFF00,
};

constexpr uint32_t GR_FVF_TEXCOORDS_MAX = 8;
// Texture-coordinate sets, two floats each; set 0 comes first, and there are no gaps.
constexpr uint32_t GR_FVF_TEXCOORDS(uint32_t count) { return ((1u << count) - 1) << 8; }
constexpr uint32_t GR_FVF_TEXCOORD_COUNT(uint32_t fvf) {
    return static_cast<uint32_t>(std::bit_width((fvf & GR_FVF_TEXCOORDS_MASK) >> 8));
}

// Bytes of one vertex.
constexpr uint32_t GrVertexSize(uint32_t fvf) {
    constexpr uint32_t wide =
        GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TANGENT | GR_FVF_BITANGENT | GR_FVF_TANGENT_FRAME;
    constexpr uint32_t words = GR_FVF_GROUP | GR_FVF_DIFFUSE;
    return static_cast<uint32_t>(12 * std::popcount(fvf & wide) + 4 * std::popcount(fvf & words) +
                                 8 * std::popcount(fvf & GR_FVF_TEXCOORDS_MASK));
}
// Where a component starts in a vertex that has it.
constexpr uint32_t GrFvfGetOffset(uint32_t fvf, uint32_t component) {
    return GrVertexSize(fvf & (component - 1));
}

// A unit vector in bytes, x in bits 16 to 23, y in 8 to 15, z in 0 to 7: −1 is 0, 0 is 128 and 1 is 255.
uint32_t GrFvfPackVector(const Coord3f& v);

// Converts `count` vertices. Components that the source lacks become 0, except that a tangent frame is packed
// from the three vectors. With matrices, positions, normals, tangents and bitangents go through that of the
// vertex's group (without groups: the first), and the destination has no group. A source with groups and a
// destination without needs them.
void GrFvfConvert(std::byte* dest, uint32_t destFvf, const std::byte* source, uint32_t sourceFvf,
                  size_t count, std::span<const GrMatrix> matrices = {});

// One value for each vertex: its group's row (without groups: the first) · (position, 1).
void GrFvfGetDepths(std::span<float> depths, const std::byte* vertices, uint32_t fvf,
                    std::span<const Coord4f> rows);

// Applies a texture matrix to one set of texture coordinates, in place.
void GrFvfTransformTexCoords(std::byte* vertices, uint32_t fvf, size_t count, uint32_t texCoord,
                             const GrMatrix& matrix);
