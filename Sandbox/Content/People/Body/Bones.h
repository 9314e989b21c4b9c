// The bones of people. Vertices follow their bones with equal weights, which pinches bent joints. So
// shoulder, elbow, hip and knee each have an additional bone that turns half as far as the limb.
#pragma once

#include <cstdint>

enum EBone : uint32_t {
    BONE_ROOT,
    BONE_PELVIS,
    BONE_WAIST,
    BONE_CHEST,
    BONE_NECK,
    BONE_HEAD,
    BONE_JAW,
    BONE_HAIR,
    BONE_HAIR_TIP,

    // The right arm. The bones of the left one follow in the same order.
    BONE_COLLAR,
    BONE_SHOULDER,
    BONE_ARM,
    BONE_ELBOW,
    BONE_FOREARM,
    BONE_SHIELD,
    BONE_HAND,
    BONE_GRIP,
    BONE_THUMB,
    BONE_FINGERS,
    BONE_FINGERTIPS,
    BONE_LEFT_COLLAR,

    // The right leg. The bones of the left one follow in the same order.
    BONE_HIP = 2 * BONE_LEFT_COLLAR - BONE_COLLAR,
    BONE_THIGH,
    BONE_KNEE,
    BONE_HEM,  // cloth that hangs from the knee
    BONE_CALF,
    BONE_FOOT,
    BONE_TOES,
    BONE_LEFT_HIP,

    BONES = 2 * BONE_LEFT_HIP - BONE_HIP
};

// Returns the left bone for a right one, and all others unchanged.
constexpr uint32_t BoneOnLeft(uint32_t bone) {
    if (bone >= BONE_COLLAR && bone < BONE_LEFT_COLLAR) return bone + BONE_LEFT_COLLAR - BONE_COLLAR;
    if (bone >= BONE_HIP && bone < BONE_LEFT_HIP) return bone + BONE_LEFT_HIP - BONE_HIP;
    return bone;
}
