#include <malloc.h>

#include <fstream>
#include <random>

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Img/ImgDxt.h"
#include "Tests/Platform/Direct3d/D3dFixture.h"

using Colors = TArray<uint32_t>;

TEST_F(D3dTest, FormatsAreRead) {
    const struct {
        ED3dFormat format;
        uint32_t bits, expected;
    } cases[] = {
        {D3D_FORMAT_X8R8G8B8, 0x00123456, 0xFF123456},
        {D3D_FORMAT_R8G8B8, 0x77123456, 0xFF123456},
        {D3D_FORMAT_A4R4G4B4, 0x1234, 0x11223344},
        {D3D_FORMAT_A1R5G5B5, 0xFC10, 0xFFFF0084},
        {D3D_FORMAT_X1R5G5B5, 0x03E0, 0xFF00FF00},
        {D3D_FORMAT_R5G6B5, 0x841F, 0xFF8482FF},
        {D3D_FORMAT_A8L8, 0x1234, 0x12343434},
        {D3D_FORMAT_A4L4, 0x12, 0x11222222},
        {D3D_FORMAT_L8, 0x12, 0xFF121212},
        {D3D_FORMAT_A8, 0x12, 0x12000000},
        {D3D_FORMAT_V8U8, 0x817F, 0xFFFF00FF},
        {D3D_FORMAT_R32F, std::bit_cast<uint32_t>(0.2f), 0xFF33FFFF},
    };
    for (const auto& [format, bits, expected] : cases) {
        UseTexture({{4, 1}, 1, format}, {bits});
        Cover(BLACK);
        EXPECT_EQ(Read(5, 5), expected) << format;
    }
}

TEST_F(D3dTest, BlocksAreReadAsTheImageCodecReadsThem) {
    std::mt19937 random(3);
    for (const auto& [format, own] : {std::pair(D3D_FORMAT_DXT1, GR_FORMAT_DXT1),
                                      {D3D_FORMAT_DXT3, GR_FORMAT_DXT3},
                                      {D3D_FORMAT_DXT5, GR_FORMAT_DXT5}}) {
        constexpr uint32_t BLOCKS = 16;
        Colors words, expected;
        words.SetCount(BLOCKS * ImgDxtGetBlockBytes(own) / 4);
        std::ranges::generate(words, std::ref(random));
        // Beside an alpha half a GPU knows four colours only, so no block asks for three there.
        for (size_t i = 2; own != GR_FORMAT_DXT1 && i < words.Count(); i += 4)
            words[i] = (words[i] | 0x8000) & 0x7FFFFFFF;
        expected.SetCount(4 * WIDTH);
        ImgDxtDecode(own, expected.data(), WIDTH * 4, std::as_bytes(std::span(words)).data(), BLOCKS);
        // The codec gives transparent texels a colour, which a GPU doesn't.
        if (own == GR_FORMAT_DXT1)
            std::ranges::replace_if(
                expected, [](uint32_t color) { return color < BLACK; }, 0);
        UseTexture({{4 * BLOCKS, 4}, 1, format}, words);
        Clear(0);
        DrawRect({0, 0, 4 * BLOCKS, 4}, {0, 0, 1, 1});
        const Colors seen = Read();
        for (size_t i = 0; i < expected.Count(); ++i)
            ASSERT_TRUE(IsNear(seen[i], expected[i])) << format << " " << i;
    }
}

TEST_F(D3dTest, CoordinatesWrapMirrorAndClamp) {
    UseTexture({{3, 1}, 1, D3D_FORMAT_A8R8G8B8}, {0, 40, 200});
    const auto draw = [&](ED3dAddress address, ED3dFilter filter, float shift) {
        device->SetSamplerState(0, D3D_SS_ADDRESS_U, address);
        device->SetSamplerState(0, D3D_SS_MAG_FILTER, filter);
        device->SetSamplerState(0, D3D_SS_MIN_FILTER, filter);
        DrawRect({0, 0, 9, 1}, {shift - 1, 0, shift + 2, 1});
        return ReadRow(9);
    };
    EXPECT_EQ(draw(D3D_ADDRESS_WRAP, D3D_FILTER_POINT, 0.1f), Colors({0, 40, 200, 0, 40, 200, 0, 40, 200}));
    EXPECT_EQ(draw(D3D_ADDRESS_MIRROR, D3D_FILTER_LINEAR, 0), Colors({200, 40, 0, 0, 40, 200, 200, 40, 0}));
    EXPECT_EQ(draw(D3D_ADDRESS_WRAP, D3D_FILTER_LINEAR, 1.f / 6),
              Colors({20, 120, 100, 20, 120, 100, 20, 120, 100}));
    EXPECT_EQ(draw(D3D_ADDRESS_CLAMP, D3D_FILTER_LINEAR, 1.f / 6),
              Colors({0, 0, 0, 20, 120, 200, 200, 200, 200}));
}

