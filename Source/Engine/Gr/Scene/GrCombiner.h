// A model's transforms, and its bone matrices for skinning. Callers set world transforms by number; each
// skinning group of the geometry is moved by one to four of them at once, blended evenly. From that come one
// matrix and one sphere for each group, and a bound for each submodel.
#pragma once

#include "Engine/Gr/Scene/IGrGeometry.h"

class CGrCombiner {
public:
    // One piece of geometry for each submodel. Transforms that were set already stay.
    void Build(TArray<const CGrGeometry*> geometry);

    void SetWorldTransform(uint32_t index, const GrMatrix& transform, uint32_t modelTag);
    const GrMatrix& GetWorldTransform(uint32_t index) const { return m_world[index]; }

    // To be called before looking at what follows.
    void Update() {
        if (m_isStale || m_hasDynamic) Compute();
    }
    std::span<const GrMatrix> GetMatrices(uint32_t submodel) const {
        return std::span(m_combined).subspan(m_firstGroups[submodel], GetGroupCount(submodel));
    }
    std::span<const GrMatrix> GetAllMatrices() const { return m_combined; }
    std::span<const GrSphere> GetSpheres() const { return m_spheres; }
    const GrBound& GetBound(uint32_t submodel) const { return m_bounds[submodel]; }
    std::span<const GrBound> GetBounds() const { return m_bounds; }
    uint32_t GetFirstGroup(uint32_t submodel) const { return m_firstGroups[submodel]; }
    uint32_t GetGroupCount(uint32_t submodel) const {
        return m_firstGroups[submodel + 1] - m_firstGroups[submodel];
    }
    size_t GetTransformCount() const { return m_world.Count(); }
    // Asks for the memory that drawing will read.
    void Fetch() const {
        __builtin_prefetch(m_combined.data());
        __builtin_prefetch(m_bounds.data());
        __builtin_prefetch(m_firstGroups.data());
    }

private:
    void Compute();
    void Combine();

    TArray<const CGrGeometry*> m_geometry;  // kept alive by the model
    TArray<GrMatrix> m_world;
    TArray<uint32_t> m_inputCounts;  // for each group …
    TArray<uint32_t> m_inputs;       // … and which world transforms
    TArray<GrBound> m_groupBounds;   // in the geometry's own space
    TArray<GrSphere> m_spheres;      // in the world
    // Together, since drawing reads no more than these.
    TArray<GrMatrix> m_combined;     // for each group
    TArray<uint32_t> m_firstGroups;  // of each submodel, and the end of the last
    TArray<GrBound> m_bounds;        // in the world, for each submodel
    bool m_hasDynamic = false;       // whose bounds change by themselves
    bool m_isStale = true;
};
