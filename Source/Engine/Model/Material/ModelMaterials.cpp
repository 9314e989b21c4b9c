#include "Engine/Model/Material/ModelMaterials.h"

#include "Engine/Model/Recipe/ModelBuiltIn.h"
#include "Engine/Model/Recipe/ModelRecipe.h"

namespace {

constexpr int64_t KEEP_UNUSED_TICKS = 10 * MODEL_TICKS_PER_SECOND;

CModelEffects s_archiveEffects, s_diskEffects;
TList<CMdlMtlSet, &CMdlMtlSet::unusedLink> s_unused;  // the oldest first
int64_t s_clock = 0;

std::shared_ptr<const CMdlMtlSet> Share(CMdlMtlSet& set) {
    std::shared_ptr<const CMdlMtlSet> shared = set.users.lock();
    if (shared) return shared;
    set.unusedLink.Unlink();
    set.users = shared = {&set, [](CMdlMtlSet* unused) {
                              unused->releasedAt = s_clock;
                              s_unused.LinkTail(*unused);
                          }};
    return shared;
}

bool IsGenerated(const ModelLayer& layer) { return layer.texArray < 0; }

Coord4f Spread(float value) { return {value, value, value, value}; }

Coord4f ToVector(uint32_t argb) {
    const auto channel = [argb](int shift) { return static_cast<float>(argb >> shift & 0xFF) / 255; };
    return {channel(16), channel(8), channel(0), channel(24)};
}

}  // namespace

bool CMdlMtlSet::IsLoaded() const {
    return std::ranges::all_of(materials, GrMaterialIsLoaded, &Material::handle);
}

CModelMaterials::CModelMaterials(const FilePath& name, const ModelGeometryData& data,
                                 const ModelSkeletonData& skeleton, std::span<const uint32_t> texAnimations)
    : textures(name, data), m_name(name), m_data(data), m_skeleton(skeleton) {
    for (const uint32_t index : texAnimations) m_texAnimations.Add({&skeleton.texAnimations[index], false});
    for (const ModelMaterial& material : data.materials) {
        for (const ModelLayer& layer : material.layers)
            if (IsGenerated(layer) && layer.texture.flags & GR_TEXFLAG_TRANSFORM &&
                !m_texAnimations.IsEmpty())
                m_texAnimations[FindTexAnimation(layer.texAnimationId)].isProjected = true;
        TArray<uint32_t>& ids = m_constantIds.Emplace();
        for (const ModelConstant& constant : material.constants)
            ids.Add(GrMaterialConstantGetId(constant.name));
    }
    ListSubmodels();
}

CModelMaterials::~CModelMaterials() {
    for (CMdlMtlSet& set : m_sets) {
        ASSERT(set.users.expired());
        delete &set;
    }
}

void CModelMaterials::ListSubmodels() {
    const auto add = [&](const auto& objects, auto takesTrack) {
        for (const auto& object : objects) {
            const ModelMaterial& material = m_data.materials[object.material];
            m_submodels.Add(
                {object.material,
                 ModelFindTrack(m_skeleton.colorTracks, takesTrack(material) ? material.colorTrackId : 0),
                 (material.flags & MODEL_MATERIAL_COLOR_BY_SEQUENCE) != 0});
        }
    };
    const auto unlessGlowing = [](const ModelMaterial& material) { return !material.pixelShaderId; };
    const auto unlessRamp = [](const ModelMaterial& material) {
        return !(material.flags & MODEL_MATERIAL_VERTEX_COLOR);
    };
    add(m_data.geosets, unlessGlowing);
    add(m_data.clouds, unlessRamp);
    add(m_data.cloths, unlessGlowing);
    add(m_data.lightningSystems, unlessRamp);
    add(m_data.streakSystems, [](const ModelMaterial&) { return false; });
}

const TModelTrack<uint32_t>* CModelMaterials::GetColorRamp(uint32_t index) const {
    const ModelMaterial& material = m_data.materials[index];
    return ModelFindTrack(m_skeleton.colorTracks,
                          material.flags & MODEL_MATERIAL_VERTEX_COLOR ? material.colorTrackId : 0);
}

