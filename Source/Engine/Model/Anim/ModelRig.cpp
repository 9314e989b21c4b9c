#include "Engine/Model/Anim/ModelRig.h"

uint32_t ModelRig::AddBone(const ModelSkeletonData& skeleton, uint32_t source, uint32_t parent,
                           bool hasSlot) {
    const uint32_t flags =
        skeleton.bones[source].flags & (MODEL_BONE_BILLBOARD | MODEL_BONE_BILLBOARD_UPRIGHT);
    return static_cast<uint32_t>(bones.Add({source, parent, hasSlot ? slotCount++ : MODEL_NO_SLOT, flags}));
}

ModelRig ModelRigFromSkeleton(const ModelSkeletonData& skeleton) {
    ModelRig rig;
    rig.points = skeleton.points;
    for (uint32_t i = 0; i < skeleton.bones.Count(); ++i) {
        const ModelBone& bone = skeleton.bones[i];
        rig.AddBone(skeleton, i, bone.parent, !(bone.flags & MODEL_BONE_NO_SLOT));
        if (bone.flags & MODEL_BONE_LIGHT) rig.lightBones.Add(i);
    }
    for (uint32_t i = 0; i < skeleton.texAnimations.Count(); ++i) rig.texAnimations.Add(i);
    return rig;
}
