#include "Engine/Gr/Gles3/Gles3Driver.h"

#include <gtest/gtest.h>

#include <cstdlib>
#include <cstring>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/IGrDevice.h"
#include "Engine/Gr/Material/IGrMaterial.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Gr/Scene/IGrGeoset.h"
#include "Engine/Gr/Texture/IGrTexture.h"

namespace {

constexpr uint32_t RED = 0xFFFF0000, GREEN = 0xFF00FF00, BLUE = 0xFF0000FF, BLACK = 0xFF000000;

// A device that draws in memory.
class Gles3 : public testing::Test {
protected:
    Gles3() {
        unsetenv("DISPLAY");
        unsetenv("WAYLAND_DISPLAY");
        static CGles3Driver s_driver;
        DdiDriverRegister(GR_INTERFACE_GLES3, &s_driver);
        m_device = GrDeviceCreate(GR_INTERFACE_GLES3);
        SetSize({8, 4});
        GrDeviceSetMode(GR_MODE_WINDOWED);
    }
    ~Gles3() override {
        m_device.Close();
        LogRemoveSink(m_sink);
        EXPECT_EQ(m_log, "");
    }

    static void SetSize(Coord2u dims) {
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_WIDTH, dims.x);
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_HEIGHT, dims.y);
    }
    static CImage ReadBack(Coord2u dims = {8, 4}) {
        CImage image(GR_FORMAT_ARGB8888, dims, 1);
        GrDeviceReadBack(image);
        return image;
    }
    static uint32_t Pixel(const CImage& image, uint32_t x, uint32_t y) {
        uint32_t pixel;
        std::memcpy(&pixel, &image.GetBits()[(y * image.GetDims().x + x) * 4], sizeof(pixel));
        return pixel;
    }
    static CImage Filled(uint32_t color, Coord2u dims = {4, 4}) {
        CImage image(GR_FORMAT_ARGB8888, dims, 1);
        const auto bits = image.GetBits();
        for (size_t i = 0; i < bits.size(); i += 4) std::memcpy(&bits[i], &color, 4);
        return image;
    }

    // Draws a rectangle of the screen, which goes from 0 to 8 and, upwards, from 0 to 4.
    void DrawRect(const RectF& rect, const HGrMaterial& material, float depth = 0.5f) {
        struct Vertex {
            Coord3f position;
            Coord2f uv;
        };
        // Pixels take what lies at their top left corner, so half a pixel more is the middle of a texel.
        const float u = 0.5f / (rect.x1 - rect.x0), v = 0.5f / (rect.y1 - rect.y0);
        const Vertex vertices[] = {{{rect.x0, rect.y0, depth}, {u, 1 + v}},
                                   {{rect.x0, rect.y1, depth}, {u, v}},
                                   {{rect.x1, rect.y1, depth}, {1 + u, v}},
                                   {{rect.x1, rect.y0, depth}, {1 + u, 1 + v}}};
        constexpr uint16_t indices[] = {0, 1, 2, 0, 2, 3};
        m_geosets.push_back(GrGeosetCreate(GR_FVF_POSITION | GR_FVF_TEXCOORDS(1), vertices, indices));

        GrTransformIdentity(GR_TRANSFORM_PROJECTION);
        GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {0, 0, 8, 4}, 1);
        GrTransformIdentity(GR_TRANSFORM_VIEW);
        m_cameras.push_back(GrCameraGet());

        IGrDeviceBeginSubFrame({});
        m_materials.push_back(material);
        const GrMaterialInfo info = IGrMaterialGetInfo(material);
        CDdiQueue& queue = DdiQueueGet(IGrDeviceGetId({}));
        const std::span<const GrMatrix> transforms = queue.Copy(std::array{GR_MATRIX_IDENTITY});
        const DdiDraw draw = {.geoset = &HandleGetObject(m_geosets.back())->GetData(),
                              .dynamic = nullptr,
                              .camera = &GrCameraGetFrustum(m_cameras.back()),
                              .transforms = transforms,
                              .texTransforms = {},
                              .texProjections = {},
                              .constants = {},
                              .shaderId = info.shaderId,
                              .shaderFlags = info.shaderFlags,
                              .materialId = info.materialId,
                              .materialFlags = info.materialFlags,
                              .color = 0xFFFFFFFF,
                              .cameraId = 1,
                              .depth = depth,
                              .modelTag = 0,
                              .lightMask = 0,
                              .drawGroup = 0,
                              .materialDepth = depth};
        queue.Add(DdiCmdDrawBatch{0, queue.Copy(std::array{queue.Copy(std::array{draw}).data()})});
    }

    PropContext m_context{true};
    CPropScope m_scope{&m_context};
    std::string m_log;
    int m_sink = LogAddSink([this](ELogSeverity severity, std::string_view line) {
        if (severity >= LOG_ERROR) m_log += std::string(line) + "\n";
    });
    HGrDevice m_device;
    std::vector<HGrGeoset> m_geosets;
    std::vector<HGrCamera> m_cameras;
    std::vector<HGrMaterial> m_materials;
};

}  // namespace

