// A model's materials, textures, colours and alpha.
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Gr/Texture/IGrTexture.h"
#include "Engine/Model/Anim/ModelMatrix.h"
#include "Engine/Model/ModelObject.h"
#include "Engine/Model/Recipe/ModelRecipe.h"

namespace {

constexpr uint8_t OPAQUE = 255;

uint32_t GetBuildFlags(const CModel& model) {
    uint32_t flags = 0;
    if (!model.Has(MODEL_CREATE_NO_TEXTURE_WAIT) && !IModelGetWorld().noMaterialWait)
        flags |= GR_MATERIAL_WAIT_FOR_TEXTURES;
    if (model.Has(MODEL_CREATE_NO_DIRECTIONAL_LIGHTS)) flags |= GR_MATERIAL_NO_DIRECTIONAL_LIGHTS;
    if (model.Has(MODEL_CREATE_NO_HAZE)) flags |= GR_MATERIAL_NO_HAZE;
    if (model.Has(MODEL_CREATE_WRAP_LIGHTING)) flags |= GR_MATERIAL_WRAP_LIGHTING;
    return flags;
}

uint32_t GetSetKey(const CModel& model) {
    if (model.textureView == MODEL_VIEW_TEXTURES) return model.effects.GetKey();
    return model.textureView == MODEL_VIEW_FLAT ? MODEL_SET_FLAT_VIEW : MODEL_SET_MIP_VIEW;
}

const CMdlMtlSet& GetSetInUse(const CModel& model) {
    return model.appliedAlpha < OPAQUE && !model.Has(MODEL_FLAG_COLOR_EFFECT) ? *model.fadeSet
                                                                              : *model.opaqueSet;
}

uint32_t ToArgb(const Coord4f& color, uint8_t alpha) {
    const auto byte = [](float part) {
        return static_cast<uint32_t>(part > 0 ? std::min(part, 1.0f) * 255 : 0);
    };
    return uint32_t{alpha} << 24 | byte(color.x) << 16 | byte(color.y) << 8 | byte(color.z);
}

// From white over green and yellow to red.
uint32_t GetFlatColor(size_t submodelCount) {
    const int count = static_cast<int>(std::min<size_t>(submodelCount, 15));
    const auto level = [](int steps) { return static_cast<uint32_t>(std::clamp(steps, 0, 5) * 51); };
    return 0xFF000000 | level(std::abs(count - 5)) << 16 | level(15 - count) << 8 | level(5 - count);
}

// Colours meshes and cloth, while the material set takes the colour for itself.
void ApplyEffectColor(const CModel& model) {
    if (!model.Has(MODEL_FLAG_COLOR_EFFECT)) return;
    const ModelGeometryData& data = model.geometry->data;
    const uint32_t color = model.textureView == MODEL_VIEW_FLAT
                               ? GetFlatColor(data.SubmodelCount())
                               : ToArgb(model.params[MODEL_PARAM_EFFECT_COLOR], OPAQUE);
    const auto firstCloth = static_cast<uint32_t>(data.geosets.Count() + data.clouds.Count());
    for (uint32_t i = 0; i < data.geosets.Count(); ++i) GrModelSetSubmodelColor(model.grModel, i, color);
    for (uint32_t i = 0; i < data.cloths.Count(); ++i)
        GrModelSetSubmodelColor(model.grModel, firstCloth + i, color);
}

// Particles, bolts and streaks have their alpha in their vertices, which a fading material would pass over.
const CMdlMtlSet& GetSetOf(const CModel& model, uint32_t submodel) {
    const ModelGeometryData& data = model.geometry->data;
    const size_t firstCloth = data.geosets.Count() + data.clouds.Count();
    const bool isCloth = submodel >= firstCloth && submodel < firstCloth + data.cloths.Count();
    return submodel < data.geosets.Count() || isCloth ? GetSetInUse(model) : *model.opaqueSet;
}

void ApplySetInUse(const CModel& model) {
    for (uint32_t i = 0;
         const CModelMaterials::Submodel& submodel : model.geometry->GetMaterials().GetSubmodels()) {
        const CMdlMtlSet& set = GetSetOf(model, i);
        const CMdlMtlSet::Material& material = set.materials[submodel.material];
        GrModelSetSubmodelMaterial(model.grModel, i, material.handle);
        for (const auto& [id, value] : material.constants)
            GrModelSetSubmodelConstant(model.grModel, i, id, value);
        ++i;
    }
}

void Refresh(CModel& model) {
    if (!model.Has(MODEL_FLAG_LOADED)) return;
    IModelAcquireMaterials(model);
    IModelApplyMaterials(model);
}

void AnimateColors(CModel& model, const ModelMoment& moment) {
    const bool isChanged = model.Has(MODEL_FLAG_COLOR_CHANGED);
    model.flags &= ~MODEL_FLAG_COLOR_CHANGED;
    if (model.Has(MODEL_FLAG_COLOR_EFFECT)) return;
    const uint32_t tint = ToArgb(model.params[MODEL_PARAM_TINT], model.appliedAlpha);
    // Streaks, which come last, have the colours of their emitters.
    const ModelGeometryData& data = model.geometry->data;
    for (uint32_t i = 0; const auto& [material, track, bySequence] :
                         model.geometry->GetMaterials().GetSubmodels().first(data.SubmodelCount() -
                                                                             data.streakSystems.Count())) {
        if (track)
            GrModelSetSubmodelColor(
                model.grModel, i,
                ModelKeyColor(*track, moment.For(*track, bySequence), model.appliedAlpha / 255.0f));
        else if (isChanged)
            GrModelSetSubmodelColor(model.grModel, i, tint);
        ++i;
    }
}

void AnimateConstants(const CModel& model, const ModelMoment& moment) {
    const CModelMaterials& materials = model.geometry->GetMaterials();
    for (uint32_t i = 0; const CModelMaterials::Submodel& submodel : materials.GetSubmodels()) {
        const CMdlMtlSet& set = GetSetOf(model, i);
        for (const uint32_t index : set.materials[submodel.material].animatedConstants) {
            const auto [id, value] = materials.GetConstant(submodel.material, index, moment);
            GrModelSetSubmodelConstant(model.grModel, i, id, value);
        }
        ++i;
    }
}

}  // namespace

