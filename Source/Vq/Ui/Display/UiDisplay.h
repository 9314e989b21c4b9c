// Opens the graphics device, with the window that the player's preferences ask for.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Device/GrDevice.h"

constexpr char CLIENT_TITLE[] = "Tessarine Sundrel";

// Opens the preferred mode, or the nearest that works, and makes the device the default one. Without a
// desktop the device draws in memory.
Result<HGrDevice> DisplayCreate();
// A plain window in the middle of the first monitor, for what comes before the game. It becomes the default
// device too.
Result<HGrDevice> DisplayCreateSmall(Coord2u dims);
// Applies a preference to the default device in all modes: gamma, vertical sync, antialiasing or one of the
// three qualities.
void DisplayApplyPreference(EGrMetric metric);
// Stores mode, place and size for the next start, including what the player has changed on the desktop. Does
// nothing during a trial (DisplayChoice.h).
void DisplaySavePreferences();
// In a playback, gives the window the size that it had in the recorded session.
void DisplayFollowSession(Coord2u size);

// 0 stands for the fastest rate that the player allows. Set the limit in each frame, since it depends on
// preferences.
void UiSetFrameRateLimit(uint32_t requested);
uint32_t UiGetFrameRateLimit(uint32_t requested, uint32_t refreshRate, bool hasVerticalSync);

// A device that the command line's -mock imitates.
struct UiPlatformProfile {
    std::u16string_view name;
    Coord2u windowSize;
    uint32_t dpi;
    int32_t uiScale, textSize;
};
const UiPlatformProfile* UiGetPlatformProfile();  // null without -mock
