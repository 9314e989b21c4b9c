// Turns what a draw names into vertices and indices in the interface's buffers. A geoset is converted into
// the format that the shader needs once, and stays until it goes or its buffer is wanted for something else.
// Dynamic geometry, sorted triangles, edges, and vertices with more bones than vertex programs take are made
// for each draw.
#pragma once

#include "Engine/Gr/Driver/DrvBufferPool.h"
#include "Engine/Gr/Driver/DrvDevice.h"
#include "Engine/Gr/Driver/DrvTriangleSort.h"

class CDrvGeosets final : public IDrvGeometry {
public:
    CDrvGeosets(const DrvDevice& device, IDrvBuffers& buffers)
        : m_device(device), m_pool(buffers, device.limits.mixesBuffers) {}

    DrvGeometry Prepare(const DdiDraw& draw) override;
    void ShowEdges(bool showsEdges) override { m_showsEdges = showsEdges; }
    void Draw(const DrvGeometry& geometry, uint32_t instanceCount) override {
        if (m_showsEdges && geometry.hasEdges) return m_pool.Draw(GetEdges(geometry), instanceCount);
        m_pool.Draw(geometry, instanceCount);
    }

    void Destroy(uint32_t geosetId);
    void ReleaseBuffers() { m_pool.DestroyAll(); }
    void EndFrame() { m_pool.EndFrame(); }

private:
    // A geoset in one of the formats that it is drawn in. Where the interface mixes them, its indices stand
    // behind its vertices.
    struct Cached {
        DrvGeometry geometry;
        DrvPiece piece;
        DrvPiece indexPiece;  // where it doesn't
        std::unique_ptr<Cached> next;
    };

    const Cached* GetCached(const DdiGeoset& geoset, uint32_t fvf);
    bool IsUploaded(const Cached& cached) const;
    bool Upload(Cached& cached, const DdiGeoset& geoset, uint32_t fvf);
    DrvGeometry MakeOrdered(const DdiDraw& draw, const Cached& cached);
    DrvGeometry MakeSkinned(const DdiDraw& draw, uint32_t fvf);
    DrvGeometry MakeDynamic(const DdiDraw& draw);
    DrvFramePiece AllocateIndices(const DdiDraw& draw, size_t count);
    std::span<const uint16_t> GetOrder(const DdiDraw& draw);
    void CopyIndices(std::byte* dest, std::span<const uint16_t> indices, uint32_t firstVertex) const;
    static DrvGeometry GetEdges(const DrvGeometry& geometry);

    const DrvDevice& m_device;
    CDrvBufferPool m_pool;
    TArray<std::unique_ptr<Cached>> m_geosets;  // by id
    CDrvTriangleSort m_sort;
    ByteArray m_scratch;
    bool m_showsEdges = false;
};