ModelEffectConstant CModelMaterials::GetConstant(uint32_t material, uint32_t index,
                                                 const ModelMoment& moment) const {
    const ModelConstant& constant = m_data.materials[material].constants[index];
    const auto read = [&](const auto& tracks, auto getValue) {
        const auto* track = ModelFindTrack(tracks, constant.trackId);
        const Coord4f value =
            track ? getValue(*track, moment.For(*track, constant.flags & MODEL_CONSTANT_BY_SEQUENCE))
                  : Coord4f{};
        return ModelEffectConstant{m_constantIds[material][index], value};
    };
    switch (constant.flags & (MODEL_CONSTANT_SCALAR | MODEL_CONSTANT_BYTES)) {
        case MODEL_CONSTANT_SCALAR | MODEL_CONSTANT_BYTES:
            return read(m_skeleton.byteTracks,
                        [](auto& keys, int32_t t) { return Spread(ModelKeyValue(keys, t) / 255.0f); });
        case MODEL_CONSTANT_SCALAR:
            return read(m_skeleton.floatTracks,
                        [](auto& keys, int32_t t) { return Spread(ModelKeyValue(keys, t)); });
        case MODEL_CONSTANT_BYTES:
            return read(m_skeleton.colorTracks,
                        [](auto& keys, int32_t t) { return ToVector(ModelKeyColor(keys, t)); });
        default:
            return read(m_skeleton.vectorTracks,
                        [](auto& keys, int32_t t) { return ModelKeyValue(keys, t); });
    }
}

// The first, where none has the id.
uint32_t CModelMaterials::FindTexAnimation(uint32_t id) const {
    for (uint32_t slot = 0; id && slot < m_texAnimations.Count(); ++slot)
        if (m_texAnimations[slot].animation->id == id) return slot;
    return 0;
}

uint32_t CModelMaterials::GetProjectionSlot() const {
    return GetIdentitySlot() + (m_data.flags & MODEL_GEOMETRY_FLAG_RESERVE_TEX_IDENTITY_TRANSFORM ? 1 : 0);
}

const CModelEffects& CModelMaterials::GetEffects() const {
    return m_data.flags & MODEL_GEOMETRY_FLAG_FROM_DISK ? s_diskEffects : s_archiveEffects;
}

HGrTexture CModelMaterials::GetTexture(const ModelTextureRef& texture, const CMdlMtlSet& set) {
    return set.key == MODEL_SET_MIP_VIEW ? textures.GetMipColored(texture)
                                         : textures.Get(texture, set.blitTextures);
}

HGrMaterial CModelMaterials::BuildLayered(const ModelMaterial& material, CMdlMtlSet& set) {
    TArray<GrLayer> layers;
    for (const ModelLayer& layer : material.layers) {
        const bool isProjected = IsGenerated(layer) && !(layer.texture.flags & GR_TEXFLAG_TRANSFORM);
        uint32_t flags = layer.texture.flags;
        if (isProjected) flags |= GR_TEXFLAG_TRANSFORM;
        if (set.key == MODEL_SET_MIP_VIEW) flags |= GR_TEXFLAG_MIP_NEAREST;
        const uint32_t slot = isProjected ? GetProjectionSlot() : FindTexAnimation(layer.texAnimationId);
        layers.Add(
            {GetTexture(layer.texture, set), layer.op, flags, layer.texArray, static_cast<int32_t>(slot)});
    }

    const ModelRecipeInput input = {layers, material.grFlags, set.buildFlags, material.sortOrder,
                                    material.pixelShaderId};
    switch (set.key) {
        case MODEL_SET_PLAIN: return IModelMtlBuild(input);
        case MODEL_SET_FADE: return IModelMtlBuildFade(input);
        case MODEL_SET_ALPHA_PASS: return IModelMtlBuildAlphaPass(input);
        case MODEL_SET_MIP_VIEW: return IModelMtlCreateLayers(layers, material.grFlags, material.sortOrder);
        default:
            // A further layer would show the particles' quads.
            if (material.flags & MODEL_MATERIAL_PARTICLES) return IModelMtlBuild(input);
            return IModelMtlBuildWithEffects(input, GetEffects(), set.key, GetProjectionSlot(),
                                             set.effectFlags);
    }
}

