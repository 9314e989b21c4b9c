#include "Engine/Gr/Driver/DrvGeosets.h"

#include <cstring>
#include <numeric>

#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Geom/GrFvf.h"

namespace {

constexpr uint32_t INDEX_SIZE = sizeof(uint16_t);
constexpr uint32_t FRAME_MASK = GR_FVF_NORMAL | GR_FVF_TANGENT | GR_FVF_BITANGENT;

// The format in which the shader can draw the geoset.
uint32_t GetWantedFvf(uint32_t fvf, uint32_t shaderFlags) {
    uint32_t wanted = fvf;
    if (shaderFlags & DDI_SHADER_LIT && !(fvf & GR_FVF_DIFFUSE)) wanted |= GR_FVF_NORMAL;
    if (shaderFlags & DDI_SHADER_NORMALS) wanted |= GR_FVF_NORMAL;
    if (shaderFlags & DDI_SHADER_TANGENT_FRAMES) wanted |= GR_FVF_TANGENT_FRAME;
    // The packed frame holds all three.
    return wanted & GR_FVF_TANGENT_FRAME ? wanted & ~FRAME_MASK : wanted;
}

// Vertices are ordered by their groups.
uint32_t GetLastGroup(const DdiGeoset& geoset) {
    if (!geoset.usedVertexCount) return 0;
    const size_t vertex = size_t{geoset.usedVertexCount - 1} * GrVertexSize(geoset.fvf);
    uint32_t group;
    std::memcpy(&group, &geoset.vertices[vertex + GrFvfGetOffset(geoset.fvf, GR_FVF_GROUP)], sizeof(group));
    return group;
}

bool HasEdges(const DdiDraw& draw) { return draw.shaderFlags & DDI_SHADER_WIREFRAME; }

// Behind the indices of the triangles.
void AddEdges(std::byte* bytes, DrvGeometry& geometry) {
    auto* triangles = reinterpret_cast<uint16_t*>(bytes);
    uint16_t* out = triangles + geometry.count;
    for (size_t i = 0; i + 3 <= geometry.count; i += 3)
        for (const size_t corner : {0, 1, 1, 2, 2, 0}) *out++ = triangles[i + corner];
    geometry.hasEdges = true;
}

}  // namespace

DrvGeometry CDrvGeosets::Prepare(const DdiDraw& draw) {
    if (!draw.geoset) return draw.dynamic->GetVertexCount() ? MakeDynamic(draw) : DrvGeometry();
    const DdiGeoset& geoset = *draw.geoset;
    const uint32_t fvf = GetWantedFvf(geoset.fvf, draw.shaderFlags);
    const DrvLimits& limits = m_device.limits;
    if (!geoset.usedVertexCount || geoset.indices.empty()) return {};
    DrvGeometry geometry;
    if (fvf & GR_FVF_GROUP && (!limits.skinsGeosets || GetLastGroup(geoset) >= limits.boneLimit)) {
        geometry = MakeSkinned(draw, fvf & ~GR_FVF_GROUP);
    } else if (const Cached* cached = GetCached(geoset, fvf)) {
        m_pool.Touch(*cached->piece.buffer);
        if (cached->indexPiece.buffer) m_pool.Touch(*cached->indexPiece.buffer);
        geometry = draw.materialFlags & GR_MATERIAL_SORT_MASK || HasEdges(draw) ? MakeOrdered(draw, *cached)
                                                                                : cached->geometry;
    }
    if (geometry.count)
        GrPerfCounterAdd(geometry.isInWorldSpace ? GR_COUNTER_VERTICES_SOFTWARE_TRANSFORM
                                                 : GR_COUNTER_VERTICES_HARDWARE_TRANSFORM,
                         geoset.usedVertexCount);
    return geometry;
}

const CDrvGeosets::Cached* CDrvGeosets::GetCached(const DdiGeoset& geoset, uint32_t fvf) {
    if (geoset.id >= m_geosets.Count()) m_geosets.SetCount(geoset.id + 1);
    std::unique_ptr<Cached>* cached = &m_geosets[geoset.id];
    while (*cached && (*cached)->geometry.fvf != fvf) cached = &(*cached)->next;
    if (!*cached) *cached = std::make_unique<Cached>();
    if (IsUploaded(**cached) || Upload(**cached, geoset, fvf)) return cached->get();
    return nullptr;
}

