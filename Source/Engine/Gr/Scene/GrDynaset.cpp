#include <cstring>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Scene/IGrGeometry.h"

class CGrDynaset final : public CGrDynamic {
public:
    CGrDynaset(uint32_t fvf, uint32_t transformIndex)
        : CGrDynamic(std::span(&transformIndex, 1)), m_vertexFvf(fvf) {}

    std::span<std::byte> LockVertices(size_t count) {
        ASSERT(!m_verticesLocked);
        m_verticesLocked = true;
        const size_t bytes = count * GrVertexSize(m_vertexFvf);
        if (m_vertices.Count() < bytes) m_vertices.SetCount(bytes);
        m_vertexCount = count;
        return std::span(m_vertices).first(bytes);
    }
    void UnlockVertices(const Coord3f& low, const Coord3f& high) {
        ASSERT(m_verticesLocked);
        m_verticesLocked = false;
        SetBoundBox(low, high);
    }
    std::span<uint16_t> LockIndices(size_t count) {
        ASSERT(!m_indicesLocked);
        m_indicesLocked = true;
        m_index.SetCount(count);
        return m_index;
    }
    void UnlockIndices() {
        ASSERT(m_indicesLocked);
        m_indicesLocked = false;
    }

    uint32_t GetFvf() const override { return m_vertexFvf; }
    uint32_t GetVertexCount() const override { return static_cast<uint32_t>(m_vertexCount); }
    uint32_t GetIndexCount() const override { return static_cast<uint32_t>(m_index.Count()); }
    bool Output(const DdiDynamicOutput& output) override {
        const size_t bytes = m_vertexCount * GrVertexSize(m_vertexFvf);
        ASSERT(output.vertices.size() == bytes);
        ASSERT(output.indices.size() == m_index.Count());
        if (bytes) std::memcpy(output.vertices.data(), m_vertices.data(), bytes);
        std::copy(m_index.begin(), m_index.end(), output.indices.begin());
        return false;
    }

private:
    const uint32_t m_vertexFvf;
    size_t m_vertexCount = 0;
    ByteArray m_vertices;  // as many as there ever were
    TArray<uint16_t> m_index;
    bool m_verticesLocked = false;
    bool m_indicesLocked = false;
};

static CGrDynaset& GetDynaset(const HGrDynaset& dynaset) {
    ASSERT(dynaset);
    return *HandleGetObject(dynaset);
}

HGrDynaset GrDynasetCreate(uint32_t fvf, uint32_t transformIndex) {
    ASSERT(PropIsInteractive());
    ASSERT(fvf & GR_FVF_POSITION);
    return HandleCreate<CGrDynaset>(fvf, transformIndex);
}

std::span<std::byte> GrDynasetLockVertices(const HGrDynaset& dynaset, size_t count) {
    return GetDynaset(dynaset).LockVertices(count);
}

void GrDynasetUnlockVertices(const HGrDynaset& dynaset, const Coord3f& low, const Coord3f& high) {
    GetDynaset(dynaset).UnlockVertices(low, high);
}

std::span<uint16_t> GrDynasetLockIndices(const HGrDynaset& dynaset, size_t count) {
    return GetDynaset(dynaset).LockIndices(count);
}

void GrDynasetUnlockIndices(const HGrDynaset& dynaset) { GetDynaset(dynaset).UnlockIndices(); }

void GrDynasetSetIndices(const HGrDynaset& dynaset, std::span<const uint16_t> indices) {
    const std::span<uint16_t> locked = GrDynasetLockIndices(dynaset, indices.size());
    std::copy(indices.begin(), indices.end(), locked.begin());
    GrDynasetUnlockIndices(dynaset);
}
