#include "Tests/Platform/Direct3d/D3dFixture.h"

TEST_F(D3dTest, PixelShadersOfEveryVersionCompute) {
    const struct {
        std::string_view text;
        uint32_t expected;
    } cases[] = {
        {"ps_1_1\ntex t0\nmul_x2 r0, t0, v0", 0x40804000},
        {"ps_1_1\nlrp r0.rgb, v0.a, c0, 1-v0\nmov_d2 r0.a, v0_bx2.r", 0x80207FDF},
        {"ps_1_1\ntexcoord t1\nmov r0, v0\ncnd r0, r0.a, t1, c0", 0xFF4080BF},
        {"ps_1_4\ntexcrd r1.rgb, t1\nphase\ntexld r0, r1\ncmp r0.rgb, v0_bias, r0, r1", 0x404040FF},
        {"ps_2_0\ndef c1, 2, 0.25, 0.5, 3\npow r0.r, c1.z, c1.w\nrsq r0.g, c1.x\nlog r0.b, -c1.y\nexp r0.a, "
         "r0.b\n"
         "mul r0.b, r0.b, -c1.y\nmov oC0, r0",
         0x4020B480},
        {"ps_2_0\ndcl t0\ndcl_2d s0\ntexld r0, t0, s0\ndp2add r0.r, c0, c0, r0.r\nnrm r1, c0\nmov r0.g, "
         "r1.z\n"
         "crs r2.xyz, c0, t0\nabs r0.b, r2.y\nmov oC0, r0",
         0x4090CC10},
        {"ps_3_0\ndefi i0, 3, 0, 0, 0\ndef c1, 0.125, 0, 1, 0.3\nmov r0, c1.yyyz\nrep i0\nadd r0.r, r0.r, "
         "c1.x\n"
         "if_gt r0.r, c1.w\nadd r0.g, r0.g, c1.x\nelse\nadd r0.b, r0.b, c1.x\nendif\nendrep\nmov oC0, r0",
         0xFF602040},
        {"ps_3_0\ndcl vPos.xy\ndef c1, 0.0625, 0, 0, 1\nmul r0, vPos, c1.x\ndsx r0.b, r0.x\nsincos r1.xy, "
         "c1.w\n"
         "mov r0.a, r1.y\nmov oC0, r0",
         0xD7503010},
        {"ps_2_0\ndef c1, -1, 0, 0, 0\nsub r0, c0, c0\nmul r1, r0, c1.x\nrcp r1.r, r1.r\nmad r0, r0, r1.r, "
         "c0\nmov oC0, r0",
         0xFF4080BF},
        {"ps_2_0\nmov r0, -c0\ntexkill r0\nmov oC0, c0", BLACK},
        {"ps_2_0\ndef c1, 2, 0, 0, 0\nmov oC0, c0\nmov oDepth, c1.x", BLACK},
    };
    UseTexture({{1, 1}, 1, D3D_FORMAT_A8R8G8B8}, {0x40404040});
    const Coord4f constant = {0.25f, 0.5f, 0.75f, 1};
    device->SetPixelConstants(0, {&constant, 1});
    device->SetRenderState(D3D_RS_DEPTH_COMPARE, D3D_COMPARE_LESS);
    for (const auto& [text, expected] : cases) {
        Clear(BLACK);
        UseShader(text);
        Cover(0x7FFF8000, 0.5f, {0.25f, 0.25f, 1, 1});
        const uint32_t color = Read(5, 3);
        EXPECT_TRUE(IsNear(color, expected)) << text;
    }
}

TEST_F(D3dTest, AddressesAreRoundedDownAndFindDefinitionsToo) {
    UseShader(
        "vs_1_1\ndcl_position v0\ndcl_color v1\ndef c12, 0, 0, 1, 1\ndef c0, 255.9, 0, 0, 0\nmov oPos, v0\n"
        "mul r0, v1.z, c0.x\nmov a0.x, r0\nmov oD0, c[a0.x+10]");
    const Coord4f colors[] = {{1, 0, 0, 1}, {0, 1, 0, 1}};
    device->SetVertexConstants(10, colors);
    for (const auto& [lowestByte, expected] : {std::pair(0u, RED), {1, GREEN}, {2, BLUE}, {255, 0}}) {
        Cover(lowestByte);
        EXPECT_EQ(Read(5, 5), expected);
    }
}

TEST_F(D3dTest, StagesCutTheirColoursAndMoveCoordinates) {
    UseTexture({{1, 1}, 1, D3D_FORMAT_A8R8G8B8}, {0x80C04020});
    device->SetRenderState(D3D_RS_TEXTURE_FACTOR, 0xFF808080);
    device->SetStageState(0, D3D_TS_COLOR_OP, D3D_OP_ADD);
    device->SetStageState(1, D3D_TS_COLOR_OP, D3D_OP_MODULATE);
    device->SetStageState(1, D3D_TS_COLOR_ARG_1, D3D_ARG_FACTOR | D3D_ARG_COMPLEMENT);
    Cover(0xFFC04020);
    EXPECT_TRUE(IsNear(Read(5, 5), 0x807F4020));

    UseTexture({{2, 1}, 1, D3D_FORMAT_V8U8}, {0x81008100});
    UseTexture({{2, 1}, 1, D3D_FORMAT_A8R8G8B8}, {RED, GREEN}, 1);
    device->SetStageState(0, D3D_TS_COLOR_OP, D3D_OP_BUMP);
    device->SetStageState(0, D3D_TS_BUMP_10, std::bit_cast<uint32_t>(-0.5f));
    device->SetStageState(1, D3D_TS_COLOR_ARG_1, D3D_ARG_TEXTURE);
    Cover(BLACK, 0.5f, {0.25f, 0, 0, 1});
    EXPECT_EQ(Read(5, 5), GREEN);
}

TEST_F(D3dTest, WrongOrTooAdvancedCodeIsRefused) {
    machine.adapters[0].caps.pixelShaderVersion = 0x200;
    machine.adapters[0].caps.maxVertexConstants = 96;
    for (const char* text :
         {"ps_3_0\nmov oC0, c0", "vs_1_1\nmov oPos, c96", "vs_2_0\nendif", "vs_2_0\nrep i0\nendif",
          "ps_2_0\ntexld r0, t0, s8", "ps_1_1\nmov r40, v0",
          "vs_2_0\ndefi i0, 255, 0, 0, 0\nrep i0\nrep i0\nrep i0\nendrep\nendrep\nendrep"}) {
        const TArray<uint32_t> tokens = ShaderAssemble(text)->tokens;
        EXPECT_EQ(device->CreateVertexShader(tokens).result, D3D_INVALID_CALL) << text;
        EXPECT_EQ(device->CreatePixelShader(tokens).result, D3D_INVALID_CALL) << text;
    }
}
