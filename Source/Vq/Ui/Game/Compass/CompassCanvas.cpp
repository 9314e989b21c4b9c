#include "Vq/Ui/Game/Compass/CompassCanvas.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Time.h"
#include "Engine/Agent/Agent.h"
#include "Engine/Gr/Scene/GrModelTools.h"
#include "Vq/AgentView/Av.h"
#include "Vq/Char/Cli/CharCommands.h"
#include "Vq/Ui/Common/UiCommon.h"
#include "Vq/Ui/Controls/UiArt.h"
#include "Vq/Ui/Game/Chart/Assets.h"
#include "Vq/Ui/Game/Compass/Assets.h"

namespace {

constexpr uint32_t OWN = 0, TRAIL = ~0u;
constexpr uint32_t KNOT_MS = 25, STROKE_MS = 5000, PING_MS = 3000;
constexpr float EDGE = 0.375f;

constexpr uint32_t STROKE_FVF = GR_FVF_POSITION | GR_FVF_DIFFUSE | GR_FVF_TEXCOORDS(1);
struct StrokeVertex {
    Coord3f position;
    uint32_t color;
    Coord2f uv;
};

HGrModel MakeModel(const HGrDynaset& geometry, const HGrTexture& texture) {
    constexpr uint32_t FLAGS =
        GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR | GR_TEXFLAG_DIFFUSE_ALPHA | GR_TEXFLAG_CLAMP;
    return GrBuildModel(geometry,
                        GrMaterialCreate({{texture, GR_TEXOP_ADD_ALPHA, FLAGS}}, GR_MATERIAL_INTERFACE));
}
uint32_t Fade(uint32_t color, float share) {
    return (color & 0xFFFFFF) | uint32_t(float(color >> 24) * std::clamp(share, 0.0f, 1.0f)) << 24;
}

// The whole age in seconds, and the fraction of the current second.
std::pair<float, float> GetAge(uint32_t startMs) {
    const float seconds = float(TimeGetMs() - startMs) / 1000;
    return {seconds, seconds - std::floor(seconds)};
}

// A smooth curve through four points, for the part between the middle two.
struct Curve {
    Curve(Coord2f before, Coord2f from, Coord2f to, Coord2f after)
        : start(from),
          linear(to - before),
          square(before * 2.0f - from * 5.0f + to * 4.0f - after),
          cubic((from - to) * 3.0f + after - before) {}

    Coord2f GetPoint(float t) const { return start + ((cubic * t + square) * t + linear) * (t / 2); }
    // The direction of the curve, not normalised.
    Coord2f GetWay(float t) const { return (cubic * (3 * t) + square * 2.0f) * t + linear; }

    Coord2f start, linear, square, cubic;
};

}  // namespace

CCompassCanvas::CCompassCanvas(FrameId compass)
    : m_compass(compass),
      m_ribbons(GrDynasetCreate(STROKE_FVF)),
      m_waves(GrDynasetCreate(STROKE_FVF)),
      m_strokesModel(MakeModel(m_ribbons, GrTextureCreateFromFile(PICTURE_MAP_DOTS, GR_TEXTURE_FULL_DETAIL))),
      m_icons(GrTextureCreateFromFile(PICTURE_COMPASS_PING, GR_TEXTURE_NO_MIPS), GR_SORT_TRANSLUCENT,
              GR_TEXOP_ADD_ALPHA),
      m_pingModels{MakeModel(m_waves, GrTextureCreateFromFile(PICTURE_COMPASS_WAVE, GR_TEXTURE_NO_MIPS)),
                   m_icons.GetModel()} {}

// Drops the oldest knots at the limit, in case a server sends lines without end.
void CCompassCanvas::AddKnot(Stroke& stroke, Coord2f point, uint32_t appearsAtMs) {
    size_t count = 0;
    for (const auto& [key, each] : m_strokes) count += each.knots.Count();
    if (count >= KNOTS_MAX)
        for (auto& [key, each] : m_strokes)
            if (!each.knots.IsEmpty()) {
                each.knots.RemoveAt(0);
                break;
            }
    stroke.knots.Add({point, TimeGetMs(), appearsAtMs});
}

