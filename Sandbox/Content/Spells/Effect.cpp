#include "Sandbox/Content/Spells/Effect.h"

#include "Vq/AgentView/Keys/AvModelKeys.h"

namespace {

constexpr Coord3f WHOLE = {1, 1, 1};

float GetProgress(EffectSpan span, float phase) {
    return std::clamp((phase - span.from) / (span.to - span.from), 0.0f, 1.0f);
}
float EaseOut(float progress) { return 1 - std::pow(1 - progress, 2.5f); }

// Effects don't write depth, so grass behind them would cover them if it were drawn later.
void DrawLast(ModelLook& look) {
    constexpr uint32_t SORT_LAST = GR_SORT_OVERLAY - 1;
    if (look.sortOrder == GR_SORT_TRANSLUCENT) look.sortOrder = SORT_LAST;
}

}  // namespace

CEffect::CEffect(float seconds, const EffectTint& tint, EKind kind)
    : m_seconds(seconds),
      m_tint(tint),
      m_kind(kind),
      m_model{.sequences = {{.seconds = seconds}}, .cylinders = {{50, 100, 0}}} {}

CEffect& CEffect::Tint(const EffectTint& tint) {
    m_tint = tint;
    return *this;
}

uint32_t CEffect::AddBone(const Coord3f& pivot, uint32_t flags) {
    return static_cast<uint32_t>(m_model.bones.Add({0, pivot, flags}));
}

// Additive light alone is hardly visible on sunlit ground, so the deep colour first covers some of the
// background.
void CEffect::AddSheet(const Mesh& mesh, FileId texture, EffectSpan span, float cover) {
    const auto getStrength = [&](float phase) {
        if (m_kind == LASTING) return 0.7f + 0.12f * std::cos(4 * MATH_PI * phase);
        const float progress = GetProgress(span, phase);
        return PaintStep(0, 0.12f, progress) * PaintStep(1, 0.4f, progress);
    };
    for (const bool isLight : {false, true}) {
        ModelLook look = LookGlow(texture, Keys([&](float phase) {
                                      return PaintPackColor(isLight ? m_tint.bright : m_tint.deep,
                                                            getStrength(phase) * (isLight ? 0.7f : cover));
                                  }));
        look.bits |= MDLEXP_MTL_COLOR_BY_SEQUENCE;
        look.layers[0].flags |= GR_TEXFLAG_CLAMP_V;
        if (!isLight) look.layers[0].op = GR_TEXOP_BLEND;
        m_model.meshes.Add({mesh, std::move(look)});
    }
}

void CEffect::AddCloud(ModelCloudDesc cloud, EffectSpan span) {
    if (m_kind == ONCE) {
        cloud.visibility = static_cast<uint32_t>(m_model.clouds.Count()) + 1;
        if (span.from > 0) GetSequence().hidden.Add({cloud.visibility, 0, span.from * m_seconds});
        GetSequence().hidden.Add({cloud.visibility, span.to * m_seconds});
    }
    cloud.desc.flags |= GR_CLOUD_QUAD_GEOMETRY;
    m_model.clouds.Add(std::move(cloud));
}

ModelCloudDesc CEffect::DescribeMotes(float size, float lifetime) const {
    const PaintColor hot = PaintMix(m_tint.bright, PAINT_WHITE, 0.7f);
    return {
        .look = LookSmoke(
            m_tint.mote, {{0, PaintPackColor(hot)},
                          {0.25f * lifetime, PaintPackColor(m_tint.bright)},
                          {0.7f * lifetime, PaintPackColor(PaintMix(m_tint.bright, m_tint.deep, 0.6f), 0.9f)},
                          {lifetime, PaintPackColor(m_tint.deep, 0)}}),
        .desc = {.scale = size, .lifetime = {0.8f * lifetime, lifetime}},
        .emitters = {},
        .sizes = {{0, 0.5f}, {0.15f * lifetime, 1.5f}, {lifetime, 0.8f}}};
}