void IModelAcquireMaterials(CModel& model) {
    CModelMaterials& materials = model.geometry->GetMaterials();
    materials.textures.Load(model.blitTextures,
                            model.Has(MODEL_CREATE_NO_HAZE) ? GR_TEXTURE_AVOID_DXT1 : EGrTextureFlags{});
    model.opaqueSet = materials.Acquire(GetSetKey(model), model.blitTextures, GetBuildFlags(model));
    model.fadeSet = materials.Acquire(MODEL_SET_FADE, model.blitTextures, GetBuildFlags(model));
    const uint32_t effectFlags = model.opaqueSet->effectFlags;
    model.Set(MODEL_FLAG_COLOR_EFFECT,
              effectFlags & HMET_EFFECT_COLOR || model.textureView == MODEL_VIEW_FLAT);
    model.Set(MODEL_FLAG_PROJECTION_EFFECT, effectFlags & HMET_EFFECT_PROJECTION);
}

void IModelApplyTint(const CModel& model) {
    GrModelSetColor(model.grModel, ToArgb(model.params[MODEL_PARAM_TINT], model.alpha));
}

void IModelApplyMaterials(CModel& model) {
    ApplySetInUse(model);
    ApplyEffectColor(model);
    model.flags |= MODEL_FLAG_COLOR_CHANGED;
    if (model.Has(MODEL_FLAG_PROJECTION_EFFECT) ||
        model.geometry->data.flags & MODEL_GEOMETRY_FLAG_RESERVE_TEX_PROJECTION_TRANSFORM) {
        const CGrTransformScope scope(GR_TRANSFORM_TEXTURE);
        GrTransformSet(GR_TRANSFORM_TEXTURE, MODEL_TEX_PROJECTION);
        GrModelSetTexTransform(model.grModel, model.geometry->GetMaterials().GetProjectionSlot());
    }
}

bool IModelMtlsAreLoaded(const CModel& model) {
    return IModelGetWorld().noMaterialWait ||
           std::ranges::all_of(model.geometry->data.geosets, [&](const ModelGeoset& geoset) {
               return GrMaterialIsLoaded(model.opaqueSet->materials[geoset.material].handle);
           });
}

void IModelAnimateLooks(CModel& model, const ModelMoment& moment) {
    if (model.Has(MODEL_FLAG_COLOR_CHANGED | MODEL_FLAG_COLOR_TRACKS)) AnimateColors(model, moment);
    if (model.Has(MODEL_FLAG_ANIMATED_CONSTANTS)) AnimateConstants(model, moment);
}

// Alpha

void IModelSetAlpha(CModel& model, uint8_t alpha) {
    if (!model.Has(MODEL_FLAG_LOADED)) return;
    model.alpha = alpha;
    for (const ModelLinkedChild& link : model.links)
        if (CModel& child = IModelGet(link.model); child.Has(MODEL_FLAG_FOLLOWS_ALPHA))
            IModelSetAlpha(child, alpha);
}

