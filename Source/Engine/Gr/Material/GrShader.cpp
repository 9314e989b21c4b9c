#include "Engine/Gr/Material/GrShader.h"

#include <algorithm>

#include "Base/Rtl/Hash.h"

namespace {

constexpr DdiStage s_defaultPass[] = {
    {.args = DDI_ARG_DIFFUSE_COLOR, .alphaOp = GR_TEXOP_KEEP},
    {},
};
constexpr IDdiMaterials::Pass DefaultPass(bool isLast) { return {s_defaultPass, isLast, true}; }

using ShaderTable = THashTable<CGrShader, &CGrShader::link>;
ShaderTable& GetShaders() {
    static auto& table = *new ShaderTable;
    return table;
}

uint32_t HashDesc(const GrShaderDesc& desc) {
    uint32_t hash = HashValue(desc.flags);
    const auto add = [&](uint32_t op, uint32_t flags) { hash = HashValue(op, HashValue(flags, hash)); };
    for (const GrShaderLayer& layer : desc.layers) add(layer.stage.op, layer.stage.flags);
    for (const DdiStage& stage : desc.stages) {
        add(stage.colorOp, stage.texFlags);
        add(stage.args, stage.pixelProgramId);
    }
    return HashValue(reinterpret_cast<uintptr_t>(desc.data.GetId()), hash);
}

bool Replaces(EGrTexOp frameOp) { return frameOp <= GR_TEXOP_ALPHA_TEST_LOW; }
// Frame ops that give the same in whatever order the triangles come.
bool IsOrderFree(EGrTexOp frameOp) { return frameOp == GR_TEXOP_ADD || frameOp == GR_TEXOP_MODULATE; }

// Fills in what the compiler leaves open: where the operands come from.
void Complete(DdiStage& stage, std::span<const GrShaderLayer> layers, bool isFirst) {
    const uint32_t flags = stage.texFlags;
    const bool hasTexture = stage.texLayer >= 0;
    // Each source as an operand of its own or, below a texture, as the second one.
    const auto choose = [&](uint32_t diffuseFlag, uint32_t diffuse, uint32_t constantFlag, uint32_t constant,
                            uint32_t texture, EGrTexOp& op) {
        constexpr uint32_t toBelow = 6;
        const uint32_t source = flags & diffuseFlag ? diffuse : flags & constantFlag ? constant : 0;
        if (hasTexture) {
            stage.args |= texture;
            if (!isFirst) return;
            if (source)
                stage.args |= source << toBelow;
            else
                op = GR_TEXOP_LOAD;
        } else if (source) {
            stage.args |= source;
        } else {
            op = GR_TEXOP_KEEP;
        }
    };
    static_assert(DDI_ARG_CONSTANT_COLOR << 6 == DDI_ARG_BELOW_CONSTANT_COLOR &&
                  DDI_ARG_DIFFUSE_ALPHA << 6 == DDI_ARG_BELOW_DIFFUSE_ALPHA);
    // Alone, the constant colour is blended over only below a texture.
    const uint32_t constantColor = GR_TEXFLAG_CONSTANT_COLOR | (hasTexture ? GR_TEXFLAG_DXTL : 0u);
    choose(GR_TEXFLAG_DIFFUSE_COLOR, DDI_ARG_DIFFUSE_COLOR, constantColor, DDI_ARG_CONSTANT_COLOR,
           DDI_ARG_TEXTURE_COLOR, stage.colorOp);
    if (stage.alphaOp != GR_TEXOP_KEEP)
        choose(GR_TEXFLAG_DIFFUSE_ALPHA, DDI_ARG_DIFFUSE_ALPHA, GR_TEXFLAG_CONSTANT_ALPHA,
               DDI_ARG_CONSTANT_ALPHA, DDI_ARG_TEXTURE_ALPHA, stage.alphaOp);
    if (!hasTexture) return;
    const GrShaderLayer& layer = layers[static_cast<size_t>(stage.texLayer)];
    stage.texLayer = layer.texture;
    stage.texArray = layer.texArray;
    stage.texTransform = layer.texTransform;
}

}  // namespace

THandle<CGrShader> CGrShader::Make(GrShaderDesc desc) {
    const uint32_t hash = HashDesc(desc);
    if (CGrShader* shader =
            GetShaders().Find(hash, [&](const CGrShader& other) { return other.m_desc == desc; }))
        return THandle<CGrShader>(shader);
    auto shader = HandleCreate<CGrShader>(std::move(desc));
    GetShaders().Add(*HandleGetObject(shader), hash);
    return shader;
}

