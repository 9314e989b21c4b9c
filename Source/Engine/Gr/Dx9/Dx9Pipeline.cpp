#include "Engine/Gr/Dx9/Dx9Pipeline.h"

#include <bit>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"

namespace {

// The places of constants are their registers, with those of pixel shaders behind the others.
constexpr int32_t PIXEL_PLACES = D3D_VERTEX_CONSTANTS;

// In place of a pixel shader that the device refuses: the first texture, lit.
constexpr ShaderStage PLAIN_STAGE = {.colorOp = SHADER_STAGE_MODULATE, .alphaOp = SHADER_STAGE_SELECT_1};

struct Program final : CDrvProgram {
    std::shared_ptr<CD3dVertexShader> vertexShader;
    std::shared_ptr<CD3dPixelShader> pixelShader;
    TArray<uint32_t> refusedPixelCode;  // tried again whenever the program is set
    TArray<ShaderStage> stages;
    uint32_t projectedMask = 0;
    bool hasHaze = false;
};

template <class Shader, class Create>
std::shared_ptr<Shader> Share(std::map<std::vector<uint32_t>, std::weak_ptr<Shader>>& shaders,
                              std::span<const uint32_t> tokens, Create create) {
    std::weak_ptr<Shader>& known = shaders[{tokens.begin(), tokens.end()}];
    if (std::shared_ptr<Shader> shader = known.lock()) return shader;
    const std::shared_ptr<Shader> shader = create();
    known = shader;
    std::erase_if(shaders, [](const auto& entry) { return entry.second.expired(); });
    return shader;
}

ED3dStageOp GetStageOp(EShaderStageOp op) {
    switch (op) {
        case SHADER_STAGE_DISABLE: break;
        case SHADER_STAGE_SELECT_1: return D3D_OP_SELECT_1;
        case SHADER_STAGE_SELECT_2: return D3D_OP_SELECT_2;
        case SHADER_STAGE_MODULATE: return D3D_OP_MODULATE;
        case SHADER_STAGE_MODULATE_2X: return D3D_OP_MODULATE_2X;
        case SHADER_STAGE_ADD: return D3D_OP_ADD;
        case SHADER_STAGE_ADD_SMOOTH: return D3D_OP_ADD_SMOOTH;
        case SHADER_STAGE_BLEND_TEXTURE_ALPHA: return D3D_OP_BLEND_TEXTURE_ALPHA;
        case SHADER_STAGE_BLEND_TEXTURE_ALPHA_PREMULTIPLIED: return D3D_OP_BLEND_TEXTURE_ALPHA_PREMULTIPLIED;
        case SHADER_STAGE_BLEND_CURRENT_ALPHA: return D3D_OP_BLEND_CURRENT_ALPHA;
        case SHADER_STAGE_MODULATE_ALPHA_ADD_COLOR: return D3D_OP_MODULATE_ALPHA_ADD_COLOR;
        case SHADER_STAGE_BUMP: return D3D_OP_BUMP;
    }
    return D3D_OP_DISABLE;
}

uint32_t PackColor(const Coord4f& color) {
    const auto channel = [](float value) { return MathRoundToUnsigned(value * 255); };
    return channel(color.w) << 24 | channel(color.x) << 16 | channel(color.y) << 8 | channel(color.z);
}

bool MayReadBumps(const DrvProgramSource& source) {
    constexpr uint32_t FIRST_WITHOUT = SHADER_PIXEL_VERSION | 0x200;
    if (source.pixelCode) return source.pixelCode->tokens[0] < FIRST_WITHOUT;
    return std::ranges::find(source.stages, SHADER_STAGE_BUMP, &ShaderStage::colorOp) != source.stages.end();
}

void AddConstants(Program& program, const DrvProgramSource& source) {
    for (const ShaderConstantUse& use : source.vertexCode.constants)
        program.AddConstant(use.id, use.registerCount, use.firstRegister);
    if (source.pixelCode)
        for (const ShaderConstantUse& use : source.pixelCode->constants)
            program.AddConstant(use.id, use.registerCount, PIXEL_PLACES + use.firstRegister);
    else
        program.AddConstant(DRV_CONSTANT_FACTOR, 1, 0);
    if (source.options.hasHaze) program.AddConstant(DRV_CONSTANT_HAZE, 1, 0);
    if (MayReadBumps(source)) program.AddConstant(DRV_CONSTANT_BUMP, SHADER_TEXTURES_MAX, 0);
}

}  // namespace