// What two samplers share is read once, but only where they really read the same.
TEST_F(D3dTest, SamplersOfOneTextureReadItEachInItsOwnWay) {
    const auto texture = UseTexture({{4, 1}, 1, D3D_FORMAT_A8R8G8B8}, {0xFF400000, BLACK, BLACK, 0xFF000080});
    device->SetTexture(1, texture);
    UseShader("ps_1_1\ntex t0\ntex t1\nadd r0, t0, t1");
    const auto read = [&] {
        Cover(BLACK, 0.5f, {1.125f, 0.5f, 0, 1});
        return Read(5, 5);
    };
    EXPECT_EQ(read(), 0xFF800000);
    device->SetSamplerState(1, D3D_SS_ADDRESS_U, D3D_ADDRESS_CLAMP);
    EXPECT_EQ(read(), 0xFF400080);

    // A texture of a single colour needs no reading, until there are others.
    Fill(*texture, {GREEN, GREEN, GREEN, GREEN});
    EXPECT_EQ(read(), GREEN);
    Fill(*texture, {RED, GREEN, GREEN, GREEN});
    EXPECT_EQ(read(), 0xFFFFFF00);
}

TEST_F(D3dTest, TheLevelFollowsTheSlopesTheFiltersAndTheDetail) {
    const auto texture = UseTexture({{8, 8}, 4, D3D_FORMAT_A8R8G8B8}, {0});
    for (uint32_t level = 1; level < 4; ++level) {
        Colors texels;
        for (uint32_t i = 0; i < 64u >> 2 * level; ++i) texels.Add(level * 60);
        Fill(*texture, texels, level);
    }
    const auto draw = [&](float texelsAcross, float texelsDown) {
        DrawRect({0, 0, 8, 8}, {0, 0, texelsAcross, texelsDown});
        return Read(3, 3);
    };
    EXPECT_EQ(draw(4, 1), 0u);
    device->SetSamplerState(0, D3D_SS_MIP_FILTER, D3D_FILTER_POINT);
    EXPECT_EQ(draw(1, 3), 120u);
    EXPECT_EQ(draw(100, 1), 180u);
    device->SetSamplerState(0, D3D_SS_MIP_FILTER, D3D_FILTER_LINEAR);
    device->SetSamplerState(0, D3D_SS_MIP_BIAS, std::bit_cast<uint32_t>(-0.5f));
    EXPECT_TRUE(IsNear(draw(4, 1), 90));
    device->SetSamplerState(0, D3D_SS_MIN_FILTER, D3D_FILTER_ANISOTROPIC);
    device->SetSamplerState(0, D3D_SS_MAX_ANISOTROPY, 4);
    EXPECT_TRUE(IsNear(draw(8, 1), 30));
    texture->SetDetail(2);
    EXPECT_EQ(draw(1, 1), 120u);
}

TEST_F(D3dTest, DirectionsFindTheirFaceOfACube) {
    const auto cube = UseTexture({.size = {2, 2}, .format = D3D_FORMAT_A8R8G8B8, .isCube = true}, {0});
    for (uint32_t face = 0; face < 6; ++face)
        Fill(*cube, {face * 16, face * 16 + 1, face * 16 + 2, face * 16 + 3}, 0, face);
    // Each direction leads to the upper right texel of its face.
    const Coord4f directions[] = {{2, 1, -1, 1}, {-2, 1, 1, 1}, {1, 2, -1, 1},
                                  {1, -2, 1, 1}, {1, 1, 2, 1},  {-1, 1, -2, 1}};
    for (uint32_t face = 0; face < 6; ++face) {
        Cover(BLACK, 0.5f, directions[face]);
        EXPECT_EQ(Read(5, 5), face * 16 + 1);
    }
    for (const float nonsense : {0.f, NAN, INFINITY}) Cover(BLACK, 0.5f, {nonsense, nonsense, nonsense, 1});
    EXPECT_LT(Read(5, 5), 6u * 16);
}

TEST_F(D3dTest, DrawsSeeTexturesAndBuffersAsTheyWereThen) {
    const auto texture = UseTexture({{2, 1}, 1, D3D_FORMAT_A8R8G8B8}, {RED, RED});
    DrawRect({0, 0, 2, 1}, {0, 0, 1, 1});
    Fill(*texture, {GREEN, GREEN}, 0, 0, D3D_LOCK_NO_DIRTY);
    texture->AddDirtyRect({1, 0, 2, 1});
    DrawRect({2, 0, 4, 1}, {0, 0, 1, 1});
    EXPECT_EQ(ReadRow(4), Colors({RED, RED, RED, GREEN}));

    TArray<TestVertex> corners = {{At(0, 10)}, {At(20, 10)}, {At(0, 30)}};
    const auto buffer = MakeBuffer<TestVertex>(D3D_BUFFER_VERTICES, corners);
    device->SetVertices(buffer, sizeof(TestVertex));
    device->Draw(D3D_TRIANGLES, 0, 1);
    corners[1] = corners[0];
    Write<TestVertex>(*buffer, corners, D3D_LOCK_DISCARD);
    EXPECT_EQ(Read(5, 15), RED);
}

