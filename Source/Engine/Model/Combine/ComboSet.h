// The first step of combining: everything that the parts draw, sorted by the material that it will have.
#pragma once

#include "Engine/Model/Combine/ModelCombine.h"

// What becomes one material, with at most one geoset. The objects are the parts'.
struct ComboSet {
    ModelMaterial material;    // with the combined geometry's numbers for its files
    uint32_t visibilityTrack;  // counted from 1; 0: none

    TArray<const ModelGeoset*> geosets = {};  // all of one vertex format
    uint32_t vertexCount = 0;
    TArray<const ModelCloth*> cloths = {};
    struct Cloud {
        const ModelGeometryData* part;
        uint32_t index;
        std::span<const GrCloudObstacle> obstacles;
    };
    TArray<Cloud> clouds = {};
};

class CComboGatherer {
public:
    explicit CComboGatherer(std::optional<ModelBlitSlots> givenTextures) : m_givenTextures(givenTextures) {}

    void Add(const ModelPart& part);
    // The layered ones first. Gives the geometry the names that their materials use.
    TArray<ComboSet> Finish(ModelGeometryData& geometry);

private:
    ComboSet* Find(const ModelPart& part, uint32_t material, ModelVisibleObject object,
                   const ModelGeoset* geoset = nullptr);
    void Renumber(const ModelPart& part, ModelTextureRef& texture);

    const std::optional<ModelBlitSlots> m_givenTextures;
    TArray<ComboSet> m_sets;
    ModelNames m_textureNames, m_materialFiles;
    std::array<std::optional<ModelTextureRef>, MODEL_NUM_TEX_BLITIDS>
        m_blitTextures;  // the first of each slot
};
