// A particle cloud. Its life is in CloudStep.cpp, and how it looks in CloudDraw.cpp.
#pragma once

#include "Engine/Gr/Effects/EffectRamp.h"
#include "Engine/Gr/Effects/EffectRandom.h"
#include "Engine/Gr/Effects/EffectVertex.h"
#include "Engine/Gr/Effects/GrCloud.h"
#include "Engine/Gr/Scene/IGrGeometry.h"

class CGrCloud final : public CGrDynamic {
public:
    explicit CGrCloud(const GrCloudDesc& desc);

    uint32_t AddEmitter(const GrCloudEmitterDesc& desc);
    void SetEmitterTransform(uint32_t emitter, const GrMatrix& transform);
    void SetEmitterModel(uint32_t emitter, const HGrModel& model, std::span<const uint32_t> submodels);
    void SetObstacles(std::span<const GrCloudObstacle> obstacles);
    void SetFlipbook(const GrCloudFlipbook& flipbook);
    void SetColorRamp(std::span<const GrColorKey> keys) { m_colors.Set(keys, m_timeline); }
    void SetScaleRamp(std::span<const GrScaleKey> keys);

    bool Step(float seconds, const std::span<const uint32_t>* emitFlags);
    float StopEmitting();

    uint32_t GetFvf() const override { return EFFECT_FVF; }
    uint32_t GetVertexCount() const override;
    uint32_t GetIndexCount() const override;
    bool Output(const DdiDynamicOutput& output) override;

private:
    // Three vectors, each with one more number behind it.
    struct alignas(16) Particle {
        Coord3f position;
        float age;
        Coord3f velocity;
        float lifetime;
        Coord3f acceleration;
        float variant;  // 0 to 15: how a flat particle is turned
    };
    struct Emitter {
        GrCloudEmitterDesc desc;
        float timer;
        GrMatrix transform = GR_MATRIX_IDENTITY;
        bool isNew = true;  // since the last step
        Coord3f previousPosition{}, previousVelocity{};
        HGrModel model{};
        TArray<uint32_t> submodels{};
    };
    struct Curve;
    struct Bounds;

    void Update(size_t first, float seconds, Bounds& bounds);
    bool Collide(Particle& particle, const Coord3f& oldPosition, Coord3f oldVelocity, float seconds) const;
    void Emit(Emitter& emitter, const Coord3f& position, const Coord3f& velocity, float seconds,
              Bounds& bounds);
    Particle MakeParticle(const Emitter& emitter, const Coord3f& position, const Coord3f& velocity,
                          const HGrGeometry& surface, uint32_t submodel);

    // More quads than indices can name are written as triangles without any.
    bool HasQuads() const { return m_flags & GR_CLOUD_QUAD_GEOMETRY; }
    bool HasIndices() const { return HasQuads() && m_particles.Count() <= EFFECT_VERTICES_MAX / 4; }
    void Sort(const Coord3f& away);

    uint32_t m_flags;
    Coord3f m_force;
    Coord3f m_acceleration;
    float m_drag;
    GrRange m_lifetime;
    CEffectTimeline m_timeline;
    CEffectRandom m_random;
    TEffectRamp<uint32_t> m_colors{0xFFFFFFFF};
    TEffectRamp<float> m_scales;
    float m_largestScale;

    TArray<Coord2f> m_frames{{0, 0}};  // the top left corners of the flipbook's cells
    Coord2f m_cellSize{1, 1};
    float m_framesPerSecond = 0;

    TArray<Emitter> m_emitters;
    TArray<GrCloudObstacle> m_obstacles;
    TArray<Particle> m_particles;
};
