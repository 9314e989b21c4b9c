// What the player chooses of the display, and the trial that a choice must pass before it is stored: a mode
// that shows nothing must not survive a restart. On the interactive thread, outside of drawing.
//
//     if (m_trial.Try(choice) == DISPLAY_ON_TRIAL) AskThePlayer();      and then Keep, or Revert
#pragma once

#include "Engine/Gr/Device/GrDevice.h"

struct DisplayChoice {
    EGrMode mode = GR_MODE_WINDOWED;
    EGrWindowStyle style = GR_WINDOW_FRAMED;  // of a window
    Coord2u dims = {};                        // of the full screen
    uint32_t refreshRate = 0;                 // likewise; 0 is the usual one
    uint32_t antialias = 0;                   // GR_METRIC_ANTIALIAS

    bool operator==(const DisplayChoice&) const = default;
};
// What the device does now.
DisplayChoice DisplayGetChoice();
// Nothing is stored. False when the device refuses.
bool DisplayApplyChoice(const DisplayChoice& choice);

struct DisplayResolution {
    Coord2u dims;
    TArray<uint32_t> refreshRates;  // rising, from 0
};
// Those that the game can be played in, from the smallest.
TArray<DisplayResolution> DisplayGetResolutions(std::span<const GrDisplayMode> modes);

enum EDisplayOutcome : uint8_t {
    DISPLAY_ACCEPTED,  // and stored, since nothing can go wrong with it
    DISPLAY_ON_TRIAL,
    DISPLAY_REFUSED,  // and reverted
};

// One at a time. It reverts what is still on trial when it goes.
class CDisplayTrial {
public:
    CDisplayTrial() = default;
    CDisplayTrial(const CDisplayTrial&) = delete;
    CDisplayTrial& operator=(const CDisplayTrial&) = delete;
    ~CDisplayTrial() { Revert(); }

    EDisplayOutcome Try(const DisplayChoice& choice);
    // These two do nothing without a trial. When the device refuses the way back too, the program ends.
    void Keep();
    void Revert();
};
bool DisplayIsOnTrial();
