// Follows the loudness of decoded samples, one value for each millisecond. The decode thread feeds it, and
// the interactive thread reads along as the sound plays.
#pragma once

#include <mutex>
#include <span>

#include "Base/Rtl/Array.h"

class CSndLevelFilter {
public:
    // Holds the levels of that many milliseconds, the oldest of which go first.
    CSndLevelFilter(uint32_t rate, uint32_t channels, size_t ms);

    void Feed(std::span<const int16_t> samples);
    // From the start of what is held, as when a sound starts again.
    void Restart();
    // The level now, after so many milliseconds went by.
    float Advance(uint32_t ms);

private:
    // How far lips run ahead of the sound.
    static constexpr size_t LEAD_MS = 200;

    std::mutex m_mutex;
    TArray<float> m_levels;
    size_t m_written = 0, m_read = LEAD_MS;  // count on; the ring holds the last ones
    const size_t m_window;                   // samples in a millisecond
    size_t m_count = 0;
    int32_t m_peak = 0;
    float m_level = 0;
    float m_velocity = 0;
};
