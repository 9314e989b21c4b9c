#include "Engine/Sound/SndVolume.h"

#include <algorithm>
#include <cmath>

#include "Base/Rtl/Assert.h"

int32_t SndVolumeToDb(float volume) {
    ASSERT(volume >= 0.0f);
    ASSERT(volume <= 1.0f);
    return volume < 0.01f ? SND_SILENT : static_cast<int32_t>(2000 * std::log10(volume));
}

float SndDbToGain(int32_t db) {
    return db <= SND_SILENT ? 0 : std::pow(10.0f, static_cast<float>(db) / 2000);
}

void CSndFader::FadeTo(uint32_t now, float target, uint32_t ms) {
    // The scale comes on top of both ends, so the start is what the fader itself stands at.
    m_from = m_scale > 0 ? std::clamp(SndDbToGain(m_db) / m_scale, 0.0f, 1.0f) : m_to;
    m_to = target;
    m_start = now;
    m_ms = ms;
    m_isActive = true;
}

void CSndFader::SetScale(float scale) {
    m_scale = scale;
    m_isActive = true;
}

bool CSndFader::Advance(uint32_t now) {
    if (!m_isActive) return false;
    const uint32_t passed = now - m_start;
    m_isActive = passed < m_ms;
    const float t = m_isActive ? static_cast<float>(passed) / static_cast<float>(m_ms) : 1;
    m_db = SndVolumeToDb(std::clamp((m_from + t * (m_to - m_from)) * m_scale, 0.0f, 1.0f));
    return true;
}
