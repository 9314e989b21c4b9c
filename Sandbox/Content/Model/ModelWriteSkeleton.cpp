#include "Engine/Model/Expand/DeltaCodec.h"
#include "Sandbox/Content/Model/ModelPlan.h"

namespace {

void WriteNumber(ByteWriter& out, uint32_t magnitude, bool hasSign) {
    uint32_t byte = (magnitude & MathBitMaskCreate(VLE_FIRST_BITS)) | (hasSign ? VLE_SIGN : 0);
    for (magnitude >>= VLE_FIRST_BITS; magnitude; magnitude >>= VLE_FURTHER_BITS) {
        out.Write(static_cast<uint8_t>(byte | VLE_MORE));
        byte = magnitude & MathBitMaskCreate(VLE_FURTHER_BITS);
    }
    out.Write(static_cast<uint8_t>(byte));
}

void WriteTimes(ByteWriter& out, std::span<const int32_t> times) {
    int32_t last = 0, step = 0;
    for (const int32_t time : times) {
        const int32_t change = time - last - step;
        WriteNumber(out, std::abs(change), change >= 0);
        step = time - std::exchange(last, time);
    }
}

void WriteKeys(ByteWriter& out, const TModelTrack<Coord3f>& track) {
    WriteTimes(out, track.times);
    ModelWriteArrays(out, track.values);
}

// Computed from sums and differences of half angles, which are accurate even if the middle angle is 90
// degrees. The client's matrices rotate by a quaternion's inverse.
std::array<uint16_t, 3> ToAngles(const Turn& turn) {
    const auto [x, y, z] = turn.Inverse().axis;
    const float w = turn.cosine, sum = std::atan2(x + z, w - y), difference = std::atan2(x - z, w + y);
    const float middle = 2 * std::atan2(std::hypot(w + y, x - z), std::hypot(w - y, x + z)) - MATH_PI / 2;
    const auto toWord = [](float radians) {
        return static_cast<uint16_t>(
            std::lround((std::remainder(radians, 2 * MATH_PI) / (2 * MATH_PI) + 0.5f) * UINT16_MAX));
    };
    return {toWord(sum + difference), toWord(middle), toWord(sum - difference)};
}

void WriteKeys(ByteWriter& out, const TModelTrack<Turn>& track) {
    WriteTimes(out, track.times);
    std::array<uint16_t, 3> last = {};
    for (const Turn& turn : track.values) {
        const auto angles = ToAngles(turn);
        for (size_t i = 0; i < angles.size(); ++i) {
            const auto change = static_cast<int16_t>(angles[i] - last[i]);
            WriteNumber(out, std::abs(change), change < 0);
        }
        last = angles;
    }
}

// Loops continue one tick after their start, and would miss earlier events.
int32_t EventTicks(float seconds) { return std::max(ModelPlan::ToTicks(seconds), 1); }

ModelCylinder CylinderRound(const ModelDesc& model) {
    if (model.meshes.IsEmpty()) return {};
    ModelCylinder cylinder = {0, -INFINITY, INFINITY};
    for (const ModelMeshDesc& desc : model.meshes)
        for (const MeshVertex& vertex : desc.mesh.vertices) {
            const auto [x, y, z] = vertex.position;
            cylinder = {std::max(cylinder.radius, std::hypot(x, y)), std::max(cylinder.upper, -z),
                        std::min(cylinder.lower, -z)};
        }
    return cylinder;
}

class CSkeletonWriter {
public:
    explicit CSkeletonWriter(const ModelPlan& plan) : m_plan(plan), m_model(plan.model) {}

    void Write(CRiffWriter& file) {
        const TArray<ModelCylinder> cylinders =
            m_model.cylinders.IsEmpty() ? TArray<ModelCylinder>{CylinderRound(m_model)} : m_model.cylinders;
        if (IsComposited()) m_sections |= MODEL_SECTION_COMPOSITED;
        if (m_model.allowsImpostors) m_sections |= MODEL_SECTION_IMPOSTORS;
        m_out.Write(ModelCompactSkeletonHeader{});
        for (uint32_t i = 0; i < cylinders.Count(); ++i) m_out.Write(ModelCylinderRecord{i, cylinders[i]});
        Section(MODEL_SECTION_POINTS, m_plan.points, [&](const ModelPointDesc& point) {
            m_out.Write(ModelAttachmentPoint{point.key, m_plan.FromPivot(point.spot), point.spot.bone,
                                             point.visibility});
        });
        WriteBones();
        WriteSequences();
        WriteDeformers();
        WriteSounds(file);
        WriteLookTracks();
        WriteSpawns(file);
        WriteVisibilityTracks();
        WriteSizeTracks();
        m_out.Patch(0, ModelCompactSkeletonHeader{MODEL_FILE_VERSION, 0, m_sections, m_plan.signature,
                                                  ModelCount(cylinders), ModelCount(m_plan.sequences),
                                                  m_model.skeletonClass, m_model.impostorDistance,
                                                  m_model.linkKey, m_model.scale});
        file.Set(MODEL_CHUNK_COMPACT_SKELETON, m_out.Take());
    }

private:
    bool IsComposited() const { return m_model.kind == MODEL_KIND_COMPOSITED; }

