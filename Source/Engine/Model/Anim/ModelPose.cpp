#include "Engine/Model/Anim/ModelPose.h"

#include "Engine/Model/Anim/ModelMatrix.h"

namespace {

constexpr Coord3f UNSCALED = {1, 1, 1};

// How a bone differs from its rest, in its parent's frame.
struct Change {
    Coord3f translation;
    Coord4f rotation;
    Coord3f scale;
    bool isRotated, isScaled;
};

[[gnu::always_inline]] inline Change Sample(const ModelBone& bone, int32_t time,
                                            ModelKeyGuesses* guesses = nullptr) {
    return {ModelKeyValue(bone.translation, time, {}, guesses ? &guesses->translation : nullptr),
            ModelKeyQuat(bone.rotation, time, QUAT_IDENTITY, guesses ? &guesses->rotation : nullptr),
            ModelKeyValue(bone.scale, time, UNSCALED), !bone.rotation.IsEmpty(), !bone.scale.IsEmpty()};
}

[[gnu::always_inline]] inline void Mix(Change& change, const Change& other, float weight) {
    change.isRotated |= other.isRotated;
    change.isScaled |= other.isScaled;
    change.translation = change.translation * (1 - weight) + other.translation * weight;
    if (change.isRotated) change.rotation = QuatNlerp(change.rotation, other.rotation, weight);
    if (change.isScaled) change.scale = change.scale * (1 - weight) + other.scale * weight;
}

// As operator*, but inlined and four columns at a time.
[[gnu::always_inline]] inline GrMatrix Multiply(const GrMatrix& a, const GrMatrix& b) {
    GrMatrix product;
    const Float4 b0 = Load4(b.m[0]), b1 = Load4(b.m[1]), b2 = Load4(b.m[2]);
    for (int row = 0; row < 3; ++row) {
        const float* r = a.m[row];
        Store4(product.m[row], b0 * r[0] + b1 * r[1] + b2 * r[2] + Float4{0, 0, 0, r[3]});
    }
    product.flags = a.flags | b.flags;
    return product;
}

// The matrix of a bone's own frame, made to take points in the model's frame instead.
[[gnu::always_inline]] inline void LeavePivot(GrMatrix& m, const Coord3f& pivot) {
    for (auto& row : m.m) row[3] -= row[0] * pivot.x + row[1] * pivot.y + row[2] * pivot.z;
}

GrMatrix PoseBone(const GrMatrix& parent, const Coord3f& pivot, const Change& change, uint32_t flags,
                  const ModelBillboards& billboards) {
    const Coord3f position = pivot + change.translation;
    GrMatrix m = change.isRotated ? QuatToMatrix(change.rotation, position) : ModelMatrixAt(position);
    if (flags & MODEL_BONE_BILLBOARD) [[unlikely]] {
        m = GrMatrixStrip(parent * m, GR_MATRIX_STRIP_ROTATION) *
            (flags & MODEL_BONE_BILLBOARD_UPRIGHT ? billboards.upright : billboards.full);
        if (change.isScaled) m = ModelMatrixScale(m, change.scale);
        LeavePivot(m, pivot);
        return m;
    }
    if (change.isScaled) m = ModelMatrixScale(m, change.scale);
    LeavePivot(m, pivot);
    return Multiply(parent, m);
}

bool IsWithinWorld(const GrMatrix& m) {
    constexpr float limit = 1e6f;
    Float4 squares{};
    for (const auto& row : m.m) squares += Load4(row) * Load4(row);
    return squares[0] + squares[1] + squares[2] + squares[3] < limit * limit;
}

}  // namespace

