// A mission's picture, and the panel that replaces a window's content until the player has logged in again.
// On the interactive thread.
//
//     Create(PICTURE, UiMissionImageProc(mission), UI_MISSION_IMAGE_STYLE_NO_CAPTION);
#pragma once

#include "Engine/Frame/FrameClass.h"

// A square picture. The parameter is the mission; MISSIONS leaves it empty.
extern const TFrameProc<uint32_t> UiMissionImageProc;
constexpr uint32_t UI_MISSION_IMAGE_STYLE_NO_FRAME = 0x1000;
constexpr uint32_t UI_MISSION_IMAGE_STYLE_NO_CAPTION = 0x2000;
inline constexpr TFrameMsg<uint32_t> UI_MISSION_IMAGE_MSG_SET_MISSION;

// For CtlImage.h. The file is downloaded with priority. File 0 gives a magenta picture.
HGrMaterial UiPictureMaterialCreate(FileId fileId);

extern const TFrameProc<> UiReauthProc;
