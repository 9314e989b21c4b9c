#include "Engine/Gr/Effects/GrLightning.h"

#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Effects/EffectBox.h"
#include "Engine/Gr/Effects/EffectCheck.h"
#include "Engine/Gr/Effects/EffectRamp.h"
#include "Engine/Gr/Effects/EffectRandom.h"
#include "Engine/Gr/Effects/EffectVertex.h"
#include "Engine/Gr/Scene/IGrGeometry.h"

namespace {

constexpr float STEP_MAX = 1;
constexpr float BOLT_PERIOD_MIN = 0.01f;
constexpr size_t POINTS_MAX = 32;  // what a mask can name
constexpr uint32_t SEGMENTS_MAX = 1024;
constexpr uint32_t BOLT_RAMP_MAX = 16;

struct Bolt {
    Coord3f start, end;
    float age;
    float lifetime;
    float random;  // 0 to 1
    uint32_t source, target;
};

GrLightningPoint Check(GrLightningPoint point) {
    point.size = EffectCheckRange("size", point.size);
    return point;
}

}  // namespace

class CGrLightning final : public CGrDynamic {
public:
    explicit CGrLightning(const GrLightningDesc& desc);

    uint32_t AddSource(const GrLightningPoint& point, float period, uint32_t targetMask);
    uint32_t AddTarget(const GrLightningPoint& point);
    void SetSource(uint32_t source, const GrLightningPoint& point, float period, uint32_t targetMask);
    void SetTarget(uint32_t target, const GrLightningPoint& point);
    void SetColorRamp(std::span<const GrColorKey> keys) { m_colors.Set(keys, m_timeline); }
    bool Step(float seconds, uint32_t sourceMask, uint32_t targetMask);

    uint32_t GetFvf() const override { return EFFECT_FVF; }
    uint32_t GetVertexCount() const override { return GetBoltCount() * GetBoltVertexCount(); }
    uint32_t GetIndexCount() const override { return GetBoltCount() * m_desc.segmentCount * 6; }
    bool Output(const DdiDynamicOutput& output) override;

private:
    struct Source {
        GrLightningPoint point;
        float period;
        float timer;
        uint32_t targetMask;
    };

    uint32_t GetBoltCount() const { return static_cast<uint32_t>(m_bolts.Count()); }
    uint32_t GetBoltVertexCount() const { return m_desc.segmentCount * 2 + 2; }
    // How far each of the bolt's points stands aside, from the first to the last, in two directions.
    std::span<Coord2f> GetJitter(size_t bolt) {
        const size_t count = m_desc.segmentCount + 2;
        return std::span(m_jitter).subspan(bolt * count, count);
    }
    void UpdateBound();
    void RemoveBolt(size_t bolt);
    Coord3f PickPoint(const GrLightningPoint& point, const Coord3f& direction);
    void Spawn(uint32_t source, uint32_t targetMask);
    void Strike(size_t bolt);
    void Displace(std::span<Coord2f> jitter);
    void WriteBolt(EffectVertex* out, size_t bolt, const Coord3f& eye, uint32_t materialFlags);

    GrLightningDesc m_desc;
    CEffectTimeline m_timeline;
    CEffectRandom m_random;
    TEffectRamp<uint32_t> m_colors{0xFFFFFFFF};
    TArray<Source> m_sources;
    TArray<GrLightningPoint> m_targets;
    TArray<Bolt> m_bolts;
    TArray<Coord2f> m_jitter;
    float m_strikeTimer;
    float m_strikeRandom = 0;  // −1 to 1
};

CGrLightning::CGrLightning(const GrLightningDesc& desc)
    : CGrDynamic(std::span(&desc.transformIndex, 1)),
      m_desc(desc),
      m_timeline(desc.lifetime.max, BOLT_RAMP_MAX),
      m_strikeTimer(1 / desc.strikeRate) {
    m_desc.segmentCount = std::clamp(desc.segmentCount, 1u, SEGMENTS_MAX);
}

uint32_t CGrLightning::AddSource(const GrLightningPoint& point, float period, uint32_t targetMask) {
    period = std::max(BOLT_PERIOD_MIN, period);
    return static_cast<uint32_t>(
        m_sources.Add({Check(point), period, period * m_random.GetFraction(), targetMask}));
}

uint32_t CGrLightning::AddTarget(const GrLightningPoint& point) {
    return static_cast<uint32_t>(m_targets.Add(Check(point)));
}

void CGrLightning::SetSource(uint32_t source, const GrLightningPoint& point, float period,
                             uint32_t targetMask) {
    Source& object = m_sources[source];
    const Coord3f moved = point.position - object.point.position;
    for (Bolt& bolt : m_bolts)
        if (bolt.source == source) bolt.start += moved;
    object = {Check(point), std::max(BOLT_PERIOD_MIN, period), object.timer, targetMask};
}

