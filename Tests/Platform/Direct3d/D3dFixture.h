// A device without a window, and short ways to draw with it.
#pragma once

#include <gtest/gtest.h>

#include "Engine/Gr/Shader/ShaderAssembler.h"
#include "Platform/Direct3d/Direct3d.h"

struct TestVertex {
    Coord4f position;
    uint32_t color = 0xFFFFFFFF;
    Coord4f coords = {0, 0, 0, 1};
};

class D3dTest : public testing::Test {
protected:
    // No multiple of a tile or a group.
    static constexpr uint32_t WIDTH = 150, HEIGHT = 75;
    static constexpr uint32_t BLACK = 0xFF000000, RED = 0xFFFF0000, GREEN = 0xFF00FF00, BLUE = 0xFF0000FF;
    static constexpr D3dPresentation PRESENTATION = {.size = {WIDTH, HEIGHT}, .format = D3D_FORMAT_A8R8G8B8};
    static constexpr std::string_view PASS_ON =
        "vs_1_1\ndcl_position v0\ndcl_color v1\ndcl_texcoord v2\n"
        "mov oPos, v0\nmov oD0, v1\nmov oT0, v2\nmov oT1, v2\nmov oFog, v2.z\n";

    D3dTest() { Open(); }

    void Open() {
        device = nullptr;
        device = CDirect3d(machine).CreateDevice(0, D3D_CREATE_HARDWARE_VERTICES, PRESENTATION).object;
        Prepare();
    }
    void Prepare() {
        constexpr D3dVertexElement ELEMENTS[] = {
            {offsetof(TestVertex, position), D3D_ELEMENT_FLOAT4, SHADER_USAGE_POSITION},
            {offsetof(TestVertex, color), D3D_ELEMENT_COLOR, SHADER_USAGE_COLOR},
            {offsetof(TestVertex, coords), D3D_ELEMENT_FLOAT4, SHADER_USAGE_TEXCOORD}};
        device->SetDeclaration(device->CreateDeclaration(ELEMENTS).object);
        UseShader(PASS_ON);
        device->SetRenderState(D3D_RS_CULL_MODE, D3D_CULL_NONE);
        device->SetStageState(0, D3D_TS_COLOR_OP, D3D_OP_SELECT_2);
        device->SetStageState(0, D3D_TS_ALPHA_OP, D3D_OP_SELECT_2);
        device->BeginScene();
        Clear(BLACK);
    }
    void Clear(uint32_t color) {
        device->Clear(D3D_CLEAR_COLOR | D3D_CLEAR_DEPTH | D3D_CLEAR_STENCIL, color, 1, 0);
    }

    void UseShader(std::string_view text) {
        const TArray<uint32_t> tokens = ShaderAssemble(text)->tokens;
        if (text.starts_with("vs")) {
            const auto [shader, result] = device->CreateVertexShader(tokens);
            EXPECT_EQ(result, D3D_OK) << text;
            device->SetVertexShader(shader);
        } else {
            const auto [shader, result] = device->CreatePixelShader(tokens);
            EXPECT_EQ(result, D3D_OK) << text;
            device->SetPixelShader(shader);
        }
    }

    template <class T>
    static void Write(ID3dBuffer& buffer, std::span<const T> items, uint32_t flags = 0) {
        std::span<std::byte> locked;
        ASSERT_EQ(buffer.Lock(0, 0, flags, locked), D3D_OK);
        std::ranges::copy(std::as_bytes(items), locked.begin());
        buffer.Unlock();
    }
    template <class T>
    std::shared_ptr<ID3dBuffer> MakeBuffer(ED3dBufferKind kind, std::span<const T> items) {
        auto buffer =
            device->CreateBuffer({kind, static_cast<uint32_t>(items.size_bytes()), D3D_POOL_SYSTEM}).object;
        Write(*buffer, items);
        return buffer;
    }
    static void Fill(ID3dTexture& texture, const TArray<uint32_t>& words, uint32_t level = 0,
                     uint32_t face = 0, uint32_t flags = 0) {
        const std::shared_ptr<ID3dSurface> surface = texture.GetSurface(level, face);
        D3dLockedRect locked;
        ASSERT_EQ(surface->Lock(locked, flags), D3D_OK);
        std::memcpy(locked.bits, words.data(), words.Count() * sizeof(uint32_t));
        surface->Unlock();
    }
    std::shared_ptr<ID3dTexture> UseTexture(const D3dTextureDesc& desc, const TArray<uint32_t>& words,
                                            uint32_t sampler = 0) {
        auto texture = device->CreateTexture(desc).object;
        Fill(*texture, words);
        device->SetTexture(sampler, texture);
        device->SetStageState(sampler, D3D_TS_COLOR_OP, D3D_OP_SELECT_1);
        device->SetStageState(sampler, D3D_TS_ALPHA_OP, D3D_OP_SELECT_1);
        return texture;
    }

