// What a model counts as (GrModelSetLayer): the device adds up the triangles of each kind. It changes nothing
// in how the model is drawn.
#pragma once

#include <cstdint>

enum EGrModelLayer : uint32_t {
    GR_MODEL_LAYER_OTHER,
    GR_MODEL_LAYER_CHARACTERS,
    GR_MODEL_LAYER_EFFECTS,
    GR_MODEL_LAYER_PROPS,
    GR_MODEL_LAYER_SKY,
    GR_MODEL_LAYER_TERRAIN,
    GR_MODEL_LAYER_INTERFACE,
    GR_MODEL_LAYER_WATER,
    GR_MODEL_LAYER_GROUND_COVER,
};
