// Things that people hold, find and cast, a tree, and a camera flight. A held thing is upright, with its grip
// at the origin, and its edge or face towards +y. The bone of the hand rotates it.
#pragma once

#include "Vq/Const/ConstItem.h"

enum : FileId {
    // Textures for the effects of any model.
    THINGS_GLOW = 0x200100,
    THINGS_SPARK,
    THINGS_FLAMES,  // a flipbook of 4 × 4 pictures
    THINGS_SMOKE,
    THINGS_BOLT,
    THINGS_TRAIL,
    THINGS_RUNES,
    THINGS_RAYS,

    // The texture of each follows its model, which also contains an interface image. The same holds for all
    // other models of ConstItem.h.
    THINGS_SWORD = ConstItemGetModelFile(ITEM_MODEL_SWORD),
    THINGS_SHIELD = ConstItemGetModelFile(ITEM_MODEL_SHIELD),
    THINGS_STAFF = ConstItemGetModelFile(ITEM_MODEL_STAFF),
    THINGS_TORCH = 0x200126,

    // Plays once around the feet of the character that it is linked to, with MODEL_LINK_REMOVE_WHEN_DONE.
    THINGS_BLESSING = 0x200140,
    // The camera has the key 0, and circles the origin.
    THINGS_FLIGHT,

    // About 300 units high, with an outline, a sight solid and impostors.
    THINGS_TREE = 0x200150,
    THINGS_TREE_BARK,
    THINGS_TREE_LEAVES,

    THINGS_SOUND_FIRE = 0x200160,
    THINGS_SOUND_BLESSING,
};

constexpr uint32_t THINGS_SEQUENCE_CARRIED = 1;
// The sword's streak is visible while its owner attacks, and in this sequence, in which the sword swings by
// itself.
constexpr uint32_t THINGS_SEQUENCE_FLOURISH = 2;
// The pose of an item that lies on the ground.
constexpr uint32_t THINGS_SEQUENCE_LYING = 0x303E5306;
// An attachment point that every figure has. The blessing uses it.
constexpr uint32_t THINGS_POINT_ORIGIN = 0x8EBF;
