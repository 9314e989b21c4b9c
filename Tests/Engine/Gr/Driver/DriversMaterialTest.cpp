#include <functional>

#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Shader/MaterialWriter.h"
#include "Tests/Engine/Gr/Driver/DriversTest.h"

namespace {

constexpr uint32_t BELOW = 0xFF4080C0;

Coord4f Unpack(uint32_t color) {
    const auto channel = [color](int shift) { return static_cast<float>(color >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0), channel(24)};
}
bool AreClose(uint32_t a, uint32_t b) {
    for (int shift = 0; shift < 24; shift += 8)
        if (std::abs(static_cast<int>(a >> shift & 0xFF) - static_cast<int>(b >> shift & 0xFF)) > 2)
            return false;
    return true;
}

}  // namespace

// Every way of combining a layer with what lies below it, whether that is on the screen already or is a layer
// of the same material.
TEST_P(Drivers, LayersCombineAsTheirNamesSay) {
    using Formula = std::function<float(float s, float d, float a)>;
    const struct {
        EGrTexOp op;
        Formula formula;
    } cases[] = {
        {GR_TEXOP_LOAD, [](float s, float, float) { return s; }},
        {GR_TEXOP_ALPHA_TEST, [](float s, float d, float a) { return a >= 0.5f ? s : d; }},
        {GR_TEXOP_ALPHA_TEST_LOW, [](float s, float d, float a) { return a < 0.5f ? s : d; }},
        {GR_TEXOP_ADD, [](float s, float d, float) { return s + d; }},
        {GR_TEXOP_ADD_ALPHA, [](float s, float d, float a) { return d + s * a; }},
        {GR_TEXOP_ADD_DEST_ALPHA, [](float s, float d, float a) { return s + d * a; }},
        {GR_TEXOP_ADD_SMOOTH, [](float s, float d, float) { return s + d - s * d; }},
        {GR_TEXOP_BLEND, [](float s, float d, float a) { return s * a + d * (1 - a); }},
        {GR_TEXOP_BLEND_INVERSE, [](float s, float d, float a) { return s * (1 - a) + d * a; }},
        {GR_TEXOP_BLEND_COLOR, [](float s, float d, float) { return s * s + d * (1 - s); }},
        {GR_TEXOP_BLEND_COLOR_INVERSE, [](float s, float d, float) { return s * (1 - s) + d * s; }},
        {GR_TEXOP_PREMULTIPLIED, [](float s, float d, float a) { return s + d * (1 - a); }},
        {GR_TEXOP_ADD_INVERSE_ALPHA, [](float s, float d, float a) { return d + s * (1 - a); }},
        {GR_TEXOP_MODULATE, [](float s, float d, float) { return s * d; }},
        {GR_TEXOP_MODULATE_2X, [](float s, float d, float) { return 2 * s * d; }},
        {GR_TEXOP_DARKEN, [](float s, float d, float) { return d * (1 - s); }},
    };
    for (const auto& c : cases) {
        for (const uint32_t above : {0xC8996633u, 0x32996633u}) {
            const Coord4f s = Unpack(above), d = Unpack(BELOW);
            const auto mix = [&](float source, float dest) {
                return static_cast<uint32_t>(std::min(c.formula(source, dest, s.w), 1.0f) * 255 + 0.5f);
            };
            const uint32_t expected = 0xFF000000 | mix(s.x, d.x) << 16 | mix(s.y, d.y) << 8 | mix(s.z, d.z);

            const HGrTexture top = GrBuildColorTexture(above), bottom = GrBuildColorTexture(BELOW);
            GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BELOW);
            DrawRect({0, 0, 4, 4}, GrMaterialCreate({{.texture = top, .op = c.op}}));
            DrawRect({4, 0, 8, 4}, GrMaterialCreate({{.texture = bottom}, {.texture = top, .op = c.op}}));
            const CImage image = ReadBack();
            EXPECT_TRUE(AreClose(Pixel(image, 1, 1), expected))
                << "op " << c.op << std::hex << " " << above << ": " << Pixel(image, 1, 1)
                << " over the screen, not " << expected;
            EXPECT_TRUE(AreClose(Pixel(image, 6, 1), expected))
                << "op " << c.op << std::hex << " " << above << ": " << Pixel(image, 6, 1)
                << " over a layer, not " << expected;
        }
    }
}

