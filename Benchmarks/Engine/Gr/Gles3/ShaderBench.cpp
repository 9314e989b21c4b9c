// What a material costs that needs programs which nobody has drawn with before. Compilers take most of it, so
// the interesting part is when: a bound shader has its programs before it is first seen.
#include <GLES3/gl3.h>

#include "Benchmarks/Bench.h"
#include "Benchmarks/Engine/Gr/Gles3/BenchDriver.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrRender.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr uint32_t MATERIALS = 40;

// Each index gives another way to combine three layers.
HGrMaterial CreateMaterial(const HGrTexture& texture, uint32_t index) {
    constexpr EGrTexOp ops[] = {GR_TEXOP_ADD, GR_TEXOP_MODULATE, GR_TEXOP_MODULATE_2X, GR_TEXOP_ADD_SMOOTH};
    constexpr uint32_t flags[] = {0, GR_TEXFLAG_SHARP, GR_TEXFLAG_BLURRED, GR_TEXFLAG_MIP_BLENDED};
    return GrMaterialCreate({{.texture = texture, .flags = flags[index / 16]},
                             {.texture = texture, .op = ops[index % 4]},
                             {.texture = texture, .op = ops[index % 4], .flags = flags[index / 4 % 4]}});
}

}  // namespace

int main() {
    // As on a player's first evening, when the driver remembers no program.
    setenv("MESA_SHADER_CACHE_DISABLE", "true", 1);
    const BenchDriver driver;
    const HGrDevice device = GrDeviceCreate(GR_INTERFACE_GLES3);
    GrDeviceSetMode(GR_MODE_HIDDEN);

    const HGrTexture texture = GrBuildColorTexture(0xFF808080);
    const HGrGeoset box = GrBuildBox({-1, -1, -1}, {1, 1, 1});
    const auto draw = [&](const HGrMaterial& material) {
        const HGrModel model = GrModelCreate({{.geometry = box, .material = material}});
        GrModelSetCamera(model);
        const double seconds = BenchSecondsOnce([&] {
            GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH);
            GrDeviceRenderModels({&model, 1});
            GrDeviceEndSubFrame();
            glFinish();
        });
        GrDeviceEndFrame();
        return seconds;
    };
    draw(GrMaterialCreate({{.texture = texture}}));

    double bind = 0, firstBound = 0, first = 0, later = 0;
    for (uint32_t i = 0; i < MATERIALS; ++i) {
        const HGrMaterial material = CreateMaterial(texture, i);
        const bool isBound = i % 2;
        if (isBound) bind += BenchSecondsOnce([&] { GrDeviceValidateMaterial(material); });
        (isBound ? firstBound : first) += draw(material);
        later += draw(material);
    }
    constexpr double perMaterial = 1e3 / (MATERIALS / 2);
    BenchReport("First frame with a new material", first * perMaterial, "ms");
    BenchReport("The same when its shader was bound while loading", firstBound * perMaterial, "ms",
                first / firstBound, "times as fast");
    BenchReport("Binding a new shader", bind * perMaterial, "ms");
    BenchReport("Any later frame", later * perMaterial / 2, "ms");
}