CMdlMtlSet::Material CModelMaterials::BuildBinary(const ModelMaterial& material, const CMdlMtlSet& set) {
    ModelReplacement made = {FileResolveName(m_name, m_data.materialFiles[material.fileIndex]), {}, {}, {}};
    for (const ModelTextureRef& texture : material.textures) made.textures.Add(GetTexture(texture, set));
    const bool isView = set.key == MODEL_SET_MIP_VIEW;
    if (set.key != MODEL_SET_PLAIN && !isView && GetEffects().IsLoaded()) {
        made = GetEffects()
                   .FindReplacement(set.key, made.material, made.textures, m_name)
                   .value_or(ModelReplacement());
        made.animatedConstants.RemoveIf([&](uint32_t index) { return index >= material.constants.Count(); });
    } else {
        for (uint32_t i = 0; i < material.constants.Count(); ++i) made.animatedConstants.Add(i);
    }
    if (made.material.IsEmpty()) return {ModelGetBuiltIn(MODEL_MTL_FALLBACK)};

    TArray<uint32_t> slots;
    for (const auto& [flags, animationId] : material.texTransforms) {
        const uint32_t reserved =
            flags & MODEL_TEX_TRANSFORM_PROJECTION ? GetProjectionSlot() : GetIdentitySlot();
        slots.Add(animationId ? FindTexAnimation(animationId) : reserved);
    }
    uint32_t flags = material.grFlags | (isView ? 0 : set.buildFlags);
    if (!set.isModulate2x) flags |= GR_MATERIAL_HALF_LIGHTING;
    return {GrMaterialCreateFromFile(made.material, made.textures, slots, flags), std::move(made.constants),
            std::move(made.animatedConstants)};
}

std::shared_ptr<const CMdlMtlSet> CModelMaterials::Acquire(uint32_t key, const ModelBlitTextures& slots,
                                                           uint32_t buildFlags) {
    const bool isModulate2x = IModelMtlGetModulate2x();
    for (CMdlMtlSet& set : m_sets)
        if (set.key == key && set.buildFlags == buildFlags && set.blitTextures == slots &&
            set.isModulate2x == isModulate2x)
            return Share(set);

    CMdlMtlSet& set = *new CMdlMtlSet;
    m_sets.LinkHead(set);
    set.key = key;
    set.blitTextures = slots;
    set.buildFlags = buildFlags;
    set.isModulate2x = isModulate2x;
    for (const ModelMaterial& material : m_data.materials) {
        if (key == MODEL_SET_FLAT_VIEW)
            set.materials.Add({ModelGetBuiltIn(MODEL_MTL_FLAT)});
        else
            set.materials.Add(material.isBinary ? BuildBinary(material, set)
                                                : CMdlMtlSet::Material{BuildLayered(material, set)});
    }
    // The effect's colour counts for a model without layered materials too.
    if (const HmetEffect* effect = key > MODEL_SET_ALPHA_PASS ? GetEffects().Find(key) : nullptr)
        set.effectFlags |= effect->flags & HMET_EFFECT_COLOR;
    return Share(set);
}

void IModelMtlSetEffects(CModelEffects archive, CModelEffects disk) {
    IModelMtlSetsFlushUnused();
    s_archiveEffects = std::move(archive);
    s_diskEffects = std::move(disk);
}

void IModelMtlSetsAge(int32_t ticks) {
    s_clock += ticks;
    while (!s_unused.IsEmpty() && s_clock - s_unused.Head()->releasedAt >= KEEP_UNUSED_TICKS)
        delete s_unused.Head();
}

void IModelMtlSetsFlushUnused() {
    while (!s_unused.IsEmpty()) delete s_unused.Head();
}
