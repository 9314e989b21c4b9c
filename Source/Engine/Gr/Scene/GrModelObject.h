// The object behind a model's handle.
#pragma once

#include "Engine/Gr/Material/IGrMaterial.h"
#include "Engine/Gr/Scene/GrCombiner.h"
#include "Engine/Gr/Scene/IGrModel.h"

class CGrModel final : public CHandleObject {
public:
    struct Submodel {
        HGrGeometry geometry;
        HGrMaterial material;
        uint32_t color;
        bool isVisible;
        // Known once the material's file is there
        bool isReady = false;
        GrMaterialInfo info{};
        TArray<DdiConstant> constants{};  // sorted by id
    };

    explicit CGrModel(TArray<Submodel> submodels);
    CGrModel(const CGrModel& source);  // a duplicate, with a tag and layer of its own
    ~CGrModel() override;

    const CGrGeometry& GetGeometry(uint32_t submodel) const {
        return *HandleGetObject(submodels[submodel].geometry);
    }
    void RebuildCombiner();
    // Learns what the material needs. False while its file isn't there, or when it can't be drawn.
    bool Prepare(Submodel& submodel);
    // Geometry, materials, camera and zone are pointed to while a draw is queued.
    void AssertFree() const { ASSERT(!queuedCount); }

    // Beside the reference count, since all of them change whenever it's drawn
    uint32_t queuedCount = 0;
    bool hidesNothing = false;
    TArray<Submodel> submodels;
    CGrCombiner combiner;
    HGrCamera camera;
    HGrLightZone lightZone;
    TArray<GrMatrix> texTransforms;  // slots beyond the last that was set are the identity
    TArray<GrMatrix> texProjections;
    uint32_t tag = 0;
    uint32_t layer = 0;
    uint32_t cachedCount = 0;
};
