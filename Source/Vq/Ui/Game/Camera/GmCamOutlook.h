// Finds the camera a side from which it sees the player's character, and whom he deals with, past the walls.
// Needs a map.
#pragma once

#include "Vq/Ui/Game/Camera/GmCamState.h"

struct CamCompany {
    Coord3f head;
    bool isSpeaking = false;  // and so shown past the character's shoulder, as a foe who runs about isn't
};

// A yaw with a better view than the target has; none while that one will do.
std::optional<float> GmCamFindOutlook(CCameraState& state, const Coord3f& lookAt, const CamCompany& company);
