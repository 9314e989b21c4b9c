#include "Base/Rtl/Log.h"
#include "Engine/Model/Expand/DeltaCodec.h"
#include "Engine/Model/Expand/IMdlDecomp.h"

Coord4f IMdlDecompRotation(uint16_t x, uint16_t y, uint16_t z) {
    const auto half = [](uint16_t word) {
        const float angle = float(word) * 9.5875264e-5f - MATH_PI;
        return std::pair(std::cos(angle / 2), std::sin(angle / 2));
    };
    const auto [cx, sx] = half(x);
    const auto [cy, sy] = half(y);
    const auto [cz, sz] = half(z);
    // The product of the three turns, about z, y and x.
    return {sx * cy * cz - cx * sy * sz, cx * sy * cz + sx * cy * sz, cx * cy * sz - sx * sy * cz,
            cx * cy * cz + sx * sy * sz};
}

namespace {

using SkeletonHeader = ModelSkeletonHeader;
using Sound = TModelCompactSound<uint16_t>;
using Bytes = std::span<const std::byte>;

// The expanded form has them in another order.
struct Sections {
    Bytes points, deformers, colorTracks, floatTracks, byteTracks, vectorTracks, visibilityTracks,
        cloudScaleTracks;
    ByteArray bones, texAnimations, events;
    MdlSequences sequences;
    TArray<Sound> sounds;
    TArray<ModelSoundKey> soundKeys;
};

void ExpandVectorKeys(CModelCursor& in, size_t count, ByteWriter& out) {
    ModelWriteArrays(out, ExpandUnsignedDeltaDeltaVLEToDword(in, count));
    out.WriteBytes(in.ReadBytes(count * sizeof(Coord3f)));
}

void IMdlDecompRotationKeys(CModelCursor& in, size_t count, ByteWriter& out) {
    ModelWriteArrays(out, ExpandUnsignedDeltaDeltaVLEToDword(in, count));
    uint16_t angles[3] = {};
    Coord4f last = {0, 0, 0, 1};
    in.Repeat(count, [&](CModelCursor&) {
        for (uint16_t& angle : angles) angle = ExpandSignedDeltaVLEToWord(in, angle);
        const auto [x, y, z, w] = IMdlDecompRotation(angles[0], angles[1], angles[2]);
        // Two quaternions stand for a rotation: this takes the one nearer to the key before.
        const bool isFar = x * last.x + y * last.y + z * last.z + w * last.w < 0;
        last = isFar ? Coord4f{-x, -y, -z, -w} : Coord4f{x, y, z, w};
        out.Write(last);
    });
}

void ExpandBoneKeys(CModelCursor& in, const ModelBoneKeyCounts& counts, ByteWriter& out) {
    ExpandVectorKeys(in, counts.translations, out);
    IMdlDecompRotationKeys(in, counts.rotations, out);
    ExpandVectorKeys(in, counts.scales, out);
}

void ExpandTexAnimationKeys(CModelCursor& in, const ModelTexAnimationKeyCounts& counts, ByteWriter& out) {
    ExpandVectorKeys(in, counts.offsets, out);
    ExpandVectorKeys(in, counts.scales, out);
}

// Each head stands before its keys. Expanded, all heads come first.
template <class Head, class Counts>
ByteArray ExpandKeyed(CModelCursor& in, uint32_t& count, uint32_t& chunkFlags,
                      void (*expandKeys)(CModelCursor&, const Counts&, ByteWriter&)) {
    in.MoveCount(count);
    chunkFlags = in.Read<uint32_t>();
    ByteWriter heads, bodies;
    in.Repeat(count, [&](CModelCursor&) {
        heads.Write(in.Read<Head>());
        const auto counts = in.Read<Counts>();
        bodies.Write(counts);
        expandKeys(in, counts, bodies);
    });
    heads.WriteBytes(bodies.Bytes());
    return heads.Take();
}

// Records that stay as they are: a head, and as many items as it says.
template <class Head>
Bytes ReadLists(CModelCursor& in, uint64_t count, uint32_t Head::*itemCount, size_t itemSize) {
    return in.SkipEach(count, [&](CModelCursor&) { in.ReadBytes(in.Read<Head>().*itemCount * itemSize); });
}
template <class Value, class Field>
Bytes ReadTracks(CModelCursor& in, Field& count) {
    return ReadLists(in, in.MoveCount(count), &ModelTrackHead::keyCount, sizeof(int32_t) + sizeof(Value));
}

void ReadSounds(CModelCursor& in, Sections& sections) {
    const uint32_t word = in.Read<uint32_t>(), keyCount = in.Read<uint32_t>();
    const uint16_t count = static_cast<uint16_t>(word);
    if (word & MODEL_SOUNDS_WIDE) {
        sections.sounds = in.ReadArray<Sound>(count);
    } else {
        for (const auto& s : in.ReadArray<TModelCompactSound<uint8_t>>(count))
            sections.sounds.Add({s.time,
                                 s.sequenceId,
                                 s.occurrence,
                                 s.pathIndex,
                                 s.range,
                                 {s.offset[0], s.offset[1], s.offset[2]}});
    }
    sections.soundKeys = in.ReadArray<ModelSoundKey>(keyCount);
}

ByteArray ExpandEvents(CModelCursor& in, uint64_t count) {
    ByteWriter out;
    out.WriteBytes(in.ReadBytes(count * sizeof(int32_t)));
    const auto kinds = in.ReadArray<uint8_t>(count), names = in.ReadArray<uint8_t>(count);
    for (size_t i = 0; i < names.Count(); ++i) out.Write(ModelEventRecord{kinds[i], names[i]});
    return out.Take();
}

Sections ReadSections(CModelCursor& in, SkeletonHeader& header) {
    const auto has = [&](uint32_t section) { return header.sections & section; };
    Sections s;
    if (has(MODEL_SECTION_POINTS))
        s.points = in.ReadBytes(in.MoveCount(header.pointCount) * sizeof(ModelAttachmentPoint));
    if (has(MODEL_SECTION_BONES))
        s.bones = ExpandKeyed<ModelBoneHead>(in, header.boneCount, header.boneChunkFlags, ExpandBoneKeys);
    if (has(MODEL_SECTION_ACTION_POINTS)) {
        s.sequences.pointTimes = in.ReadArray<int32_t>(in.MoveCount(header.actionPointCount));
        s.sequences.pointKeys = in.ReadArray<uint8_t>(header.actionPointCount);
    }
    in.Require(header.sequenceCount);
    for (const auto& sequence : in.ReadArray<ModelCompactSequence>(header.sequenceCount)) {
        in.Require(sequence.id);
        s.sequences.records.Add({0, sequence});
    }
    if (has(MODEL_SECTION_DEFORMERS))
        s.deformers = ReadLists(in, in.MoveCount(header.deformerCount, 1), &ModelDeformerHead::boneCount,
                                sizeof(uint32_t));
    if (has(MODEL_SECTION_SOUNDS)) ReadSounds(in, s);
    if (has(MODEL_SECTION_COLOR_TRACKS)) s.colorTracks = ReadTracks<uint32_t>(in, header.colorTrackCount);
    if (has(MODEL_SECTION_TEX_ANIMATIONS))
        s.texAnimations = ExpandKeyed<ModelTexAnimationHead>(
            in, header.texAnimationCount, header.texAnimationChunkFlags, ExpandTexAnimationKeys);
    if (has(MODEL_SECTION_FLOAT_TRACKS)) s.floatTracks = ReadTracks<float>(in, header.floatTrackCount);
    if (has(MODEL_SECTION_BYTE_TRACKS)) s.byteTracks = ReadTracks<uint8_t>(in, header.byteTrackCount);
    if (has(MODEL_SECTION_VECTOR_TRACKS)) s.vectorTracks = ReadTracks<Coord4f>(in, header.vectorTrackCount);
    if (has(MODEL_SECTION_EVENTS)) s.events = ExpandEvents(in, in.MoveCount(header.eventCount));
    if (has(MODEL_SECTION_VISIBILITY_TRACKS))
        s.visibilityTracks = ReadLists(in, in.MoveCount(header.visibilityTrackCount),
                                       &ModelVisibilityTrackHead::keyCount, sizeof(int32_t));
    if (has(MODEL_SECTION_CLOUD_SCALE_TRACKS))
        s.cloudScaleTracks = ReadTracks<float>(in, header.cloudScaleTrackCount);
    in.Require(in.IsAtEnd());
    return s;
}

// A sound names its sequence by id, since the index is only known once the animation files have joined.
using ResolvedSound = std::pair<uint32_t, ModelSoundRecord>;
TArray<ResolvedSound> IMdlDecompResolveSounds(const FilePath& name,
                                              std::span<const ModelSequenceRecord> sequences,
                                              std::span<const Sound> sounds) {
    const auto idOf = [](const ModelSequenceRecord& record) { return record.sequence.id; };
    TArray<ResolvedSound> resolved;
    for (const Sound& sound : sounds) {
        const uint32_t id = sound.sequenceId, occurrence = sound.occurrence;
        const auto first = std::partition_point(sequences.begin(), sequences.end(),
                                                [&](const auto& s) { return idOf(s) < id; });
        const size_t index = first - sequences.begin() + occurrence;
        ModelSoundRecord record = {
            sound.time, sound.pathIndex, sound.range, {sound.offset[0], sound.offset[1], sound.offset[2]}};
        if (index < sequences.size() && idOf(sequences[index]) == id) {
            resolved.Add({static_cast<uint32_t>(index), record});
        } else if (id == MODEL_SOUND_NO_SEQUENCE_ID) {
            record.time = 0;
            resolved.Add({MODEL_SOUND_NO_SEQUENCE, record});
        } else {
            LogPrintf(LOG_ERROR, "Model (%s): Sound effect missing sequence %u:%u", name.GetDisplayName(), id,
                      occurrence);
        }
    }
    std::ranges::stable_sort(
        resolved, {}, [](const ResolvedSound& s) { return std::pair(s.first, int32_t{s.second.time}); });
    return resolved;
}

}  // namespace

