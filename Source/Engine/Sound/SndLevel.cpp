#include "Engine/Sound/SndLevel.h"

#include <algorithm>
#include <cstdlib>

constexpr float LEVEL_MAX = 0.4f;

CSndLevelFilter::CSndLevelFilter(uint32_t rate, uint32_t channels, size_t ms)
    : m_window(std::max<size_t>(rate * channels / 1000, 1)) {
    m_levels.SetCount(std::max<size_t>(ms, 1));
}

void CSndLevelFilter::Feed(std::span<const int16_t> samples) {
    const std::lock_guard lock(m_mutex);
    for (const int16_t sample : samples) {
        if (m_count == m_window) {
            const float error = static_cast<float>(m_peak) / 32768 * 0.9f - m_level - m_velocity;
            m_velocity += std::clamp(error, -0.00004f, 0.00009f);
            m_level += m_velocity;
            if (m_level < 0 || m_level > LEVEL_MAX) {
                m_level = std::clamp(m_level, 0.0f, LEVEL_MAX);
                m_velocity = 0;
            }
            m_levels[m_written++ % m_levels.Count()] = m_level;
            m_count = 0;
            m_peak = 0;
        }
        ++m_count;
        m_peak = std::max(m_peak, std::abs(static_cast<int32_t>(sample)));
    }
}

void CSndLevelFilter::Restart() {
    const std::lock_guard lock(m_mutex);
    m_read = LEAD_MS;
}

float CSndLevelFilter::Advance(uint32_t ms) {
    const std::lock_guard lock(m_mutex);
    if (m_written > m_levels.Count()) m_read = std::max(m_read, m_written - m_levels.Count());
    const float level = m_read < m_written ? m_levels[m_read % m_levels.Count()] : 0;
    m_read = std::min(m_read + ms, std::max(m_written, m_read));
    return level;
}
