// Volumes are kept in hundredths of decibels: 0 is full, SND_SILENT is nothing.
#pragma once

#include <cstdint>

constexpr int32_t SND_SILENT = -10000;

int32_t SndVolumeToDb(float volume);  // 0 to 1; below 0.01 is silence
float SndDbToGain(int32_t db);

// A volume that a setting scales and that fades over time.
class CSndFader {
public:
    void FadeTo(uint32_t now, float target, uint32_t ms);
    void SetScale(float scale);
    // False when nothing moved since the last time.
    bool Advance(uint32_t now);
    int32_t GetDb() const { return m_db; }

private:
    float m_scale = 1;
    float m_from = 1;
    float m_to = 1;
    uint32_t m_start = 0;
    uint32_t m_ms = 0;
    int32_t m_db = 0;
    bool m_isActive = false;
};