TEST_P(Drivers, WhatTheHazeSwallowsChangesNothingBelow) {
    constexpr uint32_t haze = 0xFF203040;
    const struct {
        EGrTexOp op;
        uint32_t expected;
    } cases[] = {
        {GR_TEXOP_LOAD, haze},        {GR_TEXOP_BLEND, haze},   {GR_TEXOP_ADD, BELOW},
        {GR_TEXOP_MODULATE, BELOW},   {GR_TEXOP_DARKEN, BELOW}, {GR_TEXOP_MODULATE_2X, BELOW},
        {GR_TEXOP_ADD_SMOOTH, BELOW},
    };
    GrDeviceSetHaze(haze, 0.1f, 0.2f);
    for (const auto& c : cases) {
        const GrLayer layer = {.texture = GrBuildColorTexture(0xFFE0A060), .op = c.op};
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BELOW);
        DrawRect({0, 0, 4, 4}, GrMaterialCreate({layer}));
        DrawRect({4, 0, 8, 4}, GrMaterialCreate({layer}, GR_MATERIAL_NO_HAZE));
        const CImage image = ReadBack();
        EXPECT_TRUE(AreClose(Pixel(image, 1, 1), c.expected)) << "op " << c.op;
        EXPECT_FALSE(AreClose(Pixel(image, 6, 1), c.expected)) << "op " << c.op;
    }
    GrDeviceSetHaze(0, 0, 0);
}

TEST_P(Drivers, WhatHidesNothingShowsAllBehindIt) {
    const auto make = [](uint32_t color, uint32_t sortOrder) {
        return GrMaterialCreate({{.texture = GrBuildColorTexture(color), .op = GR_TEXOP_BLEND}}, 0,
                                sortOrder);
    };
    DrawRect({0, 0, 8, 4}, make(0x33FF0000, GR_SORT_TRANSLUCENT), 0.25f);
    DrawRect({0, 0, 8, 4}, make(GREEN, GR_SORT_OVERLAY - 1), 0.5f);
    for (const bool hidesNothing : {false, true}) {
        GrModelListSetHidesNothing(std::span(m_models).first(1), hidesNothing);
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        GrDeviceRenderModels(m_models);
        const uint32_t pixel = Pixel(ReadBack(), 4, 2);
        EXPECT_TRUE(AreClose(pixel, hidesNothing ? GREEN : 0x330000)) << std::hex << pixel;
    }
}

// The later pass draws only where its depth is the same, and has another program.
TEST_P(Drivers, PassesCoverTheSamePixels) {
    const HGrMaterial material = GrMaterialCreate(
        {{.texture = GrBuildColorTexture(0xFF800000)},
         {.texture = GrBuildColorTexture(0xFFFFFFFF),
          .op = GR_TEXOP_ADD_ALPHA,
          .flags = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_CONSTANT_COLOR | GR_TEXFLAG_TRANSFORM}});
    const HGrModel model = GrModelCreate(
        {{.geometry = GrBuildBox({-1, -1, -1}, {1, 1, 1}), .material = material, .color = 0xFF008000}});
    SetSize({256, 256});
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformPerspective(GR_TRANSFORM_PROJECTION, 1, 5000, 1, GR_PERSPECTIVE_VERTICAL);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    GrTransformLookAt(GR_TRANSFORM_VIEW, {20.3f, -17.1f, -9.7f}, {0, 0, 0}, {0, 0, -1});
    GrTransformIdentity(GR_TRANSFORM_WORLD);
    GrTransformScaleUniform(GR_TRANSFORM_WORLD, 7.3f);
    GrTransformRotate(GR_TRANSFORM_WORLD, 0.37f, {0, 0, 1});
    GrModelSetTransform(model, 0);
    GrModelSetCamera(model);
    GrDeviceRenderModels({&model, 1});
    const CImage image = ReadBack({256, 256});
    uint32_t covered = 0, complete = 0;
    for (uint32_t y = 0; y < 256; ++y)
        for (uint32_t x = 0; x < 256; ++x) {
            covered += Pixel(image, x, y) != BLACK;
            complete += AreClose(Pixel(image, x, y), 0xFF808000);
        }
    EXPECT_GT(covered, 20000u);
    EXPECT_EQ(complete, covered);
}

