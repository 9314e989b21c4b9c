// How far a prop has faded because it hides what the camera looks at. It holds still before each change, so
// that it doesn't flicker when the line of sight grazes it.
#pragma once

#include <algorithm>

struct PrFade {
    static constexpr float OPACITY_MIN = 0.2f;
    static constexpr float OUT_PER_SECOND = 2, IN_PER_SECOND = 4;
    static constexpr float HOLD_BEFORE_OUT = 1.5f, HOLD_BEFORE_IN = 0.5f;  // seconds

    float opacity = 1;
    float hold = HOLD_BEFORE_OUT;

    void Step(bool isInTheWay, float seconds) {
        if (isInTheWay && hold > 0) {
            hold = std::max(hold - seconds, 0.0f);
        } else if (isInTheWay) {
            opacity = std::max(opacity - OUT_PER_SECOND * seconds, OPACITY_MIN);
        } else if (hold < HOLD_BEFORE_IN) {
            hold = std::min(hold + seconds, HOLD_BEFORE_IN);
        } else {
            opacity += IN_PER_SECOND * seconds;
            if (opacity >= 1) *this = {};
        }
    }
};
