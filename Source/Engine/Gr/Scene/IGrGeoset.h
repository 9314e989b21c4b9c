// Geosets as the scene's own modules see them.
#pragma once

#include "Engine/Gr/Scene/IGrGeometry.h"

class CGrGeoset final : public CGrGeometry {
public:
    // The description was checked.
    explicit CGrGeoset(GrGeosetDesc desc);

    void SetIndices(TArray<uint16_t> indices, uint32_t usedVertexCount);

    const DdiGeoset& GetData() const { return m_data; }
    // Vertices stand in the order of their groups. Only the leading groups may be in use.
    std::span<const uint32_t> GetGroupVertexCounts() const { return m_groupVertexCounts; }
    size_t GetUsedGroupCount() const { return m_usedGroupCount; }
    GrGeosetDesc CopyDesc() const;

    void GetGroupBounds(std::span<GrBound> bounds) const override;
    uint32_t GetDrawnVertexCount() const override { return m_data.usedVertexCount; }
    uint32_t GetDrawnTriangleCount() const override { return static_cast<uint32_t>(m_indices.Count() / 3); }

private:
    SharedBytes m_vertices;
    TArray<uint16_t> m_indices;
    TArray<uint32_t> m_groupVertexCounts;
    size_t m_usedGroupCount;
    DdiGeoset m_data;
};

// As GrGeosetIntersectRay, with a place for each skinning group instead of the world transform.
bool IGrGeosetIntersectRay(const CGrGeoset& geoset, std::span<const GrMatrix> groupMatrices,
                           const Coord3f& origin, const Coord3f& direction, float slope, float& distance);
