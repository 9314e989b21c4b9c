// The player's choice of display mode, and the trial before it is stored: a mode that shows nothing must not
// survive a restart. On the interactive thread, outside of drawing.
//
//     if (m_trial.Try(choice) == DISPLAY_ON_TRIAL) AskThePlayer();      and then Keep, or Revert
#pragma once

#include "Engine/Gr/Device/GrDevice.h"

struct DisplayChoice {
    EGrMode mode = GR_MODE_WINDOWED;
    EGrWindowStyle style = GR_WINDOW_FRAMED;  // only for a window
    Coord2u dims = {};                        // only for the full screen
    uint32_t refreshRate = 0;                 // only for the full screen; 0 is the usual rate
    uint32_t antialias = 0;                   // GR_METRIC_ANTIALIAS

    bool operator==(const DisplayChoice&) const = default;
};
// The device's present mode.
DisplayChoice DisplayGetChoice();
// Applies the choice without storing it. False when the device refuses.
bool DisplayApplyChoice(const DisplayChoice& choice);

struct DisplayResolution {
    Coord2u dims;
    TArray<uint32_t> refreshRates;  // ascending, beginning with 0
};
// The resolutions that are large enough for the game, from the smallest.
TArray<DisplayResolution> DisplayGetResolutions(std::span<const GrDisplayMode> modes);

enum EDisplayOutcome : uint8_t {
    DISPLAY_ACCEPTED,  // and stored, since it is safe
    DISPLAY_ON_TRIAL,
    DISPLAY_REFUSED,  // and reverted
};

// There can be only one trial at a time. The destructor reverts a choice that is still on trial.
class CDisplayTrial {
public:
    CDisplayTrial() = default;
    CDisplayTrial(const CDisplayTrial&) = delete;
    CDisplayTrial& operator=(const CDisplayTrial&) = delete;
    ~CDisplayTrial() { Revert(); }

    EDisplayOutcome Try(const DisplayChoice& choice);
    // Both do nothing without a trial. If the device can't revert, the program ends.
    void Keep();
    void Revert();
};
bool DisplayIsOnTrial();