void CCompassCanvas::BeginStroke(Coord2f worldPoint) {
    if (!m_pending.IsEmpty()) return;
    // A number that none of the player's visible lines has, since others know a line by it.
    if (m_freeStrokes.IsEmpty()) m_freeStrokes.Add(m_nextStroke++);
    m_ownStroke = m_freeStrokes[0];
    m_freeStrokes.RemoveAt(0);
    Stroke& stroke = m_strokes[{OWN, m_ownStroke}];
    m_lastKnotMs = TimeGetMs();
    for (uint32_t i = 0; i < 2; ++i) AddKnot(stroke, worldPoint, m_lastKnotMs);
    m_isDrawing = true;
}

void CCompassCanvas::ExtendStroke(Coord2f worldPoint) {
    const auto own = m_strokes.find({OWN, m_ownStroke});
    if (!m_isDrawing || own == m_strokes.end() || own->second.knots.IsEmpty()) return;
    TArray<Knot>& knots = own->second.knots;
    const uint32_t now = TimeGetMs();
    if (now - m_lastKnotMs <= KNOT_MS) {
        knots.Top().point = worldPoint;
        return;
    }
    m_lastKnotMs = now;
    if (m_pending.IsEmpty() && knots.Count() == 2) Queue(knots[0].point);
    AddKnot(own->second, worldPoint, now);
    Queue(worldPoint);
}

void CCompassCanvas::EndStroke(Coord2f worldPoint) {
    const auto own = m_strokes.find({OWN, m_ownStroke});
    if (!std::exchange(m_isDrawing, false) || own == m_strokes.end() || own->second.knots.IsEmpty()) return;
    own->second.knots.Top().point = worldPoint;
    Queue(worldPoint);
    if (own->second.knots.Count() > 2 || m_pending.Count() != 1) return;
    AddPing(worldPoint);
    m_strokes.erase(own);
    m_freeStrokes.Add(m_ownStroke);
}

void CCompassCanvas::Queue(Coord2f worldPoint) {
    const auto toSample = [](float at) {
        return int16_t(std::clamp(std::round(at / CHAR_KNOT_SAMPLE), -32768.0f, 32767.0f));
    };
    if (m_pending.Count() < CHAR_MAX_DRAW_MINIMAP_KNOT_COUNT)
        m_pending.Add({toSample(worldPoint.x), toSample(worldPoint.y)});
}

void CCompassCanvas::Send() {
    const uint32_t now = TimeGetMs(), elapsed = now - std::exchange(m_lastUpdateMs, now);
    if (elapsed < m_untilSendMs) {
        m_untilSendMs -= elapsed;
        return;
    }
    m_untilSendMs = SEND_MS - m_untilSendMs;
    if (m_pending.IsEmpty()) return;
    CharCliCompassSendStroke(m_ownStroke, m_pending);
    m_pending.Clear();
}

void CCompassCanvas::AddStroke(uint32_t player, uint32_t stroke, std::span<const Coord2i> knots) {
    const auto toWorld = [](Coord2i knot) {
        return Coord2f{float(knot.x), float(knot.y)} * CHAR_KNOT_SAMPLE;
    };
    // The player's own lines are here already, so the server's copy gets another key.
    const Key key = {player == OWN ? TRAIL - 1 : player, stroke};
    if (knots.size() == 1 && !m_strokes.contains(key)) return AddPing(toWorld(knots[0]));
    Stroke& line = m_strokes[key];
    uint32_t appearsAtMs = TimeGetMs();
    for (const Coord2i knot : knots) AddKnot(line, toWorld(knot), appearsAtMs += KNOT_MS);
}