TEST_F(D3dTest, TargetsAreDrawnIntoCopiedAndSampled) {
    const auto make = [&](ED3dFormat format, ED3dUsage usage) {
        return device->CreateTexture({{WIDTH, HEIGHT}, 1, format, usage, D3D_POOL_DEFAULT}).object;
    };
    const auto color = make(D3D_FORMAT_X8R8G8B8, D3D_USAGE_RENDER_TARGET);
    const auto depth = make(D3D_FORMAT_INTZ, D3D_USAGE_DEPTH_STENCIL);
    device->SetRenderTarget(color->GetSurface(0));
    device->SetDepthSurface(depth->GetSurface(0));
    Clear(0);
    Cover(0x00400000, 0.25f);
    device->SetRenderTarget(device->GetBackBuffer());
    device->SetDepthSurface(nullptr);
    device->SetTexture(0, color);
    device->SetTexture(1, depth);
    UseShader("ps_1_1\ntex t0\ntex t1\nmov r0, t0\nadd r0.rgb, t0, t1");
    Cover(BLACK);
    EXPECT_TRUE(IsNear(Read(5, 5), 0xFF804040));

    EXPECT_EQ(device->StretchRect(*color->GetSurface(0), *device->GetBackBuffer(), D3D_FILTER_NONE), D3D_OK);
    EXPECT_EQ(Count(0xFF400000), WIDTH * HEIGHT);

    // Water shows the picture that it is drawn into.
    device->SetRenderTarget(color->GetSurface(0));
    UseShader("ps_1_1\ntex t0\nadd r0, t0, t0");
    Cover(BLACK);
    device->StretchRect(*color->GetSurface(0), *device->GetBackBuffer(), D3D_FILTER_NONE);
    EXPECT_EQ(Count(0xFF800000), WIDTH * HEIGHT);
}

TEST_F(D3dTest, ATextureThatWasNotDrawnForAWhileTakesOnlyItsOwnBytes) {
    struct : IClock {
        uint32_t ms = 0;
        uint32_t GetMs() override { return ms; }
        uint64_t GetFileTime() override { return 0; }
    } clock;
    PropContext context(true, &clock);
    const CPropScope scope(&context);
    const auto getHeap = [] { return mallinfo2().uordblks + mallinfo2().hblkhd; };
    const auto present = [&] {
        device->EndScene();
        EXPECT_EQ(device->Present(), D3D_OK);
        device->BeginScene();
    };

    constexpr uint32_t SIDE = 512, IMAGE_BYTES = SIDE * SIDE * 4;
    TArray<uint32_t> texels;
    texels.SetCount(SIDE * SIDE / 4);
    std::ranges::fill(texels, 0x40404040);
    const auto texture = UseTexture({{SIDE, SIDE}, 1, D3D_FORMAT_L8}, texels);
    present();
    Cover(BLACK);
    EXPECT_EQ(Read(5, 5), 0xFF404040);

    const size_t before = getHeap();
    clock.ms += 10'000;
    present();
    EXPECT_GT(getHeap() + IMAGE_BYTES / 2, before);
    clock.ms += 20'000;
    present();
    if (before) {  // the sanitizers' heap says nothing
        EXPECT_LT(getHeap() + IMAGE_BYTES / 2, before);
    }
    Cover(RED);
    EXPECT_EQ(Read(5, 5), 0xFF404040);
}

TEST_F(D3dTest, OfALargeTextureOnlyTheRowsThatAreSeenTakeMemory) {
    constexpr uint32_t SIDE = 2048, ROWS = 20;
    Colors texels;
    for (uint32_t i = 0; i < SIDE * SIDE; ++i) texels.Add(BLACK | i / SIDE * 32 | i % 32);
    const auto texture = UseTexture({{SIDE, SIDE}, 1, D3D_FORMAT_A8R8G8B8}, texels);
    device->SetSamplerState(0, D3D_SS_MAG_FILTER, D3D_FILTER_LINEAR);
    device->SetSamplerState(0, D3D_SS_MIN_FILTER, D3D_FILTER_LINEAR);
    const auto draw = [&](uint32_t y, float firstRow) {
        DrawRect({0, float(y), WIDTH, float(y + ROWS)},
                 {0, firstRow / SIDE, float(WIDTH) / SIDE, (firstRow + ROWS) / SIDE});
    };
    const auto expectRows = [&](uint32_t y, uint32_t firstRow) {
        const Colors seen = Read();
        for (uint32_t i = 0; i < ROWS * WIDTH; ++i)
            ASSERT_TRUE(
                IsNear(seen[y * WIDTH + i], texels[(firstRow + i / WIDTH) % SIDE * SIDE + i % WIDTH], 2))
                << i;
    };
    const auto getResidentBytes = [] {
        size_t pages = 0;
        std::ifstream("/proc/self/statm") >> pages >> pages;
        return pages * 4096;
    };
    Read();
    const size_t before = getResidentBytes();
    draw(0, -10);
    expectRows(0, SIDE - 10);
    EXPECT_LT(getResidentBytes(), before + texels.Count());

    // What is drawn later needs other rows, but as they are now.
    draw(20, 777);
    Fill(*texture, {RED});
    draw(40, 0);
    expectRows(20, 777);
    texels[0] = RED;
    expectRows(40, 0);
}
