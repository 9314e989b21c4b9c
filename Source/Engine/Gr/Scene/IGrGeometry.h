// The base classes of everything that a submodel can draw.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Ddi/DdiDraw.h"
#include "Engine/Gr/Scene/GrGeoset.h"

// What the geometry of a model's data says about its groups must pass this before it is made.
Result<void> IGrGeometryCheckGroups(std::span<const uint32_t> groupTransformCounts,
                                    std::span<const uint32_t> transformIndices);

// Geometry is divided into skinning groups, and each is moved by one to four of the model's transforms at
// once.
class CGrGeometry : public CGrIdObject {
public:
    size_t GetGroupCount() const { return m_groupTransformCounts.Count(); }
    std::span<const uint32_t> GetGroupTransformCounts() const { return m_groupTransformCounts; }
    // In one list for all groups.
    std::span<const uint32_t> GetTransformIndices() const { return m_transformIndices; }
    uint32_t GetTransformCount() const { return m_transformCount; }  // the largest index + 1

    // In the geometry's own space, one for each group.
    virtual void GetGroupBounds(std::span<GrBound> bounds) const = 0;
    // What the model counts: vertices and triangles that are drawn.
    virtual uint32_t GetDrawnVertexCount() const = 0;
    virtual uint32_t GetDrawnTriangleCount() const = 0;

protected:
    // Without counts there is one group, or as many as there are indices, with one transform each.
    CGrGeometry(EDdiId type, std::span<const uint32_t> groupTransformCounts,
                std::span<const uint32_t> transformIndices);

private:
    TArray<uint32_t> m_groupTransformCounts;
    TArray<uint32_t> m_transformIndices;
    uint32_t m_transformCount = 0;
};

// Dynasets, cloth, clouds, lightning and streaks: they write their vertices whenever they are drawn.
class CGrDynamic : public CGrGeometry, public IDdiDynamic {
public:
    void GetGroupBounds(std::span<GrBound> bounds) const override;
    uint32_t GetDrawnVertexCount() const override { return GetVertexCount(); }
    uint32_t GetDrawnTriangleCount() const override {
        const uint32_t indexCount = GetIndexCount();
        return (indexCount ? indexCount : GetVertexCount()) / 3;
    }

protected:
    explicit CGrDynamic(std::span<const uint32_t> transformIndices,
                        std::span<const uint32_t> groupTransformCounts = {})
        : CGrGeometry(DDI_ID_DYNAMIC, groupTransformCounts, transformIndices) {}

    // To be called whenever the vertices move. A box beyond ±1,000,000 makes the bound empty.
    void SetBoundBox(const Coord3f& low, const Coord3f& high);

private:
    GrBound m_bound{};
};
