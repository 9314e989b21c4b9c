// All that is set about a playing sound, by its caller or by a script.
#pragma once

#include "Base/Rtl/Array.h"
#include "Engine/Sound/Snd.h"
#include "Engine/Sound/SndVolume.h"

// A value that moves along keys in time, in straight lines.
template <class T>
class TSndEnvelope {
public:
    // A key before the last one is ignored. The value before the first key is the first key's.
    void Add(uint32_t ms, T value) {
        if (!m_keys.IsEmpty() && ms < m_keys.Top().ms) return;
        if (m_keys.IsEmpty() && ms > 0) m_keys.Add({0, value});
        m_keys.Add({ms, value});
    }
    void Clear() { *this = {}; }

    // False once the last key was reached.
    bool Advance(uint32_t ms, T& value) {
        ASSERT(m_keys.Count());
        m_elapsed += ms;
        while (m_cursor + 1 < m_keys.Count()) {
            const Key &from = m_keys[m_cursor], &to = m_keys[m_cursor + 1];
            if (m_elapsed < to.ms) {
                const float t = static_cast<float>(m_elapsed - from.ms) / static_cast<float>(to.ms - from.ms);
                value = static_cast<T>(static_cast<float>(from.value) +
                                       static_cast<float>(to.value - from.value) * t);
                return true;
            }
            ++m_cursor;
        }
        value = m_keys[m_cursor].value;
        return false;
    }

private:
    struct Key {
        uint32_t ms;
        T value;
    };
    TArray<Key> m_keys;
    size_t m_cursor = 0;
    uint32_t m_elapsed = 0;
};

struct SndPlayInfo {
    uint32_t flags = 0;
    int32_t scriptVolume = 0;  // all volumes in hundredths of decibels
    int32_t ownVolume = 0;
    int32_t finalVolume = 0;
    float pan = 0;            // with SND_FLAG_PAN
    float pitch = 1;          // with SND_FLAG_PITCH
    float range = 0;          // with SND_FLAG_RANGE
    uint32_t durationMs = 0;  // with SND_FLAG_TIMED
    Coord3f position = {0, 0, 0};
    uint32_t categoryKey = 0;  // with SND_FLAG_CATEGORY
    TSndEnvelope<int32_t> volumeEnvelope = {};
    TSndEnvelope<float> pitchEnvelope = {};
    TSndEnvelope<float> panEnvelope = {};

    uint32_t GetType() const { return flags & SND_FLAG_TYPE; }
    void SetType(uint32_t type) { flags = (flags & ~SND_FLAG_TYPE) | type; }
};
