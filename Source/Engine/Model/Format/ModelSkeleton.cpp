#include "Engine/Model/Format/ModelSkeleton.h"

#include "Engine/Model/Format/ModelSections.h"

namespace {

using Header = ModelSkeletonHeader;

void RequireRotations(CModelCursor& in, std::span<const Coord4f> rotations) {
    for (const auto& [x, y, z, w] : rotations)
        in.Require(std::abs(x * x + y * y + z * z + w * w - 1) <= 0.1f);
}

void ReadCylinders(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    const auto records = in.ReadArray<ModelCylinderRecord>(header.cylinderCount);
    if (records.IsEmpty()) return;
    size_t next = 0;
    for (uint32_t i = 0; i < skeleton.cylinders.size(); ++i) {
        const bool isGiven = next < records.Count() && records[next].index == i;
        skeleton.cylinders[i] = records[isGiven ? next++ : 0].cylinder;
    }
    in.RequireFinite(skeleton.cylinders);
}

void ReadPoints(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    skeleton.points = in.ReadArray<ModelAttachmentPoint>(header.pointCount);
    for (const ModelAttachmentPoint& point : skeleton.points) in.RequireFinite(point.position);
}

void FindParentsByNumber(CModelCursor& in, ModelSkeletonData& skeleton) {
    for (uint32_t i = 0; i < skeleton.bones.Count(); ++i) {
        const uint32_t number = skeleton.bones[i].flags & MDLEXP_GEOANIMFLAG_POPCOUNTMASK;
        in.Require(number <= i);
        skeleton.bones[i].parent = number ? number - 1 : MODEL_NO_BONE;
    }
}

// The bones' own counts say which points are theirs, whatever the points' records do.
void FindParentsByPopCount(CModelCursor& in, ModelSkeletonData& skeleton) {
    TArray<uint32_t> stack;
    size_t point = 0;
    for (uint32_t i = 0; i < skeleton.bones.Count(); ++i) {
        ModelBone& bone = skeleton.bones[i];
        const uint32_t popCount = bone.flags & MDLEXP_GEOANIMFLAG_POPCOUNTMASK;
        if (!in.Require(popCount <= stack.Count())) return;
        stack.SetCount(stack.Count() - popCount);
        bone.parent = stack.IsEmpty() ? MODEL_NO_BONE : stack.Top();
        stack.Add(i);
        const size_t end = std::min(point + bone.PointCount(), skeleton.points.Count());
        for (; point < end; ++point) skeleton.points[point].bone = i;
    }
}

void ReadBones(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    in.Require(header.boneCount && header.boneCount <= MODEL_MAX_BONES);
    for (const ModelBoneHead& head : in.ReadArray<ModelBoneHead>(header.boneCount)) {
        const auto counts = in.Read<ModelBoneKeyCounts>();
        skeleton.bones.Add({head.pivot, head.flags, MODEL_NO_BONE, in.ReadTrack<Coord3f>(counts.translations),
                            in.ReadTrack<Coord4f>(counts.rotations), in.ReadTrack<Coord3f>(counts.scales)});
        in.RequireFinite(head.pivot);
        RequireRotations(in, skeleton.bones.Top().rotation.values);
    }
    if (header.sections & MODEL_SECTION_COMPOSITED)
        FindParentsByNumber(in, skeleton);
    else
        FindParentsByPopCount(in, skeleton);
}

void CheckPoints(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    for (const ModelAttachmentPoint& point : skeleton.points)
        in.Require(point.bone < header.boneCount && point.visibilityTrack <= header.visibilityTrackCount);
}

void ReadVisibilityTracks(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    in.Require(header.visibilityTrackCount <= MODEL_MAX_VISIBILITY_TRACKS);
    skeleton.visibilityTracks = in.ReadEach(header.visibilityTrackCount, [&](CModelCursor&) {
        const auto head = in.Read<ModelVisibilityTrackHead>();
        in.Require(head.controlBit < MODEL_MAX_VISIBILITY_TRACKS);
        return ModelVisibilityTrack{head.controlBit, head.initialState, in.ReadKeyTimes(head.keyCount)};
    });
}

// The action points wait in a sequence of their own until the real ones have taken their shares.
void ReadActionPoints(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    const auto times = in.ReadArray<int32_t>(header.actionPointCount);
    const auto keys = in.ReadArray<uint8_t>(header.actionPointCount);
    TArray<ModelActionPoint>& all = skeleton.sequences.Emplace().actionPoints;
    for (size_t i = 0; i < keys.Count(); ++i) all.Add({keys[i], ModelSeconds(times[i])});
}

void ReadSequences(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    const TArray<ModelActionPoint> all = skeleton.sequences.Pop().actionPoints;
    in.Require(header.sequenceCount && header.sequenceCount <= UINT16_MAX);
    size_t following = 0;
    for (const auto& [fileIndex, record] : in.ReadArray<ModelSequenceRecord>(header.sequenceCount)) {
        // A record holds only the low byte of where its share begins. Animation files together can have more
        // than that reaches, but there each share follows the one before.
        const bool follows =
            all.Count() > UINT8_MAX && record.firstActionPoint == static_cast<uint8_t>(following);
        const size_t first = follows ? following : record.firstActionPoint;
        const size_t count = static_cast<uint8_t>(record.endActionPoint - record.firstActionPoint);
        following = first + count;
        in.Require(record.id && fileIndex <= skeleton.animationFiles.Count());
        in.Require(skeleton.sequences.IsEmpty() || skeleton.sequences.Top().id <= record.id);
        in.RequireFinite(float{record.value});
        if (!in.Require(record.start >= 0 && record.start <= record.end && following <= all.Count())) return;
        skeleton.sequences.Add({record.id, fileIndex, record.start, record.end,
                                std::clamp(int32_t{record.loopStart}, 0, record.end - record.start),
                                record.value,
                                TArray<ModelActionPoint>(std::span(all).subspan(first, count))});
    }
}

void ReadDeformers(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    skeleton.deformers = in.ReadEach(header.deformerCount, [&](CModelCursor&) {
        const auto head = in.Read<ModelDeformerHead>();
        ModelDeformer deformer = {head.sequenceId, head.occurrence, in.ReadArray<uint32_t>(head.boneCount)};
        in.Require(ModelAreBelow(deformer.bones, header.boneCount + 1));
        return deformer;
    });
    std::ranges::stable_sort(skeleton.deformers, {},
                             [](const ModelDeformer& d) { return std::pair(d.sequenceId, d.occurrence); });
}

void ReadSounds(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    for (const uint32_t sequence : in.ReadArray<uint32_t>(header.soundEventCount)) {
        const auto record = in.Read<ModelSoundRecord>();
        const Coord3f offset = {float(record.offset[0]), float(record.offset[1]), float(record.offset[2])};
        skeleton.soundEvents.Add({sequence, record.time, record.pathIndex, record.range, offset});
        in.RequireFinite(float{record.range});
        in.Require(record.pathIndex < skeleton.soundPaths.Count() && record.range >= 0);
    }
    skeleton.soundKeys = in.ReadArray<ModelSoundKey>(header.soundKeyCount);
    for (const ModelSoundKey& key : skeleton.soundKeys)
        in.Require(key.pathIndex < skeleton.soundPaths.Count());
    std::ranges::stable_sort(skeleton.soundEvents, {},
                             [](const ModelSoundEvent& e) { return std::pair(e.sequence, e.time); });
    std::ranges::stable_sort(skeleton.soundKeys, {}, &ModelSoundKey::key);
}

void ReadTexAnimations(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    for (const ModelTexAnimationHead& head : in.ReadArray<ModelTexAnimationHead>(header.texAnimationCount)) {
        const auto counts = in.Read<ModelTexAnimationKeyCounts>();
        skeleton.texAnimations.Add({head.id, head.flags, head.base, in.ReadTrack<Coord3f>(counts.offsets),
                                    in.ReadTrack<Coord3f>(counts.scales)});
        in.RequireFinite(head.base);
    }
}

template <class T>
void ReadNamedTracks(CModelCursor& in, uint32_t count, TArray<TModelNamedTrack<T>>& tracks) {
    tracks = in.ReadEach(count, [&](CModelCursor&) {
        const auto head = in.Read<ModelTrackHead>();
        return TModelNamedTrack<T>{head.id, in.ReadRamp<T>(head.keyCount)};
    });
}
template <auto COUNT, auto TRACKS>
void ReadTracks(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    ReadNamedTracks(in, header.*COUNT, skeleton.*TRACKS);
}

void ReadEvents(CModelCursor& in, const Header& header, ModelSkeletonData& skeleton) {
    for (const int32_t time : in.ReadArray<int32_t>(header.eventCount)) {
        const auto [kind, nameIndex] = in.Read<ModelEventRecord>();
        in.Require(kind != MODEL_EVENT_SPAWN || nameIndex < skeleton.spawnedModels.Count());
        skeleton.events.Add({time, kind, nameIndex});
    }
    std::ranges::stable_sort(skeleton.events, {}, &ModelEvent::time);
}

using Data = ModelSkeletonData;
constexpr TModelSection<Header, Data> SECTIONS[] = {
    {ReadCylinders, MODEL_ERROR_CYLINDERS, "cylinders"},
    {ReadPoints, MODEL_ERROR_POINTS, "attachment points"},
    {ReadBones, MODEL_ERROR_BONES, "bones"},
    {CheckPoints, MODEL_ERROR_POINTS, "attachment points"},
    {ReadVisibilityTracks, MODEL_ERROR_VISIBILITY_TRACKS, "visibility tracks"},
    {ReadActionPoints, MODEL_ERROR_ACTION_POINTS, "action points"},
    {ReadSequences, MODEL_ERROR_SEQUENCES, "sequences"},
    {ReadDeformers, MODEL_ERROR_DEFORMERS, "deformers"},
    {ReadSounds, MODEL_ERROR_SOUNDS, "sounds"},
    {ReadTexAnimations, MODEL_ERROR_TEX_ANIMATIONS, "texture animations"},
    {ReadTracks<&Header::colorTrackCount, &Data::colorTracks>, MODEL_ERROR_COLOR_TRACKS, "colour tracks"},
    {ReadTracks<&Header::cloudScaleTrackCount, &Data::cloudScaleTracks>, MODEL_ERROR_PARTICLES,
     "scale tracks"},
    {ReadTracks<&Header::floatTrackCount, &Data::floatTracks>, MODEL_ERROR_FLOAT_TRACKS, "float tracks"},
    {ReadTracks<&Header::byteTrackCount, &Data::byteTracks>, MODEL_ERROR_BYTE_TRACKS, "byte tracks"},
    {ReadTracks<&Header::vectorTrackCount, &Data::vectorTracks>, MODEL_ERROR_VECTOR_TRACKS, "vector tracks"},
    {ReadEvents, MODEL_ERROR_EVENTS, "events"},
};

bool IsAnimated(const Header& header, const ModelSkeletonData& skeleton) {
    return header.sequenceCount != 1 || header.visibilityTrackCount || header.boneCount != 1 ||
           skeleton.bones[0].HasKeys() || header.boneChunkFlags & MDLEXP_CHUNKFLAG_ANIMATED ||
           header.colorTrackCount || header.texAnimationCount;
}

// From there on the model is small enough on the screen for its picture to stand in for it.
float ImpostorDistanceBySize(const ModelCylinder& cylinder) {
    constexpr float SCREENS_PER_PICTURE = 5.208333f, HEIGHT_OF_VIEW_PER_DISTANCE = 0.767327f;
    constexpr float NEAREST = 3000, FARTHEST = 16000;
    const float size = std::max(2 * cylinder.radius, cylinder.upper);
    return std::clamp(size * SCREENS_PER_PICTURE / HEIGHT_OF_VIEW_PER_DISTANCE, NEAREST, FARTHEST);
}

ModelCamera ReadCamera(CModelCursor& in) {
    const auto head = in.Read<ModelCameraHead>();
    ModelCamera camera = {head.key,
                          head.position,
                          head.orientation,
                          head.value,
                          in.ReadKeyValues<Coord3f>(in.ReadKeySeconds(head.positionCount)),
                          in.ReadKeyValues<Coord4f>(in.ReadKeySeconds(head.orientationCount)),
                          in.ReadKeyValues<float>(in.ReadKeySeconds(head.valueCount))};
    in.RequireFinite(head.position, head.orientation, head.value);
    RequireRotations(in, camera.orientationKeys.values);
    return camera;
}

}  // namespace

