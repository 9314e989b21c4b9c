// Shows the images of a tag, one over the other. Its size leaves out their empty edges, and images that pulse
// shine up now and then. A class on top of this one knows the place. On the interactive thread.
//
//     static FrameRecipe Base() { return GmMapTagPictureProc(); }
//     FrameSendMsg(m_frame, MAP_TAG_PICTURE_MSG_SHOW, {GmMapGetTagImages(state), state.faction});
#pragma once

#include "Engine/Frame/FrameClass.h"
#include "Vq/Ui/Game/Map/GmMapTagImages.h"

extern const TFrameProc<> GmMapTagPictureProc;

struct GmMapTagPicture {
    TArray<GmMapTagImage> images = {};
    uint32_t faction = MISSION_FACTION_NONE, emblem = 0;  // of the place's holders
};
inline constexpr TFrameMsg<GmMapTagPicture> MAP_TAG_PICTURE_MSG_SHOW;
