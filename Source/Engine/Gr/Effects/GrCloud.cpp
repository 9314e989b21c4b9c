#include "Engine/Gr/Effects/GrCloud.h"

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Effects/CloudObject.h"
#include "Engine/Gr/Effects/EffectCheck.h"
#include "Engine/Gr/Scene/GrTransform.h"

namespace {

constexpr uint32_t RAMP_ENTRIES_MAX = 256;
constexpr uint32_t FRAMES_MAX = 0x10000;
constexpr float PERIOD_MIN = 1e-4f;     // an emitter gives birth to 10,000 particles in a second at most
constexpr uint32_t RESERVED_MAX = 128;  // particles for each emitter

CGrCloud& GetCloud(const HGrCloud& cloud) {
    ASSERT(cloud);
    return *HandleGetObject(cloud);
}

}  // namespace

CGrCloud::CGrCloud(const GrCloudDesc& desc)
    : CGrDynamic(std::span(&desc.transformIndex, 1)),
      m_flags(desc.flags & GR_CLOUD_FLAT ? desc.flags | GR_CLOUD_QUAD_GEOMETRY : desc.flags),
      m_force(desc.force),
      m_acceleration(desc.acceleration),
      m_drag(desc.drag),
      m_lifetime(desc.lifetime),
      m_timeline(desc.lifetime.max, RAMP_ENTRIES_MAX),
      m_scales(desc.scale),
      m_largestScale(desc.scale) {}

uint32_t CGrCloud::AddEmitter(const GrCloudEmitterDesc& desc) {
    m_emitters.Add({.desc = desc, .timer = 0});
    GrCloudEmitterDesc& own = m_emitters.Top().desc;
    own.period = std::max(EffectCheckPositive("period", desc.period), PERIOD_MIN);
    own.size = EffectCheckRange("size", desc.size);
    own.inherit = EffectCheckRange("inherited speed", desc.inherit);
    own.outward = EffectCheckRange("outward speed", desc.outward);
    own.random = EffectCheckRange("random speed", desc.random);
    own.mass = EffectCheckPositive("mass", desc.mass);
    m_emitters.Top().timer = own.period;

    size_t expected = m_particles.Count();
    for (const Emitter& emitter : m_emitters)
        expected += std::min(RESERVED_MAX, MathFloorToUnsigned(m_lifetime.max / emitter.desc.period) + 1);
    m_particles.Reserve(expected);
    return static_cast<uint32_t>(m_emitters.Count() - 1);
}

void CGrCloud::SetEmitterTransform(uint32_t index, const GrMatrix& transform) {
    if (index >= m_emitters.Count()) return;
    Emitter& emitter = m_emitters[index];
    emitter.transform = transform;
    // A new emitter hasn't come from anywhere yet.
    if (emitter.isNew) emitter.previousPosition = transform.GetTranslation();
}

void CGrCloud::SetEmitterModel(uint32_t index, const HGrModel& model, std::span<const uint32_t> submodels) {
    ASSERT(!model || !submodels.empty());
    if (index >= m_emitters.Count()) return;
    m_emitters[index].model = model;
    m_emitters[index].submodels.Assign(submodels);
}

void CGrCloud::SetObstacles(std::span<const GrCloudObstacle> obstacles) {
    m_obstacles.Assign(obstacles);
    m_obstacles.RemoveIf([](const GrCloudObstacle& obstacle) { return obstacle.type > GR_CLOUD_KILL; });
}

void CGrCloud::SetFlipbook(const GrCloudFlipbook& flipbook) {
    m_flags |= GR_CLOUD_QUAD_GEOMETRY;
    const uint64_t cells = uint64_t{flipbook.columns} * flipbook.rows;
    if (!cells || !flipbook.frameCount) return;
    m_cellSize = {1.0f / static_cast<float>(flipbook.columns), 1.0f / static_cast<float>(flipbook.rows)};
    m_framesPerSecond = std::max(flipbook.framesPerSecond, 0.0f);
    m_frames.Clear();
    for (uint32_t frame = 0; frame < std::min(flipbook.frameCount, FRAMES_MAX); ++frame) {
        const uint64_t cell = (uint64_t{flipbook.firstCell} + frame) % cells;
        m_frames.Add({static_cast<float>(cell % flipbook.columns) * m_cellSize.x,
                      static_cast<float>(cell / flipbook.columns) * m_cellSize.y});
    }
}

void CGrCloud::SetScaleRamp(std::span<const GrScaleKey> keys) {
    if (keys.empty()) return;
    m_scales.Set(keys, m_timeline);
    m_largestScale = 0;
    for (const GrScaleKey& key : keys) m_largestScale = std::max(m_largestScale, key.value);
}

HGrCloud GrCloudCreate(const GrCloudDesc& desc) {
    ASSERT(PropIsInteractive());
    GrCloudDesc checked = desc;
    checked.lifetime = EffectCheckPositive("lifetime", desc.lifetime);
    return HandleCreate<CGrCloud>(checked);
}

uint32_t GrCloudAddEmitter(const HGrCloud& cloud, const GrCloudEmitterDesc& desc) {
    return GetCloud(cloud).AddEmitter(desc);
}

void GrCloudSetEmitterTransform(const HGrCloud& cloud, uint32_t emitter) {
    GetCloud(cloud).SetEmitterTransform(emitter, GrTransformGet(GR_TRANSFORM_WORLD));
}

void GrCloudSetEmitterModel(const HGrCloud& cloud, uint32_t emitter, const HGrModel& model,
                            std::span<const uint32_t> submodels) {
    GetCloud(cloud).SetEmitterModel(emitter, model, submodels);
}

void GrCloudSetObstacles(const HGrCloud& cloud, std::span<const GrCloudObstacle> obstacles) {
    GetCloud(cloud).SetObstacles(obstacles);
}

void GrCloudSetFlipbook(const HGrCloud& cloud, const GrCloudFlipbook& flipbook) {
    GetCloud(cloud).SetFlipbook(flipbook);
}

void GrCloudSetColorRamp(const HGrCloud& cloud, std::span<const GrColorKey> keys) {
    GetCloud(cloud).SetColorRamp(keys);
}

void GrCloudSetScaleRamp(const HGrCloud& cloud, std::span<const GrScaleKey> keys) {
    GetCloud(cloud).SetScaleRamp(keys);
}

bool GrCloudStep(const HGrCloud& cloud, float seconds) { return GetCloud(cloud).Step(seconds, nullptr); }

bool GrCloudStep(const HGrCloud& cloud, float seconds, std::span<const uint32_t> emitFlags) {
    return GetCloud(cloud).Step(seconds, &emitFlags);
}

float GrCloudStopEmitting(const HGrCloud& cloud) { return GetCloud(cloud).StopEmitting(); }