void CModelPose::Compute(const ModelRig& rig, ModelSkeletonFiles files, const CModelPlayers& players,
                         const GrMatrix& world, const ModelBillboards& billboards) {
    const auto getBones = [&](const ModelPlayer& player) {
        return files[player.sequence->fileIndex]->bones.data();
    };
    const ModelPlayer &main = players.GetMain(), &second = players.GetSecond();
    const float secondWeight = players.GetSecondWeight();
    const ModelBone* const mainBones = getBones(main);
    const ModelBone* const secondBones = secondWeight != 0 ? getBones(second) : nullptr;
    const std::span<const ModelLayerPlayer> layers = players.GetLayers();
    auto layer = layers.begin();

    m_world = world;
    m_bones.SetCountRaw(rig.bones.Count());
    m_pivots.SetCountRaw(rig.bones.Count());
    m_guesses.SetCount(rig.bones.Count());
    m_slots.SetCountRaw(std::max(rig.slotCount, 1u));
    m_slots[0] = world;
    GrMatrix* const matrices = m_bones.data();
    for (size_t i = 0; const ModelRigBone& bone : rig.bones) {
        const ModelBone& keys = mainBones[bone.source];
        Change change = Sample(keys, main.time, &m_guesses[i]);
        while (layer != layers.end() && layer->bone < bone.source) ++layer;
        if (layer != layers.end() && layer->bone == bone.source) {
            for (; layer != layers.end() && layer->bone == bone.source; ++layer)
                Mix(change, Sample(getBones(*layer)[bone.source], layer->time), layer->weight);
        } else if (secondBones) {
            Mix(change, Sample(secondBones[bone.source], second.time), secondWeight);
        }

        const GrMatrix& parent = bone.parent == MODEL_NO_BONE ? world : matrices[bone.parent];
        matrices[i] = PoseBone(parent, keys.pivot, change, bone.flags, billboards);
        if (bone.slot != MODEL_NO_SLOT) m_slots[bone.slot] = matrices[i];
        m_pivots[i++] = keys.pivot;
    }
}

GrMatrix CModelPose::GetFrame(uint32_t bone, const Coord3f& offset) const {
    GrMatrix frame = bone == MODEL_NO_BONE ? m_world : m_bones[bone];
    LeavePivot(frame, -(bone == MODEL_NO_BONE ? offset : m_pivots[bone] + offset));
    return IsWithinWorld(frame) ? frame : GR_MATRIX_IDENTITY;
}

GrMatrix ModelPoseTexAnimation(const ModelTexAnimation& animation, const CModelPlayers& players,
                               int64_t clock, bool isProjected) {
    const auto getEnd = [](const TModelTrack<Coord3f>& track) {
        return track.IsEmpty() ? 0 : track.times.Top();
    };
    const ModelMoment moment = {players.GetMain().time, clock};
    const bool isLooping = animation.flags & MODEL_TEX_ANIMATION_GLOBAL_CLOCK;
    const int32_t time = isLooping ? moment.Loop(std::max(getEnd(animation.offset), getEnd(animation.scale)))
                                   : moment.sequenceTime;
    const auto sample = [&](const TModelTrack<Coord3f>& track, const Coord3f& otherwise) {
        const Coord3f value = ModelKeyValue(track, time, otherwise);
        const float weight = isLooping ? 0 : players.GetSecondWeight();
        if (weight == 0) return value;
        return value * (1 - weight) + ModelKeyValue(track, players.GetSecond().time, otherwise) * weight;
    };

    GrMatrix m = ModelMatrixAt(animation.base + sample(animation.offset, {}));
    if (!animation.scale.IsEmpty()) m = ModelMatrixScale(m, sample(animation.scale, UNSCALED));
    LeavePivot(m, {0.5f, 0.5f, 0});
    return isProjected || animation.flags & MODEL_TEX_ANIMATION_PROJECTED ? m * MODEL_TEX_PROJECTION : m;
}

uint32_t ModelPoseVisibility(std::span<const ModelVisibilityTrack> tracks, int32_t time, uint32_t mask) {
    for (uint32_t bit = 1; const ModelVisibilityTrack& track : tracks) {
        const bool isShown = mask >> track.controlBit & 1 && !track.times.IsEmpty() &&
                             ModelKeyFindIndex(track.times, time) % 2 != track.initialState;
        mask = isShown ? mask | bit : mask & ~bit;
        bit <<= 1;
    }
    // An animation file may have fewer tracks than the file that played before it.
    return mask | ~MathBitMaskCreate(static_cast<uint32_t>(tracks.size()));
}