CEffect& CEffect::Flash(const Coord3f& at, float size, EffectSpan span, FileId texture) {
    const uint32_t bone = AddBone(at, MODEL_BONE_BILLBOARD);
    AddSheet(ShapeCard(size, size).Moved(at - AXIS_UP * (size / 2)).OnBones({bone}), texture, span, 0.7f);
    if (m_kind == ONCE)
        GetSequence().motions.Add(
            {.bone = bone, .scales = Keys([&](float phase) {
                               return WHOLE * PaintMix(0.4f, 1, EaseOut(GetProgress(span, phase)));
                           })});
    return *this;
}

CEffect& CEffect::Disc(FileId texture, Coord2f from, Coord2f to, EffectSpan span) {
    const uint32_t bone = AddBone({});
    const float radius = std::max(from.x, to.x);
    AddSheet(ShapeCard(2 * radius, 2 * radius)
                 .Turned(AXIS_X, -MATH_PI / 2)
                 .Moved(At(0, radius, 0))
                 .OnBones({bone}),
             texture, span, 0.8f);
    const auto get = [&](float phase) { return from + (to - from) * EaseOut(GetProgress(span, phase)); };
    const float radians = m_kind == LASTING ? 2 * MATH_PI : m_seconds;
    GetSequence().motions.Add({bone, Keys([&](float phase) { return TurnAbout(AXIS_UP, radians * phase); }),
                               Keys([&](float phase) { return AXIS_UP * get(phase).y; }),
                               Keys([&](float phase) { return WHOLE * (get(phase).x / radius); })});
    m_model.cylinders[0].radius = std::max(m_model.cylinders[0].radius, radius);
    return *this;
}

CEffect& CEffect::Veil(float radius, float height, EffectSpan span) {
    const uint32_t bone = AddBone({});
    AddSheet(ShapeLathe({{1.2f * radius, height}, {radius, 1}}, 20).Mapped().OnBones({bone}), THINGS_RAYS,
             span, 0.5f);
    const auto grow = [&](float phase) {
        return Coord3f{1, 1, m_kind == LASTING ? 1 : PaintMix(0.1f, 1, EaseOut(GetProgress(span, phase)))};
    };
    const float radians = m_kind == LASTING ? -2 * MATH_PI : -m_seconds;
    GetSequence().motions.Add(
        {bone, Keys([&](float phase) { return TurnAbout(AXIS_UP, radians * phase); }), {}, Keys(grow)});
    return *this;
}

CEffect& CEffect::Burst(const Coord3f& at, float count, float speed, float size, float phase) {
    constexpr float SECONDS = 0.1f;
    ModelCloudDesc cloud = DescribeMotes(size, std::min(0.8f, m_seconds * (1 - phase) - SECONDS));
    cloud.desc.drag = 0.9f;
    cloud.desc.acceleration = AXIS_UP * (-190 * m_tint.weight);
    cloud.emitters = {{{at},
                       {.shape = GR_CLOUD_SPHERE,
                        .period = SECONDS / count,
                        .size = {0, 4},
                        .velocity = AXIS_UP * (0.35f * speed),
                        .random = {0.5f * speed, speed}}}};
    AddCloud(std::move(cloud), {phase, phase + SECONDS / m_seconds});
    return *this;
}

CEffect& CEffect::Drift(const Coord3f& at, float radius, float rise, float perSecond, EffectSpan span,
                        float size) {
    ModelCloudDesc cloud =
        DescribeMotes(size, m_kind == LASTING ? 0.9f : std::min(0.9f, m_seconds * (1 - span.to)));
    if (!rise) cloud.desc.acceleration = AXIS_UP * (-45 * m_tint.weight);
    cloud.emitters = {{{at},
                       {.shape = rise ? GR_CLOUD_RING : GR_CLOUD_SPHERE,
                        .period = 1 / perSecond,
                        .size = {0.4f * radius, radius},
                        .velocity = AXIS_UP * rise,
                        .random = {3, 9 + std::abs(rise) / 5}}}};
    AddCloud(std::move(cloud), span);
    return *this;
}

