// The same scenes through both drivers: the software renderer under Direct3D beside Mesa's software OpenGL.
// Both use all cores, so on a busy machine the processor time says more than the clock.
#include <climits>
#include <ctime>
#include <random>

#include "Benchmarks/Bench.h"
#include "Benchmarks/Engine/Gr/Gles3/BenchDriver.h"
#include "Engine/Gr/Dx9/Dx9Driver.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr Coord2u DIMS = {1280, 720};
constexpr double PIXELS = DIMS.x * DIMS.y;
constexpr int FRAMES = 16;

struct Vertex {
    Coord3f position, normal;
    Coord2f uv;
};

HGrTexture MakeNoise() {
    CImage image(GR_FORMAT_ARGB8888, {512, 512});
    std::minstd_rand random;
    for (uint32_t level = 0; level < image.GetLevels(); ++level)
        for (std::byte& byte : image.GetBits(level)) byte = static_cast<std::byte>(random() >> 8);
    return GrTextureCreate(std::move(image));
}

// A grid of squares in pixels, with one and a half texels to each of them.
HGrGeoset MakeGrid(Coord2f size, uint32_t side) {
    TArray<Vertex> vertices;
    TArray<uint16_t> indices;
    for (uint32_t y = 0; y <= side; ++y) {
        for (uint32_t x = 0; x <= side; ++x) {
            const Coord2f at = Coord2f{size.x * static_cast<float>(x), size.y * static_cast<float>(y)} *
                               (1 / static_cast<float>(side));
            const size_t index = vertices.Add({{at.x, at.y, 0.5f}, {0, 0, -1}, at * (1.5f / 512)});
            if (!x || !y) continue;
            for (const uint32_t back : {0u, side + 1, side + 2, 0u, side + 2, 1u})
                indices.Add(static_cast<uint16_t>(index - back));
        }
    }
    return GrGeosetCreate(GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1), vertices, indices);
}

// Copies that lie `step` apart, in rows as wide as the screen.
TArray<HGrModel> MakeModels(const HGrGeoset& shape, std::initializer_list<GrLayer> layers, uint32_t count,
                            uint32_t step = 0) {
    const HGrMaterial material = GrMaterialCreate(layers, GR_MATERIAL_DISABLE_CULLING);
    TArray<HGrModel> models;
    for (uint32_t i = 0; i < count; ++i) {
        models.Add(GrBuildModel(shape, material));
        GrModelPlace(models.Top(), {static_cast<float>(i * step % DIMS.x),
                                    static_cast<float>(i * step / DIMS.x * step), 0});
    }
    GrModelListSetCamera(models);
    return models;
}

class Renderer {
public:
    explicit Renderer(EGrInterface interface) : m_device(GrDeviceCreate(interface)) {
        GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_WIDTH, DIMS.x, m_device);
        GrDeviceSetMetric(GR_MODE_HIDDEN, GR_METRIC_HEIGHT, DIMS.y, m_device);
        GrDeviceSetMode(GR_MODE_HIDDEN, m_device);
    }

    // The same frame again and again, until the last one is drawn. Keeps the least processor time that this
    // has taken.
    void Draw(std::span<const HGrModel> models, std::clock_t& ticks) const {
        const std::clock_t before = std::clock();
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH | GR_CLEAR_STENCIL, 0, m_device);
        for (int frame = 0; frame < FRAMES; ++frame) {
            GrDeviceRenderModels(models, 0, m_device);
            GrDeviceEndFrame(m_device);
        }
        // The drivers return before they have drawn, and wait only for whoever wants to see it.
        CImage picture(GR_FORMAT_ARGB8888, DIMS, 1);
        ASSERT(GrDeviceReadBack(picture, m_device));
        ticks = std::min(ticks, std::clock() - before);
    }

private:
    HGrDevice m_device;
};

}  // namespace

int main() {
    setenv("LIBGL_ALWAYS_SOFTWARE", "true", 1);
    const BenchDriver gles3;
    CDx9Driver dx9;
    DdiDriverRegister(GR_INTERFACE_DX9, &dx9);
    const Renderer ours(GR_INTERFACE_DX9), mesa(GR_INTERFACE_GLES3);
    const auto measure = [&](std::string_view name, const TArray<HGrModel>& models, double inFrame,
                             const char* unit) {
        const double amount = inFrame * FRAMES;
        std::clock_t ourTicks = LONG_MAX, mesaTicks = LONG_MAX;
        // The first frames still lack their textures.
        for (std::clock_t unused = 0; const Renderer* renderer : {&ours, &ours, &mesa, &mesa})
            renderer->Draw(models, unused);
        const auto [ourSeconds, mesaSeconds] =
            BenchSecondsOfTwo([&] { ours.Draw(models, ourTicks); }, [&] { mesa.Draw(models, mesaTicks); }, 4);
        BenchReport(name, amount / ourSeconds / 1e6, unit, mesaSeconds / ourSeconds,
                    "times the speed of Mesa");
        BenchReport("    for each core", amount * CLOCKS_PER_SEC / static_cast<double>(ourTicks) / 1e6, unit,
                    static_cast<double>(mesaTicks) / static_cast<double>(ourTicks),
                    "times the speed of Mesa");
    };

    GrTransformPixels();
    const HGrLight sun = GrLightCreate(GR_LIGHT_DIRECTIONAL, 0xFFFFFFFF, 1);
    GrLightSetDirection(sun, {0, 0, 1});
    const HGrTexture noise = MakeNoise();
    const HGrGeoset screen = MakeGrid({DIMS.x, DIMS.y}, 1);
    const GrLayer lit = {noise, GR_TEXOP_LOAD, GR_TEXFLAG_LIT};
    // Each covers the screen once: of what is hidden in the end, our renderer draws nothing.
    const auto measureFill = [&](std::string_view name, const HGrGeoset& shape,
                                 std::initializer_list<GrLayer> layers) {
        measure(name, MakeModels(shape, layers, 1), PIXELS, "M pixels/s");
    };
    measureFill("Fill with a lit texture", screen, {lit});
    measureFill("Blend a trilinear texture", screen, {{noise, GR_TEXOP_BLEND, GR_TEXFLAG_MIP_BLENDED}});
    measureFill("Fill with three textures", screen,
                {lit, {noise, GR_TEXOP_MODULATE_2X}, {noise, GR_TEXOP_ADD}});
    measureFill("Fill with triangles of 32 pixels", MakeGrid({DIMS.x, DIMS.y}, 120), {lit});
    measure("Light vertices, of triangles smaller than a pixel",
            MakeModels(MakeGrid({80, 80}, 99), {lit}, 8, 80), 8 * 10'000, "M vertices/s");
    measure("Draw small things", MakeModels(MakeGrid({8, 8}, 1), {lit}, 5000, 10), 5000, "M draws/s");
}
