// Material files bring shaders and states, and model files vertices: whatever they are, a draw stays inside
// its buffers, textures and targets.
#include "Base/Rtl/ByteCursor.h"
#include "Engine/Gr/Shader/ShaderAssembler.h"
#include "Fuzz/Fuzz.h"
#include "Platform/Direct3d/Direct3d.h"

namespace {

struct Header {
    uint8_t renderStates[4][2], samplerStates[4][2], stageStates[4][2];  // which, and its value
    uint8_t format, isCube, isLines, unused;
    Coord4f vertices[3][2];
};

void UseShader(ID3dDevice& device, std::span<const uint32_t> tokens) {
    if (const auto shader = device.CreateVertexShader(tokens).object) device.SetVertexShader(shader);
    if (const auto shader = device.CreatePixelShader(tokens).object) device.SetPixelShader(shader);
}

}  // namespace

void FuzzInput(std::span<const std::byte> input) {
    ByteCursor cursor(input);
    const std::optional<Header> header = cursor.Read<Header>();
    if (!header) return;
    TArray<uint32_t> tokens;
    while (const std::optional<uint32_t> token = cursor.Read<uint32_t>()) tokens.Add(*token);

    CD3dMachine machine;
    machine.threads = 1;
    const auto device =
        CDirect3d(machine).CreateDevice(0, D3D_CREATE_HARDWARE_VERTICES, {.size = {67, 9}}).object;
    static const TArray<uint32_t> s_plain =
        ShaderAssemble("vs_1_1\ndcl_position v0\ndcl_texcoord v1\nmov oPos, v0\nmov oT0, v1\nmov oD0, v1")
            ->tokens;
    UseShader(*device, s_plain);
    UseShader(*device, tokens);
    for (const auto& [state, value] : header->renderStates)
        device->SetRenderState(ED3dRenderState{state}, value);
    for (const auto& [state, value] : header->samplerStates)
        device->SetSamplerState(0, ED3dSamplerState{state}, value);
    for (const auto& [state, value] : header->stageStates)
        device->SetStageState(0, ED3dStageState{state}, value);
    device->SetTexture(0, device
                              ->CreateTexture({.size = {15, 15},
                                               .levels = 4,
                                               .format = ED3dFormat{header->format},
                                               .isCube = header->isCube != 0})
                              .object);

    constexpr D3dVertexElement ELEMENTS[] = {{0, D3D_ELEMENT_FLOAT4, SHADER_USAGE_POSITION},
                                             {sizeof(Coord4f), D3D_ELEMENT_FLOAT4, SHADER_USAGE_TEXCOORD}};
    const auto buffer = device->CreateBuffer({.bytes = sizeof(header->vertices)}).object;
    std::span<std::byte> locked;
    buffer->Lock(0, 0, 0, locked);
    std::memcpy(locked.data(), header->vertices, locked.size());
    buffer->Unlock();
    device->SetDeclaration(device->CreateDeclaration(ELEMENTS).object);
    device->SetVertices(buffer, sizeof(header->vertices[0]));
    device->BeginScene();
    device->Draw(header->isLines & 1 ? D3D_LINES : D3D_TRIANGLES, 0, 1);
    device->EndScene();
    device->Present();
}

std::vector<ByteArray> FuzzSeeds() {
    const Header header = {
        {{D3D_RS_ALPHA_BLEND, 1}, {D3D_RS_STENCIL, 1}},
        {{D3D_SS_MIN_FILTER, D3D_FILTER_ANISOTROPIC}, {D3D_SS_MIP_FILTER, D3D_FILTER_LINEAR}},
        {},
        D3D_FORMAT_DXT5,
        false,
        false,
        0,
        {{{-1, 1, -1, 1}, {0, 0, 1, 1}}, {{9, 1, 1, 2}, {5, 0, 0, 1}}, {{-1, -2, 0.5f, 1}, {0, 9, 0, 1}}}};
    std::vector<ByteArray> seeds;
    for (const char* text :
         {"vs_2_0\ndcl_position v0\nmova a0.x, v0.x\nadd oPos, v0, c[a0.x + 3]\nexp oT0, v0.y",
          "ps_1_1\ntex t0\ntexbem t1, t0\nlrp r0, v0, t0, t1",
          "ps_3_0\ndefi i0, 2, 0, 0, 0\ndcl_texcoord v0\nrep i0\nif_lt v0.x, v0.y\n"
          "texldl r0, v0, s0\nelse\ntexkill v0\nendif\nendrep\nmov oC0, r0\nmov oDepth, r0.x"}) {
        seeds.emplace_back(std::as_bytes(std::span(&header, 1)));
        seeds.back().Append(std::as_bytes(std::span(ShaderAssemble(text)->tokens)));
    }
    return seeds;
}