CGrShader::CGrShader(GrShaderDesc desc)
    : CGrIdObject(DDI_ID_SHADER), m_desc(std::move(desc)), m_flags(m_desc.flags) {
    if (IsBinary()) {
        for (const uint32_t slot : m_desc.texTransforms)
            m_texTransformRange = std::max(m_texTransformRange, slot + 1);
    } else if (!m_desc.layers.IsEmpty()) {
        SumUpLayers();
    } else if (m_desc.programs.IsEmpty()) {
        SumUpPasses();
    } else {
        SumUpPrograms();
    }
}

void CGrShader::SumUpCoords(int32_t texArray, uint32_t texFlags, int32_t texTransform) {
    if (texArray >= 0) m_texArrayRange = std::max(m_texArrayRange, static_cast<uint32_t>(texArray) + 1);
    if (texArray == GR_TEXARRAY_NORMAL || texArray == GR_TEXARRAY_REFLECTION) m_flags |= DDI_SHADER_NORMALS;
    if (texFlags & GR_TEXFLAG_TRANSFORM)
        m_texTransformRange = std::max(m_texTransformRange, static_cast<uint32_t>(texTransform + 1));
    if (texFlags & GR_TEXFLAG_WIREFRAME) m_flags |= DDI_SHADER_WIREFRAME;
}

void CGrShader::SumUpLayers() {
    bool isAllOpaque = true;
    for (const GrShaderLayer& layer : m_desc.layers) {
        const uint32_t flags = layer.stage.flags;
        SumUpCoords(layer.texArray, flags, layer.texTransform);
        if (flags & GR_TEXFLAG_DXTL)
            m_flags |= DDI_SHADER_DXTL;
        else if (flags & (GR_TEXFLAG_CONSTANT_COLOR | GR_TEXFLAG_CONSTANT_ALPHA))
            m_flags |= DDI_SHADER_CONSTANT_COLOR;
        if (flags & (GR_TEXFLAG_DIFFUSE_COLOR | GR_TEXFLAG_DIFFUSE_ALPHA)) m_flags |= DDI_SHADER_LIT;
        isAllOpaque = isAllOpaque && flags & GR_TEXFLAG_OPAQUE;
    }
    const EGrTexOp first = m_desc.layers[0].stage.op, last = m_desc.layers.Top().stage.op;
    if (first != GR_TEXOP_LOAD) m_flags |= DDI_SHADER_NO_REPLACE;
    if (Replaces(first) || last == GR_TEXOP_ALPHA_TEST || last == GR_TEXOP_ALPHA_TEST_LOW || isAllOpaque)
        return;
    m_flags |= DDI_SHADER_TRANSLUCENT;
    const bool isUniform =
        std::ranges::all_of(m_desc.layers, [&](const auto& layer) { return layer.stage.op == first; });
    if (!IsOrderFree(first) || !isUniform) m_flags |= DDI_SHADER_ORDERED;
}

void CGrShader::SumUpPasses() {
    constexpr uint32_t constants = DDI_ARG_CONSTANT_COLOR | DDI_ARG_CONSTANT_ALPHA |
                                   DDI_ARG_BELOW_CONSTANT_COLOR | DDI_ARG_BELOW_CONSTANT_ALPHA;
    constexpr uint32_t diffuse = DDI_ARG_DIFFUSE_COLOR | DDI_ARG_DIFFUSE_ALPHA | DDI_ARG_BELOW_DIFFUSE_COLOR |
                                 DDI_ARG_BELOW_DIFFUSE_ALPHA;
    TArray<EGrTexOp> frameOps;
    bool isTranslucent = false, isPassOpaque = false, isReplaced = false;
    for (const DdiStage& stage : m_desc.stages) {
        if (!stage.IsLast()) {
            SumUpCoords(stage.texArray, stage.texFlags, stage.texTransform);
            if (stage.colorOp == GR_TEXOP_BUMP || stage.alphaOp == GR_TEXOP_BUMP)
                m_flags |= DDI_SHADER_TEX_PROJECTION;
            if (stage.args & constants) m_flags |= DDI_SHADER_CONSTANT_COLOR;
            if (stage.args & diffuse) m_flags |= DDI_SHADER_LIT;
            if (stage.alphaOp != GR_TEXOP_KEEP) isPassOpaque = stage.texFlags & GR_TEXFLAG_OPAQUE;
            continue;
        }
        frameOps.Add(stage.colorOp);
        if (stage.colorOp == GR_TEXOP_LOAD)
            isReplaced = true;  // whatever the passes before it left
        else if (!Replaces(stage.colorOp) && stage.colorOp != GR_TEXOP_KEEP && !isPassOpaque)
            isTranslucent = true;
        isPassOpaque = false;
    }
    if (isReplaced) return;
    m_flags |= DDI_SHADER_NO_REPLACE;
    if (!isTranslucent) return;
    m_flags |= DDI_SHADER_TRANSLUCENT;
    if (!IsOrderFree(frameOps[0]) ||
        !std::ranges::all_of(frameOps, [&](EGrTexOp op) { return op == frameOps[0]; }))
        m_flags |= DDI_SHADER_ORDERED;
}

