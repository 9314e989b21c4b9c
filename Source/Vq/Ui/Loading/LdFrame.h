// The loading screen: a picture of the destination, its name, and the progress of its downloads. There is at
// most one. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Download/DownloadStats.h"

struct LdParams {
    uint32_t mission = 0;   // at most MISSIONS
    bool showsMap = false;  // shows the loaded map instead of the region's picture
};
extern const TFrameProc<LdParams> LdFrameProc;

// The loading screen fades out, and then destroys itself.
inline constexpr TFrameMsg<> LD_MSG_CLOSE;
constexpr float LD_FADE_SECONDS = 1.5f;

CodedView LdGetStateText(const DownloadStats& stats);

// Draws the loaded map once into the back buffer, between two frames. This also loads all that the map needs.
struct MapCamera;
void LdRenderMap(const MapCamera& camera);
