// Values that follow an effect's age. They are baked into tables, so that drawing only looks them up.
#pragma once

#include <algorithm>
#include <span>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Effects/GrEffect.h"

// Where in the tables an age stands: the same place in all ramps of an effect.
class CEffectTimeline {
public:
    CEffectTimeline(float longestLife, uint32_t entriesMax)
        : m_count(std::min(entriesMax - 1,
                           MathFloorToUnsigned(std::max(0.0f, longestLife) * ENTRIES_PER_SECOND)) +
                  1),
          m_rate(m_count > 1 ? static_cast<float>(m_count - 1) / longestLife : 0) {}

    uint32_t GetCount() const { return m_count; }
    float GetAge(uint32_t index) const { return index ? static_cast<float>(index) / m_rate : 0; }
    uint32_t GetIndex(float age) const { return static_cast<uint32_t>(age * m_rate + 0.5f); }

private:
    static constexpr float ENTRIES_PER_SECOND = 60;

    uint32_t m_count;
    float m_rate;
};

inline float EffectBlend(float a, float b, float t) { return a + (b - a) * t; }
inline uint32_t EffectBlend(uint32_t a, uint32_t b, float t) {
    uint32_t color = 0;
    for (int shift = 0; shift < 32; shift += 8) {
        const float channel =
            EffectBlend(static_cast<float>(a >> shift & 0xFF), static_cast<float>(b >> shift & 0xFF), t);
        color |= static_cast<uint32_t>(channel) << shift;
    }
    return color;
}

template <class T>
class TEffectRamp {
public:
    explicit TEffectRamp(T value) : m_values{value} {}

    // The keys are in the order of their times. Without any the values stay.
    void Set(std::span<const TGrKey<T>> keys, const CEffectTimeline& timeline) {
        if (keys.empty()) return;
        m_values.Clear();
        if (keys.size() == 1) {
            m_values.Add(keys[0].value);
            return;
        }
        size_t next = 1;
        for (uint32_t i = 0; i < timeline.GetCount(); ++i) {
            const float age = timeline.GetAge(i);
            while (next < keys.size() && keys[next].time < age) ++next;
            m_values.Add(next < keys.size() ? Between(keys[next - 1], keys[next], age) : keys.back().value);
        }
    }
    // For loops. Beyond the table's end it gives the last value.
    struct View {
        T operator[](size_t index) const { return values[std::min(index, last)]; }

        const T* values;
        size_t last;
    };
    View GetView() const { return {m_values.data(), m_values.Count() - 1}; }

private:
    static T Between(const TGrKey<T>& a, const TGrKey<T>& b, float age) {
        const float t = b.time > a.time ? (age - a.time) / (b.time - a.time) : 0;
        return EffectBlend(a.value, b.value, std::clamp(t, 0.0f, 1.0f));
    }

    TArray<T> m_values;
};