void CCompassCanvas::AddTrail(std::span<const Coord2f> worldPoints) {
    Stroke& trail = m_strokes[{TRAIL, TRAIL}];
    trail = {.color = 0xFFFFFF20, .knots = {}};
    for (const Coord2f point : worldPoints) AddKnot(trail, point, TimeGetMs());
}

void CCompassCanvas::AddPing(Coord2f worldPoint, uint32_t color) {
    if (m_pings.Count() == PINGS_MAX) return;
    m_pings.Add({worldPoint, 0, color, TimeGetMs()});
    PlayPing();
}
void CCompassCanvas::AddPing(AgentId agent) {
    if (m_pings.Count() == PINGS_MAX || !AvValidate(agent)) return;
    m_pings.Add({{}, agent, PING_COLOR, TimeGetMs()});
    PlayPing();
}

void CCompassCanvas::PlayPing() const {
    if (FrameIsVisible(m_compass)) UiPlaySound(SOUND_COMPASS_PING);
}

void CCompassCanvas::Update(const CompassDisc& disc) {
    Send();
    EndExpired();
    BuildStrokes(disc);
    BuildPings(disc);
    BuildWaves(disc);
}

void CCompassCanvas::EndExpired() {
    const uint32_t now = TimeGetMs();
    for (auto stroke = m_strokes.begin(); stroke != m_strokes.end();) {
        const auto& [player, number] = stroke->first;
        TArray<Knot>& knots = stroke->second.knots;
        knots.RemoveIf([&](const Knot& knot) { return now - knot.addedMs > STROKE_MS; });
        if (knots.IsEmpty() && player == OWN) m_freeStrokes.Add(number);
        stroke = knots.IsEmpty() ? m_strokes.erase(stroke) : std::next(stroke);
    }
    m_pings.RemoveIf([&](const Ping& ping) {
        return now - ping.startMs > PING_MS || (ping.agent && !AvValidate(ping.agent));
    });
}

// Draws each line as a smooth ribbon with four segments between two knots. It begins and ends with the halves
// of a dot.
void CCompassCanvas::BuildStrokes(const CompassDisc& disc) {
    constexpr uint32_t STEPS = 4;
    constexpr float HALF_WIDTH = 1.92f;
    const uint32_t now = TimeGetMs();
    size_t vertexCount = 0, segmentCount = 0;
    for (const auto& [key, stroke] : m_strokes)
        if (const size_t knots = stroke.knots.Count(); knots > 1) {
            vertexCount += 2 * ((knots - 1) * STEPS + 1);
            segmentCount += (knots - 1) * STEPS;
        }
    StrokeVertex* vertex = GrDynasetLockVertices<StrokeVertex>(m_ribbons, vertexCount).data();
    uint16_t* index = GrDynasetLockIndices(m_ribbons, segmentCount * 6).data();
    uint32_t first = 0;
    for (const auto& [key, stroke] : m_strokes) {
        const size_t count = stroke.knots.Count();
        if (count < 2) continue;
        m_points.Clear();
        for (const Knot& knot : stroke.knots) m_points.Add(disc.ToFrame(knot.point, EDGE));
        const auto get = [&](size_t i) { return m_points[std::min(i, count - 1)]; };
        Coord2f before = {};
        for (size_t i = 0; i < count; ++i) {
            const Curve curve(get(i ? i - 1 : 0), get(i), get(i + 1), get(i + 2));
            const Knot& knot = stroke.knots[i];
            const auto untilShown = int32_t(knot.appearsAtMs - now);
            const float age = float(now - knot.addedMs) / STROKE_MS;
            const uint32_t color =
                Fade(stroke.color, untilShown > 0 ? 1 - float(untilShown) / KNOT_MS : 1 - age * age);
            for (uint32_t step = 0; step < (i + 1 < count ? STEPS : 1); ++step) {
                const float t = float(step) / STEPS;
                const Coord2f at = curve.GetPoint(t), ahead = curve.GetWay(t);
                const float length = MathLength(ahead);
                Coord2f way = length > 0 ? ahead * (1 / length) : before;
                if (way.x * before.x + way.y * before.y < 0) way = way * -1.0f;
                before = way;
                const Coord2f across = Coord2f{-way.y, way.x} * HALF_WIDTH;
                const float v = i + 1 == count ? 0.5f : i || step ? 0.25f : 0;
                for (const auto& [point, u] : {std::pair(at - across, 0.0f), {at + across, 0.5f}})
                    *vertex++ = {{point.x, point.y, 0}, color, {u, v}};
                if (i || step)
                    for (const uint32_t corner : {0, 2, 1, 1, 2, 3}) *index++ = uint16_t(first - 2 + corner);
                first += 2;
            }
        }
    }
    GrDynasetUnlockVertices(m_ribbons, {disc.corner.x, disc.corner.y, 0},
                            {disc.corner.x + disc.side, disc.corner.y + disc.side, 0});
    GrDynasetUnlockIndices(m_ribbons);
}

