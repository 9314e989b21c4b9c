#include "Engine/Gr/Material/GrMaterial.h"

#include <algorithm>
#include <bit>

#include "Base/Rtl/Hash.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Material/GrCollage.h"
#include "Engine/Gr/Material/GrMaterialProgram.h"
#include "Engine/Gr/Material/GrShader.h"
#include "Engine/Gr/Material/IGrMaterial.h"

namespace {

// What the creator's flags ask of the shader. Culling and the stencil are chosen below.
constexpr struct {
    uint32_t material, shader;
} s_shaderFlags[] = {
    {0x1, 0x2},
    {GR_MATERIAL_NO_COLOR, DDI_SHADER_NO_COLOR},
    {GR_MATERIAL_ALPHA_ONLY, DDI_SHADER_ALPHA_ONLY},
    {GR_MATERIAL_NO_DEPTH_TEST, DDI_SHADER_NO_DEPTH_TEST},
    {GR_MATERIAL_NO_DEPTH_WRITE, DDI_SHADER_NO_DEPTH_WRITE},
    {0x400, 0x800 | DDI_SHADER_VERTEX_PROGRAMS},
    {0x8000, 0x8000 | DDI_SHADER_VERTEX_PROGRAMS},
    {GR_MATERIAL_PIXEL_EXACT, DDI_SHADER_PIXEL_EXACT},
};
constexpr uint32_t STENCIL_MASK =
    GR_MATERIAL_STENCIL_INCREMENT | GR_MATERIAL_STENCIL_DECREMENT | GR_MATERIAL_STENCIL_TEST;
// What only materials that are described in code may have.
constexpr uint32_t FILE_INVALID_FLAGS =
    GR_MATERIAL_NO_COLOR | GR_MATERIAL_ALPHA_ONLY | 0x400 | 0x8000 | 0x10000 | STENCIL_MASK;

constexpr int32_t TEXARRAYS_MAX = 8;
constexpr int32_t TEXTRANSFORMS_MAX = 256;

uint32_t MakePlainShaderFlags(uint32_t flags) {
    uint32_t shader = 0;
    for (const auto& pair : s_shaderFlags)
        if (flags & pair.material) shader |= pair.shader;
    return shader;
}
uint32_t MakeShaderFlags(uint32_t flags, uint32_t sortOrder) {
    uint32_t shader = MakePlainShaderFlags(flags);
    shader |= flags & GR_MATERIAL_DISABLE_CULLING     ? DDI_SHADER_CULL_NONE
              : flags & GR_MATERIAL_STENCIL_DECREMENT ? DDI_SHADER_CULL_FRONT
                                                      : DDI_SHADER_CULL_BACK;
    if (flags & GR_MATERIAL_STENCIL_INCREMENT)
        shader |= DDI_SHADER_STENCIL_INCREMENT;
    else if (flags & GR_MATERIAL_STENCIL_DECREMENT)
        shader |= DDI_SHADER_STENCIL_DECREMENT;
    else if (flags & GR_MATERIAL_STENCIL_TEST)
        shader |= DDI_SHADER_STENCIL_TEST;
    else if (flags & 0x10000)
        shader |= 0x10000;
    if (sortOrder == 1) shader |= DDI_SHADER_OPAQUE_FIRST;
    return shader;
}
uint32_t MakeFileShaderFlags(uint32_t flags) {
    uint32_t shader = MakePlainShaderFlags(flags);
    if (flags & GR_MATERIAL_DISABLE_CULLING) shader |= DDI_SHADER_CULL_NONE;
    if (flags & GR_MATERIAL_HALF_LIGHTING) shader |= DDI_SHADER_HALF_LIGHTING;
    return shader;
}

uint32_t ChooseSortOrder(uint32_t sortOrder, uint32_t materialFlags, uint32_t shaderFlags) {
    const bool isTranslucent = shaderFlags & DDI_SHADER_TRANSLUCENT;
    const uint32_t plain = isTranslucent ? GR_SORT_TRANSLUCENT : GR_SORT_OPAQUE;
    if (sortOrder == GR_SORT_DEFAULT) {
        if (materialFlags & GR_MATERIAL_STENCIL_INCREMENT) return GR_SORT_STENCIL_INCREMENT;
        if (materialFlags & GR_MATERIAL_STENCIL_DECREMENT) return GR_SORT_STENCIL_DECREMENT;
        if (materialFlags & GR_MATERIAL_STENCIL_TEST) return GR_SORT_STENCIL_TEST;
        return plain;
    }
    const bool isOpaqueOrder = sortOrder <= 3;
    const bool isStencilOrder = sortOrder >= GR_SORT_STENCIL_INCREMENT && sortOrder <= GR_SORT_STENCIL_TEST;
    if (isTranslucent ? !isOpaqueOrder && sortOrder < GR_SORTS : isOpaqueOrder || isStencilOrder)
        return sortOrder;
    LogPrintf(LOG_ERROR, "Sort order %u not valid for %s material", sortOrder,
              isTranslucent ? "translucent" : "opaque");
    return plain;
}

struct MaterialDesc {
    THandle<CGrCollage> collage;
    THandle<CGrShader> shader;
    uint32_t flags;
    uint32_t sortOrder;

