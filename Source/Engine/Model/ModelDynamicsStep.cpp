#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Model/ModelDynamics.h"

namespace {

constexpr int64_t PARTICLE_STEP_MIN = 500;  // ticks
constexpr float GRAVITY = 980;

// From the world into the space of an effect: that of a bone, or the world itself.
GrMatrix GetWorldToEffect(const CModelPose& pose, uint32_t bone) {
    const std::span<const GrMatrix> slots = pose.GetSlots();
    return bone < slots.size() ? GrMatrixInvert(slots[bone]) : GR_MATRIX_IDENTITY;
}

uint32_t GetBit(uint32_t index, bool isSet) { return index < 32 ? uint32_t{isSet} << index : 0; }

uint32_t LightToArgb(ModelLightColor color) { return 0xFF000000 | color.r << 16 | color.g << 8 | color.b; }

}  // namespace

GrMatrix CModelDynamics::GetPointFrame(const Frame& frame, uint32_t point) const {
    return frame.pose.GetFrame(m_rig.points[point].bone, m_rig.points[point].position);
}

void CModelDynamics::Step(const Frame& frame) {
    if (!m_clouds.IsEmpty()) StepClouds(frame);
    StepCloths(frame);
    StepLightning(frame);
    StepStreaks(frame);
    StepLights(frame);
}

void CModelDynamics::StepClouds(const Frame& frame) {
    m_particleTicks += frame.ticks;
    m_hasLiveParticles = m_particleTicks < PARTICLE_STEP_MIN;
    if (m_hasLiveParticles) return;

    const CGrTransformScope scope(GR_TRANSFORM_WORLD);
    for (const ModelEmitter& emitter : m_data.emitters) {
        Cloud& cloud = m_clouds[emitter.cloud];
        const GrMatrix toCloud = GetWorldToEffect(frame.pose, m_data.clouds[emitter.cloud].bone);
        GrTransformSet(GR_TRANSFORM_WORLD, toCloud * GetPointFrame(frame, emitter.point));
        GrCloudSetEmitterTransform(cloud.handle, emitter.ordinal);
        const bool emits = m_isEmitting && cloud.isOn && frame.points[emitter.point].isVisible;
        cloud.emitFlags[emitter.ordinal] = emits;
        m_hasLiveParticles |= emits;
    }
    const float seconds = static_cast<float>(std::exchange(m_particleTicks, 0)) / MODEL_TICKS_PER_SECOND;
    for (const Cloud& cloud : m_clouds)
        m_hasLiveParticles |= GrCloudStep(cloud.handle, seconds, cloud.emitFlags);
}

void CModelDynamics::StepCloths(const Frame& frame) {
    auto submodel = static_cast<uint32_t>(m_data.geosets.Count() + m_clouds.Count());
    for (size_t i = 0; i < m_cloths.Count(); ++i) {
        const ModelCloth& cloth = m_data.cloths[i];
        const Coord3f acceleration = frame.wind * (1 / cloth.weight) + Coord3f{0, 0, GRAVITY * cloth.weight};
        GrClothStepWithModel(m_cloths[i], ModelSeconds(frame.ticks), frame.model, submodel++,
                             {cloth.rigidness, acceleration, cloth.weight});
    }
}

void CModelDynamics::StepLightning(const Frame& frame) {
    auto source = m_data.lightningSources.begin();
    auto target = m_data.lightningTargets.begin();
    for (size_t i = 0; i < m_lightning.Count(); ++i) {
        const ModelLightningSystem& system = m_data.lightningSystems[i];
        const bool isAimed = system.flags & MODEL_LIGHTNING_ENDS_FROM_PARAMS;
        uint32_t sourceMask = 0, targetMask = 0;
        for (uint32_t k = 0; k < system.sourceCount; ++k, ++source) {
            const ModelPointState& point = frame.points[source->point];
            const Coord3f& position = isAimed ? frame.lightningSource : point.position;
            GrLightningSetSource(m_lightning[i], k, {source->shape, source->size, position}, source->period,
                                 source->targetMask);
            sourceMask |= GetBit(k, point.isVisible);
        }
        for (uint32_t k = 0; k < system.targetCount; ++k, ++target) {
            const ModelPointState& point = frame.points[target->point];
            Coord3f position = isAimed ? frame.lightningTarget : point.position;
            if (system.flags & MODEL_LIGHTNING_TARGET_HEIGHT_FROM_PARAM) position.z = frame.lightningTarget.z;
            GrLightningSetTarget(m_lightning[i], k, {target->shape, target->size, position});
            targetMask |= GetBit(k, point.isVisible);
        }
        GrLightningStep(m_lightning[i], ModelSeconds(frame.ticks), sourceMask, targetMask);
    }
}

void CModelDynamics::StepStreaks(const Frame& frame) {
    for (size_t i = 0; i < m_streakEmitters.Count(); ++i) {
        const ModelStreakEmitter& emitter = m_data.streakEmitters[i];
        const GrMatrix toStreak = GetWorldToEffect(frame.pose, m_data.streakSystems[emitter.system].bone);
        const GrMatrix turn = toStreak * GetPointFrame(frame, emitter.points[0]);
        const auto getEnd = [&](int end) {
            return GrStreakPoint{toStreak.Point(frame.points[emitter.points[end]].position),
                                 turn.Direction(emitter.velocities[end])};
        };
        const HGrStreak& streak = m_streaks[emitter.system];
        const auto [number, color] = m_streakEmitters[i];
        GrStreakMoveEmitter(streak, number, ModelSeconds(frame.ticks), getEnd(0), getEnd(1));
        if (!color) continue;
        const int32_t time = frame.moment.For(*color, emitter.flags & MODEL_STREAK_COLOR_BY_SEQUENCE);
        GrStreakSetEmitterColor(streak, number, ModelKeyColor(*color, time, frame.alphaScale));
    }
    for (const HGrStreak& streak : m_streaks) GrStreakUpdateBounds(streak);
}

void CModelDynamics::StepLights(const Frame& frame) {
    const int32_t time = frame.moment.sequenceTime;
    for (uint32_t i = 0; i < m_lights.Count(); ++i) {
        ModelLight now = m_data.lights[i];
        for (const ModelLightAnimation& animation : m_data.lightAnimations) {
            if (animation.light != i) continue;
            now.color = ModelKeyValue(animation.color, time, now.color);
            now.intensity = ModelKeyValue(animation.intensity, time, now.intensity);
            now.nearDistance = ModelKeyValue(animation.nearDistance, time, now.nearDistance);
            now.farDistance = ModelKeyValue(animation.farDistance, time, now.farDistance);
        }

        Light& light = m_lights[i];
        const GrMatrix bone =
            frame.pose.GetFrame(i < m_rig.lightBones.Count() ? m_rig.lightBones[i] : MODEL_NO_BONE);
        GrLightSetColor(light.handle, LightToArgb(now.color), now.intensity);
        if (now.kind == MODEL_LIGHT_DIRECTIONAL) {
            GrLightSetDirection(light.handle, bone.Direction(now.vector));
        } else {
            GrLightSetPosition(light.handle, bone.Point(now.vector));
            if (now.farDistance != 0) GrLightSetRange(light.handle, now.nearDistance, now.farDistance);
        }
        if (std::exchange(light.isShining, light.isOn) != light.isOn)
            (light.isOn ? GrLightEnable : GrLightDisable)(light.handle);
    }
}
