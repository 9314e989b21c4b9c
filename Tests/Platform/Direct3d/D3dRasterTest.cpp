#include <random>

#include "Tests/Platform/Direct3d/D3dFixture.h"

TEST_F(D3dTest, PixelCentresLieAtWholeCoordinatesAndTopAndLeftSidesCount) {
    Draw({{At(2, 2), RED},
          {At(7, 2), RED},
          {At(7, 5), RED},
          {At(2, 2), RED},
          {At(7, 5), RED},
          {At(2, 5), RED}});
    EXPECT_EQ(Count(RED), 5u * 3);
    EXPECT_EQ(Read(2, 2), RED);
    EXPECT_EQ(Read(6, 4), RED);
}

// Some of its corners lie far outside, where triangles are cut.
TEST_F(D3dTest, AMeshCoversEachPixelOnceOnAnyNumberOfThreads) {
    constexpr uint16_t SIDE = 60;
    std::mt19937 random(7);
    TArray<TestVertex> vertices;
    TArray<uint16_t> indices;
    for (uint16_t y = 0; y < SIDE; ++y) {
        for (uint16_t x = 0; x < SIDE; ++x) {
            const auto place = [&](uint16_t i) {
                return i == 0          ? -30000.f
                       : i == SIDE - 1 ? 30000.f
                                       : static_cast<float>(i * 12 + random() % 4) / 4 - 8;
            };
            vertices.Add({At(place(x), place(y), 0.5f, static_cast<float>(1 << random() % 3)), 0x00000001});
            const auto i = static_cast<uint16_t>(y * SIDE + x);
            if (x && y)
                for (const int back : {0, 1, SIDE + 1, 0, SIDE + 1, +SIDE})
                    indices.Add(static_cast<uint16_t>(i - back));
        }
    }
    for (const uint32_t threads : {1, 5}) {
        machine.threads = threads;
        Open();
        device->SetRenderState(D3D_RS_DEPTH_TEST, false);
        device->SetRenderState(D3D_RS_ALPHA_BLEND, true);
        device->SetRenderState(D3D_RS_DEST_BLEND, D3D_BLEND_ONE);
        device->SetVertices(MakeBuffer<TestVertex>(D3D_BUFFER_VERTICES, vertices), sizeof(TestVertex));
        device->SetIndices(MakeBuffer<uint16_t>(D3D_BUFFER_INDICES, indices));
        EXPECT_EQ(
            device->DrawIndexed(D3D_TRIANGLES, 0, SIDE * SIDE, 0, static_cast<uint32_t>(indices.Count() / 3)),
            D3D_OK);
        EXPECT_EQ(Count(BLACK + 1), WIDTH * HEIGHT) << threads;
    }
}

TEST_F(D3dTest, TrianglesAreCulledClippedAndKeptInTheViewport) {
    device->SetRenderState(D3D_RS_CULL_MODE, D3D_CULL_CLOCKWISE);
    Cover(RED);
    EXPECT_EQ(Count(RED), 0u);

    device->SetRenderState(D3D_RS_CULL_MODE, D3D_CULL_COUNTERCLOCKWISE);
    Draw({{At(0, -1, -0.495f), RED}, {At(300, -1, 2.505f), RED}, {At(0, 900, -0.495f), RED}});
    EXPECT_EQ(Count(RED), 100 * HEIGHT) << "depth lies within 0 to 1 from column 50 on";
    Draw({{At(0, 0), GREEN},
          {{NAN, 0, 0, 1}, GREEN},
          {At(0, 50), GREEN},
          {{}, GREEN},
          {{}, GREEN},
          {{}, GREEN}});
    EXPECT_EQ(Count(GREEN), 0u);

    device->SetViewport({61, 31, 70, 68});
    Clear(GREEN);
    EXPECT_EQ(Count(GREEN), 9u * 37);
    Cover(BLUE);
    EXPECT_EQ(Count(BLUE), 9u * 37);
    EXPECT_EQ(Count(GREEN), 0u);
}

