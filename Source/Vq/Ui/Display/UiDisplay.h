// The graphics device with the window that the player's preferences ask for.
#pragma once

#include "Base/Rtl/Result.h"
#include "Engine/Gr/Device/GrDevice.h"

constexpr char CLIENT_TITLE[] = "Tessarine Sundrel";

// Opens the wanted mode, or the nearest that works here, and makes the device the default one. Without a
// desktop it draws in memory.
Result<HGrDevice> DisplayCreate();
// A plain window in the middle of the first monitor, for what comes before the game. The default device, too.
Result<HGrDevice> DisplayCreateSmall(Coord2u dims);
// Gives the default device gamma, vertical sync, antialiasing or one of its three qualities, for all modes.
void DisplayApplyPreference(EGrMetric metric);
// Remembers mode, place and size for the next start, also where the player changed them on the desktop. Not
// while a choice is on trial (DisplayChoice.h).
void DisplaySavePreferences();
// In a playback the window gets the size that its session's had.
void DisplayFollowSession(Coord2u size);

// 0 is as fast as the player allows. The result follows his preferences, so it is set again in each frame.
void UiSetFrameRateLimit(uint32_t requested);
uint32_t UiGetFrameRateLimit(uint32_t requested, uint32_t refreshRate, bool hasVerticalSync);

// A device that the switch -mock stands in for.
struct UiPlatformProfile {
    std::u16string_view name;
    Coord2u windowSize;
    uint32_t dpi;
    int32_t uiScale, textSize;
};
const UiPlatformProfile* UiGetPlatformProfile();  // mostly null
