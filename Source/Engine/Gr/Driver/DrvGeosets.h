// Turns what a draw names into vertices and indices in the interface's buffers. A geoset is converted into
// the format that the shader needs once, and stays until it goes or its buffer is wanted for something else.
// Dynamic geometry, sorted triangles and vertices with more bones than vertex programs take are made for each
// draw.
#pragma once

#include "Engine/Gr/Driver/DrvBufferPool.h"
#include "Engine/Gr/Driver/DrvDevice.h"
#include "Engine/Gr/Driver/DrvTriangleSort.h"

class CDrvGeosets final : public IDrvGeometry {
public:
    CDrvGeosets(const DrvDevice& device, IDrvBuffers& buffers) : m_device(device), m_pool(buffers) {}

    DrvGeometry Prepare(const DdiDraw& draw) override;
    void Draw(const DrvGeometry& geometry, uint32_t instanceCount) override {
        m_pool.Draw(geometry, instanceCount);
    }

    void Destroy(uint32_t geosetId);
    void EndFrame() { m_pool.EndFrame(); }

private:
    // A geoset in one of the formats that it is drawn in. Its indices stand behind its vertices.
    struct Cached {
        DrvGeometry geometry;
        DrvPiece piece;
        std::unique_ptr<Cached> next;
    };

    const Cached* GetCached(const DdiGeoset& geoset, uint32_t fvf);
    bool Upload(Cached& cached, const DdiGeoset& geoset, uint32_t fvf);
    DrvGeometry MakeSorted(const DdiDraw& draw, const Cached& cached);
    DrvGeometry MakeSkinned(const DdiDraw& draw, uint32_t fvf);
    DrvGeometry MakeDynamic(const DdiDraw& draw);

    const DrvDevice& m_device;
    CDrvBufferPool m_pool;
    TArray<std::unique_ptr<Cached>> m_geosets;  // by id
    CDrvTriangleSort m_sort;
    ByteArray m_scratch;
};