// Also between triangles that have one colour each.
TEST_F(D3dTest, ValuesAreInterpolatedWithPerspective) {
    Draw({{At(50, 40), RED},
          {At(60, 40), RED},
          {At(60, 50), RED},
          {At(0, 0, 0.5f, 1), BLACK},
          {At(100, 0, 0.5f, 3), BLUE},
          {At(0, 60, 0.5f, 1), BLACK},
          {At(50, 40), GREEN},
          {At(60, 50), GREEN},
          {At(50, 50), GREEN}});
    EXPECT_TRUE(IsNear(Read(50, 0), BLACK + 0x40));
    EXPECT_EQ(Read(58, 42), RED);
    EXPECT_EQ(Read(52, 48), GREEN);
}

TEST_F(D3dTest, LinesHaveOnePixelForEachStep) {
    Draw({{At(10, 10), RED}, {At(110, 40), RED}, {At(130, 70), GREEN}, {At(120, 20), GREEN}}, D3D_LINES);
    EXPECT_NEAR(static_cast<double>(Count(RED)), 100, 1);
    EXPECT_NEAR(static_cast<double>(Count(GREEN)), 50, 1);
}

TEST_F(D3dTest, DepthAndStencilDecideAndOnlyPassingPixelsChangeThem) {
    Cover(RED, 0.5f);
    Cover(GREEN, 0.6f);
    EXPECT_EQ(Read(70, 70), RED);
    device->SetRenderState(D3D_RS_DEPTH_BIAS, std::bit_cast<uint32_t>(-0.2f));
    Cover(GREEN, 0.6f);
    EXPECT_EQ(Read(70, 70), GREEN);
    device->SetRenderState(D3D_RS_DEPTH_BIAS, 0);

    // Of the next three covers, one fails the depth test and one the alpha test, so the stencil counts to 1.
    device->SetRenderState(D3D_RS_STENCIL, true);
    device->SetRenderState(D3D_RS_STENCIL_PASS, D3D_STENCIL_INCREMENT);
    device->SetRenderState(D3D_RS_ALPHA_TEST, true);
    device->SetRenderState(D3D_RS_ALPHA_COMPARE, D3D_COMPARE_GREATER_EQUAL);
    device->SetRenderState(D3D_RS_ALPHA_REFERENCE, 0x80);
    device->SetRenderState(D3D_RS_COLOR_WRITES, 0);
    Cover(RED, 0.9f);
    Cover(0x7FFF0000, 0.1f);
    Cover(0x80FF0000, 0.3f);
    device->SetRenderState(D3D_RS_COLOR_WRITES, 0x4);
    device->SetRenderState(D3D_RS_STENCIL_COMPARE, D3D_COMPARE_EQUAL);
    device->SetRenderState(D3D_RS_STENCIL_REFERENCE, 1);
    Cover(0xFFFFFF40, 0.2f);
    Cover(0xFFFFFF80, 0.2f);
    EXPECT_EQ(Count(GREEN + 0x40), WIDTH * HEIGHT);
}

TEST_F(D3dTest, FogAndBlendingFollowThePixelShader) {
    const struct {
        ED3dBlend source, dest;
        uint32_t expected;
    } cases[] = {
        {D3D_BLEND_SOURCE_ALPHA, D3D_BLEND_INVERSE_SOURCE_ALPHA, 0x70705090},
        {D3D_BLEND_ONE, D3D_BLEND_ONE, 0xC0FFC0C0},
        {D3D_BLEND_DEST_COLOR, D3D_BLEND_SOURCE_COLOR, 0x40804000},
        {D3D_BLEND_ZERO, D3D_BLEND_INVERSE_SOURCE_COLOR, 0x600020C0},
        {D3D_BLEND_INVERSE_DEST_ALPHA, D3D_BLEND_DEST_ALPHA, 0x609F6060},
    };
    device->SetRenderState(D3D_RS_ALPHA_BLEND, true);
    for (const auto& [source, dest, expected] : cases) {
        Clear(0x804040C0);
        device->SetRenderState(D3D_RS_SOURCE_BLEND, source);
        device->SetRenderState(D3D_RS_DEST_BLEND, dest);
        Cover(0x40FF8000);
        EXPECT_TRUE(IsNear(Read(5, 5), expected)) << source << " " << dest;
    }
    device->SetRenderState(D3D_RS_ALPHA_BLEND, false);
    device->SetRenderState(D3D_RS_FOG, true);
    device->SetRenderState(D3D_RS_FOG_COLOR, BLUE);
    UseShader("ps_1_1\nadd r0, v0, v0");
    Cover(0x40FF0000, 0.5f, {0, 0, 0.25f, 1});
    EXPECT_TRUE(IsNear(Read(5, 5), 0x804000BF));
}