    bool operator==(const MaterialDesc&) const = default;
};

}  // namespace

class CGrMaterial final : public CHandleObject {
public:
    static HGrMaterial Make(MaterialDesc desc);
    explicit CGrMaterial(MaterialDesc desc)
        : m_desc(desc),
          m_shader(desc.shader),
          m_sortOrder(desc.sortOrder),
          m_texArrayRange(GetShader().GetTexArrayRange()),
          m_isResolved(!GetShader().IsBinary()) {}

    CGrCollage& GetCollage() const { return *HandleGetObject(m_desc.collage); }
    CGrShader& GetShader() const { return *HandleGetObject(m_shader); }
    uint32_t GetFlags() const { return m_desc.flags; }
    uint32_t GetSortOrder() const { return m_sortOrder; }
    uint32_t GetTexArrayRange() const { return m_texArrayRange; }

    // Whether it may be drawn. What its file says is known from then on.
    bool Resolve(bool wait) {
        if (!m_isResolved) ReadFile(wait);
        return m_isResolved && m_isUsable;
    }
    uint32_t GetDetailMask(uint32_t detailLevel) const {
        return m_detailMasks[std::min<size_t>(detailLevel, m_detailMasks.size() - 1)];
    }

    THashLink<CGrMaterial> link;

private:
    void ReadFile(bool wait);

    const MaterialDesc m_desc;
    THandle<CGrShader> m_shader;
    uint32_t m_sortOrder;
    uint32_t m_texArrayRange;
    bool m_isResolved;
    bool m_isUsable = true;
    std::array<uint32_t, 4> m_detailMasks = {~0u, ~0u, ~0u, ~0u};
};

namespace {

using MaterialTable = THashTable<CGrMaterial, &CGrMaterial::link>;
MaterialTable& GetMaterials() {
    static auto& table = *new MaterialTable;
    return table;
}

CGrMaterial& Get(const HGrMaterial& material) {
    ASSERT(material);
    return *HandleGetObject(material);
}
CGrMaterial& GetResolved(const HGrMaterial& material) {
    CGrMaterial& object = Get(material);
    object.Resolve(true);
    return object;
}

HGrMaterial MakeMaterial(std::span<const HGrTexture> textures, GrShaderDesc shaderDesc, uint32_t flags,
                         uint32_t sortOrder) {
    ASSERT(PropIsInteractive());
    auto collage = CGrCollage::Make(textures);
    shaderDesc.flags = MakeShaderFlags(flags, sortOrder);
    auto shader = CGrShader::Make(std::move(shaderDesc));
    const uint32_t shaderFlags = HandleGetObject(shader)->GetFlags();
    if (!(shaderFlags & DDI_SHADER_ORDERED)) flags &= ~GR_MATERIAL_SORT_MASK;
    return CGrMaterial::Make(
        {std::move(collage), std::move(shader), flags, ChooseSortOrder(sortOrder, flags, shaderFlags)});
}

HGrMaterial MakeFileMaterial(THandle<CGrMaterialData> data, std::span<const HGrTexture> textures,
                             std::span<const uint32_t> texTransforms, uint32_t flags) {
    ASSERT(PropIsInteractive());
    ASSERT(!(flags & FILE_INVALID_FLAGS));
    auto collage = CGrCollage::Make(textures);
    GrShaderDesc desc;
    desc.flags = MakeFileShaderFlags(flags);
    desc.data = std::move(data);
    desc.texTransforms.Assign(texTransforms);
    return CGrMaterial::Make({std::move(collage), CGrShader::Make(std::move(desc)), flags, GR_SORT_OPAQUE});
}

// How flags and coordinates of a texture stand in the shader, wherever they come from.
struct Coords {
    uint32_t flags;
    int32_t texArray;
    int32_t texTransform;

