#include "Vq/Cinematic/Cli/CiCamera.h"

#include "Base/Rtl/Angle.h"
#include "Base/Rtl/Log.h"
#include "Base/Rtl/Math.h"
#include "Engine/Map/Map.h"

namespace {

constexpr float DEGREE = MATH_PI / 180, TURN = 2 * MATH_PI;
constexpr float FOV_USUAL = 1.308997f, FOV_MIN = 0.5235988f, FOV_MAX = 2.3561945f;
constexpr float FACE_HEIGHT = 0.75f;  // as a share of the character's height

// Normalised to the range from −π to π.
float ToRadians(int32_t degrees) { return std::remainder(static_cast<float>(degrees) * DEGREE, TURN); }

float Ease(float part, uint32_t approach) {
    if (approach & CINE_EASE_OUT) return std::pow(part, 0.333f);
    return approach & CINE_EASE_IN ? part * part * part : part;
}

Coord3f Raise(const Coord3f& point, float height) { return {point.x, point.y, point.z - height}; }

}  // namespace

void CCineCamera::Start(const UiCameraView& game) {
    // Keeps the default yaw for a view from straight above, and all defaults if eye and target are the same.
    Angle& angle = m_angle.now;
    const Coord3f away = game.eye - game.lookAt;
    if (const float distance = MathLength(away); distance > 0) angle.distance = distance;
    if (away.x != 0 || away.y != 0) {
        angle.yaw = MathHeading(MathXy(away));
        angle.pitch = std::atan2(-away.z, std::hypot(away.x, away.y));
    }
    m_fov.now = FOV_USUAL;
    m_lookAt.now = game.lookAt;
    VisitTracks([](auto& track) { track.start = track.now; });
}

void CCineCamera::Stop() {
    VisitTracks([](auto& track) {
        track.now = track.start;
        track.pending.clear();
        track.passed.reset();
    });
}

void CCineCamera::Pin(double seconds) {
    VisitTracks([&](auto& track) {
        if (track.pending.size() < CINE_QUEUE_MAX)
            track.pending.insert({seconds, {{CINE_WAIT}, CINE_CUT, track.now}});
    });
}

bool CCineCamera::Add(const CineStatement& statement, double seconds) {
    const auto add = [&](auto& track, uint32_t approach) {
        if (track.pending.size() < CINE_QUEUE_MAX) track.pending.insert({seconds, {statement, approach}});
        return true;
    };
    switch (statement.kind) {
        case CINE_ANGLE:
        case CINE_ANGLE_HOLD: return add(m_angle, statement.d);
        case CINE_FOV:
        case CINE_FOV_HOLD: return add(m_fov, statement.b);
        case CINE_LOOK_AT_CHARACTER:
        case CINE_LOOK_AT_POINT:
        case CINE_LOOK_OVER_POINT:
        case CINE_LOOK_AT_START: return add(m_lookAt, statement.b);
        case CINE_FOLLOW_CHARACTER: return add(m_lookAt, CINE_CUT);
        default: return false;
    }
}

void CCineCamera::Advance(double seconds) {
    m_isMoving = false;
    VisitTracks([&](auto& track) { Advance(track, seconds); });
    if (m_fov.now < FOV_MIN || m_fov.now > MATH_PI) m_fov.now = FOV_USUAL;
}

template <class Value>
void CCineCamera::Advance(TTrack<Value>& track, double seconds) {
    auto& [start, now, pending, passed, passedValue] = track;
    for (; !pending.empty() && pending.begin()->first <= seconds; pending.erase(pending.begin())) {
        passed = *pending.begin();
        const auto& key = passed->second;
        now = passedValue = key.pinned ? *key.pinned : Resolve(key.statement, now);
    }
    if (!passed) return;
    if (const CineStatement& key = passed->second.statement; key.kind == CINE_FOLLOW_CHARACTER) {
        now = Resolve(key, now);
        return;
    }
    if (pending.empty() || pending.begin()->second.approach == CINE_CUT) return;

    // The first sequence resets the time, so the passed keyframe may be later than now.
    const auto& [end, next] = *pending.begin();
    const double part =
        end > passed->first ? std::max((seconds - passed->first) / (end - passed->first), 0.0) : 1;
    now = Mix(passedValue, Resolve(next.statement, passedValue),
              Ease(static_cast<float>(part), next.approach), next.approach);
    m_isMoving = true;
}

