#include "Engine/Gr/Driver/DrvGeosets.h"

#include <gtest/gtest.h>

#include <cstring>
#include <map>

#include "Engine/Gr/Ddi/DdiQueue.h"
#include "Engine/Gr/Ddi/DdiRecorder.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Geom/GrFvf.h"
#include "Tests/Engine/Gr/Driver/ServicesStub.h"

namespace {

// Memory in place of an interface's buffers. What is drawn reads the vertices' x from it.
class Buffers final : public IDrvBuffers {
public:
    std::string drawn;
    std::map<uint32_t, ByteArray> buffers;
    uint32_t created = 0;

    uint32_t CreateBuffer(EDrvBufferKind, uint32_t size, bool) override {
        buffers[++created].SetCount(size);
        return created;
    }
    void DestroyBuffer(uint32_t buffer) override { buffers.erase(buffer); }
    bool WriteBuffer(uint32_t buffer, uint32_t offset, std::span<const std::byte> bytes, bool) override {
        std::ranges::copy(bytes, &buffers.at(buffer)[offset]);
        return true;
    }
    uint32_t CreateBinding(uint32_t, uint32_t vertexBuffer, uint32_t indexBuffer) override {
        m_bindings[++m_lastBinding] = {vertexBuffer, indexBuffer};
        return m_lastBinding;
    }
    void DestroyBinding(uint32_t binding) override { m_bindings.erase(binding); }
    void Draw(const DrvGeometry& geometry, uint32_t) override {
        const auto [vertexBuffer, indexBuffer] = m_bindings.at(geometry.binding);
        const uint32_t corners = geometry.isLines ? 2 : 3;
        drawn.clear();
        for (uint32_t i = geometry.first; i < geometry.first + geometry.count; ++i) {
            uint16_t vertex = static_cast<uint16_t>(i);
            if (geometry.hasIndices) std::memcpy(&vertex, &buffers.at(indexBuffer)[i * 2], 2);
            float x;
            std::memcpy(&x, &buffers.at(vertexBuffer)[vertex * GrVertexSize(geometry.fvf)], sizeof(x));
            if (i > geometry.first && (i - geometry.first) % corners == 0) drawn += ' ';
            drawn += std::to_string(static_cast<int>(x));
        }
    }

private:
    std::map<uint32_t, std::pair<uint32_t, uint32_t>> m_bindings;
    uint32_t m_lastBinding = 0;
};

constexpr Coord3f CORNERS[] = {{0, 0, 0}, {1, 0, 0}, {2, 0, 0}, {3, 0, 0}, {4, 0, 0}, {5, 0, 0}};

struct Dynamic final : IDdiDynamic {
    TArray<uint16_t> indices;

    uint32_t GetFvf() const override { return GR_FVF_POSITION; }
    uint32_t GetVertexCount() const override { return std::size(CORNERS); }
    uint32_t GetIndexCount() const override { return static_cast<uint32_t>(indices.Count()); }
    bool Output(const DdiDynamicOutput& output) override {
        std::ranges::copy(std::as_bytes(std::span(CORNERS)), output.vertices.data());
        std::ranges::copy(indices, output.indices.data());
        return false;
    }
};

class DrvGeosets : public testing::Test {
protected:
    struct GeosetId : CGrIdObject {
        GeosetId() : CGrIdObject(DDI_ID_GEOSET) {}
    };

    DdiDraw MakeDraw() {
        DdiDraw draw{};
        draw.camera = &camera;
        draw.transforms = {&GR_MATRIX_IDENTITY, 1};
        return draw;
    }
    std::string Draw(const DdiDraw& draw, bool showsEdges = false) {
        const DrvGeometry geometry = geosets.Prepare(draw);
        geosets.ShowEdges(showsEdges);
        geosets.Draw(geometry, 1);
        return buffers.drawn;
    }

    ServicesStub core;
    CDdiRecorder recorder;
    CDdiQueue queue{0, recorder};
    DrvDevice device{.deviceId = 0, .services = core.services};
    GrFrustum camera{};
    GeosetId id;
    Buffers buffers;
    CDrvGeosets geosets{device, buffers};
};

}  // namespace

TEST_F(DrvGeosets, EverythingHasTrianglesAndTheirEdges) {
    constexpr uint16_t indices[] = {0, 1, 2, 2, 1, 3};
    const DdiGeoset geoset = {.id = id.GetId(),
                              .fvf = GR_FVF_POSITION,
                              .vertexCount = 6,
                              .usedVertexCount = 4,
                              .vertices = std::as_bytes(std::span(CORNERS)),
                              .indices = indices};
    Dynamic indexed, plain;
    indexed.indices = {3, 4, 5};
    // Along x, the second triangle is farther.
    camera.depthRow = {1, 0, 0, 0};
    struct {
        const char* what;
        const DdiGeoset* geoset;
        IDdiDynamic* dynamic;
        uint32_t materialFlags;
        std::string triangles, edges;
    } const cases[] = {
        {"geoset", &geoset, nullptr, 0, "012 213", "01 12 20 21 13 32"},
        {"sorted geoset", &geoset, nullptr, GR_MATERIAL_SORT_CENTER, "213 012", "21 13 32 01 12 20"},
        {"dynamic", nullptr, &indexed, 0, "345", "34 45 53"},
        {"dynamic without indices", nullptr, &plain, 0, "012 345", "01 12 20 34 45 53"},
    };
    for (const auto& c : cases) {
        DdiDraw draw = MakeDraw();
        draw.geoset = c.geoset;
        draw.dynamic = c.dynamic;
        draw.materialFlags = c.materialFlags;
        EXPECT_EQ(Draw(draw), c.triangles) << c.what;
        draw.shaderFlags = DDI_SHADER_WIREFRAME;
        EXPECT_EQ(Draw(draw), c.triangles) << c.what;
        EXPECT_EQ(Draw(draw, true), c.edges) << c.what;
    }
}

TEST_F(DrvGeosets, FramesUseTheSameBuffersAgain) {
    Dynamic large;
    DdiDraw draw = MakeDraw();
    draw.dynamic = &large;
    for (size_t frame = 0; frame < 60; ++frame) {
        // More indices than 16 bits count, and ever more of them.
        large.indices.SetCount(70'000 + 1'000 * frame);
        Draw(draw);
        geosets.EndFrame();
    }
    EXPECT_LE(buffers.created, 3u);
}
