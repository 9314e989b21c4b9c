// From players and keys to matrices: where the bones of a rig are at one moment. A pose is only room to work
// in, and serves one model after the other.
//
//     pose.Compute(rig, files, players, world, billboards);
//     GrModelSetTransforms(model, pose.GetSlots());
#pragma once

#include "Engine/Model/Anim/ModelKeys.h"
#include "Engine/Model/Anim/ModelPlayers.h"
#include "Engine/Model/Anim/ModelRig.h"

// What turns a bone towards the viewer: wholly, or only about the vertical.
struct ModelBillboards {
    GrMatrix full = GR_MATRIX_IDENTITY, upright = GR_MATRIX_IDENTITY;
};

// A skeleton and then its animation files, as sequences number them. All have as many bones.
using ModelSkeletonFiles = std::span<const ModelSkeletonData* const>;

// Where a bone's tracks were read last.
struct ModelKeyGuesses {
    uint32_t translation = 0, rotation = 0;
};

class CModelPose {
public:
    void Compute(const ModelRig& rig, ModelSkeletonFiles files, const CModelPlayers& players,
                 const GrMatrix& world, const ModelBillboards& billboards);

    // What moves vertices into the world. Where no bone has a slot, the first is the model's own matrix.
    std::span<const GrMatrix> GetSlots() const { return m_slots; }
    // The frame of a bone of the rig in the world, with its origin at an offset from the pivot. For
    // MODEL_NO_BONE the model's own frame. Always finite, whatever the keys have multiplied up to.
    GrMatrix GetFrame(uint32_t bone, const Coord3f& offset = {}) const;

private:
    TArray<GrMatrix> m_bones, m_slots;
    TArray<Coord3f> m_pivots;
    TArray<ModelKeyGuesses> m_guesses;  // of the main sequence
    GrMatrix m_world = GR_MATRIX_IDENTITY;
};

GrMatrix ModelPoseTexAnimation(const ModelTexAnimation& animation, const CModelPlayers& players,
                               int64_t clock, bool isProjected);

// Bit i of the mask is the state of track i, and a track can only show while its control bit is set.
uint32_t ModelPoseVisibility(std::span<const ModelVisibilityTrack> tracks, int32_t time, uint32_t mask);