    bool IsValid() const {
        return texArray >= GR_TEXARRAY_REFLECTION && texArray < TEXARRAYS_MAX && texTransform >= -1 &&
               texTransform < TEXTRANSFORMS_MAX;
    }
};
Coords MakeCoords(uint32_t flags, int32_t texArray, int32_t texTransform) {
    return {GrTexFlagsComplete(flags, texArray), texArray, flags & GR_TEXFLAG_TRANSFORM ? texTransform : -1};
}

// `allFlags` are those of all layers so far.
bool IsLayerValid(EGrTexOp texOp, uint32_t flags, uint32_t allFlags) {
    const uint32_t op = flags & GR_TEXFLAG_OP_ARG_MASK;
    const uint32_t color = flags & GR_TEXFLAG_ARG_COLOR_MASK, alpha = flags & GR_TEXFLAG_ARG_ALPHA_MASK;
    // GR_TEXFLAG_DXTL and a constant argument would both want the constant colour.
    const bool isColorTakenTwice =
        allFlags & GR_TEXFLAG_DXTL && allFlags & (GR_TEXFLAG_CONSTANT_COLOR | GR_TEXFLAG_CONSTANT_ALPHA);
    return texOp < GR_TEXOP_FIRST_EFFECT && !op == !(color | alpha) && color != GR_TEXFLAG_ARG_COLOR_MASK &&
           alpha != GR_TEXFLAG_ARG_ALPHA_MASK && (op || !(flags & GR_TEXFLAG_TEXTURE_IDENTITY)) &&
           !(op && flags & GR_TEXFLAG_DXTL) && !isColorTakenTwice;
}

HGrMaterial Refuse(EGrTexOp op, const Coords& coords) {
    LogPrintfThrottled(LOG_ERROR,
                       "No material has texture op %u, flags 0x%x, coordinates %d and transform %d", op,
                       coords.flags, coords.texArray, coords.texTransform);
    return {};
}

bool CanBeOpaque(EGrTexOp op) {
    return op == GR_TEXOP_ALPHA_TEST || op == GR_TEXOP_ALPHA_TEST_LOW || op == GR_TEXOP_ADD_ALPHA ||
           op == GR_TEXOP_ADD_DEST_ALPHA || op == GR_TEXOP_BLEND || op == GR_TEXOP_BLEND_INVERSE;
}

EGrTexOp UnreverseFrameOp(EGrTexOp op) {
    switch (op) {
        case GR_TEXOP_ALPHA_TEST_LOW_REVERSED: return GR_TEXOP_ALPHA_TEST;
        case GR_TEXOP_ALPHA_TEST_REVERSED: return GR_TEXOP_ALPHA_TEST_LOW;
        case GR_TEXOP_ADD_DEST_ALPHA_REVERSED: return GR_TEXOP_ADD_ALPHA;
        case GR_TEXOP_ADD_ALPHA_REVERSED: return GR_TEXOP_ADD_DEST_ALPHA;
        case GR_TEXOP_BLEND_INVERSE_REVERSED: return GR_TEXOP_BLEND;
        case GR_TEXOP_BLEND_REVERSED: return GR_TEXOP_BLEND_INVERSE;
        default: return op;
    }
}

}  // namespace

HGrMaterial CGrMaterial::Make(MaterialDesc desc) {
    const uint32_t ids[] = {HandleGetObject(desc.collage)->GetId(), HandleGetObject(desc.shader)->GetId(),
                            desc.flags, desc.sortOrder};
    const uint32_t hash = HashBytes(std::as_bytes(std::span(ids)));
    if (CGrMaterial* material =
            GetMaterials().Find(hash, [&](const CGrMaterial& other) { return other.m_desc == desc; }))
        return HGrMaterial(material);
    auto material = HandleCreate<CGrMaterial>(std::move(desc));
    GetMaterials().Add(*HandleGetObject(material), hash);
    return material;
}