CEffect& CEffect::Whirl(float radius, float from, float to, float turns, EffectSpan span) {
    const uint32_t bone = AddBone({});
    const bool isLasting = m_kind == LASTING;
    ModelCloudDesc cloud = DescribeMotes(isLasting ? 5 : 7, isLasting ? 0.5f : m_seconds * (1 - span.to));
    if (isLasting) cloud.frame = 0;
    for (const float x : {-radius, radius})
        cloud.emitters.Add({{At(x, 0, 0), bone}, {.period = isLasting ? 0.07f : 0.03f, .random = {1, 5}}});
    AddCloud(std::move(cloud), span);
    GetSequence().motions.Add(
        {bone, Keys([&](float phase) { return TurnAbout(AXIS_UP, 2 * MATH_PI * turns * phase); }),
         Keys([&](float phase) { return AXIS_UP * PaintMix(from, to, GetProgress(span, phase)); })});
    return *this;
}

CEffect& CEffect::Smoke(const Coord3f& at, float radius, float size, float count, const PaintColor& color) {
    constexpr float SECONDS = 0.1f;
    const float lifetime = m_seconds - SECONDS;
    AddCloud({.look = LookSmoke(THINGS_SMOKE, {{0, PaintPackColor(color, 0.3f)},
                                               {0.15f * lifetime, PaintPackColor(color, 0.8f)},
                                               {lifetime, PaintPackColor(color, 0)}}),
              .desc = {.scale = size, .drag = 0.9f, .lifetime = {0.8f * lifetime, lifetime}},
              .emitters = {{{at},
                            {.period = SECONDS / count,
                             .size = {0.2f * radius, 0.5f * radius},
                             .velocity = AXIS_UP * (0.5f * size),
                             .outward = {2, 4},
                             .random = {0, 0.5f * size}}}},
              .sizes = {{0, 0.5f}, {0.3f * lifetime, 1.1f}, {lifetime, 1.5f}}},
             {0, SECONDS / m_seconds});
    return *this;
}

CEffect& CEffect::Tail(float size) {
    constexpr float LIFETIME = 0.16f;
    AddCloud({.look = LookSmoke(THINGS_GLOW, {{0, PaintPackColor(m_tint.bright)},
                                              {LIFETIME, PaintPackColor(m_tint.deep, 0.2f)}}),
              .desc = {.scale = size, .lifetime = {LIFETIME, LIFETIME}},
              .emitters = {{{}, {.period = 0.004f, .size = {0, 1}, .inherit = {0.3f, 0.8f}}}},
              .sizes = {{0, 1}, {LIFETIME, 0.3f}}},
             {});
    return *this;
}

CEffect& CEffect::Sound(EFoley sound) {
    GetSequence().sounds.Add({FoleyGetFile(sound)});
    return *this;
}

CEffect& CEffect::Follows() {
    m_model.skeletonClass = MODEL_CLASS_FOLLOWS;
    return *this;
}

CEffect& CEffect::On(uint32_t point) {
    m_model.linkKey = point;
    return *this;
}

CEffect& CEffect::Lasts() {
    m_model.skeletonClass = MODEL_CLASS_AT_PARENT_POSITION;
    return On(AV_POINT_ORIGIN);
}

void EffectAdd(CCatalog& catalog, FileId file, const std::string& name, std::function<ModelDesc()> describe) {
    catalog.Add(file, "Spells/" + name, [describe = std::move(describe)] {
        ModelDesc model = describe();
        for (ModelMeshDesc& mesh : model.meshes) DrawLast(mesh.look);
        for (ModelCloudDesc& cloud : model.clouds) DrawLast(cloud.look);
        for (ModelLightningDesc& lightning : model.lightning) DrawLast(lightning.look);
        return ModelWrite(model);
    });
}