void CGrLightning::SetTarget(uint32_t target, const GrLightningPoint& point) {
    const Coord3f moved = point.position - m_targets[target].position;
    for (Bolt& bolt : m_bolts)
        if (bolt.target == target) bolt.end += moved;
    m_targets[target] = Check(point);
}

bool CGrLightning::Step(float seconds, uint32_t sourceMask, uint32_t targetMask) {
    seconds = std::min(seconds, STEP_MAX);
    for (size_t i = 0; i < m_bolts.Count();) {
        m_bolts[i].age += seconds;
        if (m_bolts[i].age > m_bolts[i].lifetime)
            RemoveBolt(i);
        else
            ++i;
    }

    m_strikeTimer -= seconds;
    if (m_strikeTimer <= 0 && m_desc.strikeRate > 0) {
        m_strikeRandom = m_random.GetSigned();
        m_strikeTimer = 1 / m_desc.strikeRate;
        for (size_t i = 0; i < m_bolts.Count(); ++i) Strike(i);
    }

    for (auto i = static_cast<uint32_t>(std::min(m_sources.Count(), POINTS_MAX)); i-- > 0;) {
        Source& source = m_sources[i];
        if (!(sourceMask >> i & 1)) continue;
        for (source.timer += seconds; source.period < source.timer; source.timer -= source.period)
            Spawn(i, targetMask);
    }
    UpdateBound();
    return !m_bolts.IsEmpty();
}

void CGrLightning::UpdateBound() {
    EffectBox box;
    for (const Bolt& bolt : m_bolts) {
        const float margin = m_desc.halfWidth + m_desc.jitter * MathLength(bolt.end - bolt.start);
        for (const Coord3f& end : {bolt.start, bolt.end}) {
            box.Add(end - Coord3f{margin, margin, margin});
            box.Add(end + Coord3f{margin, margin, margin});
        }
    }
    SetBoundBox(box.low, box.high);
}

void CGrLightning::RemoveBolt(size_t bolt) {
    const std::span<Coord2f> last = GetJitter(m_bolts.Count() - 1);
    std::copy(last.begin(), last.end(), GetJitter(bolt).begin());
    m_jitter.SetCount(m_jitter.Count() - last.size());
    m_bolts.RemoveSwap(bolt);
}

Coord3f CGrLightning::PickPoint(const GrLightningPoint& point, const Coord3f& direction) {
    switch (point.shape) {
        case GR_LIGHTNING_DISC: {
            const float angle = m_random.GetFraction() * MATH_PI * 2;
            const float radius = m_random.GetInRange(point.size);
            return point.position + Coord3f{radius * std::cos(angle), radius * std::sin(angle), 0};
        }
        case GR_LIGHTNING_HEMISPHERE:
            return point.position + m_random.GetVectorTowards(point.size, direction);
        case GR_LIGHTNING_BALL: return point.position + m_random.GetVector(point.size);
    }
    return point.position;
}

void CGrLightning::Spawn(uint32_t sourceIndex, uint32_t targetMask) {
    const Source& source = m_sources[sourceIndex];
    uint32_t mask =
        source.targetMask & targetMask & ((uint64_t{1} << std::min(m_targets.Count(), POINTS_MAX)) - 1);
    if (!mask || (GetBoltCount() + 1) * GetBoltVertexCount() > EFFECT_VERTICES_MAX) return;
    for (uint32_t skipped = m_random.Get() % MathBitCount(mask); skipped; --skipped) mask &= mask - 1;
    const uint32_t targetIndex = MathLowBitPos(mask);

    const GrLightningPoint& target = m_targets[targetIndex];
    const Coord3f direction = target.position - source.point.position;
    Bolt bolt{};
    bolt.end = PickPoint(target, -direction);
    bolt.lifetime = m_random.GetInRange(m_desc.lifetime);
    bolt.start = PickPoint(source.point, direction);
    bolt.source = sourceIndex;
    bolt.target = targetIndex;
    const size_t index = m_bolts.Add(bolt);
    m_jitter.SetCount(m_jitter.Count() + m_desc.segmentCount + 2);
    Strike(index);
}

void CGrLightning::Strike(size_t bolt) {
    const std::span<Coord2f> jitter = GetJitter(bolt);
    jitter.front() = jitter.back() = {0, 0};
    Displace(jitter);
    m_bolts[bolt].random = m_random.GetFraction();
}

// Moves the middle away from the line between the ends, and so on in both halves.
void CGrLightning::Displace(std::span<Coord2f> jitter) {
    while (jitter.size() > 2) {
        const size_t steps = jitter.size() - 1, middle = steps / 2;
        const float amount =
            m_desc.jitter * static_cast<float>(steps) / static_cast<float>(m_desc.segmentCount);
        Coord2f offset;
        offset.y = m_random.GetSigned(), offset.x = m_random.GetSigned();
        jitter[middle] = (jitter.front() + jitter.back()) * 0.5f + offset * amount;
        Displace(jitter.first(middle + 1));
        jitter = jitter.subspan(middle);
    }
}

