#include "Engine/Gr/Driver/DrvShaders.h"

#include <algorithm>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Ddi/DdiShader.h"
#include "Engine/Gr/Driver/DrvCompiledPass.h"
#include "Engine/Gr/Driver/DrvStagePass.h"
#include "Engine/Gr/Geom/GrFvf.h"

namespace {

constexpr uint32_t PASSES_MAX = 8;
constexpr size_t VARIANTS_REMEMBERED = 4;
constexpr uint32_t STAGES_MAX = SHADER_TEXTURES_MAX;  // of a pass, with the last record

ShaderPixelOptions GetPixelOptions(const DrvPass& pass, const DrvVariant& variant) {
    ShaderPixelOptions options{.cubeMask = variant.cubeMask & ((1u << pass.textureCount) - 1),
                               .readsCorners = pass.isPixelExact,
                               .hasHaze = variant.haze != SHADER_HAZE_NONE};
    for (uint32_t i = 0; i < pass.textureCount; ++i) {
        if (i < pass.coordCount && pass.coords[i] != SHADER_TEXGEN_NONE &&
            pass.coords[i] & SHADER_TEXGEN_OUT_XYZW)
            options.projectedMask |= 1u << i;
        options.textureBias[i] = pass.textures[i].sampler.mipBias;
    }
    if (pass.states.alphaTest) {
        options.alphaTest = static_cast<EShaderCompare>(
            std::clamp<uint32_t>(pass.states.alphaCompare, SHADER_COMPARE_NEVER, SHADER_COMPARE_ALWAYS));
        options.alphaReference = static_cast<uint8_t>(pass.states.alphaReference);
    }
    return options;
}

DrvVariant LeaveOutUnread(const DrvPass& pass, DrvVariant variant) {
    const bool isLit = pass.vertexFlags & (SHADER_VERTEX_DIFFUSE | SHADER_VERTEX_DUAL_LIGHTING);
    if (pass.vertexCode || !isLit) variant.directionalLights = variant.omniLights = variant.wrapsLighting = 0;
    return variant;
}

// False when there is nothing left to leave out.
bool Reduce(ShaderVertexKey& key) {
    if (key.omniLights) {
        --key.omniLights;
    } else if (key.directionalLights) {
        --key.directionalLights;
    } else {
        if (key.haze == SHADER_HAZE_NONE) return false;
        key.haze = SHADER_HAZE_NONE;
    }
    return true;
}

}  // namespace

CDrvShaders::CDrvShaders(const DrvDevice& device, IDrvPipeline& pipeline)
    : m_device(device), m_pipeline(pipeline) {
    DrvVariant usual;
    usual.fvf = GR_FVF_POSITION | GR_FVF_NORMAL | GR_FVF_TEXCOORDS(1);
    usual.directionalLights = 1;
    usual.omniLights = device.limits.omniLightsMin;
    m_lately.Add(usual);
}

std::span<DrvPass> CDrvShaders::GetPasses(uint32_t shaderId) {
    if (shaderId >= m_shaders.Count()) m_shaders.SetCount(shaderId + 1);
    Shader& shader = m_shaders[shaderId];
    if (shader.generation != m_generation) {
        shader.passes = Build(shaderId);
        shader.generation = m_generation;
        DdiIdSetResident(m_device.deviceId, DDI_ID_SHADER, shaderId);
    }
    return shader.passes;
}

void CDrvShaders::Destroy(uint32_t shaderId) {
    if (shaderId < m_shaders.Count()) m_shaders[shaderId] = {};
}

TArray<DrvPass> CDrvShaders::Build(uint32_t shaderId) const {
    const DdiShaderInfo info = m_device.services.materials.GetShader(shaderId);
    TArray<DrvPass> passes;
    if (info.isBinary) passes = BuildCompiled(shaderId, info);
    if (passes.IsEmpty()) passes = BuildFromStages(shaderId, info.flags);
    for (DrvPass& pass : passes) {
        pass.shaderId = shaderId;
        pass.isPixelExact = info.flags & DDI_SHADER_PIXEL_EXACT;
    }
    return passes;
}

TArray<DrvPass> CDrvShaders::BuildCompiled(uint32_t shaderId, const DdiShaderInfo& info) const {
    IDdiMaterials& materials = m_device.services.materials;
    const std::span<const std::byte> chunk = materials.GetChunk(shaderId, "DX9S");
    if (chunk.empty()) return {};
    auto passes = DrvReadCompiledPasses(
        chunk, {.shaderId = shaderId,
                .shaderFlags = info.flags,
                .texTransforms = info.texTransforms,
                .detail = m_device.shaderDetail,
                .anisotropy = m_device.hasBestFilter ? m_device.limits.anisotropy : 1,
                .pixelVersion = m_device.limits.pixelVersion,
                .vertexVersion = m_device.limits.vertexVersion,
                .registerConstant = [&materials](std::string_view name, uint32_t registerCount) {
                    return materials.RegisterConstant(name, registerCount);
                }});
    if (passes) return std::move(*passes);
    LogPrintf(LOG_ERROR, "Invalid shader data for %u.", shaderId);
    return {};
}

