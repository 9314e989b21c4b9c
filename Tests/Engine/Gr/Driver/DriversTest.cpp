#include "Tests/Engine/Gr/Driver/DriversTest.h"
#include "Base/Rtl/Time.h"
#include "Engine/Gr/Img/ImgBlt.h"
#include "Engine/Gr/Texture/IGrTexture.h"

TEST_P(Drivers, ClearsWhatTheViewportShows) {
    GrDeviceClear(GR_CLEAR_COLOR, RED);
    GrDeviceSetViewport({0.5f, 0.5f, 1, 1});
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
    const CImage image = ReadBack();
    EXPECT_EQ(Pixel(image, 0, 0), RED);
    EXPECT_EQ(Pixel(image, 7, 0), BLUE);
    EXPECT_EQ(Pixel(image, 7, 3), RED);
    GrDeviceSetViewport({0, 0, 1, 1});
}

TEST_P(Drivers, DrawsTexturesUprightAndToThePixel) {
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

TEST_P(Drivers, NearerThingsHideFartherOnes) {
    const HGrMaterial red = GrMaterialCreate({{.texture = GrTextureCreate(Filled(RED))}});
    const HGrMaterial green = GrMaterialCreate({{.texture = GrTextureCreate(Filled(GREEN))}});
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
    DrawRect({0, 0, 4, 4}, red, 0.25f);
    DrawRect({0, 0, 8, 4}, green, 0.75f);
    const CImage image = ReadBack();
    EXPECT_EQ(Pixel(image, 1, 1), RED);
    EXPECT_EQ(Pixel(image, 6, 1), GREEN);
}

TEST_P(Drivers, DrawsIntoTexturesAndOutOfThem) {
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

TEST_P(Drivers, CopiesABackBufferWithTheDepthOfATexture) {
    const HGrTexture depth = GrTextureCreateRenderTarget({8, 4}, GR_FORMAT_INTZ);
    const HGrTexture copy = GrTextureCreateRenderTarget({8, 4});
    GrDeviceValidate();
    GrDeviceSetRenderTarget({}, true, depth);
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
    GrDeviceEndSubFrame();
    EXPECT_TRUE(GrDeviceCopyRenderTarget(copy));
    GrDeviceClear(GR_CLEAR_COLOR, RED);
    GrDeviceSetRenderTarget({});
    EXPECT_EQ(Pixel(ReadBack(), 0, 0), RED);
    DrawRect({0, 0, 8, 4}, GrMaterialCreate({{.texture = copy}}, GR_MATERIAL_INTERFACE));
    EXPECT_EQ(Pixel(ReadBack(), 0, 0), BLUE);
    // Materials read the depth, too.
    DrawRect({0, 0, 8, 4}, GrMaterialCreate({{.texture = depth}}, GR_MATERIAL_INTERFACE));
    EXPECT_EQ(Pixel(ReadBack(), 0, 0), 0xFFFFFFFF);
    // And are smooth again after that.
    CImage halves = Filled(GREEN);
    for (size_t y = 0; y < 4; ++y) std::memcpy(&halves.GetBits()[y * 16], std::array{RED, RED}.data(), 8);
    DrawRect({0, 0, 8, 4}, GrMaterialCreate({{.texture = GrTextureCreate(halves)}}, GR_MATERIAL_INTERFACE));
    const uint32_t edge = Pixel(ReadBack(), 4, 1);
    EXPECT_TRUE(edge != RED && edge != GREEN) << edge;
}

TEST_P(Drivers, KeepsToTheFrameCapWhateverTheGamesClockDoes) {
    struct : IClock {
        uint32_t GetMs() override { return seconds++ * 1000; }
        uint64_t GetFileTime() override { return TimeSecondsToFileTime(seconds++); }
        uint32_t seconds = 0;
    } racing;
    PropContext context(true, &racing);
    const CPropScope scope(&context);
    GrDeviceSetMetric(GR_MODE_WINDOWED, GR_METRIC_FRAME_CAP, 50);
    const uint32_t start = TimeGetRealMs();
    for (int i = 0; i < 7; ++i) GrDeviceEndFrame();
    EXPECT_GE(TimeGetRealMs() - start, 6 * 20 - 5u);
}

TEST_P(Drivers, ShiftsByHalfAPixelOnlyWhatAsksForIt) {
    CImage picture = Filled(GREEN);
    std::memcpy(picture.GetBits().data(), &RED, 4);
    const HGrTexture texture = GrTextureCreate(picture);
    for (const uint32_t flags : {GR_MATERIAL_PIXEL_EXACT, GR_MATERIAL_NO_DEPTH_TEST}) {
        GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLACK);
        DrawRect({0, 0, 4, 4}, GrMaterialCreate({{.texture = texture}}, flags));
        // Direct3D's pixels take what lies at their corner anyway.
        EXPECT_EQ(Pixel(ReadBack(), 0, 0) == RED, flags == GR_MATERIAL_PIXEL_EXACT || IsDx9());
    }
}

TEST_P(Drivers, PreparesMaterialsOutOfSight) {
    GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, BLUE);
    GrDeviceEndSubFrame();
    EXPECT_TRUE(GrDeviceValidateMaterial(GrMaterialCreate({{.texture = GrTextureCreate(Filled(RED))}})));
    EXPECT_TRUE(std::ranges::equal(ReadBack().GetBits(), Filled(BLUE, {8, 4}).GetBits()));
}

TEST_P(Drivers, SendsOnlyTheChangedBlocksOfACompressedTexture) {
    const auto compressed = [](uint32_t color, Coord2u dims) {
        CImage image(GR_FORMAT_DXT1, dims, 1);
        ImgBlt(image, Filled(color, dims));
        return image;
    };
    const HGrTexture texture = GrTextureCreate(compressed(RED, {16, 8}), GR_TEXTURE_ENABLE_MODIFICATION);
    const HGrMaterial material = GrMaterialCreate({{.texture = texture}}, GR_MATERIAL_INTERFACE);
    DrawRect({0, 0, 8, 4}, material);
    ReadBack();
    GrTextureCopy(texture, {8, 0}, GrTextureCreate(compressed(GREEN, {8, 8})));
    // The first blocks turn black behind the driver's back.
    const ImgConstView kept = IGrTextureGetServices().GetImage(IGrTextureGetDdiId(texture));
    for (const uint32_t level : {0, 1}) std::memset(const_cast<std::byte*>(kept.bits[level]), 0, 8);
    DrawRect({0, 0, 8, 4}, material);
    const CImage image = ReadBack();
    EXPECT_EQ(Pixel(image, 0, 0), RED);
    EXPECT_EQ(Pixel(image, 5, 0), GREEN);
    EXPECT_EQ(Pixel(image, 7, 3), GREEN);
}

TEST_P(Drivers, ChangesReachItsTextures) {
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

TEST_P(Drivers, SurvivesResetsAndNewSizes) {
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

INSTANTIATE_FOR_DRIVERS(Drivers);
