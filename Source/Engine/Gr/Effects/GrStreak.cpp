#include "Engine/Gr/Effects/GrStreak.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Effects/EffectBox.h"
#include "Engine/Gr/Effects/EffectCheck.h"
#include "Engine/Gr/Effects/EffectVertex.h"
#include "Engine/Gr/Scene/IGrGeometry.h"

namespace {

constexpr float DROPS_MAX = 4096;  // in a lifetime

// An edge of the ribbon.
struct Segment {
    GrStreakPoint ends[2];
    float life;  // from 1 at the drop down to 0
    float textureTime;
};

class Emitter {
public:
    explicit Emitter(const GrStreakEmitterDesc& desc) : m_desc(desc) {
        m_desc.lifetime = EffectCheckPositive("lifetime", desc.lifetime);
        m_desc.dropPeriod =
            std::max(EffectCheckPositive("period", desc.dropPeriod), m_desc.lifetime / DROPS_MAX);
        // The segments that are alive, the oldest one's successor, the front and one for rounding.
        m_segments.Reserve(MathCeilToUnsigned(m_desc.lifetime / m_desc.dropPeriod) + 3);
    }

    void Move(float seconds, const GrStreakPoint (&ends)[2]);
    EffectVertex* Write(EffectVertex* out, uint32_t materialFlags) const;
    // How many segments are drawn. One alone spans nothing.
    uint32_t GetSegmentCount() const {
        return m_segments.Count() > 1 ? static_cast<uint32_t>(m_segments.Count()) : 0;
    }

    uint32_t color = 0xFFFFFFFF;
    EffectBox box;

private:
    void Add(const Segment& segment) {
        m_segments.Add(segment);
        for (const GrStreakPoint& end : segment.ends) box.Add(end.position);
    }
    void Age(float progress);
    void Drop(float progress, const GrStreakPoint (&ends)[2]);

    GrStreakEmitterDesc m_desc;
    TArray<Segment> m_segments;  // from the oldest to the front
    float m_dropTimer = 0;
    float m_textureTime = 0;
    bool m_hasMoved = false;
    Coord3f m_previous[2]{}, m_current[2]{};  // where the two points were
};

void Emitter::Move(float seconds, const GrStreakPoint (&ends)[2]) {
    box = {};
    if (!std::exchange(m_hasMoved, true))
        for (int i = 0; i < 2; ++i) m_previous[i] = m_current[i] = ends[i].position;
    // The front is made anew each time.
    if (m_segments.Count() >= 2) m_segments.Pop();

    const float progress =
        m_desc.flags & GR_STREAK_BY_DISTANCE ? MathLength(ends[0].position - m_current[0]) : seconds;
    Age(progress);
    Drop(progress, ends);
    for (int i = 0; i < 2; ++i) {
        m_previous[i] = m_current[i];
        m_current[i] = ends[i].position;
    }
    Add({{ends[0], ends[1]}, 1, m_textureTime + m_dropTimer});
}

void Emitter::Age(float progress) {
    const float loss = progress / m_desc.lifetime;
    // The ribbon ends between the last living segment and the first dead one.
    size_t dead = 0;
    while (dead + 1 < m_segments.Count() && m_segments[dead + 1].life <= loss) ++dead;
    m_segments.RemoveAt(0, dead);
    for (Segment& segment : m_segments) {
        segment.life = std::max(0.0f, segment.life - loss);
        for (GrStreakPoint& end : segment.ends) {
            end.position += end.velocity * progress;
            box.Add(end.position);
        }
    }
}

void Emitter::Drop(float progress, const GrStreakPoint (&ends)[2]) {
    const float period = m_desc.dropPeriod;
    m_dropTimer += progress;
    // After a long pause, only what can still be alive.
    if (m_dropTimer > m_desc.lifetime)
        m_dropTimer -= MathRound((m_dropTimer - m_desc.lifetime) / period) * period;
    while (period <= m_dropTimer) {
        m_textureTime += period;
        m_dropTimer -= period;
        const float t = (progress - m_dropTimer) / progress;
        Segment segment = {{ends[0], ends[1]}, 1 - m_dropTimer / m_desc.lifetime, m_textureTime};
        for (int i = 0; i < 2; ++i) {
            segment.ends[i].position = MathSpline3(t, m_previous[i], m_current[i], ends[i].position) +
                                       ends[i].velocity * m_dropTimer;
        }
        Add(segment);
    }
}

EffectVertex* Emitter::Write(EffectVertex* out, uint32_t materialFlags) const {
    const float textureRate = m_desc.textureScale / m_desc.lifetime;
    const float front = m_textureTime + m_dropTimer;
    for (const Segment& segment : std::span(m_segments).first(GetSegmentCount())) {
        const uint32_t alpha = m_desc.flags & GR_STREAK_KEEP_ALPHA
                                   ? 0xFF
                                   : static_cast<uint32_t>(segment.life * static_cast<float>(color >> 24));
        const uint32_t faded = EffectGetColor((color & 0xFFFFFF) | alpha << 24, materialFlags);
        const float u = m_desc.flags & GR_STREAK_STILL_TEXTURE
                            ? segment.textureTime * textureRate
                            : (segment.textureTime - front) * textureRate + 1;
        *out++ = {segment.ends[0].position, faded, {u, 0}};
        *out++ = {segment.ends[1].position, faded, {u, 1}};
    }
    return out;
}

}  // namespace

