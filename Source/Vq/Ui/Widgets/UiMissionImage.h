// A place's picture, and the panel that stands in for a window while the account must be confirmed. On the
// interactive thread.
//
//     Create(PICTURE, UiMissionImageProc(mission), UI_MISSION_IMAGE_STYLE_NO_CAPTION);
#pragma once

#include "Engine/Frame/FrameClass.h"

// From its mission; with MISSIONS it is empty. It is square.
extern const TFrameProc<uint32_t> UiMissionImageProc;
constexpr uint32_t UI_MISSION_IMAGE_STYLE_NO_FRAME = 0x1000;
constexpr uint32_t UI_MISSION_IMAGE_STYLE_NO_CAPTION = 0x2000;
inline constexpr TFrameMsg<uint32_t> UI_MISSION_IMAGE_MSG_SET_MISSION{84};

// For CtlImage.h. The file is fetched before all others; 0 gives a magenta stand-in.
HGrMaterial UiPictureMaterialCreate(FileId fileId);

extern const TFrameProc<> UiReauthProc;