bool CGrLightning::Output(const DdiDynamicOutput& output) {
    ASSERT(output.indices.size() == GetIndexCount());
    EffectVertex* vertex = EffectGetVertices(output, GetVertexCount());
    uint16_t* index = output.indices.data();
    const Coord3f eye = GrMatrixInvert(output.transforms[0]).Point(output.camera.eye);
    const uint32_t segments = m_desc.segmentCount;
    uint32_t first = 0;
    const auto addTriangle = [&](uint32_t a, uint32_t b, uint32_t c) {
        for (const uint32_t corner : {a, b, c}) *index++ = static_cast<uint16_t>(first + corner);
    };
    for (size_t i = 0; i < m_bolts.Count(); ++i, first += GetBoltVertexCount()) {
        WriteBolt(vertex + first, i, eye, output.flags);
        addTriangle(0, 2, 1);
        for (uint32_t pair = 1; pair < 2 * segments - 1; pair += 2) {
            addTriangle(pair, pair + 1, pair + 2);
            addTriangle(pair + 1, pair + 3, pair + 2);
        }
        addTriangle(2 * segments - 1, 2 * segments, 2 * segments + 1);
    }
    return false;
}

void CGrLightning::WriteBolt(EffectVertex* out, size_t index, const Coord3f& eye, uint32_t materialFlags) {
    const Bolt& bolt = m_bolts[index];
    const Coord3f line = bolt.end - bolt.start, direction = MathNormalize(line);
    const float length = MathLength(line), steps = static_cast<float>(m_desc.segmentCount + 1);
    const Coord3f side = MathNormalize(MathCross(eye - bolt.start, direction)) * m_desc.halfWidth;
    // Both vectors vanish for an upright bolt, which is therefore straight.
    const Coord3f across1 = {direction.y, -direction.x, 0}, across2 = MathCross(direction, across1);

    const float scroll = m_desc.scrollRate, texture = m_desc.textureLength;
    float u = m_strikeRandom;
    if (scroll != 0) u += scroll * std::fmod(-bolt.age, 1 / scroll);
    if (m_desc.flags & GR_LIGHTNING_OWN_TEXTURE_OFFSET) u += bolt.random;
    const float uStep = texture > 0 ? length / steps / texture : 0;

    const uint32_t color = EffectGetColor(m_colors.GetView()[m_timeline.GetIndex(bolt.age)], materialFlags);
    const std::span<const Coord2f> jitter = GetJitter(index);
    *out++ = {bolt.start, color, {u, 0.5f}};
    for (uint32_t i = 1; i <= m_desc.segmentCount; ++i) {
        const float along = static_cast<float>(i);
        const Coord3f bend = across2 * jitter[i].x + across1 * jitter[i].y;
        const Coord3f point = bolt.start + line * (along / steps) + bend * length;
        *out++ = {point + side, color, {u + along * uStep, 0}};
        *out++ = {point - side, color, {u + along * uStep, 1}};
    }
    *out = {bolt.end, color, {u + steps * uStep, 0.5f}};
}

static CGrLightning& GetLightning(const HGrLightning& lightning) {
    ASSERT(lightning);
    return *HandleGetObject(lightning);
}

HGrLightning GrLightningCreate(const GrLightningDesc& desc) {
    ASSERT(PropIsInteractive());
    GrLightningDesc checked = desc;
    checked.lifetime = EffectCheckRange("lifetime", desc.lifetime);
    return HandleCreate<CGrLightning>(checked);
}

uint32_t GrLightningAddSource(const HGrLightning& lightning, const GrLightningPoint& point, float period,
                              uint32_t targetMask) {
    return GetLightning(lightning).AddSource(point, period, targetMask);
}

uint32_t GrLightningAddTarget(const HGrLightning& lightning, const GrLightningPoint& point) {
    return GetLightning(lightning).AddTarget(point);
}

void GrLightningSetSource(const HGrLightning& lightning, uint32_t source, const GrLightningPoint& point,
                          float period, uint32_t targetMask) {
    GetLightning(lightning).SetSource(source, point, period, targetMask);
}

void GrLightningSetTarget(const HGrLightning& lightning, uint32_t target, const GrLightningPoint& point) {
    GetLightning(lightning).SetTarget(target, point);
}

void GrLightningSetColorRamp(const HGrLightning& lightning, std::span<const GrColorKey> keys) {
    GetLightning(lightning).SetColorRamp(keys);
}

bool GrLightningStep(const HGrLightning& lightning, float seconds, uint32_t sourceMask, uint32_t targetMask) {
    return GetLightning(lightning).Step(seconds, sourceMask, targetMask);
}