TEST_P(Drivers, ManyAlikeThingsStandInTheirPlaces) {
    SetSize({32, 16});
    const HGrGeoset quad = GrBuildQuad({0, 0, 0.25f, 0.25f}, 0.5f, GR_BUILD_UV_TEXTURE);
    const HGrMaterial material = GrMaterialCreate({{.texture = GrBuildColorTexture(GREEN)}});
    TArray<HGrModel> models;
    GrTransformIdentity(GR_TRANSFORM_PROJECTION);
    GrTransformOrthoRect(GR_TRANSFORM_PROJECTION, {0, 0, 8, 4}, 1);
    GrTransformIdentity(GR_TRANSFORM_VIEW);
    for (uint32_t i = 0; i < 32 * 16; i += 2) {
        const uint32_t x = i % 32 + i / 32 % 2, y = i / 32;
        models.Add(GrModelCreate({{.geometry = quad, .material = material}}));
        GrTransformIdentity(GR_TRANSFORM_WORLD);
        GrTransformTranslate(GR_TRANSFORM_WORLD,
                             Coord3f{static_cast<float>(x), static_cast<float>(y), 0} * 0.25f);
        GrModelSetTransform(models.Top(), 0);
    }
    GrModelListSetCamera(models);
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
    GrDeviceRenderModels(models);
    const CImage image = ReadBack({32, 16});
    for (uint32_t y = 0; y < 16; ++y)
        for (uint32_t x = 0; x < 32; ++x)
            EXPECT_EQ(Pixel(image, x, 15 - y), (x + y) % 2 ? BLACK : GREEN) << x << ", " << y;
}

// Two materials may bring the same code and read different things with it, and one may be drawn several times
// with different values.
TEST_P(Drivers, EachDrawReadsItsOwnConstants) {
    for (const auto& [left, right] : {std::pair("testLeft", "testRight"), {"testBoth", "testBoth"}}) {
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        for (const float x : {0.0f, 4.0f}) {
            const std::string name = x > 0 ? right : left;
            const auto program = ShaderAssemble("ps_2_0\nconstant " + name + " c0\nmov r0, c0\nmov oC0, r0");
            ASSERT_TRUE(program) << program.Error();
            GrDeviceSetConstant(GrMaterialConstantGetId(name),
                                x > 0 ? Coord4f{1, 0, 0, 1} : Coord4f{0, 1, 0, 1});
            const ByteArray file = MaterialWrite({}, {{}, {*program}, {{.passes = {{}}}}});
            DrawRect({x, 0, x + 4, 4}, GrMaterialCreateFromData(file, {}));
        }
        const CImage image = ReadBack();
        EXPECT_EQ(Pixel(image, 1, 1), GREEN) << left;
        EXPECT_EQ(Pixel(image, 6, 1), RED) << left;
    }
}

TEST_P(Drivers, StencilsMaskWhatComesLater) {
    const auto make = [](uint32_t color, uint32_t flags) {
        return GrMaterialCreate({{.texture = GrBuildColorTexture(color)}}, flags);
    };
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH | GR_CLEAR_STENCIL, BLACK);
    DrawRect({0, 0, 6, 4}, make(RED, GR_MATERIAL_STENCIL_INCREMENT));
    DrawRect({4, 0, 8, 4}, make(RED, GR_MATERIAL_STENCIL_DECREMENT | GR_MATERIAL_DISABLE_CULLING));
    // What is drawn over a mark erases it.
    DrawRect({0, 0, 2, 4}, make(BLUE, 0));
    DrawRect({0, 0, 8, 4}, make(GREEN, GR_MATERIAL_STENCIL_TEST));
    const CImage image = ReadBack();
    EXPECT_EQ(Pixel(image, 1, 1), BLUE);
    EXPECT_EQ(Pixel(image, 3, 1), GREEN);
    EXPECT_EQ(Pixel(image, 4, 1), BLACK);
    EXPECT_EQ(Pixel(image, 7, 1), BLACK);
}
