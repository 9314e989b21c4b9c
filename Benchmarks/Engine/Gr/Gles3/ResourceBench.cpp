// What the OpenGL ES driver needs for textures and shaders.
#include <GLES3/gl3.h>

#include "Base/Rtl/Format.h"
#include "Benchmarks/Bench.h"
#include "Benchmarks/Engine/Gr/Gles3/BenchDriver.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrRender.h"

namespace {

constexpr Coord2u DIMS = {1024, 1024};

void MeasureUpload(EGrFormat format) {
    const CImage image(format, DIMS, 1);
    const double copy = BenchSeconds([&] {
        const ByteArray bits(image.GetBits());
        BenchKeep(bits);
    });
    const double seconds = BenchSeconds([&] {
        const HGrTexture texture = GrTextureCreate(image);
        GrDevicePreloadTextures({&texture, 1});
        glFinish();
    });
    BenchReport(StrPrintf("Upload a texture of %u x %u, %s", DIMS.x, DIMS.y, ImgFmtGetName(format)),
                seconds * 1e3, "ms", seconds / copy, "times as long as a copy");
}

void MeasureUpdate(Coord2u dims) {
    const HGrTexture texture =
        GrTextureCreate(CImage(GR_FORMAT_ARGB8888, DIMS, 1), GR_TEXTURE_ENABLE_MODIFICATION);
    const HGrTexture piece = GrTextureCreate(CImage(GR_FORMAT_ARGB8888, dims, 1));
    GrDevicePreloadTextures({&texture, 1});
    constexpr uint32_t count = 100;
    const double seconds = BenchSeconds([&] {
        for (uint32_t i = 0; i < count; ++i) {
            GrTextureCopy(texture, {i * 8, i * 8}, piece);
            GrDevicePreloadTextures({&texture, 1});
        }
        glFinish();
    });
    BenchReport(StrPrintf("Change %u x %u pixels of it", dims.x, dims.y), seconds / count * 1e6, "us");
}

// Materials that are all new to the driver, and so are their programs.
void MeasureShaders() {
    const HGrTexture texture = GrTextureCreate(CImage(GR_FORMAT_ARGB8888, {4, 4}, 1));
    const HGrGeometry box = GrBuildBox({-1, -1, -1}, {1, 1, 1});
    constexpr EGrTexOp ops[] = {GR_TEXOP_ADD, GR_TEXOP_ADD_SMOOTH, GR_TEXOP_MODULATE, GR_TEXOP_MODULATE_2X};
    double prepare = 0, draw = 0;
    for (const EGrTexOp op : ops) {
        const HGrMaterial material = GrMaterialCreate({{.texture = texture}, {.texture = texture, .op = op}});
        const HGrModel model = GrModelCreate({{.geometry = box, .material = material}});
        GrModelSetCamera(model);
        const double prepared = BenchSecondsOnce([&] { GrDeviceValidateMaterial(material); });
        const double drawn = BenchSecondsOnce([&] {
            GrDeviceRenderModels({&model, 1});
            GrDeviceEndFrame();
        });
        // The first one tells the driver what is drawn here.
        if (op == ops[0]) continue;
        prepare += prepared;
        draw += drawn;
    }
    constexpr double count = std::size(ops) - 1;
    BenchReport("Prepare a new material", prepare / count * 1e3, "ms");
    BenchReport("Draw it for the first time", draw / count * 1e3, "ms");
}

}  // namespace

int main() {
    const BenchDriver driver;
    const HGrDevice device = GrDeviceCreate(GR_INTERFACE_GLES3);
    GrDeviceSetMode(GR_MODE_WINDOWED);
    for (const EGrFormat format : {GR_FORMAT_ARGB8888, GR_FORMAT_RGB565, GR_FORMAT_DXT5})
        MeasureUpload(format);
    MeasureUpdate({16, 16});
    MeasureUpdate({128, 128});
    MeasureShaders();
}
