// Where the world's points are seen in the game view. Projection and view must be the camera's, as
// CGmViewScene::SetFrustum makes them.
#pragma once

#include "Base/Rtl/Coord.h"

struct GmCamSeen {
    Coord2f place;  // from −1 to 1 over the view
    bool isAhead;   // of the eye; otherwise the place is of little use
};
GmCamSeen GmCamProject(const Coord3f& point);