void CGrShader::SumUpPrograms() {
    m_flags |= DDI_SHADER_PROGRAMS;
    bool isFirst = true, isOrdered = false;
    for (const DdiStage& stage : m_desc.stages) {
        if (!stage.IsLast()) {
            SumUpCoords(stage.texArray, stage.texFlags, stage.texTransform);
            if (stage.texFlags & DDI_TEXFLAG_BUMP) m_flags |= DDI_SHADER_TEX_PROJECTION;
            continue;
        }
        if (stage.vertexProgramId != DDI_INVALID_ID) m_flags |= DDI_SHADER_VERTEX_PROGRAMS;
        if (isFirst && !Replaces(stage.colorOp)) m_flags |= DDI_SHADER_TRANSLUCENT;
        isFirst = false;
        isOrdered = isOrdered || !IsOrderFree(stage.colorOp);
    }
    if (m_flags & DDI_SHADER_TRANSLUCENT && isOrdered) m_flags |= DDI_SHADER_ORDERED;
}

IDdiMaterials::Pass CGrShader::GetPass(std::span<const uint32_t> stageCounts) {
    ASSERT(!stageCounts.empty() && stageCounts.back() >= 2);
    return m_desc.stages.IsEmpty() ? GetCompiledPass(stageCounts) : GetStoredPass(stageCounts);
}

IDdiMaterials::Pass CGrShader::GetStoredPass(std::span<const uint32_t> stageCounts) const {
    std::span<const DdiStage> rest = m_desc.stages;
    for (size_t pass = 0; !rest.empty(); ++pass) {
        const auto end = std::ranges::find_if(rest, &DdiStage::IsLast) - rest.begin() + 1;
        const auto stages = rest.first(static_cast<size_t>(end));
        rest = rest.subspan(stages.size());
        if (pass + 1 < stageCounts.size()) continue;
        return stages.size() <= stageCounts.back() ? IDdiMaterials::Pass{stages, rest.empty(), false}
                                                   : DefaultPass(rest.empty());
    }
    return DefaultPass(true);
}

TArray<GrShaderLayer> CGrShader::ReadFileLayers() const {
    if (!IsBinary()) return {};
    auto layers = MaterialFileReadLayers(HandleGetObject(m_desc.data)->GetBytes());
    for (GrShaderLayer& layer : layers) {
        if (layer.texTransform < 0) continue;
        const auto index = static_cast<size_t>(layer.texTransform);
        if (index >= m_desc.texTransforms.Count()) return {};
        layer.texTransform = static_cast<int32_t>(m_desc.texTransforms[index]);
    }
    return layers;
}

IDdiMaterials::Pass CGrShader::GetCompiledPass(std::span<const uint32_t> stageCounts) {
    auto found = std::ranges::find_if(m_compiled, [&](const CompiledPass& compiled) {
        return std::ranges::equal(compiled.stageCounts, stageCounts);
    });
    if (found == m_compiled.end()) {
        const TArray<GrShaderLayer> fileLayers = ReadFileLayers();
        const std::span<const GrShaderLayer> layers = IsBinary() ? fileLayers : m_desc.layers;
        TArray<GrStageLayer> stageLayers;
        for (const GrShaderLayer& layer : layers) stageLayers.Add(layer.stage);
        auto pass = GrStageCompile(stageLayers, stageCounts).value_or(GrCompiledPass{{}, true});
        bool isFirst = true;
        for (DdiStage& stage : pass.stages) {
            if (!stage.IsLast()) Complete(stage, layers, isFirst);
            isFirst = false;
        }
        m_compiled.Add({TArray<uint32_t>(stageCounts), std::move(pass)});
        found = m_compiled.end() - 1;
    }
    const GrCompiledPass& pass = found->pass;
    return pass.stages.IsEmpty() ? DefaultPass(true) : IDdiMaterials::Pass{pass.stages, pass.isLast, false};
}
