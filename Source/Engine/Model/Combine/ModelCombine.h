// One geometry from the parts of a figure, which were all made for one composited skeleton. What has the same
// material becomes one submodel, vertices along the seams between parts are welded, and bones that nothing
// uses are left out. Data in, data out: no graphics, and any thread.
//
//     const ModelCombined figure = ModelCombine(skeleton, name, {{{&head, headName}, {&body, bodyName}}});
#pragma once

#include <bitset>

#include "Engine/Model/Anim/ModelRig.h"
#include "Engine/Model/Format/ModelGeometry.h"

struct ModelPart {
    const ModelGeometryData* geometry;
    FilePath name;
};

struct ModelCombined {
    // The geometry's names of textures and material files are whole: they need no folder.
    ModelGeometryData geometry;
    ModelRig rig;
    TArray<uint32_t> classFlags;  // of each part; 0 for one that was left out
};

// With `givenTextures`, what needs a blit slot that isn't among them is left out, as are the skeleton's
// attachment points. Parts that were made for another skeleton are left out too.
using ModelBlitSlots = std::bitset<MODEL_NUM_TEX_BLITIDS>;
ModelCombined ModelCombine(const ModelSkeletonData& skeleton, const FilePath& skeletonName,
                           std::span<const ModelPart> parts,
                           std::optional<ModelBlitSlots> givenTextures = {});
