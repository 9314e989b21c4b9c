// A geometry's materials, as the graphics core wants them. They are built all at once, as a set, for one key:
// a model's effects, or a variant. Models that agree in key, blit textures and flags share a set, and one
// that nobody holds is kept for ten seconds. On the interactive thread.
//
//     materials.textures.Load(slots, 0);
//     const auto set = materials.Acquire(effects.GetKey(), slots, GR_MATERIAL_WAIT_FOR_TEXTURES);
#pragma once

#include <memory>

#include "Base/Rtl/List.h"
#include "Engine/Model/Anim/ModelKeys.h"
#include "Engine/Model/Format/ModelSkeleton.h"
#include "Engine/Model/Material/ModelTextures.h"
#include "Engine/Model/Recipe/ModelEffects.h"

// Any other key is that of a ModelEffectSet.
enum EModelSetKey : uint32_t {
    MODEL_SET_PLAIN = 0,
    MODEL_SET_FADE = MODEL_EFFECT_KEY_FADE,
    MODEL_SET_ALPHA_PASS = MODEL_EFFECT_KEY_ALPHA_PASS,
    MODEL_SET_FLAT_VIEW = 0xFFFFFFFE,
    MODEL_SET_MIP_VIEW = 0xFFFFFFFF,
};

class CMdlMtlSet {
public:
    struct Material {
        HGrMaterial handle;
        TArray<ModelEffectConstant> constants = {};  // that its effect sets
        TArray<uint32_t> animatedConstants = {};     // among those of the geometry's material
    };
    bool IsLoaded() const;

    uint32_t key;
    ModelBlitTextures blitTextures;
    uint32_t buildFlags;  // EGrMaterialFlags that all materials get
    bool isModulate2x;

    TArray<Material> materials;  // one for each of the geometry's
    uint32_t effectFlags = 0;    // EHmetEffectFlags

    std::weak_ptr<const CMdlMtlSet> users;
    int64_t releasedAt = 0;
    TLink<CMdlMtlSet> geometryLink, unusedLink;
};

class CModelMaterials {
public:
    // Borrows all. `texAnimations` are those of the skeleton that take the first texture transforms.
    CModelMaterials(const FilePath& name, const ModelGeometryData& data, const ModelSkeletonData& skeleton,
                    std::span<const uint32_t> texAnimations);
    ~CModelMaterials();  // nobody holds a set any more

    std::shared_ptr<const CMdlMtlSet> Acquire(uint32_t key, const ModelBlitTextures& slots,
                                              uint32_t buildFlags);

    struct Submodel {
        uint32_t material;
        const TModelTrack<uint32_t>* colorTrack;  // null: it has the model's tint
        bool isColorBySequence;
    };
    std::span<const Submodel> GetSubmodels() const { return m_submodels; }
    // Over the ages of particles and bolts; null for none.
    const TModelTrack<uint32_t>* GetColorRamp(uint32_t material) const;
    ModelEffectConstant GetConstant(uint32_t material, uint32_t constant, const ModelMoment& moment) const;

    // The texture transforms: first the animated ones, then the identity, then MODEL_TEX_PROJECTION.
    struct TexAnimation {
        const ModelTexAnimation* animation;
        bool isProjected;  // it moves generated coordinates
    };
    std::span<const TexAnimation> GetTexAnimations() const { return m_texAnimations; }
    uint32_t GetIdentitySlot() const { return static_cast<uint32_t>(m_texAnimations.Count()); }
    uint32_t GetProjectionSlot() const;

    CModelTextures textures;

private:
    void ListSubmodels();
    uint32_t FindTexAnimation(uint32_t id) const;
    HGrMaterial BuildLayered(const ModelMaterial& material, CMdlMtlSet& set);
    CMdlMtlSet::Material BuildBinary(const ModelMaterial& material, const CMdlMtlSet& set);
    HGrTexture GetTexture(const ModelTextureRef& texture, const CMdlMtlSet& set);
    const CModelEffects& GetEffects() const;

    const FilePath& m_name;
    const ModelGeometryData& m_data;
    const ModelSkeletonData& m_skeleton;
    TArray<Submodel> m_submodels;
    TArray<TexAnimation> m_texAnimations;
    TArray<TArray<uint32_t>> m_constantIds;               // of each material
    TList<CMdlMtlSet, &CMdlMtlSet::geometryLink> m_sets;  // owned
};

// Both tables of effects: for models from the archive, and for those on disk.
void IModelMtlSetEffects(CModelEffects archive, CModelEffects disk);
void IModelMtlSetsAge(int32_t ticks);
void IModelMtlSetsFlushUnused();
