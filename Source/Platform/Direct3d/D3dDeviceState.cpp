#include "Platform/Direct3d/D3dDeviceState.h"

#include "Platform/Direct3d/D3dFormat.h"

namespace {

constexpr uint32_t ALL_CHANNELS = 0xF;

uint32_t GetOutcomes(bool isOn, uint32_t compare) {
    return isOn && compare >= D3D_COMPARE_NEVER && compare <= D3D_COMPARE_ALWAYS ? compare - D3D_COMPARE_NEVER
                                                                                 : SOFT_ANY_OUTCOME;
}

uint32_t GetColorMask(uint32_t writes, ESoftTexel kind) {
    if (kind == SOFT_TEXEL_FLOAT) return writes & 1 ? ~0u : 0;
    constexpr uint32_t CHANNELS[] = {0x00FF0000, 0x0000FF00, 0x000000FF, 0xFF000000};
    uint32_t mask = 0;
    for (uint32_t i = 0; i < (kind == SOFT_TEXEL_OPAQUE ? 3 : 4); ++i)
        if (writes >> i & 1) mask |= CHANNELS[i];
    return mask;
}

}  // namespace

Coord4f D3dUnpackColor(uint32_t argb) {
    const auto channel = [argb](uint32_t shift) { return static_cast<float>(argb >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0), channel(24)};
}

D3dDeviceState::D3dDeviceState() {
    render[D3D_RS_FILL_MODE] = D3D_FILL_SOLID;
    render[D3D_RS_SOURCE_BLEND] = D3D_BLEND_ONE;
    render[D3D_RS_DEST_BLEND] = D3D_BLEND_ZERO;
    render[D3D_RS_CULL_MODE] = D3D_CULL_COUNTERCLOCKWISE;
    render[D3D_RS_ALPHA_COMPARE] = render[D3D_RS_STENCIL_COMPARE] = D3D_COMPARE_ALWAYS;
    render[D3D_RS_STENCIL_PASS] = D3D_STENCIL_KEEP;
    render[D3D_RS_DEPTH_TEST] = render[D3D_RS_DEPTH_WRITE] = render[D3D_RS_MULTISAMPLE] = true;
    render[D3D_RS_DEPTH_COMPARE] = D3D_COMPARE_LESS_EQUAL;
    render[D3D_RS_COLOR_WRITES] = ALL_CHANNELS;
    render[D3D_RS_TEXTURE_FACTOR] = 0xFFFFFFFF;
    for (uint32_t i = 0; i < D3D_STAGES; ++i) {
        auto& sampler = samplers[i];
        sampler[D3D_SS_ADDRESS_U] = sampler[D3D_SS_ADDRESS_V] = sampler[D3D_SS_ADDRESS_W] = D3D_ADDRESS_WRAP;
        sampler[D3D_SS_MAG_FILTER] = sampler[D3D_SS_MIN_FILTER] = D3D_FILTER_POINT;
        sampler[D3D_SS_MAX_ANISOTROPY] = 1;
        auto& stage = stages[i];
        stage[D3D_TS_COLOR_OP] = i ? D3D_OP_DISABLE : D3D_OP_MODULATE;
        stage[D3D_TS_ALPHA_OP] = i ? D3D_OP_DISABLE : D3D_OP_SELECT_1;
        stage[D3D_TS_COLOR_ARG_1] = stage[D3D_TS_ALPHA_ARG_1] = D3D_ARG_TEXTURE;
        stage[D3D_TS_COLOR_ARG_2] = stage[D3D_TS_ALPHA_ARG_2] = D3D_ARG_CURRENT;
        stage[D3D_TS_COORD_INDEX] = i;
    }
}

