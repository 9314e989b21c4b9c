#include "Engine/Model/ModelDynamics.h"

#include <numeric>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Device/GrDevice.h"

namespace {

template <class T>
TArray<TGrKey<T>> GetRamp(const TModelTrack<T>* track) {
    TArray<TGrKey<T>> keys;
    for (size_t i = 0; track && i < track->Count(); ++i)
        keys.Add({ModelSeconds(track->times[i]), track->values[i]});
    return keys;
}

}  // namespace

std::unique_ptr<CModelDynamics> CModelDynamics::Create(const CModelGeometry& geometry,
                                                       const ModelSkeletonData& skeleton) {
    auto dynamics = std::make_unique<CModelDynamics>(geometry);
    dynamics->AddClouds(geometry, skeleton);
    for (const ModelCloth& cloth : geometry.data.cloths)
        if (!dynamics->AddCloth(cloth)) return nullptr;
    dynamics->AddLightning(geometry.GetMaterials());
    dynamics->AddStreaks(skeleton);
    dynamics->AddLights();
    return dynamics;
}

void CModelDynamics::AddClouds(const CModelGeometry& geometry, const ModelSkeletonData& skeleton) {
    std::span<const GrCloudObstacle> obstacles = m_data.obstacles;
    for (const ModelCloud& source : m_data.clouds) {
        const HGrCloud cloud =
            GrCloudCreate({GetSlot(source.bone), source.scale, source.force, source.acceleration, source.drag,
                           source.lifetime, source.flags});
        const TModelTrack<float>* scale = ModelFindTrack(skeleton.cloudScaleTracks, source.scaleTrackId);
        if (source.scaleTrackId && !scale)
            LogPrintfThrottled(LOG_ERROR, "%s: missing cloud scale anim", geometry.name.GetDisplayName());
        GrCloudSetScaleRamp(cloud, GetRamp(scale));
        GrCloudSetColorRamp(cloud, GetRamp(geometry.GetMaterials().GetColorRamp(source.material)));
        GrCloudSetObstacles(cloud, obstacles.first(source.obstacleCount));
        obstacles = obstacles.subspan(source.obstacleCount);
        if (source.flipbook.columns) GrCloudSetFlipbook(cloud, source.flipbook);
        m_clouds.Add({cloud});
    }
    for (const ModelEmitter& emitter : m_data.emitters) {
        GrCloudAddEmitter(m_clouds[emitter.cloud].handle, emitter.desc);
        m_clouds[emitter.cloud].emitFlags.Add(false);
    }
}

bool CModelDynamics::AddCloth(const ModelCloth& source) {
    // The graphics model has only the transforms that its geometry names.
    TArray<uint32_t> transforms = source.groups.bones;
    for (const GrClothCollider& collider : source.colliders) transforms.Add(collider.transformIndex);
    uint32_t flags = source.flags & MODEL_CLOTH_DOUBLE_SIDED ? GR_CLOTH_DOUBLE_SIDED : EGrClothFlags{};
    if (GrDeviceIsCreated() && !(GrDeviceGetMetric(GR_METRIC_CAPS) & GR_CAPS_HARDWARE_TRANSFORM))
        flags |= GR_CLOTH_NORMALIZE;
    const HGrCloth cloth = GrClothCreate({source.fvf, source.vertices, source.indices, source.lockedCount,
                                          source.vertexGroups, source.groups.boneCounts, transforms, flags});
    if (!cloth) return false;

    GrClothSetConstraints(cloth, 0, source.springs);
    if (!(source.flags & MODEL_CLOTH_NO_REDUCED_LEVEL)) {
        GrClothAddLod(cloth, source.reducedVertexCount, source.reducedIndices, source.transitions);
        GrClothSetConstraints(cloth, 1, source.reducedSprings);
    }
    for (const GrClothCollider& collider : source.colliders) GrClothAddCollider(cloth, collider);
    if (source.flags & MODEL_CLOTH_SOFT_LOCKED && !source.softWeights.IsEmpty())
        GrClothSetSoftLock(cloth, source.softWeights);
    m_cloths.Add(cloth);
    return true;
}