TEST_F(Gles3, ClearsWhatTheViewportShows) {
    GrDeviceClear(GR_CLEAR_COLOR, RED);
    GrDeviceSetViewport({0.5f, 0.5f, 1, 1});
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
    const CImage image = ReadBack();
    EXPECT_EQ(Pixel(image, 0, 0), RED);
    EXPECT_EQ(Pixel(image, 7, 0), BLUE);
    EXPECT_EQ(Pixel(image, 7, 3), RED);
    GrDeviceSetViewport({0, 0, 1, 1});
}

TEST_F(Gles3, DrawsTexturesUprightAndToThePixel) {
    CImage picture = Filled(GREEN, {4, 4});
    std::memcpy(picture.GetBits().data(), &RED, 4);  // its top left pixel
    const HGrMaterial material =
        GrMaterialCreate({{.texture = GrTextureCreate(picture)}}, GR_MATERIAL_INTERFACE);
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
    DrawRect({2, 0, 6, 4}, material);
    const CImage image = ReadBack();
    EXPECT_EQ(Pixel(image, 1, 0), BLACK);
    EXPECT_EQ(Pixel(image, 2, 0), RED);
    EXPECT_EQ(Pixel(image, 3, 0), GREEN);
    EXPECT_EQ(Pixel(image, 2, 1), GREEN);
    EXPECT_EQ(Pixel(image, 5, 3), GREEN);
    EXPECT_EQ(Pixel(image, 6, 3), BLACK);
}

TEST_F(Gles3, NearerThingsHideFartherOnes) {
    const HGrMaterial red = GrMaterialCreate({{.texture = GrTextureCreate(Filled(RED))}});
    const HGrMaterial green = GrMaterialCreate({{.texture = GrTextureCreate(Filled(GREEN))}});
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
    DrawRect({0, 0, 4, 4}, red, 0.25f);
    DrawRect({0, 0, 8, 4}, green, 0.75f);
    const CImage image = ReadBack();
    EXPECT_EQ(Pixel(image, 1, 1), RED);
    EXPECT_EQ(Pixel(image, 6, 1), GREEN);
}

TEST_F(Gles3, DrawsIntoTexturesAndOutOfThem) {
    const HGrTexture target = GrTextureCreateRenderTarget({16, 8});
    GrDeviceValidate();
    GrDeviceSetRenderTarget(target);
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, RED);
    GrDeviceSetViewport({0, 0.5f, 1, 1});
    GrDeviceClear(GR_CLEAR_COLOR, GREEN);  // its upper half
    GrDeviceSetViewport({0, 0, 1, 1});
    EXPECT_EQ(Pixel(ReadBack({16, 8}), 3, 0), GREEN);
    EXPECT_EQ(Pixel(ReadBack({16, 8}), 3, 7), RED);
    GrDeviceSetRenderTarget({});

    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
    DrawRect({0, 0, 8, 4}, GrMaterialCreate({{.texture = target}}, GR_MATERIAL_INTERFACE));
    const CImage image = ReadBack();
    EXPECT_EQ(Pixel(image, 3, 0), GREEN);
    EXPECT_EQ(Pixel(image, 3, 3), RED);
    // And back: the whole picture into a texture of its size
    const HGrTexture copy = GrTextureCreateRenderTarget({8, 4});
    GrDeviceEndSubFrame();
    EXPECT_TRUE(GrDeviceCopyRenderTarget(copy));
    EXPECT_FALSE(GrDeviceCopyRenderTarget(target));
}

TEST_F(Gles3, ChangesReachItsTextures) {
    HGrTexture texture = GrTextureCreate(Filled(RED, {8, 4}), GR_TEXTURE_ENABLE_MODIFICATION);
    const HGrMaterial material = GrMaterialCreate({{.texture = texture}}, GR_MATERIAL_INTERFACE);
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
    DrawRect({0, 0, 8, 4}, material);
    EXPECT_EQ(Pixel(ReadBack(), 7, 3), RED);
    GrTextureCopy(texture, {5, 1}, GrTextureCreate(Filled(GREEN)));
    DrawRect({0, 0, 8, 4}, material);
    const CImage image = ReadBack();
    EXPECT_EQ(Pixel(image, 7, 3), GREEN);
    EXPECT_EQ(Pixel(image, 5, 1), GREEN);
    EXPECT_EQ(Pixel(image, 4, 1), RED);
    EXPECT_EQ(Pixel(image, 5, 0), RED);
}

TEST_F(Gles3, SurvivesResetsAndNewSizes) {
    const HGrMaterial material =
        GrMaterialCreate({{.texture = GrTextureCreate(Filled(GREEN))}}, GR_MATERIAL_INTERFACE);
    for (uint32_t i = 0; i < 20; ++i) {
        const Coord2u dims = {8 + i, 40 - i};
        SetSize(dims);
        GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_ANTIALIAS, i % 4);
        if (i % 5 == 4) GrDeviceReset();
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        DrawRect({0, 0, 4, 4}, material);
        const CImage image = ReadBack(dims);
        EXPECT_EQ(Pixel(image, 0, dims.y - 1), GREEN) << i;
        EXPECT_EQ(Pixel(image, dims.x - 1, 0), BLACK) << i;
        GrDeviceEndFrame();
    }
}