Result<ModelSkeletonData> ModelReadSkeleton(const CRiffReader& file) {
    ModelSkeletonData skeleton;
    skeleton.soundPaths = ModelReadNames(file.Find(MODEL_CHUNK_SOUNDS));
    skeleton.animationFiles = ModelReadNames(file.Find(MODEL_CHUNK_ANIMATION_FILES));
    skeleton.spawnedModels = ModelReadNames(file.Find(MODEL_CHUNK_SPAWNED_MODELS));
    CModelCursor in(file.Find(MODEL_CHUNK_SKELETON));
    if (in.IsAtEnd()) return skeleton;

    const Header header = TRY(ModelReadSections(in, SECTIONS, skeleton));
    in.RequireFinite(header.impostorDistance, header.scale);
    if (!in.IsSound()) return FailCode(MODEL_ERROR_HEADER, "bad header");
    skeleton.hasRest = !in.IsAtEnd();
    skeleton.classFlags = header.classFlags;
    skeleton.signature = header.signature;
    skeleton.linkKey = header.linkKey;
    skeleton.scale = header.scale;
    skeleton.impostorDistance =
        header.impostorDistance > 0 ? header.impostorDistance : ImpostorDistanceBySize(skeleton.cylinders[0]);
    if (header.sections & MODEL_SECTION_COMPOSITED) skeleton.flags |= MODEL_SKELETON_FLAG_COMPOSITED;
    if (header.sections & MODEL_SECTION_IMPOSTORS) skeleton.flags |= MODEL_SKELETON_FLAG_IMPOSTORS;
    if (IsAnimated(header, skeleton)) skeleton.flags |= MODEL_SKELETON_FLAG_ANIMATED;
    return skeleton;
}

Result<TArray<ModelCamera>> ModelReadCameras(const CRiffReader& file) {
    CModelCursor in(file.Find(MODEL_CHUNK_CAMERAS));
    if (in.IsAtEnd()) return TArray<ModelCamera>();
    if (in.Read<uint32_t>() != MODEL_CHUNK_VERSION) return FailCode(MODEL_ERROR_VERSION, "unknown version");
    TArray<ModelCamera> cameras = in.ReadEach(in.Read<uint32_t>(), ReadCamera);
    if (!in.IsSound()) return FailCode(MODEL_ERROR_CAMERAS, "bad cameras");
    if (!in.IsAtEnd()) return FailCode(MODEL_ERROR_TRAILING_BYTES, "bad end of the cameras");
    return cameras;
}
