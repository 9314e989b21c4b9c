#include "Vq/Ui/Game/Camera/GmCamShake.h"

#include "Base/Rtl/Math.h"
#include "Base/Rtl/Random.h"

namespace {

Coord3f DrawOffset(float amplitude) {
    const auto draw = [&] { return (RandomGetFloat() - 0.5f) * amplitude; };
    return {draw(), draw(), draw()};
}

}  // namespace

void CCamShake::Sway::AddPoint() { points = {points[1], points[2], DrawOffset(amplitude)}; }

void CCamShake::StartJitter(float amplitude, float seconds) {
    if (!std::isfinite(amplitude) || !std::isfinite(seconds)) return;
    m_jitter = amplitude;
    m_secondsLeft = std::max(seconds, 0.f);
}

void CCamShake::StartSway(float amplitude, float periodSeconds, float seconds) {
    if (!std::isfinite(amplitude) || !std::isfinite(periodSeconds) || !std::isfinite(seconds)) return;
    StartJitter(0, seconds);
    m_sway = {amplitude, periodSeconds};
    for (size_t count = m_sway.points.size(); count; --count) m_sway.AddPoint();
}

void CCamShake::Advance(float seconds) {
    if (m_secondsLeft == 0) {
        m_sway = {};
        return;
    }
    m_secondsLeft = std::max(m_secondsLeft - seconds, 0.f);
    if (m_sway.periodSeconds <= 0) return;
    // After three periods all points are new, however short a period is.
    m_sway.phase += std::min(seconds / m_sway.periodSeconds, 3.f);
    for (; m_sway.phase >= 1; m_sway.phase -= 1) m_sway.AddPoint();
}

Coord3f CCamShake::GetOffset() const {
    if (m_secondsLeft == 0) return {};
    if (m_sway.periodSeconds <= 0) return DrawOffset(m_jitter);
    return MathSpline3(m_sway.phase, m_sway.points[0], m_sway.points[1], m_sway.points[2]);
}
