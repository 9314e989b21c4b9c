// What people hold, find and cast, a tree, and a camera's flight. A thing that is held has its grip at the
// origin and stands upright, with its edge or face towards +y; the hand's bone turns it.
#pragma once

#include "Vq/Const/ConstItem.h"

enum : FileId {
    // Textures of effects, for any model.
    THINGS_GLOW = 0x200100,
    THINGS_SPARK,
    THINGS_FLAMES,  // a flipbook of four by four
    THINGS_SMOKE,
    THINGS_BOLT,
    THINGS_TRAIL,
    THINGS_RUNES,
    THINGS_RAYS,

    // Each is followed by its texture, and has an interface image. So has every other model of ConstItem.h.
    THINGS_SWORD = ConstItemGetModelFile(ITEM_MODEL_SWORD),
    THINGS_SHIELD = ConstItemGetModelFile(ITEM_MODEL_SHIELD),
    THINGS_STAFF = ConstItemGetModelFile(ITEM_MODEL_STAFF),
    THINGS_TORCH = 0x200126,

    // Plays once round the feet of whoever it is linked to, with MODEL_LINK_REMOVE_WHEN_DONE.
    THINGS_BLESSING = 0x200140,
    // Its camera has the key 0, and circles the origin.
    THINGS_FLIGHT,

    // About 300 units high, with an outline, a sight solid and impostors.
    THINGS_TREE = 0x200150,
    THINGS_TREE_BARK,
    THINGS_TREE_LEAVES,

    THINGS_SOUND_FIRE = 0x200160,
    THINGS_SOUND_BLESSING,
};

constexpr uint32_t THINGS_SEQUENCE_CARRIED = 1;
// The sword's streak shows while its bearer attacks, and in this sequence, in which it swings by itself.
constexpr uint32_t THINGS_SEQUENCE_FLOURISH = 2;
// An item lies on the ground in this one.
constexpr uint32_t THINGS_SEQUENCE_LYING = 0x303E5306;
// The attachment point that every figure has, and that the blessing asks for.
constexpr uint32_t THINGS_POINT_ORIGIN = 0x8EBF;
