// A shake of the camera: jitter, or a smooth sway through random points.
#pragma once

#include <array>

#include "Base/Rtl/Coord.h"

class CCamShake {
public:
    // A sway that is going on goes on instead, for the new time.
    void StartJitter(float amplitude, float seconds);
    void StartSway(float amplitude, float periodSeconds, float seconds);
    void Advance(float seconds);
    // Jitter gives another each time.
    Coord3f GetOffset() const;

private:
    struct Sway {
        float amplitude = 0, periodSeconds = 0;  // without a period there is none
        float phase = 0;
        std::array<Coord3f, 3> points{};

        void AddPoint();
    };

    float m_secondsLeft = 0;
    float m_jitter = 0;
    Sway m_sway;
};