// Colours of what lies in front of others are found late, and the pictures must not show that.
TEST_F(D3dTest, LayersOfAllKindsGiveWhatTheyWouldOneByOne) {
    enum EKind : uint32_t { SOLID, HOLED, WITH_OWN_DEPTH, ADDED, CUT_AND_ADDED, RED_ONLY, KINDS };
    struct Pixel {
        uint32_t color = BLACK;
        float depth = 1;
    };
    for (const uint32_t threads : {1, 4}) {
        machine.threads = threads;
        Open();
        std::mt19937 random(3);
        TArray<Pixel> expected;
        expected.SetCount(WIDTH * HEIGHT);
        for (uint32_t layer = 0; layer < 150; ++layer) {
            const auto kind = EKind{static_cast<uint32_t>(random() % KINDS)};
            const float depth = static_cast<float>(1 + random() % 16) / 32;
            const bool isKept = random() % 2;
            const uint32_t color = (isKept ? 0xFF000000 : 0x40000000) | (random() & 0x1F1F1F);
            const float left = static_cast<float>(random() % WIDTH),
                        top = static_cast<float>(random() % HEIGHT);
            const float right = left + static_cast<float>(1 + random() % 70),
                        bottom = top + static_cast<float>(1 + random() % 40);

            device->SetRenderState(D3D_RS_ALPHA_TEST, kind == HOLED);
            device->SetRenderState(D3D_RS_ALPHA_COMPARE, D3D_COMPARE_GREATER_EQUAL);
            device->SetRenderState(D3D_RS_ALPHA_REFERENCE, 0x80);
            const bool isAdded = kind == ADDED || kind == CUT_AND_ADDED;
            device->SetRenderState(D3D_RS_ALPHA_BLEND, isAdded);
            device->SetRenderState(D3D_RS_DEST_BLEND, D3D_BLEND_ONE);
            device->SetRenderState(D3D_RS_DEPTH_WRITE, kind != ADDED);
            device->SetRenderState(D3D_RS_COLOR_WRITES, kind == RED_ONLY ? 1 : 0xF);
            const float cut = left + static_cast<float>(random() % 40);
            const Coord4f constant = {depth, cut, 0, 0};
            device->SetPixelConstants(0, {&constant, 1});
            device->SetPixelShader(nullptr);
            if (kind == WITH_OWN_DEPTH) UseShader("ps_2_0\nmov oC0, v0\nmov oDepth, c0.x");
            if (kind == CUT_AND_ADDED)
                UseShader("ps_3_0\ndcl_color v0\ndcl vPos.xy\nsub r0, vPos.x, c0.y\ntexkill r0\nmov oC0, v0");
            const float drawnDepth = kind == WITH_OWN_DEPTH ? 0.25f : depth;
            const auto corner = [&](float x, float y) {
                return TestVertex{At(x - 0.5f, y - 0.5f, drawnDepth), color};
            };
            Draw({corner(left, top), corner(right, top), corner(right, bottom), corner(left, top),
                  corner(right, bottom), corner(left, bottom)});

            for (uint32_t i = 0; i < expected.Count(); ++i) {
                const auto x = static_cast<float>(i % WIDTH), y = static_cast<float>(i / WIDTH);
                auto& [was, nearest] = expected[i];
                if (x < left || x >= right || y < top || y >= bottom || depth > nearest) continue;
                if ((kind == HOLED && !isKept) || (kind == CUT_AND_ADDED && x < cut)) continue;
                if (kind != ADDED) nearest = depth;
                if (kind == RED_ONLY) {
                    was = (was & ~0xFF0000u) | (color & 0xFF0000);
                } else if (isAdded) {
                    uint32_t sum = 0;
                    for (uint32_t shift = 0; shift < 32; shift += 8)
                        sum |= std::min((was >> shift & 0xFF) + (color >> shift & 0xFF), 0xFFu) << shift;
                    was = sum;
                } else {
                    was = color;
                }
            }
        }
        const TArray<uint32_t> picture = Read();
        size_t wrong = 0;
        for (size_t i = 0; i < picture.Count(); ++i) wrong += picture[i] != expected[i].color;
        EXPECT_EQ(wrong, 0u) << threads << " threads";
    }
}