SoftStates D3dDeviceState::GetStates() const {
    const bool testsDepth = depth && render[D3D_RS_DEPTH_TEST];
    const bool hasStencil = depth && depth->GetDesc().format != D3D_FORMAT_D16 && render[D3D_RS_STENCIL];
    const bool blends = render[D3D_RS_ALPHA_BLEND];
    return {
        .viewport = viewport,
        .cull = ED3dCull{render[D3D_RS_CULL_MODE]},
        .isWireframe = render[D3D_RS_FILL_MODE] == D3D_FILL_WIREFRAME,
        .depthOutcomes = GetOutcomes(testsDepth, render[D3D_RS_DEPTH_COMPARE]),
        .writesDepth = testsDepth && render[D3D_RS_DEPTH_WRITE],
        .depthBias = std::bit_cast<float>(render[D3D_RS_DEPTH_BIAS]),
        .stencilOutcomes = GetOutcomes(hasStencil, render[D3D_RS_STENCIL_COMPARE]),
        .stencilPass = hasStencil ? ED3dStencil{render[D3D_RS_STENCIL_PASS]} : D3D_STENCIL_KEEP,
        .stencilReference = static_cast<uint8_t>(render[D3D_RS_STENCIL_REFERENCE]),
        .sourceBlend = blends ? ED3dBlend{render[D3D_RS_SOURCE_BLEND]} : D3D_BLEND_ONE,
        .destBlend = blends ? ED3dBlend{render[D3D_RS_DEST_BLEND]} : D3D_BLEND_ZERO,
        .colorMask = GetColorMask(render[D3D_RS_COLOR_WRITES], D3dFormatGetTexel(target->GetDesc().format)),
    };
}

// Returns a value for SoftPixelOptions::twins.
uint8_t D3dDeviceState::FindTwin(uint32_t sampler) const {
    const uint32_t used = pixelShader ? pixelShader->GetSamplers() : ~0u;
    if (!textures[sampler] || !(used >> sampler & 1)) return 0;
    for (uint8_t i = 0; i < sampler; ++i)
        if (textures[i] == textures[sampler] && used >> i & 1 && samplers[i] == samplers[sampler])
            return i + 1;
    return 0;
}

SoftPixelOptions D3dDeviceState::GetPixelOptions() const {
    SoftPixelOptions options;
    options.alphaOutcomes =
        static_cast<uint8_t>(GetOutcomes(render[D3D_RS_ALPHA_TEST], render[D3D_RS_ALPHA_COMPARE]));
    options.hasFog = render[D3D_RS_FOG];
    for (uint32_t i = 0; i < D3D_STAGES; ++i) {
        const auto read = [&](ED3dStageState state) { return static_cast<uint8_t>(stages[i][state]); };
        if (!pixelShader && read(D3D_TS_COLOR_OP) == D3D_OP_DISABLE) break;
        if (textures[i] && textures[i]->GetDesc().isCube) options.cubes |= 1 << i;
        if (stages[i][D3D_TS_TRANSFORM_FLAGS] & D3D_TRANSFORM_PROJECTED) options.projected |= 1 << i;
        options.twins[i] = FindTwin(i);
        if (pixelShader) continue;
        options.stages[i] = {{read(D3D_TS_COLOR_OP), {read(D3D_TS_COLOR_ARG_1), read(D3D_TS_COLOR_ARG_2)}},
                             {read(D3D_TS_ALPHA_OP), {read(D3D_TS_ALPHA_ARG_1), read(D3D_TS_ALPHA_ARG_2)}},
                             static_cast<uint8_t>(read(D3D_TS_COORD_INDEX) % D3D_STAGES)};
    }
    return options;
}

SoftSampler D3dDeviceState::GetSampler(uint32_t sampler, uint32_t maxAnisotropy) const {
    const auto& states = samplers[sampler];
    return {
        .image = nullptr,
        .addressU = ED3dAddress{states[D3D_SS_ADDRESS_U]},
        .addressV = ED3dAddress{states[D3D_SS_ADDRESS_V]},
        .magFilter = ED3dFilter{states[D3D_SS_MAG_FILTER]},
        .minFilter = ED3dFilter{states[D3D_SS_MIN_FILTER]},
        .mipFilter = ED3dFilter{states[D3D_SS_MIP_FILTER]},
        .mipBias = std::bit_cast<float>(states[D3D_SS_MIP_BIAS]),
        .maxAnisotropy = std::max(std::min(states[D3D_SS_MAX_ANISOTROPY], maxAnisotropy), 1u),
    };
}

void D3dDeviceState::FillPixelRegisters() {
    pixelConstants[SOFT_REGISTER_FACTOR] = D3dUnpackColor(render[D3D_RS_TEXTURE_FACTOR]);
    pixelConstants[SOFT_REGISTER_FOG_COLOR] = D3dUnpackColor(render[D3D_RS_FOG_COLOR]);
    pixelConstants[SOFT_REGISTER_ALPHA_REFERENCE].x = static_cast<float>(render[D3D_RS_ALPHA_REFERENCE]);
    for (uint32_t i = 0; i < D3D_STAGES; ++i)
        std::memcpy(&pixelConstants[SOFT_REGISTER_BUMP + i], &stages[i][D3D_TS_BUMP_00], sizeof(Coord4f));
}