bool CDrvGeosets::IsUploaded(const Cached& cached) const {
    return cached.piece.buffer && (m_device.limits.mixesBuffers || cached.indexPiece.buffer);
}

bool CDrvGeosets::Upload(Cached& cached, const DdiGeoset& geoset, uint32_t fvf) {
    const uint32_t stride = GrVertexSize(fvf);
    const size_t vertexBytes = size_t{geoset.usedVertexCount} * stride;
    const size_t indexBytes = geoset.indices.size_bytes();
    const bool mixes = m_device.limits.mixesBuffers;
    DrvPiece &piece = cached.piece, &indexPiece = mixes ? piece : cached.indexPiece;
    cached.geometry.fvf = fvf;
    indexPiece.Release();
    if (!m_pool.Allocate(piece, DRV_BUFFER_VERTICES, vertexBytes + (mixes ? indexBytes : 0), stride))
        return false;

    m_scratch.SetCountRaw(vertexBytes + indexBytes);
    GrFvfConvert(m_scratch.data(), fvf, geoset.vertices.data(), geoset.fvf, geoset.usedVertexCount);
    CopyIndices(m_scratch.data() + vertexBytes, geoset.indices, piece.offset / stride);
    if (!m_pool.Write(piece, std::span(m_scratch).first(piece.size))) return false;
    if (!mixes && !(m_pool.Allocate(indexPiece, DRV_BUFFER_INDICES, indexBytes, INDEX_SIZE) &&
                    m_pool.Write(indexPiece, std::span(m_scratch).last(indexBytes)))) {
        piece.Release();
        return false;
    }
    cached.geometry = {
        .fvf = fvf,
        .binding = m_pool.GetBinding(fvf, *piece.buffer, *indexPiece.buffer),
        .first = static_cast<uint32_t>((indexPiece.offset + indexPiece.size - indexBytes) / INDEX_SIZE),
        .count = static_cast<uint32_t>(geoset.indices.size()),
        .firstVertex = piece.offset / stride,
        .lastVertex = piece.offset / stride + geoset.usedVertexCount - 1,
        .hasIndices = true};
    DdiIdSetResident(m_device.deviceId, DDI_ID_GEOSET, geoset.id);
    return true;
}

// All that lies in a buffer is drawn with one binding. So indices count from its start, unless draws can say
// where their vertices begin.
void CDrvGeosets::CopyIndices(std::byte* dest, std::span<const uint16_t> indices,
                              uint32_t firstVertex) const {
    const uint32_t base = m_device.limits.hasBaseVertex ? 0 : firstVertex;
    auto* out = reinterpret_cast<uint16_t*>(dest);
    for (size_t i = 0; i < indices.size(); ++i) out[i] = static_cast<uint16_t>(indices[i] + base);
}

std::span<const uint16_t> CDrvGeosets::GetOrder(const DdiDraw& draw) {
    return draw.materialFlags & GR_MATERIAL_SORT_MASK ? m_sort.Sort(draw) : draw.geoset->indices;
}

DrvFramePiece CDrvGeosets::AllocateIndices(const DdiDraw& draw, size_t count) {
    return m_pool.AllocateForFrame(DRV_BUFFER_INDICES, (HasEdges(draw) ? 3 * count : count) * INDEX_SIZE,
                                   INDEX_SIZE);
}

DrvGeometry CDrvGeosets::MakeOrdered(const DdiDraw& draw, const Cached& cached) {
    const std::span<const uint16_t> order = GetOrder(draw);
    const DrvFramePiece indices = AllocateIndices(draw, order.size());
    if (!indices.buffer) return {};
    DrvGeometry geometry = cached.geometry;
    CopyIndices(indices.bytes, order, geometry.firstVertex);
    geometry.binding = m_pool.GetBinding(geometry.fvf, *cached.piece.buffer, *indices.buffer);
    geometry.isForFrame = true;
    geometry.first = indices.offset / INDEX_SIZE;
    geometry.count = static_cast<uint32_t>(order.size());
    if (HasEdges(draw)) AddEdges(indices.bytes, geometry);
    return geometry;
}