class CGrStreak final : public CGrDynamic {
public:
    explicit CGrStreak(uint32_t transformIndex) : CGrDynamic(std::span(&transformIndex, 1)) {}

    uint32_t GetFvf() const override { return EFFECT_FVF; }
    uint32_t GetVertexCount() const override {
        uint32_t count = 0;
        for (const Emitter& emitter : GetDrawn()) count += 2 * emitter.GetSegmentCount();
        return count;
    }
    uint32_t GetIndexCount() const override {
        uint32_t count = 0;
        for (const Emitter& emitter : GetDrawn())
            if (emitter.GetSegmentCount()) count += 6 * (emitter.GetSegmentCount() - 1);
        return count;
    }
    bool Output(const DdiDynamicOutput& output) override;

    void UpdateBounds() {
        if (emitters.IsEmpty()) return SetBoundBox({}, {});
        EffectBox box;
        for (const Emitter& emitter : emitters) box.Add(emitter.box);
        SetBoundBox(box.low, box.high);
    }

    TArray<Emitter> emitters;

private:
    // As many as indices can name.
    std::span<const Emitter> GetDrawn() const {
        size_t count = 0, vertices = 0;
        for (const Emitter& emitter : emitters) {
            vertices += 2 * emitter.GetSegmentCount();
            if (vertices > EFFECT_VERTICES_MAX) break;
            ++count;
        }
        return std::span(emitters).first(count);
    }
};

bool CGrStreak::Output(const DdiDynamicOutput& output) {
    ASSERT(output.indices.size() == GetIndexCount());
    EffectVertex* vertex = EffectGetVertices(output, GetVertexCount());
    uint16_t* index = output.indices.data();
    uint32_t first = 0;
    for (const Emitter& emitter : GetDrawn()) {
        vertex = emitter.Write(vertex, output.flags);
        const uint32_t end = first + 2 * emitter.GetSegmentCount();
        for (; first + 2 < end; first += 2)
            for (const uint32_t corner : {0, 2, 3, 0, 3, 1}) *index++ = static_cast<uint16_t>(first + corner);
        first = end;
    }
    return false;
}

static CGrStreak& GetStreak(const HGrStreak& streak) {
    ASSERT(streak);
    return *HandleGetObject(streak);
}

HGrStreak GrStreakCreate(uint32_t transformIndex) {
    ASSERT(PropIsInteractive());
    return HandleCreate<CGrStreak>(transformIndex);
}

uint32_t GrStreakAddEmitter(const HGrStreak& streak, const GrStreakEmitterDesc& desc) {
    return static_cast<uint32_t>(GetStreak(streak).emitters.Add(Emitter(desc)));
}

void GrStreakMoveEmitter(const HGrStreak& streak, uint32_t emitter, float seconds, const GrStreakPoint& first,
                         const GrStreakPoint& second) {
    GetStreak(streak).emitters[emitter].Move(seconds, {first, second});
}

void GrStreakSetEmitterColor(const HGrStreak& streak, uint32_t emitter, uint32_t color) {
    GetStreak(streak).emitters[emitter].color = color;
}

void GrStreakUpdateBounds(const HGrStreak& streak) { GetStreak(streak).UpdateBounds(); }
