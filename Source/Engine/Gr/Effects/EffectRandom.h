// The random numbers of one effect. Each has a sequence of its own, seeded from the context's: what an effect
// shows doesn't depend on how often its neighbours draw.
#pragma once

#include "Base/Rtl/Coord.h"
#include "Base/Rtl/Random.h"
#include "Engine/Gr/Effects/GrEffect.h"

class CEffectRandom {
public:
    static constexpr uint32_t MAX = 0x7FFF;

    uint32_t Get() { return m_random.GetUnsigned() >> 16; }  // 0 to MAX
    float GetFraction() { return static_cast<float>(Get()) / MAX; }
    float GetSigned() { return 2 * GetFraction() - 1; }
    // A range of one value draws nothing.
    float GetInRange(const GrRange& range);
    // Any direction, and a length in the range. From 0 on the vectors fill the ball evenly.
    Coord3f GetVector(const GrRange& range);
    // On the side to which the direction points.
    Coord3f GetVectorTowards(const GrRange& range, const Coord3f& direction);

private:
    CRandom m_random{RandomGetUnsigned()};
};