DrvGeometry CDrvGeosets::MakeSkinned(const DdiDraw& draw, uint32_t fvf) {
    const DdiGeoset& geoset = *draw.geoset;
    const uint32_t stride = GrVertexSize(fvf);
    const std::span<const uint16_t> order = GetOrder(draw);
    const DrvFramePiece vertices =
        m_pool.AllocateForFrame(DRV_BUFFER_VERTICES, size_t{geoset.usedVertexCount} * stride, stride);
    const DrvFramePiece indices = AllocateIndices(draw, order.size());
    if (!vertices.buffer || !indices.buffer) return {};
    GrFvfConvert(vertices.bytes, fvf, geoset.vertices.data(), geoset.fvf, geoset.usedVertexCount,
                 draw.transforms);
    CopyIndices(indices.bytes, order, vertices.offset / stride);
    DrvGeometry geometry = {.fvf = fvf,
                            .binding = m_pool.GetBinding(fvf, *vertices.buffer, *indices.buffer),
                            .first = indices.offset / INDEX_SIZE,
                            .count = static_cast<uint32_t>(order.size()),
                            .firstVertex = vertices.offset / stride,
                            .lastVertex = vertices.offset / stride + geoset.usedVertexCount - 1,
                            .hasIndices = true,
                            .isForFrame = true,
                            .isInWorldSpace = true};
    if (HasEdges(draw)) AddEdges(indices.bytes, geometry);
    return geometry;
}

DrvGeometry CDrvGeosets::MakeDynamic(const DdiDraw& draw) {
    IDdiDynamic& dynamic = *draw.dynamic;
    const uint32_t fvf = dynamic.GetFvf(), stride = GrVertexSize(fvf);
    const uint32_t vertexCount = dynamic.GetVertexCount(), ownIndexCount = dynamic.GetIndexCount();
    // Edges need indices, even where the triangles have none.
    const uint32_t indexCount = ownIndexCount || !HasEdges(draw) ? ownIndexCount : vertexCount;
    const DrvFramePiece vertices =
        m_pool.AllocateForFrame(DRV_BUFFER_VERTICES, size_t{vertexCount} * stride, stride);
    const DrvFramePiece indices = AllocateIndices(draw, indexCount);
    if (!vertices.buffer || !indices.buffer) return {};

    const std::span indexSpan(reinterpret_cast<uint16_t*>(indices.bytes), indexCount);
    const bool isInWorldSpace = dynamic.Output({{vertices.bytes, size_t{vertexCount} * stride},
                                                indexSpan.first(ownIndexCount),
                                                draw.transforms,
                                                *draw.camera,
                                                draw.materialFlags});
    if (!ownIndexCount) std::iota(indexSpan.begin(), indexSpan.end(), uint16_t{0});
    const uint32_t firstVertex = vertices.offset / stride;
    if (firstVertex) CopyIndices(indices.bytes, indexSpan, firstVertex);
    DrvGeometry geometry = {.fvf = fvf,
                            .binding = m_pool.GetBinding(fvf, *vertices.buffer, *indices.buffer),
                            .first = indexCount ? indices.offset / INDEX_SIZE : firstVertex,
                            .count = indexCount ? indexCount : vertexCount,
                            .firstVertex = firstVertex,
                            .lastVertex = firstVertex + vertexCount - 1,
                            .hasIndices = indexCount != 0,
                            .isForFrame = true,
                            .isInWorldSpace = isInWorldSpace};
    if (HasEdges(draw)) AddEdges(indices.bytes, geometry);
    return geometry;
}

DrvGeometry CDrvGeosets::GetEdges(const DrvGeometry& geometry) {
    DrvGeometry edges = geometry;
    edges.first += geometry.count;
    edges.count = geometry.count / 3 * 6;
    edges.isLines = true;
    return edges;
}

void CDrvGeosets::Destroy(uint32_t geosetId) {
    if (geosetId < m_geosets.Count()) m_geosets[geosetId].reset();
}