    template <class Items, class Function>
    void Section(uint32_t flag, const Items& items, Function&& write) {
        ModelWriteSection(m_out, m_sections, flag, items, write);
    }
    template <class T>
    void TrackSection(uint32_t flag, const TArray<TModelNamedTrack<T>>& tracks) {
        Section(flag, tracks, [&](const TModelNamedTrack<T>& track) {
            m_out.Write(ModelTrackHead{track.id, ModelCount(track.keys.times)});
            ModelWriteArrays(m_out, track.keys.times, track.keys.values);
        });
    }

    // If any sequence moves a bone, all others need keys that hold it at rest.
    template <class T>
    TModelTrack<T> BoneTrack(uint32_t bone, TModelKeys<T> ModelMotion::*member, const T& rest) const {
        bool moves = false;
        const auto track = m_plan.ToSequenceTrack([&](const ModelSequenceDesc& sequence) {
            for (const ModelMotion& motion : sequence.motions) {
                if (motion.bone != bone || (motion.*member).IsEmpty()) continue;
                moves = true;
                return motion.*member;
            }
            return TModelKeys<T>{{0, rest}};
        });
        return moves ? track : TModelTrack<T>();
    }

    uint32_t BoneFlags(uint32_t bone, uint32_t popCount) const {
        const ModelBoneDesc& desc = m_model.bones[bone];
        if (IsComposited()) return desc.flags | ModelNarrow<uint8_t>(desc.parent + 1);
        const auto isHere = [&](const auto& item) { return item.spot.bone == bone; };
        const auto pointCount = static_cast<uint32_t>(std::ranges::count_if(m_plan.points, isHere));
        const auto lightCount = std::ranges::count_if(m_plan.lights, isHere);
        ASSERT(pointCount <= MDLEXP_MAX_ANIM_ACTIONPOINTS && lightCount <= 1);
        uint32_t flags = desc.flags | popCount | pointCount << MODEL_BONE_POINT_COUNT_SHIFT;
        if (lightCount) flags |= MODEL_BONE_LIGHT;
        if (m_plan.slots[bone] == MODEL_NO_BONE) flags |= MODEL_BONE_NO_SLOT;
        return flags;
    }

    void WriteBones() {
        m_sections |= MODEL_SECTION_BONES;
        ByteWriter bones;
        TArray<uint32_t> stack = {MODEL_NO_BONE};
        for (uint32_t bone = 0; bone < m_model.bones.Count(); ++bone) {
            const auto parent = std::ranges::find(stack, m_model.bones[bone].parent);
            ASSERT(parent != stack.end());  // fails if the bones aren't in depth-first order
            const auto popCount = ModelNarrow<uint8_t>(stack.end() - parent - 1);
            stack.SetCount(stack.Count() - popCount);
            stack.Add(bone);

            const auto moves = BoneTrack<Coord3f>(bone, &ModelMotion::moves, {0, 0, 0});
            const auto turns = BoneTrack<Turn>(bone, &ModelMotion::turns, {});
            const auto scales = BoneTrack<Coord3f>(bone, &ModelMotion::scales, {1, 1, 1});
            bones.Write(ModelBoneHead{m_model.bones[bone].pivot, BoneFlags(bone, popCount)});
            bones.Write(ModelBoneKeyCounts{ModelNarrow<uint16_t>(moves.Count()),
                                           ModelNarrow<uint16_t>(turns.Count()),
                                           ModelNarrow<uint16_t>(scales.Count())});
            WriteKeys(bones, moves);
            WriteKeys(bones, turns);
            WriteKeys(bones, scales);
        }
        const bool facesViewer = std::ranges::any_of(m_model.bones, &ModelBoneDesc::flags);
        m_out.Write(ModelCount(m_model.bones));
        m_out.Write((ModelCount(stack) - 1) | (facesViewer ? MDLEXP_CHUNKFLAG_ANIMATED : 0));
        m_out.WriteBytes(bones.Bytes());
    }

