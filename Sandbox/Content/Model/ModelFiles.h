// The files of this area: those that all models share, and a figure for tests.
#pragma once

#include "Base/File/FilePath.h"

enum : FileId {
    MODEL_FILE_EFFECTS = 0x325AF,

    // Sphere maps.
    MODEL_FILE_HIGHLIGHT = 0x200000,
    MODEL_FILE_RIM,
    MODEL_FILE_GOLDEN_RIM,
    MODEL_FILE_MIASMA,

    // A material file, and the variants that effects replace it with.
    MODEL_FILE_LUSTRE = 0x200010,
    MODEL_FILE_LUSTRE_FADING,
    MODEL_FILE_LUSTRE_AFFECTED,
    MODEL_FILE_HEAT,  // not changed by effects

    // A sprout with two leaves as arms, 72 units high: skinned, with three detail levels.
    MODEL_FILE_SPROUT = 0x200020,
    MODEL_FILE_SPROUT_TEXTURE,
    MODEL_FILE_SPROUT_MOTIONS,  // its animation file
};

// The meanings of the game's effects.
enum EModelEffect : uint8_t {
    MODEL_EFFECT_AFFLICTED = 3,
    MODEL_EFFECT_SELECTED = 5,
    MODEL_EFFECT_HIT = 8,
    MODEL_EFFECT_COLORED = 10,
};

enum ESproutBone : uint32_t {
    SPROUT_ROOT,
    SPROUT_BELLY,
    SPROUT_HEAD,
    SPROUT_TUFT,
    SPROUT_LEFT,
    SPROUT_RIGHT
};
// Further sequences besides MODEL_SEQUENCE_REST. SPROUT_SEQUENCE_HOP is in the animation file, and
// SPROUT_SEQUENCE_WAVE is a layer for one arm.
constexpr uint32_t SPROUT_SEQUENCE_HOP = 1, SPROUT_SEQUENCE_WAVE = 2;
constexpr uint32_t SPROUT_POINT_HAND = 1;
constexpr uint32_t SPROUT_ACTION_LAND = 1;
