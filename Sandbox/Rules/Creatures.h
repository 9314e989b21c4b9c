// The models of the sandbox's monsters and gadgets, for those who make them and the server that places them.
#pragma once

#include <cstdint>

enum EMonster : uint32_t {
    MONSTER_WOLF,
    MONSTER_PACK_LEADER,  // it glows
    MONSTER_BOAR,
    MONSTER_KILN_CRAB,   // spits embers
    MONSTER_CLAY_GIANT,  // slow, and knocks down
    MONSTER_WISP,        // casts
    MONSTER_KINDS,
};
// Each model is followed by its texture.
constexpr uint32_t MonsterGetModelFile(EMonster monster) { return 0x218000 + 2 * monster; }

enum EGadget : uint32_t { GADGET_CHEST, GADGET_LEVER, GADGET_CATAPULT, GADGET_KINDS };
constexpr uint32_t GadgetGetModelFile(EGadget gadget) { return 0x219000 + 2 * gadget; }