CCineCamera::Angle CCineCamera::Mix(const Angle& from, const Angle& to, float part, uint32_t approach) {
    float turn = std::remainder(to.yaw, TURN) - std::remainder(from.yaw, TURN);
    if (approach & CINE_YAW_UP)
        turn += turn < 0 ? TURN : 0;
    else if (approach & CINE_YAW_DOWN)
        turn -= turn > 0 ? TURN : 0;
    else
        turn = std::remainder(turn, TURN);
    return {std::lerp(from.distance, to.distance, part), from.yaw + turn * part,
            std::lerp(from.pitch, to.pitch, part)};
}

CCineCamera::Angle CCineCamera::Resolve(const CineStatement& key, const Angle& otherwise) const {
    if (key.kind == CINE_ANGLE_HOLD) return otherwise;
    if (!key.a) {
        const Coord3f &lookAt = m_lookAt.now, &start = m_lookAt.start;
        LogPrintfThrottled(LOG_ERROR,
                           "Cinematic Camera: mission=%d, t=%g, lookAt=(%g,%g,%g) cam=(%d,%d,%d) "
                           "lookAtStart=(%g,%g,%g), flags=%x",
                           MapIsCreated() ? MapGetId() : 0, m_angle.passed->first, lookAt.x, lookAt.y,
                           lookAt.z, key.a, key.b, key.c, start.x, start.y, start.z, key.d);
        return otherwise;
    }
    return {static_cast<float>(key.a), ToRadians(static_cast<int16_t>(key.b)),
            ToRadians(static_cast<int8_t>(key.c))};
}

float CCineCamera::Resolve(const CineStatement& key, float otherwise) const {
    return key.kind == CINE_FOV_HOLD ? otherwise : ToRadians(static_cast<int8_t>(key.a));
}

Coord3f CCineCamera::Resolve(const CineStatement& key, const Coord3f& otherwise) const {
    if (key.kind == CINE_LOOK_AT_START) return m_lookAt.start;
    const auto miss = [&](const char* what, uint32_t token) {
        LogPrintfThrottled(LOG_ERROR, "%s token %d unavailable for resolution", what, token);
        return otherwise;
    };
    if (key.kind == CINE_LOOK_AT_CHARACTER || key.kind == CINE_FOLLOW_CHARACTER) {
        const ICineActor* actor = m_cast.FindActor(key.a);
        return actor ? Raise(actor->GetPosition(), FACE_HEIGHT * actor->GetHeight())
                     : miss("Character", key.a);
    }
    const std::optional<Coord3f> point = m_cast.FindPoint(key.a);
    if (!point) return miss("Position", key.a);
    if (key.kind == CINE_LOOK_AT_POINT) return *point;
    const ICineActor* actor = m_cast.FindActor(key.c);
    return actor ? Raise(*point, actor->GetHeight()) : miss("Relative", key.c);
}

UiCameraView CCineCamera::GetView() const {
    const auto [distance, yaw, pitch] = m_angle.now;
    const Coord3f away = {std::cos(yaw) * std::cos(pitch), std::sin(yaw) * std::cos(pitch), -std::sin(pitch)};
    return {Raise(m_lookAt.now + away * distance, m_heightOffset), m_lookAt.now,
            m_fov.now >= FOV_MIN && m_fov.now <= FOV_MAX ? m_fov.now : FOV_USUAL};
}