std::shared_ptr<CD3dVertexShader> CDx9Pipeline::GetVertexShader(std::span<const uint32_t> tokens) {
    return Share(m_vertexShaders, tokens,
                 [&] { return m_device.Take(m_device->CreateVertexShader(tokens)); });
}

std::shared_ptr<CD3dPixelShader> CDx9Pipeline::GetPixelShader(std::span<const uint32_t> tokens) {
    return Share(m_pixelShaders, tokens, [&] { return m_device.Take(m_device->CreatePixelShader(tokens)); });
}

std::shared_ptr<CDrvProgram> CDx9Pipeline::CreateProgram(const DrvProgramSource& source) {
    auto program = std::make_shared<Program>();
    program->vertexShader = GetVertexShader(source.vertexCode.tokens);
    if (!program->vertexShader) return nullptr;
    program->stages.Assign(source.stages);
    if (source.pixelCode) program->pixelShader = GetPixelShader(source.pixelCode->tokens);
    if (source.pixelCode && !program->pixelShader) {
        LogPrintf(LOG_ERROR, "A material's pixel program can't be built, using its first texture.");
        program->refusedPixelCode = source.pixelCode->tokens;
        program->stages = {PLAIN_STAGE};
    }
    program->projectedMask = source.options.projectedMask;
    program->hasHaze = source.options.hasHaze;
    AddConstants(*program, source);
    return program;
}

void CDx9Pipeline::SetProgram(CDrvProgram& common) {
    auto& program = static_cast<Program&>(common);
    if (!program.pixelShader && !program.refusedPixelCode.IsEmpty())
        program.pixelShader = GetPixelShader(program.refusedPixelCode);
    m_states.SetVertexShader(program.vertexShader);
    m_states.SetPixelShader(program.pixelShader);
    if (!program.pixelShader) SetStages(program.stages);
    for (uint32_t stage = 0; stage < SHADER_TEXTURES_MAX; ++stage)
        m_states.SetStage(stage, D3D_TS_TRANSFORM_FLAGS,
                          program.projectedMask >> stage & 1 ? D3D_TRANSFORM_PROJECTED : 0);
    m_states.SetRender(D3D_RS_FOG, program.hasHaze);
    // The registers are the device's, and other programs have used them.
    program.ForgetHeld();
}

void CDx9Pipeline::SetStages(std::span<const ShaderStage> stages) {
    const auto count = static_cast<uint32_t>(stages.size());
    for (uint32_t i = 0; i < count; ++i) {
        const ShaderStage& stage = stages[i];
        m_states.SetStage(i, D3D_TS_COLOR_OP, GetStageOp(stage.colorOp));
        m_states.SetStage(i, D3D_TS_COLOR_ARG_1, stage.colorArgs[0]);
        m_states.SetStage(i, D3D_TS_COLOR_ARG_2, stage.colorArgs[1]);
        m_states.SetStage(i, D3D_TS_ALPHA_OP, GetStageOp(stage.alphaOp));
        m_states.SetStage(i, D3D_TS_ALPHA_ARG_1, stage.alphaArgs[0]);
        m_states.SetStage(i, D3D_TS_ALPHA_ARG_2, stage.alphaArgs[1]);
    }
    m_states.SetStage(count, D3D_TS_COLOR_OP, D3D_OP_DISABLE);
    m_states.SetStage(count, D3D_TS_ALPHA_OP, D3D_OP_DISABLE);
}

