// The loading screen: a picture of where the player is going, its name, and how far its files have come.
// There is at most one. On the interactive thread.
#pragma once

#include "Engine/Frame/FrameRecipe.h"
#include "Engine/Text/CodedString.h"
#include "Vq/Download/DownloadStats.h"

struct LdParams {
    uint32_t mission = 0;   // at most MISSIONS
    bool showsMap = false;  // the map that is loaded now, in place of the region's picture
};
extern const TFrameProc<LdParams> LdFrameProc;

// It fades, and then destroys itself.
inline constexpr TFrameMsg<> LD_MSG_CLOSE{84};
constexpr float LD_FADE_SECONDS = 1.5f;

// Its picture alone, below the parent's other children.
void LdPictureCreate(FrameId parent, uint32_t childCode, uint32_t mission);

CodedView LdGetStateText(const DownloadStats& stats);

// Draws the loaded map once into the back buffer, between two frames. That also loads all that it needs.
struct MapCamera;
void LdRenderMap(const MapCamera& camera);
