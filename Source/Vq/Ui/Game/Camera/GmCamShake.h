// A shake of the camera: jitter, or a smooth sway through random points.
#pragma once

#include <array>

#include "Base/Rtl/Coord.h"

class CCamShake {
public:
    // If a sway is under way, it goes on instead, for the new time.
    void StartJitter(float amplitude, float seconds);
    void StartSway(float amplitude, float periodSeconds, float seconds);
    void Advance(float seconds);
    // Different at each call while there is jitter.
    Coord3f GetOffset() const;

private:
    struct Sway {
        float amplitude = 0, periodSeconds = 0;  // a period of 0 means no sway
        float phase = 0;
        std::array<Coord3f, 3> points{};

        void AddPoint();
    };

    float m_secondsLeft = 0;
    float m_jitter = 0;
    Sway m_sway;
};
