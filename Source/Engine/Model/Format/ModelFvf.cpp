#include "Engine/Model/Format/ModelFvf.h"

#include <cmath>

namespace {

template <class T>
void WriteComponent(ByteArray& vertices, uint32_t fvf, uint32_t component, std::span<const T> values) {
    if (!(fvf & component)) return;
    const size_t size = GrVertexSize(fvf);
    ASSERT(values.size() * size == vertices.Count());
    std::byte* place = vertices.data() + GrFvfGetOffset(fvf, component);
    for (size_t i = 0; i < values.size(); ++i) std::memcpy(place + i * size, &values[i], sizeof(T));
}

TArray<uint32_t> GroupOfEachVertex(std::span<const uint16_t> sizes, size_t vertexCount) {
    TArray<uint32_t> groups;
    for (uint32_t group = 0; group < sizes.size(); ++group)
        for (size_t i = 0; i < sizes[group] && groups.Count() < vertexCount; ++i) groups.Add(group);
    while (groups.Count() < vertexCount)
        groups.Add(sizes.empty() ? 0 : static_cast<uint32_t>(sizes.size() - 1));
    return groups;
}

}  // namespace

uint32_t ModelFvfMake(const ModelVertexComponents& components, bool forceGroup) {
    const size_t setCount = components.texCoords.Count() / components.positions.Count();
    ASSERT(setCount <= GR_FVF_TEXCOORDS_MAX);
    uint32_t format = GR_FVF_POSITION | GR_FVF_TEXCOORDS(static_cast<uint32_t>(setCount)) >> 4;
    if (forceGroup || components.groupSizes.Count() > 1) format |= GR_FVF_GROUP;
    if (!components.normals.IsEmpty()) format |= GR_FVF_NORMAL;
    if (!components.tangents.IsEmpty()) format |= MDLEXP_FVF_TANGENT;
    if (!components.bitangents.IsEmpty()) format |= MDLEXP_FVF_BITANGENT;
    return format;
}

ByteArray ModelFvfWriteVertices(uint32_t grFvf, const ModelVertexComponents& components) {
    const size_t count = components.positions.Count();
    ByteArray vertices;
    vertices.SetCount(count * GrVertexSize(grFvf));
    WriteComponent<Coord3f>(vertices, grFvf, GR_FVF_POSITION, components.positions);
    WriteComponent<uint32_t>(vertices, grFvf, GR_FVF_GROUP, GroupOfEachVertex(components.groupSizes, count));
    WriteComponent<Coord3f>(vertices, grFvf, GR_FVF_NORMAL, components.normals);
    WriteComponent<Coord3f>(vertices, grFvf, GR_FVF_TANGENT, components.tangents);
    WriteComponent<Coord3f>(vertices, grFvf, GR_FVF_BITANGENT, components.bitangents);
    ASSERT(GR_FVF_TEXCOORD_COUNT(grFvf) * count <= components.texCoords.Count());
    for (uint32_t set = 0; set < GR_FVF_TEXCOORD_COUNT(grFvf); ++set)
        WriteComponent(vertices, grFvf, GR_FVF_TEXCOORDS(1) << set,
                       std::span(components.texCoords).subspan(set * count, count));
    return vertices;
}

bool ModelFvfTexcoordsEqual(uint32_t grFvf, const std::byte* a, const std::byte* b) {
    ASSERT(grFvf & GR_FVF_TEXCOORDS_MASK);
    for (size_t at = GrFvfGetOffset(grFvf, GR_FVF_TEXCOORDS(1)); at < GrVertexSize(grFvf);
         at += sizeof(float)) {
        float first, second;
        std::memcpy(&first, a + at, sizeof(float));
        std::memcpy(&second, b + at, sizeof(float));
        if (std::abs(first - second) > 1.0f / 256) return false;
    }
    return true;
}