void CDx9Pipeline::SetConstant(const DrvConstant& constant, std::span<const Coord4f> values) {
    switch (constant.id) {
        case DRV_CONSTANT_FACTOR: return m_states.SetRender(D3D_RS_TEXTURE_FACTOR, PackColor(values[0]));
        case DRV_CONSTANT_HAZE: return m_states.SetRender(D3D_RS_FOG_COLOR, PackColor(values[0]));
        case DRV_CONSTANT_BUMP: return SetBumps(values);
    }
    if (constant.place < PIXEL_PLACES)
        m_states.SetVertexConstants(static_cast<uint32_t>(constant.place), values);
    else
        m_states.SetPixelConstants(static_cast<uint32_t>(constant.place - PIXEL_PLACES), values);
}

void CDx9Pipeline::SetBumps(std::span<const Coord4f> matrices) {
    for (uint32_t stage = 0; stage < matrices.size(); ++stage) {
        m_states.SetStage(stage, D3D_TS_BUMP_00, std::bit_cast<uint32_t>(matrices[stage].x));
        m_states.SetStage(stage, D3D_TS_BUMP_01, std::bit_cast<uint32_t>(matrices[stage].y));
        m_states.SetStage(stage, D3D_TS_BUMP_10, std::bit_cast<uint32_t>(matrices[stage].z));
        m_states.SetStage(stage, D3D_TS_BUMP_11, std::bit_cast<uint32_t>(matrices[stage].w));
    }
}

// The values are those of material files, and so the device's.
void CDx9Pipeline::SetPassStates(const DrvPassStates& states) {
    m_states.SetRender(D3D_RS_ALPHA_TEST, states.alphaTest);
    m_states.SetRender(D3D_RS_ALPHA_COMPARE, states.alphaCompare);
    m_states.SetRender(D3D_RS_ALPHA_REFERENCE, states.alphaReference);
    m_states.SetRender(D3D_RS_ALPHA_BLEND, states.blend);
    m_states.SetRender(D3D_RS_SOURCE_BLEND, states.sourceBlend);
    m_states.SetRender(D3D_RS_DEST_BLEND, states.destBlend);
    m_states.SetRender(D3D_RS_CULL_MODE, states.cull);
    m_states.SetRender(D3D_RS_FILL_MODE, states.fill);
    m_states.SetRender(D3D_RS_STENCIL_PASS, states.stencilPass);
    m_states.SetRender(D3D_RS_STENCIL_COMPARE, states.stencilCompare);
}

void CDx9Pipeline::SetSamplers(std::span<const DrvTexture> textures) {
    for (uint32_t i = 0; i < textures.size(); ++i) {
        const DrvSamplerStates& sampler = textures[i].sampler;
        m_states.SetSampler(i, D3D_SS_ADDRESS_U, sampler.addressU);
        m_states.SetSampler(i, D3D_SS_ADDRESS_V, sampler.addressV);
        m_states.SetSampler(i, D3D_SS_ADDRESS_W, sampler.addressW);
        m_states.SetSampler(i, D3D_SS_MAG_FILTER, sampler.magFilter);
        m_states.SetSampler(i, D3D_SS_MIN_FILTER, sampler.minFilter);
        m_states.SetSampler(i, D3D_SS_MIP_FILTER, sampler.mipFilter);
        m_states.SetSampler(i, D3D_SS_MIP_BIAS, std::bit_cast<uint32_t>(sampler.mipBias));
        m_states.SetSampler(i, D3D_SS_MAX_ANISOTROPY, sampler.maxAnisotropy);
    }
}

void CDx9Pipeline::SetDepthStates(const DrvDepthStates& states) {
    m_states.SetRender(D3D_RS_DEPTH_TEST, states.tests);
    m_states.SetRender(D3D_RS_DEPTH_WRITE, states.writes);
    m_states.SetRender(D3D_RS_DEPTH_COMPARE, states.compare);
    m_states.SetRender(D3D_RS_DEPTH_BIAS, std::bit_cast<uint32_t>(states.bias));
}

void CDx9Pipeline::SetAntialias(bool isOn) {
    if (m_device.GetPresentation().multisample.type != D3D_MULTISAMPLE_NONE)
        m_states.SetRender(D3D_RS_MULTISAMPLE, isOn);
}