void CGrMaterial::ReadFile(bool wait) {
    const GrShaderDesc& shaderDesc = GetShader().GetDesc();
    CGrMaterialData& data = *HandleGetObject(shaderDesc.data);
    if (!data.IsLoaded(wait)) return;
    m_isResolved = true;
    const auto info = MaterialFileReadInfo(data.GetBytes());
    if (!info) {
        m_isUsable = false;
        return;
    }
    const bool isEmbedded = data.GetPath().IsEmpty();
    const std::string name = isEmbedded ? "(embedded)" : data.GetPath().GetDisplayName();
    if (info->textureCount != GetCollage().GetCount()) {
        LogPrintfThrottled(LOG_PERF, "Material expected %u textures but got %u.", info->textureCount,
                           GetCollage().GetCount());
        m_isUsable = info->textureCount < GetCollage().GetCount();
    }
    if (info->cubeMask != GetCollage().GetCubeMask())
        LogPrintfThrottled(LOG_PERF, "%s texture types 0x%x don't match collage 0x%x!",
                           isEmbedded ? "Embedded material" : StrPrintf("Material '%s'", name),
                           info->cubeMask, GetCollage().GetCubeMask());
    const size_t texTransforms = shaderDesc.texTransforms.Count();
    if (info->texTransformRange != texTransforms) {
        LogPrintfThrottled(LOG_PERF, "Material %s expected %u texture transform indices but got %u.", name,
                           info->texTransformRange, texTransforms);
        m_isUsable = m_isUsable && info->texTransformRange < texTransforms;
    }
    m_sortOrder = info->sortOrder;
    m_texArrayRange = info->texArrayRange;
    m_detailMasks = info->detailMasks;
    GrShaderDesc desc = shaderDesc;
    desc.flags |= info->shaderFlags;
    m_shader = CGrShader::Make(std::move(desc));
}

HGrMaterial GrMaterialCreate(std::initializer_list<GrLayer> layers, uint32_t flags, uint32_t sortOrder) {
    return GrMaterialCreate(std::span(layers.begin(), layers.size()), flags, sortOrder);
}

HGrMaterial GrMaterialCreate(std::span<const GrLayer> layers, uint32_t flags, uint32_t sortOrder) {
    ASSERT(!layers.empty());
    // What stands below a layer that replaces everything is never seen, except between the lines of a
    // wireframe.
    for (size_t i = layers.size() - 1; i; --i)
        if (layers[i].op == GR_TEXOP_LOAD && !(layers[i].flags & GR_TEXFLAG_WIREFRAME)) {
            layers = layers.subspan(i);
            break;
        }
    ASSERT(layers.size() <= GR_STAGE_LAYERS_MAX);
    TArray<HGrTexture> textures;
    GrShaderDesc desc;
    uint32_t allFlags = 0;
    for (const GrLayer& layer : layers) {
        ASSERT(layer.texture);
        allFlags |= layer.flags;
        Coords coords = MakeCoords(layer.flags, layer.texArray, layer.texTransform);
        if (!IsLayerValid(layer.op, layer.flags, allFlags) || !coords.IsValid())
            return Refuse(layer.op, coords);
        if (!CanBeOpaque(layer.op)) coords.flags &= ~GR_TEXFLAG_OPAQUE;
        desc.layers.Add({{layer.op, coords.flags},
                         coords.texArray,
                         coords.texTransform,
                         static_cast<int32_t>(textures.Count())});
        textures.Add(layer.texture);
    }
    return MakeMaterial(textures, std::move(desc), flags, sortOrder);
}

HGrMaterial GrMaterialCreatePasses(std::span<const GrPass> passes, uint32_t flags, uint32_t sortOrder) {
    ASSERT(!passes.empty());
    TArray<HGrTexture> textures;
    GrShaderDesc desc;
    uint32_t coordSets = 0;
    for (const GrPass& pass : passes) {
        ASSERT(!pass.stages.IsEmpty());
        uint32_t sticky = 0;
        for (const GrPassStage& stage : pass.stages) {
            const Coords coords = MakeCoords(stage.flags | sticky, stage.texArray, stage.texTransform);
            const EGrTexOp largestOp = std::max({stage.colorOp, stage.alphaOp, pass.frameOp});
            if (largestOp >= GR_TEXOPS || !coords.IsValid()) return Refuse(largestOp, coords);
            sticky = coords.flags & (GR_TEXFLAG_DEPTH_EQUAL | GR_TEXFLAG_WIREFRAME);
            if (coords.texArray >= 0) coordSets |= 1u << coords.texArray;
            const bool isBump = stage.colorOp == GR_TEXOP_BUMP || stage.alphaOp == GR_TEXOP_BUMP;
            desc.stages.Add({.args = stage.args,
                             .colorOp = stage.colorOp,
                             .alphaOp = stage.alphaOp,
                             .texFlags = coords.flags | (isBump ? DDI_TEXFLAG_BUMP : 0u),
                             .texLayer = stage.texture ? static_cast<int32_t>(textures.Count()) : -1,
                             .texArray = coords.texArray,
                             .texTransform = coords.texTransform});
            if (stage.texture) textures.Add(stage.texture);
        }
        desc.stages.Add({.colorOp = UnreverseFrameOp(pass.frameOp), .texFlags = sticky});
    }
    if (!std::has_single_bit(coordSets + 1)) {
        LogPrintfThrottled(LOG_ERROR, "No material of passes leaves out coordinate sets, as 0x%x does",
                           coordSets);
        return {};
    }
    return MakeMaterial(textures, std::move(desc), flags, sortOrder);
}