    void WriteSequences() {
        TArray<ModelCompactSequence> records;
        TArray<int32_t> times;
        TArray<uint8_t> keys;
        for (size_t i = 0; i < m_plan.sequences.Count(); ++i) {
            const ModelSequenceDesc& sequence = m_plan.sequences[i];
            const auto first = ModelNarrow<uint8_t>(times.Count());
            for (const auto& [key, seconds] : sequence.actionPoints) {
                times.Add(ModelPlan::ToTicks(seconds));
                keys.Add(ModelNarrow<uint8_t>(key));
            }
            // The client blends the seam only for a loop that starts at 0.
            const int32_t loopStart =
                std::max(ModelPlan::ToTicks(sequence.loopStart), sequence.blendsSeam ? 0 : 1);
            records.Add({sequence.id, m_plan.starts[i],
                         m_plan.starts[i] + ModelPlan::ToTicks(sequence.seconds), first,
                         ModelNarrow<uint8_t>(times.Count()), loopStart, sequence.value});
        }
        Section(MODEL_SECTION_ACTION_POINTS, times, [&](int32_t time) { m_out.Write(time); });
        ModelWriteArrays(m_out, keys, records);
    }

    // The sequence's number among those with the same id.
    uint8_t Occurrence(const ModelSequenceDesc& sequence) const {
        return ModelNarrow<uint8_t>(
            &sequence - &*std::ranges::find(m_plan.sequences, sequence.id, &ModelSequenceDesc::id));
    }

    void WriteDeformers() {
        TArray<const ModelSequenceDesc*> layers;
        for (const ModelSequenceDesc& sequence : m_plan.sequences)
            if (sequence.isLayer) layers.Add(&sequence);
        Section(MODEL_SECTION_DEFORMERS, layers, [&](const ModelSequenceDesc* layer) {
            m_out.Write(ModelDeformerHead{layer->id, Occurrence(*layer), 0, ModelCount(layer->motions)});
            for (const ModelMotion& motion : layer->motions) m_out.Write(motion.bone + 1);
        });
    }

    void WriteSounds(CRiffWriter& file) {
        TArray<FileId> files;
        TArray<TModelCompactSound<uint8_t>> sounds;
        const auto add = [&](const ModelSoundDesc& sound, uint32_t sequenceId, uint8_t occurrence) {
            const auto whole = [](float value) { return ModelNarrow<int16_t>(MathRoundToInt(value)); };
            sounds.Add({EventTicks(sound.seconds),
                        sequenceId,
                        occurrence,
                        ModelNarrow<uint8_t>(ModelIntern(files, sound.file)),
                        sound.range,
                        {whole(sound.offset.x), whole(sound.offset.y), whole(sound.offset.z)}});
        };
        for (const ModelSequenceDesc& sequence : m_plan.sequences)
            for (const ModelSoundDesc& sound : sequence.sounds) add(sound, sequence.id, Occurrence(sequence));
        for (const ModelSoundDesc& sound : m_model.sounds) add(sound, MODEL_SOUND_NO_SEQUENCE_ID, 0);
        TArray<ModelSoundKey> keys;
        for (const auto& [key, sound] : m_model.soundKeys) keys.Add({ModelIntern(files, sound), 0, key});
        std::ranges::stable_sort(keys, {}, &ModelSoundKey::key);
        if (files.IsEmpty()) return;

        m_sections |= MODEL_SECTION_SOUNDS;
        m_out.Write(std::array{ModelCount(sounds), ModelCount(keys)});
        ModelWriteArrays(m_out, sounds, keys);
        ModelWriteFileList(file, MODEL_CHUNK_COMPACT_SOUNDS, files);
    }

    template <class T>
    TModelTrack<T> Track(const TModelKeys<T>& keys, bool isBySequence) const {
        return isBySequence ? m_plan.InEachSequence(keys) : ModelPlan::ToTrack(keys);
    }

    void WriteLookTracks() {
        TArray<TModelNamedTrack<uint32_t>> colors;
        TArray<TModelNamedTrack<Coord4f>> constants;
        for (const ModelLook& look : m_plan.looks) {
            if (!look.colors.IsEmpty())
                colors.Add({m_plan.ColorTrackId(look),
                            Track(look.colors, look.bits & MDLEXP_MTL_COLOR_BY_SEQUENCE)});
            for (size_t i = 0; i < look.constants.Count(); ++i)
                constants.Add(
                    {m_plan.ConstantTrackId(look, i), ModelPlan::ToTrack(look.constants[i].values)});
        }
        TrackSection(MODEL_SECTION_COLOR_TRACKS, colors);
        if (!m_model.texAnimations.IsEmpty()) WriteTexAnimations();
        TrackSection(MODEL_SECTION_VECTOR_TRACKS, constants);
    }

