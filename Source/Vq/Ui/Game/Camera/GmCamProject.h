// Projects points of the world onto the game view. The current projection and view must be the camera's, as
// CGmViewScene::SetFrustum sets them.
#pragma once

#include "Base/Rtl/Coord.h"

struct GmCamSeen {
    Coord2f place;  // from −1 to 1 over the view
    bool isAhead;   // in front of the eye; otherwise `place` is hardly of use
};
GmCamSeen GmCamProject(const Coord3f& point);
