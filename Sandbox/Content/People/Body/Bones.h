// The bones that all people have. Vertices follow their bones in equal parts, which pinches a bent joint; so
// shoulder, elbow, hip and knee each have a bone that turns half as far as the limb, and keeps it round.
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

    // The right arm. The left one follows in the same order.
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

    // The right leg, likewise.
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

// The left one for a right one. Any other stays itself.
constexpr uint32_t BoneOnLeft(uint32_t bone) {
    if (bone >= BONE_COLLAR && bone < BONE_LEFT_COLLAR) return bone + BONE_LEFT_COLLAR - BONE_COLLAR;
    if (bone >= BONE_HIP && bone < BONE_LEFT_HIP) return bone + BONE_LEFT_HIP - BONE_HIP;
    return bone;
}