Coord2f CCompassCanvas::GetPoint(const Ping& ping) {
    return ping.agent ? AgentGetPoint(ping.agent).Xy() : ping.point;
}

void CCompassCanvas::BuildPings(const CompassDisc& disc) {
    constexpr float ICON_HALF = 9.6f;
    std::array<GmMapQuad, PINGS_MAX> icons;
    size_t count = 0;
    for (const Ping& ping : m_pings) {
        const auto [seconds, fading] = GetAge(ping.startMs);
        icons[count++] = {disc.ToFrame(GetPoint(ping), EDGE),
                          Fade(ping.color, seconds > 2 ? 1 - fading * fading : 1),
                          {0, 0, 1, 1}};
    }
    m_icons.Set(std::span(icons).first(count), ICON_HALF);
}

// Each ping sends out a ring once a second; the first is as large as the disc. A wave is a polygon of the
// whole disc, and its texture coordinates place the ring's picture.
void CCompassCanvas::BuildWaves(const CompassDisc& disc) {
    constexpr uint32_t SEGMENTS = 24;
    constexpr float LATER = 0.4f, LEAST = 0.02f;
    const size_t count = m_pings.Count();
    StrokeVertex* vertex = GrDynasetLockVertices<StrokeVertex>(m_waves, count * SEGMENTS).data();
    uint16_t* index = GrDynasetLockIndices(m_waves, count * (SEGMENTS - 2) * 3).data();
    uint32_t first = 0;
    for (const Ping& ping : m_pings) {
        const auto [seconds, share] = GetAge(ping.startMs);
        const float size = std::max(LEAST, share * (seconds > 1 ? LATER : 1) / (ping.agent ? 2 : 1));
        const Coord2f from = disc.GetOffset(GetPoint(ping));
        const uint32_t color = Fade(ping.color, 1 - share * share);
        for (uint32_t segment = 0; segment < SEGMENTS; ++segment) {
            const float radians = 2 * MATH_PI * float(segment) / SEGMENTS;
            const Coord2f offset = Coord2f{std::sin(radians), std::cos(radians)} * CompassDisc::RADIUS;
            const Coord2f at = disc.FromOffset(offset);
            const Coord2f uv = (offset - from) * (0.5f / (size * CompassDisc::RADIUS)) + Coord2f{0.5f, 0.5f};
            *vertex++ = {{at.x, at.y, 0}, color, uv};
            if (segment > 1)
                for (const uint32_t corner : {0u, segment - 1, segment}) *index++ = uint16_t(first + corner);
        }
        first += SEGMENTS;
    }
    GrDynasetUnlockVertices(m_waves, {disc.corner.x, disc.corner.y, 0},
                            {disc.corner.x + disc.side, disc.corner.y + disc.side, 0});
    GrDynasetUnlockIndices(m_waves);
}