// The core spreads the material over more passes when it is told that fewer stages fit into one. A material
// isn't drawn in part.
TArray<DrvPass> CDrvShaders::BuildFromStages(uint32_t shaderId, uint32_t shaderFlags) const {
    TArray<DrvPass> passes;
    uint32_t stageCounts[PASSES_MAX];
    for (uint32_t index = 0; index < PASSES_MAX; ++index) {
        std::optional<DrvPass> pass;
        bool isLast = false;
        for (uint32_t most = std::min(STAGES_MAX, m_device.limits.stageCount + 1); !pass; --most) {
            if (most < 2) return {};
            stageCounts[index] = most;
            const IDdiMaterials::Pass made =
                m_device.services.materials.GetPass(shaderId, std::span(stageCounts, index + 1));
            if (made.isDefault) return {};
            stageCounts[index] = static_cast<uint32_t>(made.stages.size());
            pass = DrvMakeStagePass(made.stages, index, shaderFlags, m_device);
            isLast = made.isLast;
        }
        passes.Add(std::move(*pass));
        if (isLast) return passes;
    }
    return {};
}

CDrvProgram* CDrvShaders::GetProgram(DrvPass& pass, DrvVariant variant, EDrvNeed need) {
    const DrvVariant wanted = variant;
    variant = LeaveOutUnread(pass, variant);
    for (const DrvPass::Program& made : pass.programs)
        if (made.variant == variant) return made.program.get();

    if (need == DRV_NEEDED && std::ranges::find(m_lately, wanted) == m_lately.end()) {
        if (m_lately.Count() == VARIANTS_REMEMBERED) m_lately.RemoveAt(0);
        m_lately.Add(wanted);
    }
    pass.programs.Add({variant, CreateProgram(pass, variant)});
    return pass.programs.Top().program.get();
}

TArray<DrvVariant> CDrvShaders::GetLikelyVariants(const DrvPass& pass,
                                                  const std::function<void(DrvVariant&)>& setMaterial) const {
    for (const DrvPass::Program& made : pass.programs) {
        DrvVariant variant = made.variant;
        setMaterial(variant);
        if (!variant.isInstanced && LeaveOutUnread(pass, variant) == made.variant) return {variant};
    }

    uint32_t coordSets = 0;
    for (const uint32_t coord : std::span(pass.coords, pass.coordCount))
        if ((coord & 0xF) < GR_FVF_TEXCOORDS_MAX) coordSets = std::max(coordSets, (coord & 0xF) + 1);
    TArray<DrvVariant> variants;
    for (const DrvVariant& variant : m_lately) {
        if (GR_FVF_TEXCOORD_COUNT(variant.fvf) < coordSets) continue;
        setMaterial(variants[variants.Add(variant)]);
    }
    return variants;
}

std::shared_ptr<CDrvProgram> CDrvShaders::CreateProgram(const DrvPass& pass,
                                                        const DrvVariant& variant) const {
    const auto create = [&](const ShaderCode& vertexCode) {
        return m_pipeline.CreateProgram({.vertexCode = vertexCode,
                                         .fvf = variant.fvf,
                                         .pixelCode = pass.pixelCode.get(),
                                         .stages = pass.stages,
                                         .hasDiffuse = (pass.vertexFlags & SHADER_VERTEX_DIFFUSE) != 0,
                                         .isInstanced = variant.isInstanced,
                                         .options = GetPixelOptions(pass, variant)});
    };
    if (pass.vertexCode) {
        if (auto program = create(*pass.vertexCode)) return program;
        LogPrintf(LOG_ERROR, "Failed to transpile vertex shader %u, using default", pass.shaderId);
    }

    ShaderVertexKey key{.flags = pass.vertexFlags,
                        .fvf = variant.fvf,
                        .directionalLights = variant.directionalLights,
                        .omniLights = variant.omniLights,
                        .haze = variant.haze,
                        .texGenCount = static_cast<uint8_t>(pass.coordCount),
                        .texGen = {}};
    if (variant.wrapsLighting) key.flags |= SHADER_VERTEX_WRAP_LIGHTING;
    std::copy_n(pass.coords, pass.coordCount, key.texGen.begin());
    do {
        if (const auto code = ShaderGenerateVertex(key, m_device.limits.boneLimit))
            if (auto program = create(*code)) return program;
        LogPrintf(LOG_ERROR, "Failed to create vertex shader, reducing complexity.");
    } while (Reduce(key));
    return nullptr;
}
