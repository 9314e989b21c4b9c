// What the tufts of a map are made of: their geosets, one texture sheet for them all, and the materials that
// light them as the ground under them is lit, and sway them. On the interactive thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Map/Zones/Data/ZnData.h"

class CZnTufts {
public:
    struct Tuft {
        HGrGeoset geoset;  // null for a model that is no tuft
        GrMatrix onSheet = GR_MATRIX_IDENTITY;
        bool sways = false;
    };

    // Waits for the models' files. The flags are the map's.
    CZnTufts(const ZnData& data, uint32_t mapFlags);

    const Tuft& Get(uint32_t model) const { return m_tufts[model]; }

    // Positions count from the north-west corner of the light map's chunk. Without a light map, or on a
    // device without programs, the tufts are unlit and stand still.
    HGrMaterial CreateMaterial(const HGrTexture& lightMap, bool sways) const;
    // What is baked in this way suits any of those materials.
    static HGrModel Bake(std::span<const GrModelInstance> instances, const HGrMaterial& material);
    // Models that show nothing, and have the driver build the shaders.
    TArray<HGrModel> CreatePrimers() const;

    static void SetSwayPhase(float radians);

private:
    TArray<Tuft> m_tufts;  // by model
    HGrTexture m_sheet;
    std::array<ByteArray, 2> m_materialFiles;  // still, and swaying
};
