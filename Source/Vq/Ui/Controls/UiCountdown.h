// Seconds that count up to 0, for controls that show how long the player has to wait.
//
//     UiCountdown m_wait{-3};
//     if (m_wait.Advance(update.seconds)) CtlTextSetCodedText(Child(TIMER), m_wait.Format());
#pragma once

#include <cmath>

#include "Engine/Text/CodedString.h"

struct UiCountdown {
    float seconds = 0;

    int32_t GetSeconds() const { return static_cast<int32_t>(std::floor(seconds)); }
    // Returns whether the whole seconds have changed.
    bool Advance(float elapsed) {
        const int32_t before = GetSeconds();
        seconds += elapsed;
        return GetSeconds() != before;
    }
    // "01:15" for -75 seconds.
    CodedView Format() const;
};