void CModelDynamics::AddLightning(const CModelMaterials& materials) {
    for (const ModelLightningSystem& system : m_data.lightningSystems) {
        const bool hasOwnOffset = system.flags & MODEL_LIGHTNING_OWN_TEXTURE_OFFSET;
        const HGrLightning lightning = GrLightningCreate(
            {GetSlot(MODEL_NO_BONE), system.lifetime, system.strikeRate, system.segmentCount,
             system.scrollRate, system.textureLength, system.halfWidth, system.jitter,
             hasOwnOffset ? GR_LIGHTNING_OWN_TEXTURE_OFFSET : EGrLightningFlags{}});
        GrLightningSetColorRamp(lightning, GetRamp(materials.GetColorRamp(system.material)));
        m_lightning.Add(lightning);
    }

    // Each step puts sources and targets in their places.
    auto source = m_data.lightningSources.begin();
    for (size_t i = 0; i < m_lightning.Count(); ++i) {
        const ModelLightningSystem& system = m_data.lightningSystems[i];
        for (uint32_t k = 0; k < system.sourceCount; ++k)
            GrLightningAddSource(m_lightning[i], {}, source++->period);
        for (uint32_t k = 0; k < system.targetCount; ++k) GrLightningAddTarget(m_lightning[i], {});
    }
}

void CModelDynamics::AddStreaks(const ModelSkeletonData& skeleton) {
    for (const ModelStreakSystem& system : m_data.streakSystems)
        m_streaks.Add(GrStreakCreate(GetSlot(system.bone)));
    for (const ModelStreakEmitter& emitter : m_data.streakEmitters) {
        const GrStreakEmitterDesc desc = {emitter.lifetime, emitter.dropPeriod, emitter.textureScale,
                                          emitter.flags & MODEL_STREAK_GRAPHICS_MASK};
        m_streakEmitters.Add({GrStreakAddEmitter(m_streaks[emitter.system], desc),
                              ModelFindTrack(skeleton.colorTracks, emitter.colorTrackId)});
    }
}

void CModelDynamics::AddLights() {
    for (const ModelLight& light : m_data.lights) {
        // Each step gives the light its colour and range.
        m_lights.Add({GrLightCreate(
            light.kind == MODEL_LIGHT_DIRECTIONAL ? GR_LIGHT_DIRECTIONAL : GR_LIGHT_OMNI, 0, 0)});
        GrLightDisable(m_lights.Top().handle);
    }
}

TArray<HGrGeometry> CModelDynamics::GetGeometry() const {
    TArray<HGrGeometry> geometry;
    for (const Cloud& cloud : m_clouds) geometry.Add(cloud.handle);
    for (const HGrCloth& cloth : m_cloths) geometry.Add(cloth);
    for (const HGrLightning& lightning : m_lightning) geometry.Add(lightning);
    for (const HGrStreak& streak : m_streaks) geometry.Add(streak);
    return geometry;
}

void CModelDynamics::ShowAll() {
    for (Cloud& cloud : m_clouds) cloud.isOn = true;
    for (Light& light : m_lights) light.isOn = true;
}

void CModelDynamics::SetReducedCloth(bool isReduced) {
    for (const HGrCloth& cloth : m_cloths) GrClothSetLod(cloth, isReduced);
}

float CModelDynamics::StopEmitting() {
    m_isEmitting = false;
    float longest = 0;
    for (const Cloud& cloud : m_clouds) longest = std::max(longest, GrCloudStopEmitting(cloud.handle));
    return longest;
}

void CModelDynamics::SetEmitterModel(const HGrModel& model, size_t geosetCount) {
    TArray<uint32_t> submodels;
    submodels.SetCount(geosetCount);
    std::iota(submodels.begin(), submodels.end(), 0);
    for (const ModelEmitter& emitter : m_data.emitters)
        if (emitter.desc.shape == GR_CLOUD_SURFACE)
            GrCloudSetEmitterModel(m_clouds[emitter.cloud].handle, emitter.ordinal,
                                   geosetCount ? model : nullptr, submodels);
}
