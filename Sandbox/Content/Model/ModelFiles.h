// The files of this area: what all models share, and a figure for tests.
#pragma once

#include "Base/File/FilePath.h"

enum : FileId {
    MODEL_FILE_EFFECTS = 0x325AF,

    // Sphere maps.
    MODEL_FILE_HIGHLIGHT = 0x200000,
    MODEL_FILE_RIM,
    MODEL_FILE_GOLDEN_RIM,
    MODEL_FILE_MIASMA,

    // A material file, and those that effects put in its place.
    MODEL_FILE_LUSTRE = 0x200010,
    MODEL_FILE_LUSTRE_FADING,
    MODEL_FILE_LUSTRE_AFFECTED,
    MODEL_FILE_HEAT,  // no effect changes it

    // A sprout with two leaves for arms, 72 units high: skinned, with three detail levels.
    MODEL_FILE_SPROUT = 0x200020,
    MODEL_FILE_SPROUT_TEXTURE,
    MODEL_FILE_SPROUT_MOTIONS,  // its animation file
};

// What the game's effects show.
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
// Beside MODEL_SEQUENCE_REST. The first stands in its animation file; the second is a layer for one arm.
constexpr uint32_t SPROUT_SEQUENCE_HOP = 1, SPROUT_SEQUENCE_WAVE = 2;
constexpr uint32_t SPROUT_POINT_HAND = 1;
constexpr uint32_t SPROUT_ACTION_LAND = 1;