HGrMaterial GrMaterialCreateProgram(std::span<const GrProgramPass> passes, uint32_t flags,
                                    uint32_t sortOrder) {
    ASSERT(!passes.empty());
    TArray<HGrTexture> textures;
    GrShaderDesc desc;
    const auto addProgram = [&](const HGrMaterialProgram& program) {
        if (!program) return DDI_INVALID_ID;
        desc.programs.Add(program);
        return HandleGetObject(program)->GetId();
    };
    for (const GrProgramPass& pass : passes) {
        for (const GrLayer& layer : pass.textures) {
            ASSERT(layer.texture);
            const Coords coords = MakeCoords(layer.flags, layer.texArray, layer.texTransform);
            if (!coords.IsValid()) return Refuse(layer.op, coords);
            desc.stages.Add({.args = DDI_ARG_TEXTURE_COLOR | DDI_ARG_TEXTURE_ALPHA,
                             .alphaOp = GR_TEXOP_KEEP,
                             .texFlags = coords.flags,
                             .texLayer = static_cast<int32_t>(textures.Count()),
                             .texArray = coords.texArray,
                             .texTransform = coords.texTransform});
            textures.Add(layer.texture);
        }
        ASSERT(pass.pixelProgram);
        ASSERT(pass.frameOp < GR_TEXOPS);
        const uint32_t pixelProgramId = addProgram(pass.pixelProgram);
        desc.stages.Add({.colorOp = pass.frameOp,
                         .pixelProgramId = pixelProgramId,
                         .vertexProgramId = addProgram(pass.vertexProgram)});
    }
    return MakeMaterial(textures, std::move(desc), flags, sortOrder);
}

HGrMaterial GrMaterialCreateFromFile(const FilePath& path, std::span<const HGrTexture> textures,
                                     std::span<const uint32_t> texTransforms, uint32_t flags) {
    ASSERT(!path.IsEmpty());
    return MakeFileMaterial(CGrMaterialData::Load(path), textures, texTransforms, flags);
}

HGrMaterial GrMaterialCreateFromData(std::span<const std::byte> data, std::span<const HGrTexture> textures,
                                     std::span<const uint32_t> texTransforms, uint32_t flags) {
    ASSERT(!data.empty());
    return MakeFileMaterial(CGrMaterialData::Make(data), textures, texTransforms, flags);
}

bool GrMaterialIsLoaded(const HGrMaterial& material) {
    CGrMaterial& object = Get(material);
    if (!object.Resolve(false)) return false;
    return !(object.GetFlags() & GR_MATERIAL_WAIT_FOR_TEXTURES) || object.GetCollage().IsReady();
}
uint32_t GrMaterialGetTextureCount(const HGrMaterial& material) {
    return GetResolved(material).GetTexArrayRange();
}
uint32_t GrMaterialGetTexTransformCount(const HGrMaterial& material) {
    return GetResolved(material).GetShader().GetTexTransformRange();
}

GrMaterialInfo IGrMaterialGetInfo(const HGrMaterial& material) {
    const CGrMaterial& object = GetResolved(material);
    return {object.GetShader().GetId(), object.GetShader().GetFlags(), object.GetCollage().GetId(),
            object.GetFlags(), object.GetSortOrder()};
}
bool IGrMaterialIsUsable(const HGrMaterial& material) { return Get(material).Resolve(true); }

void IGrMaterialTouchTextures(const HGrMaterial& material, uint32_t deviceId, uint32_t detailLevel) {
    const CGrMaterial& object = GetResolved(material);
    DdiIdTouchTextures(deviceId, object.GetCollage().GetTextureIds(), object.GetDetailMask(detailLevel));
}

void IGrMaterialPollLoads() { MaterialFilePollLoads(); }