    void WriteTexAnimations() {
        constexpr Coord3f MIDDLE = {0.5f, 0.5f, 0};  // textures are scaled around it
        m_sections |= MODEL_SECTION_TEX_ANIMATIONS;
        m_out.Write(std::array{ModelCount(m_model.texAnimations), 0u});
        for (const ModelTexAnimationDesc& animation : m_model.texAnimations) {
            const auto offsets = Track(animation.offsets, animation.isBySequence),
                       scales = Track(animation.scales, animation.isBySequence);
            m_out.Write(ModelTexAnimationHead{
                MIDDLE, animation.isBySequence ? 0 : MODEL_TEX_ANIMATION_GLOBAL_CLOCK + 0u, animation.id});
            m_out.Write(ModelTexAnimationKeyCounts{ModelNarrow<uint16_t>(offsets.Count()),
                                                   ModelNarrow<uint16_t>(scales.Count())});
            WriteKeys(m_out, offsets);
            WriteKeys(m_out, scales);
        }
    }

    void WriteSpawns(CRiffWriter& file) {
        TArray<FileId> files;
        TModelTrack<uint8_t> spawns;
        const auto add = [&](int32_t time, FileId model) {
            spawns.Add(time, ModelNarrow<uint8_t>(ModelIntern(files, model)));
        };
        for (size_t i = 0; i < m_plan.sequences.Count(); ++i)
            for (const auto& [seconds, model] : m_plan.sequences[i].spawns)
                add(m_plan.starts[i] + EventTicks(seconds), model);
        if (m_model.companion) add(MODEL_EVENT_AT_BUILD, m_model.companion);
        Section(MODEL_SECTION_EVENTS, spawns.times, [&](int32_t time) { m_out.Write(time); });
        ModelWriteArrays(m_out, std::vector<uint8_t>(spawns.Count(), MODEL_EVENT_SPAWN), spawns.values);
        ModelWriteFileList(file, MODEL_CHUNK_COMPACT_SPAWNED_MODELS, files);
    }

    void WriteVisibilityTracks() {
        // Everything is visible before the first sequence. Each further time toggles the visibility.
        std::vector<TArray<int32_t>> tracks(m_plan.visibilityCount, {-3, -2, -1});
        for (size_t i = 0; i < m_plan.sequences.Count(); ++i)
            for (const auto& [visibility, from, to] : m_plan.sequences[i].hidden) {
                const int32_t end =
                    std::min(ModelPlan::ToTicks(to), ModelPlan::ToTicks(m_plan.sequences[i].seconds) + 1);
                tracks[visibility - 1].Append(
                    {{m_plan.starts[i] + ModelPlan::ToTicks(from), m_plan.starts[i] + end}});
            }
        constexpr uint32_t ALWAYS_SET_BIT = MODEL_MAX_VISIBILITY_TRACKS - 1, SHOWN_AT_FIRST = 1;
        Section(MODEL_SECTION_VISIBILITY_TRACKS, tracks, [&](const TArray<int32_t>& times) {
            m_out.Write(ModelVisibilityTrackHead{ALWAYS_SET_BIT, ModelCount(times), SHOWN_AT_FIRST});
            ModelWriteArrays(m_out, times);
        });
    }

    void WriteSizeTracks() {
        TArray<TModelNamedTrack<float>> tracks;
        for (const ModelCloudDesc& cloud : m_model.clouds) {
            if (cloud.sizes.IsEmpty()) continue;
            tracks.Add({m_plan.SizeTrackId(cloud), ModelPlan::ToTrack(cloud.sizes)});
            for (float& size : tracks.Top().keys.values) size *= cloud.desc.scale;
        }
        TrackSection(MODEL_SECTION_CLOUD_SCALE_TRACKS, tracks);
    }

    const ModelPlan& m_plan;
    const ModelDesc& m_model;
    uint32_t m_sections = 0;
    ByteWriter m_out;
};

}  // namespace

void ModelWriteSkeleton(const ModelPlan& plan, CRiffWriter& file) { CSkeletonWriter(plan).Write(file); }

void ModelDesc::SetObstacle(float radius, float height) {
    cylinders = {CylinderRound(*this), {radius, height, 0}};
}
