// Finds a side from which the camera sees the player's character and his company, without walls in between.
// Needs a map.
#pragma once

#include "Vq/Ui/Game/Camera/GmCamState.h"

struct CamCompany {
    Coord3f head;
    bool isSpeaking = false;  // shown past the character's shoulder, unlike a foe, who moves about
};

// A yaw with a better view than the target yaw has. None if that one is good enough.
std::optional<float> GmCamFindOutlook(CCameraState& state, const Coord3f& lookAt, const CamCompany& company);