    static Coord4f At(float x, float y, float depth = 0.5f, float w = 1) {
        return {(x * 2 / WIDTH - 1) * w, (1 - y * 2 / HEIGHT) * w, depth * w, w};
    }
    ED3dResult Draw(const TArray<TestVertex>& vertices, ED3dPrimitive primitive = D3D_TRIANGLES) {
        device->SetVertices(MakeBuffer<TestVertex>(D3D_BUFFER_VERTICES, vertices), sizeof(TestVertex));
        return device->Draw(primitive, 0,
                            static_cast<uint32_t>(vertices.Count() / (primitive == D3D_LINES ? 2 : 3)));
    }
    // Over all pixels, with the same values everywhere.
    ED3dResult Cover(uint32_t color, float depth = 0.5f, Coord4f coords = {0, 0, 0, 1}) {
        return Draw({{At(-1, -1, depth), color, coords},
                     {At(400, -1, depth), color, coords},
                     {At(-1, 400, depth), color, coords}});
    }
    // Over these pixels, with the coordinates at their outer edges.
    void DrawRect(RectF pixels, RectF coords) {
        const auto corner = [](float x, float y, float u, float v) {
            return TestVertex{At(x - 0.5f, y - 0.5f), 0xFFFFFFFF, {u, v, 0, 1}};
        };
        const TestVertex a = corner(pixels.x0, pixels.y0, coords.x0, coords.y0);
        const TestVertex c = corner(pixels.x1, pixels.y1, coords.x1, coords.y1);
        Draw({a, corner(pixels.x1, pixels.y0, coords.x1, coords.y0), c, a, c,
              corner(pixels.x0, pixels.y1, coords.x0, coords.y1)});
    }

    TArray<uint32_t> Read() {
        const auto copy =
            device->CreateSurface({{WIDTH, HEIGHT}, D3D_FORMAT_A8R8G8B8, D3D_USAGE_PLAIN, D3D_POOL_SYSTEM})
                .object;
        EXPECT_EQ(device->GetRenderTargetData(*device->GetBackBuffer(), *copy), D3D_OK);
        D3dLockedRect locked;
        copy->Lock(locked, D3D_LOCK_READ_ONLY);
        return TArray<uint32_t>(std::span(reinterpret_cast<const uint32_t*>(locked.bits), WIDTH * HEIGHT));
    }
    uint32_t Read(uint32_t x, uint32_t y) { return Read()[y * WIDTH + x]; }
    TArray<uint32_t> ReadRow(uint32_t count) { return TArray<uint32_t>(std::span(Read().data(), count)); }
    size_t Count(uint32_t color) { return static_cast<size_t>(std::ranges::count(Read(), color)); }

    static testing::AssertionResult IsNear(uint32_t color, uint32_t expected, int tolerance = 1) {
        for (uint32_t shift = 0; shift < 32; shift += 8)
            if (std::abs(static_cast<int>(color >> shift & 0xFF) -
                         static_cast<int>(expected >> shift & 0xFF)) > tolerance)
                return testing::AssertionFailure() << StrPrintf("%08x instead of %08x", color, expected);
        return testing::AssertionSuccess();
    }

    CD3dMachine machine;
    std::shared_ptr<ID3dDevice> device;
};
