// The wolf's skeleton, for its shape and its motion.
#pragma once

#include "Sandbox/Content/Shape/Turn.h"

// Each leg has three bones. Those of the left leg follow those of the right.
constexpr uint32_t WOLF_LEG_BONES = 3;
enum EWolfBone : uint32_t {
    WOLF_ROOT,
    WOLF_HIPS,
    WOLF_TAIL,
    WOLF_TAIL_TIP,
    WOLF_HIND_LEG,
    WOLF_CHEST = WOLF_HIND_LEG + 2 * WOLF_LEG_BONES,
    WOLF_NECK,
    WOLF_HEAD,
    WOLF_JAW,
    WOLF_FORELEG,
    WOLF_BONES = WOLF_FORELEG + 2 * WOLF_LEG_BONES
};

struct WolfLeg {
    uint32_t parent, bone;
    Coord3f top, joint, ankle;
    Coord3f toe;  // on the ground; the foot rolls over it
};
constexpr WolfLeg WOLF_HIND = {
    WOLF_HIPS,          WOLF_HIND_LEG, At(4.6f, -16, 30), At(4.6f, -10.5f, 19.5f), At(4.6f, -19.5f, 10.5f),
    At(4.6f, -13.5f, 0)};
constexpr WolfLeg WOLF_FORE = {WOLF_CHEST,         WOLF_FORELEG,      At(4.8f, 12, 31),
                               At(4.8f, 7.5f, 19), At(4.8f, 9.5f, 6), At(4.8f, 14.5f, 0)};
