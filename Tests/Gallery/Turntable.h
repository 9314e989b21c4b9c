// Shows models side by side, each framed in a view of its own, on a disc and in daylight.
//
//     const HModel sword = ModelCreate(THINGS_SWORD, {}, TURNTABLE_CREATE_FLAGS);
//     return TurntableShow({{sword}, {.model = other, .yaw = 1}});
#pragma once

#include "Engine/Model/Model.h"
#include "Tests/Gallery/Gallery.h"

// So that a model is all there from the first frame on.
constexpr uint32_t TURNTABLE_CREATE_FLAGS = MODEL_CREATE_NO_IMPOSTOR | MODEL_CREATE_NO_TEXTURE_WAIT;

struct TurntableView {
    HModel model;      // it is placed by the turntable
    float yaw = 0.5f;  // of the eye, from straight ahead of the model
    float pitch = 0.2f;
    float zoom = 1;
    float focus = 0.5f;  // the part of its height that is in the middle
    float seenFrom = 0;  // the distance for which its detail level is chosen
};

// In rows of at most so many. The models have run for `seconds` in the picture.
GalleryScene TurntableShow(TArray<TurntableView> views, float seconds = 0, uint32_t columns = 8);
