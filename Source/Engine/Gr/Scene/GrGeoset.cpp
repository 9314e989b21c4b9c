#include "Engine/Gr/Scene/GrGeoset.h"

#include <algorithm>
#include <cstring>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Base/Rtl/Result.h"
#include "Engine/Gr/Scene/IGrGeoset.h"

namespace {

constexpr size_t VERTICES_MAX = 0x10000;  // that an index can name
constexpr uint32_t GROUPS_MAX = 256;

uint32_t GetGroup(const std::byte* vertex, uint32_t fvf) {
    uint32_t group;
    std::memcpy(&group, vertex + GrFvfGetOffset(fvf, GR_FVF_GROUP), sizeof(group));
    return group;
}

Result<void> CheckIndices(std::span<const uint16_t> indices, uint32_t vertexCount) {
    for (const uint16_t index : indices)
        if (index >= vertexCount) return Fail("index %u of a geoset with %u vertices", index, vertexCount);
    return {};
}

size_t CountGroups(const GrGeosetDesc& desc) {
    const auto& counts =
        desc.groupTransformCounts.IsEmpty() ? desc.transformIndices : desc.groupTransformCounts;
    return std::max<size_t>(counts.Count(), 1);
}

Result<void> Check(const GrGeosetDesc& desc) {
    const size_t size = GrVertexSize(desc.fvf), count = desc.vertices.size() / size;
    if (desc.vertices.size() % size) return Fail("a geoset's last vertex is cut short");
    if (count > VERTICES_MAX) return Fail("a geoset with %u vertices", count);
    const size_t groups = CountGroups(desc);
    if (groups > GROUPS_MAX) return Fail("a geoset with %u groups", groups);
    TRY(IGrGeometryCheckGroups(desc.groupTransformCounts, desc.transformIndices));
    if (desc.fvf & GR_FVF_GROUP) {
        uint32_t previous = 0;
        for (size_t i = 0; i < count; ++i) {
            const uint32_t group = GetGroup(&desc.vertices[i * size], desc.fvf);
            if (group < previous || group >= groups)
                return Fail("vertex %u of a geoset is in group %u", i, group);
            previous = group;
        }
    }
    return CheckIndices(desc.indices, static_cast<uint32_t>(count));
}

HGrGeoset Create(GrGeosetDesc desc) {
    ASSERT(PropIsInteractive());
    ASSERT(desc.fvf & GR_FVF_POSITION);
    ASSERT(CountGroups(desc) == 1 || desc.fvf & GR_FVF_GROUP);
    if (const auto checked = Check(desc); !checked) {
        LogPrintf(LOG_ERROR, "%s", checked.Error());
        return nullptr;
    }
    return HandleCreate<CGrGeoset>(std::move(desc));
}

}  // namespace

CGrGeoset::CGrGeoset(GrGeosetDesc desc)
    : CGrGeometry(DDI_ID_GEOSET, desc.groupTransformCounts, desc.transformIndices),
      m_vertices(std::move(desc.vertices)) {
    const uint32_t size = GrVertexSize(desc.fvf);
    const auto count = static_cast<uint32_t>(m_vertices.size() / size);
    m_groupVertexCounts.SetCount(GetGroupCount());
    if (desc.fvf & GR_FVF_GROUP)
        for (uint32_t i = 0; i < count; ++i) ++m_groupVertexCounts[GetGroup(&m_vertices[i * size], desc.fvf)];
    else
        m_groupVertexCounts[0] = count;
    m_data = {GetId(), desc.fvf, count, count, m_vertices, {}};
    m_indices = std::move(desc.indices);
    m_data.indices = m_indices;
    m_usedGroupCount = GetGroupCount();
}

void CGrGeoset::SetIndices(TArray<uint16_t> indices, uint32_t usedVertexCount) {
    m_indices = std::move(indices);
    m_data.indices = m_indices;
    m_data.usedVertexCount = usedVertexCount;
    uint32_t start = 0;
    for (m_usedGroupCount = 0; m_usedGroupCount < GetGroupCount() && usedVertexCount >= start;
         ++m_usedGroupCount)
        start += m_groupVertexCounts[m_usedGroupCount];
    DdiIdRelease(DDI_ID_GEOSET, GetId());
}

GrGeosetDesc CGrGeoset::CopyDesc() const {
    return {m_data.fvf, m_vertices, m_indices, TArray<uint32_t>(GetGroupTransformCounts()),
            TArray<uint32_t>(GetTransformIndices())};
}

void CGrGeoset::GetGroupBounds(std::span<GrBound> bounds) const {
    const uint32_t size = GrVertexSize(m_data.fvf);
    const std::byte* at = m_vertices.data();
    for (size_t group = 0; group < std::min(bounds.size(), m_usedGroupCount); ++group) {
        bounds[group] = GrBoundCompute(at, m_groupVertexCounts[group], size);
        at += size_t(m_groupVertexCounts[group]) * size;
    }
    std::fill(bounds.begin() + static_cast<ptrdiff_t>(std::min(bounds.size(), m_usedGroupCount)),
              bounds.end(), GrBound{});
}

HGrGeoset GrGeosetCreate(GrGeosetDesc desc) { return Create(std::move(desc)); }

HGrGeoset GrGeosetCreate(uint32_t fvf, std::span<const std::byte> vertices,
                         std::span<const uint16_t> indices) {
    return Create({fvf, vertices, TArray<uint16_t>(indices), {}, {}});
}

HGrGeoset GrGeosetCreateCopy(const HGrGeoset& source, TArray<uint16_t> indices) {
    ASSERT(source);
    const CGrGeoset* object = HandleGetObject(source);
    GrGeosetDesc desc = object->CopyDesc();
    desc.indices = std::move(indices);
    return Create(std::move(desc));
}

void GrGeosetSetIndices(const HGrGeoset& geoset, TArray<uint16_t> indices, uint32_t usedVertexCount) {
    ASSERT(geoset);
    CGrGeoset* object = HandleGetObject(geoset);
    ASSERT(usedVertexCount <= object->GetData().vertexCount);
    ASSERT(CheckIndices(indices, usedVertexCount));
    object->SetIndices(std::move(indices), usedVertexCount);
}
