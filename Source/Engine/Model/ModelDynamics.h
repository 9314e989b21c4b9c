// What a model has besides its meshes, and for itself alone: particle clouds, cloth, lightning, streaks and
// lights. They borrow the geometry that they were made from.
#pragma once

#include "Engine/Model/Anim/ModelPose.h"
#include "Engine/Model/Data/ModelData.h"

// An attachment point as it was last posed.
struct ModelPointState {
    Coord3f position{}, direction{};  // in the world
    bool isVisible = true;
};

class CModelDynamics {
public:
    // Null when something can't be made, with the reason in the log.
    static std::unique_ptr<CModelDynamics> Create(const CModelGeometry& geometry,
                                                  const ModelSkeletonData& skeleton);
    static bool AreNeeded(const ModelGeometryData& data) {
        return data.SubmodelCount() > data.geosets.Count() || !data.lights.IsEmpty();
    }
    explicit CModelDynamics(const CModelGeometry& geometry)
        : m_data(geometry.data), m_rig(geometry.GetRig()) {}

    // In the order of the submodels.
    TArray<HGrGeometry> GetGeometry() const;

    struct Frame {
        const CModelPose& pose;
        const HGrModel& model;  // which has that pose
        std::span<const ModelPointState> points;
        ModelMoment moment;
        int32_t ticks;
        float alphaScale;
        Coord3f wind;
        Coord3f lightningSource, lightningTarget;
    };
    void Step(const Frame& frame);
    bool HasLiveParticles() const { return m_hasLiveParticles; }

    void ShowAll();
    void HideCloud(uint32_t cloud) { m_clouds[cloud].isOn = false; }
    void HideLight(uint32_t light) { m_lights[light].isOn = false; }
    void SetReducedCloth(bool isReduced);
    // Returns the seconds until the last particle dies.
    float StopEmitting();
    // For emitters that give birth on a surface: the model's first submodels, or none.
    void SetEmitterModel(const HGrModel& model, size_t geosetCount);

private:
    void AddClouds(const CModelGeometry& geometry, const ModelSkeletonData& skeleton);
    bool AddCloth(const ModelCloth& cloth);
    void AddLightning(const CModelMaterials& materials);
    void AddStreaks(const ModelSkeletonData& skeleton);
    void AddLights();

    uint32_t GetSlot(uint32_t bone) const { return bone == MODEL_NO_BONE ? m_data.transformCount : bone; }
    GrMatrix GetPointFrame(const Frame& frame, uint32_t point) const;
    void StepClouds(const Frame& frame);
    void StepCloths(const Frame& frame);
    void StepLightning(const Frame& frame);
    void StepStreaks(const Frame& frame);
    void StepLights(const Frame& frame);

    const ModelGeometryData& m_data;
    const ModelRig& m_rig;

    struct Cloud {
        HGrCloud handle;
        bool isOn = true;
        TArray<uint32_t> emitFlags = {};
    };
    TArray<Cloud> m_clouds;
    int64_t m_particleTicks = 0;  // that the clouds haven't been given yet
    bool m_hasLiveParticles = false;
    bool m_isEmitting = true;

    TArray<HGrCloth> m_cloths;
    TArray<HGrLightning> m_lightning;
    TArray<HGrStreak> m_streaks;
    struct StreakEmitter {
        uint32_t number;  // in its system
        const TModelTrack<uint32_t>* color;
    };
    TArray<StreakEmitter> m_streakEmitters;

    struct Light {
        HGrLight handle;
        bool isOn = true;
        bool isShining = false;  // not before it has a place
    };
    TArray<Light> m_lights;
};
