// Shows models side by side, each framed in a view of its own, on a disc and in daylight.
//
//     GALLERY_SCENE(Swords) { return TurntableShow({{ModelCreateAt(SWORD, {})}, {.model = other, .yaw = 1}});
//     }
#pragma once

#include "Engine/Model/Model.h"
#include "Tests/Gallery/Gallery.h"

struct TurntableView {
    HModel model;      // it is placed by the turntable
    float yaw = 0.5f;  // of the eye, from straight ahead of the model
    float pitch = 0.2f;
    float zoom = 1;
    float focus = 0.5f;  // the part of its height that is in the middle
};

// In rows of at most so many. The models have run for `seconds` in the picture.
GalleryScene TurntableShow(TArray<TurntableView> views, float seconds = 0, uint32_t columns = 8);
