// The bones of a skeleton that one geometry needs, and what hangs on them. A plain model's rig has all of
// them; a combined model's only those that its parts use. The keys stay in the skeleton's files, so a figure
// costs no copy of them.
#pragma once

#include "Engine/Model/Format/ModelSkeleton.h"

constexpr uint32_t MODEL_NO_SLOT = 0xFFFFFFFF;

struct ModelRigBone {
    uint32_t source;  // among the bones of the skeleton, and of each of its animation files
    uint32_t parent;  // an earlier bone of the rig, or MODEL_NO_BONE
    uint32_t slot;    // among the graphics model's transforms, or MODEL_NO_SLOT
    uint32_t flags;   // MODEL_BONE_BILLBOARD and MODEL_BONE_BILLBOARD_UPRIGHT
};

struct ModelRig {
    TArray<ModelRigBone> bones;
    // The points and the lights name bones of the rig.
    TArray<ModelAttachmentPoint> points;
    TArray<uint32_t> lightBones;
    TArray<uint32_t> texAnimations;  // for each of the first texture transforms: which of the skeleton's
    uint32_t slotCount = 0;

    // Returns its index.
    uint32_t AddBone(const ModelSkeletonData& skeleton, uint32_t source, uint32_t parent, bool hasSlot);
};

ModelRig ModelRigFromSkeleton(const ModelSkeletonData& skeleton);