void IModelSetAppliedAlpha(CModel& model, uint8_t alpha) {
    const CMdlMtlSet& before = GetSetInUse(model);
    model.appliedAlpha = alpha;
    model.flags |= MODEL_FLAG_COLOR_CHANGED | MODEL_FLAG_CHANGED;
    if (&GetSetInUse(model) != &before) ApplySetInUse(model);
}

void ModelSetAlpha(const HModel& model, uint8_t alpha) { IModelSetAlpha(IModelGet(model), alpha); }

// Effects

void ModelEffectsLoad(FileId fileId, const FilePath& path) {
    IModelMtlSetEffects(fileId ? CModelEffects::Load(fileId) : CModelEffects(),
                        path.IsEmpty() ? CModelEffects() : CModelEffects::Load(path));
}

void ModelAddEffect(const HModel& handle, uint32_t id) {
    CModel& model = IModelGet(handle);
    ASSERT(id <= 255);
    if (model.Has(MODEL_FLAG_LOADED) && model.effects.Add(static_cast<uint8_t>(id))) Refresh(model);
}

void ModelRemoveEffect(const HModel& handle, uint32_t id) {
    CModel& model = IModelGet(handle);
    ASSERT(id <= 255);
    if (model.effects.Remove(static_cast<uint8_t>(id))) Refresh(model);
}

void ModelSetShaderParam(const HModel& handle, EModelShaderParam param, const Coord4f& value) {
    CModel& model = IModelGet(handle);
    ASSERT(param < MODEL_PARAMS);
    model.params[param] = value;
    if (param == MODEL_PARAM_EFFECT_COLOR) ApplyEffectColor(model);
    if (param == MODEL_PARAM_TINT) model.flags |= MODEL_FLAG_COLOR_CHANGED;
}

bool ModelSetTextureView(const HModel& handle, EModelTextureView view) {
    CModel& model = IModelGet(handle);
    if (view >= MODEL_TEXTURE_VIEWS) return false;
    if (std::exchange(model.textureView, view) != view) Refresh(model);
    return true;
}

void ModelSetModulate2x(bool on) {
    if (on != IModelMtlGetModulate2x()) IModelMtlSetsFlushUnused();
    IModelMtlSetModulate2x(on);
}

bool ModelGetModulate2x() { return IModelMtlGetModulate2x(); }

void ModelSetLayer(const HModel& handle, uint32_t layer) {
    CModel& model = IModelGet(handle);
    model.layer = layer;
    GrModelSetLayer(model.grModel, layer);
    if (model.displayModel) GrModelSetLayer(model.displayModel, layer);
}

// Textures

void ModelSetTexture(const HModel& handle, uint32_t blitTexId, const HGrTexture& texture) {
    CModel& model = IModelGet(handle);
    ASSERT(blitTexId < MODEL_NUM_TEX_BLITIDS);
    model.blitTextures[blitTexId] = texture;
    Refresh(model);
}

ModelTexture ModelGetTexture(const HModel& handle, uint32_t blitTexId) {
    const CModel& model = IModelGet(handle);
    ASSERT(blitTexId < MODEL_NUM_TEX_BLITIDS);
    const HGrTexture& own = model.blitTextures[blitTexId];
    return {own && IGrTextureGetFlags(own) & GR_TEXTURE_ENABLE_MODIFICATION ? own : nullptr,
            model.Has(MODEL_FLAG_LOADED) ? model.geometry->GetMaterials().textures.GetBlitMask(blitTexId)
                                         : nullptr};
}

void ModelRestoreTexture(const HModel& handle, uint32_t blitTexId) {
    const CModel& model = IModelGet(handle);
    ASSERT(blitTexId < MODEL_NUM_TEX_BLITIDS);
    if (!model.Has(MODEL_FLAG_LOADED)) return;
    const HGrTexture& own = model.blitTextures[blitTexId];
    const HGrTexture& source = model.geometry->GetMaterials().textures.GetBlitSource(blitTexId);
    if (own && source && IGrTextureGetFlags(own) & GR_TEXTURE_ENABLE_MODIFICATION)
        GrTextureCopy(own, {0, 0}, source);
}

HGrTexture ModelDefaultTexture(uint32_t textureFlags) {
    constexpr uint8_t whiteBlock[] = {0xFF, 0xFF, 0xFF, 0xFF, 0xAA, 0xAA, 0xAA, 0xAA};
    CImage image(GR_FORMAT_DXT1, {4, 4});
    for (uint32_t level = 0; level < image.GetLevels(); ++level)
        std::memcpy(image.GetBits(level).data(), whiteBlock, sizeof(whiteBlock));
    return GrTextureCreate(std::move(image), textureFlags);
}