MdlSkeleton IMdlDecompSkeleton(CModelCursor& in, const FilePath& name, std::span<const std::byte> compactFile,
                               const MdlOpenAnimationFile& open) {
    SkeletonHeader header{};
    static_cast<ModelCompactSkeletonHeader&>(header) = in.Read<ModelCompactSkeletonHeader>();
    MdlSkeleton skeleton = {
        {}, header.classFlags, in.ReadArray<ModelCylinderRecord>(header.cylinderCount), {}};
    Sections s = ReadSections(in, header);
    if (!in.IsSound()) return skeleton;

    skeleton.animationFiles = IMdlDecompAnimFiles(name, compactFile, header, open);
    if (!skeleton.animationFiles.names.IsEmpty())
        s.sequences = IMdlDecompCombineSequences(in, s.sequences, skeleton.animationFiles.skeletons);
    const TArray<ResolvedSound> sounds = IMdlDecompResolveSounds(name, s.sequences.records, s.sounds);
    header.sequenceCount = static_cast<uint32_t>(s.sequences.records.Count());
    header.actionPointCount = static_cast<uint16_t>(s.sequences.pointTimes.Count());
    header.soundEventCount = static_cast<uint32_t>(sounds.Count());
    header.soundKeyCount = static_cast<uint32_t>(s.soundKeys.Count());

    ByteWriter out;
    out.Write(header);
    ModelWriteArrays(out, skeleton.cylinders, s.points, s.bones, s.visibilityTracks);
    ModelWriteArrays(out, s.sequences.pointTimes, s.sequences.pointKeys, s.sequences.records, s.deformers);
    for (const ResolvedSound& sound : sounds) out.Write(sound.first);
    for (const ResolvedSound& sound : sounds) out.Write(sound.second);
    ModelWriteArrays(out, s.soundKeys, s.texAnimations, s.colorTracks, s.cloudScaleTracks, s.floatTracks,
                     s.byteTracks, s.vectorTracks, s.events);
    skeleton.chunk = out.Take();
    return skeleton;
}
