#include "Base/Rtl/Hash.h"
#include "Sandbox/Content/Model/ModelPlan.h"

namespace {

constexpr int32_t TICKS_BETWEEN_SEQUENCES = 1000;

TArray<ModelLook> ListLooks(const ModelDesc& model) {
    TArray<ModelLook> looks;
    const auto add = [&](const auto& items) {
        for (const auto& item : items) ModelIntern(looks, item.look);
    };
    add(model.meshes), add(model.cloths), add(model.clouds), add(model.lightning), add(model.streaks);
    std::ranges::stable_sort(looks, {}, [](const ModelLook& look) { return look.materialFile != 0; });
    return looks;
}

TArray<ModelPointDesc> ListPoints(const ModelDesc& model) {
    TArray<ModelPointDesc> points = model.points;
    for (const ModelCloudDesc& cloud : model.clouds)
        for (const ModelEmitterDesc& emitter : cloud.emitters) points.Add({0, emitter.spot});
    for (const ModelLightningDesc& lightning : model.lightning)
        for (const auto* ends : {&lightning.sources, &lightning.targets})
            for (const ModelBoltEnd& end : *ends) points.Add({0, end.spot});
    for (const ModelStreakDesc& streak : model.streaks) points.Append({{{0, streak.from}, {0, streak.to}}});
    std::ranges::stable_sort(points, {}, [](const ModelPointDesc& point) { return point.spot.bone; });
    return points;
}

// Composited models get their slots when they are combined, so here each bone has its own.
TArray<uint32_t> ListSlots(const ModelDesc& model) {
    std::vector<bool> isUsed(model.bones.Count(), model.kind != MODEL_KIND_WHOLE);
    const auto useBonesOf = [&](const Mesh& mesh) {
        for (const MeshVertex& vertex : mesh.vertices)
            for (const uint8_t bone : vertex.bones.Get()) isUsed.at(bone) = true;
    };
    for (const ModelMeshDesc& mesh : model.meshes) useBonesOf(mesh.mesh);
    for (const ModelClothDesc& cloth : model.cloths) {
        useBonesOf(cloth.mesh);
        for (const GrClothCollider& collider : cloth.colliders) isUsed.at(collider.transformIndex) = true;
    }
    for (const ModelCloudDesc& cloud : model.clouds)
        if (cloud.frame != MODEL_NO_BONE) isUsed.at(cloud.frame) = true;

    TArray<uint32_t> slots;
    uint32_t next = 0;
    for (const bool used : isUsed) slots.Add(used ? next++ : MODEL_NO_BONE);
    return slots;
}

uint32_t CountVisibilities(const ModelDesc& model) {
    uint32_t count = 0;
    const auto add = [&](const auto& items) {
        for (const auto& item : items) count = std::max(count, item.visibility);
    };
    add(model.points), add(model.meshes), add(model.cloths), add(model.clouds), add(model.streaks),
        add(model.lights);
    for (const ModelSequenceDesc& sequence : model.sequences) add(sequence.hidden);
    ASSERT(count < MODEL_MAX_VISIBILITY_TRACKS);
    return count;
}

ByteWriter BeginChunk(uint32_t version, uint32_t count) {
    ByteWriter out;
    out.Write(version);
    out.Write(count);
    return out;
}

// A camera's file contains what the view transform needs: the negated eye position, and the rotation between
// the world and a view that looks along z with y up.
Coord4f OrientationOf(const ModelShot& shot) {
    const Coord3f ahead = shot.target - shot.eye;
    const float dip = std::atan2(ahead.z, std::hypot(ahead.x, ahead.y));
    const auto [axis, cosine] =
        TurnAbout(AXIS_UP, std::atan2(ahead.x, ahead.y)) * TurnAbout(AXIS_X, dip - MATH_PI / 2);
    return {axis.x, axis.y, axis.z, cosine};
}

ByteArray WriteCameras(const ModelPlan& plan) {
    ByteWriter out = BeginChunk(MODEL_CHUNK_VERSION, ModelCount(plan.model.cameras));
    for (const ModelCameraDesc& camera : plan.model.cameras) {
        const TModelTrack<ModelShot> shots = plan.InEachSequence(camera.shots);
        TModelTrack<Coord3f> positions = {shots.times, {}};
        TModelTrack<Coord4f> orientations = {shots.times, {}};
        TModelTrack<float> values = {shots.times, {}};
        for (const ModelShot& shot : shots.values) {
            positions.values.Add(-shot.eye);
            orientations.values.Add(OrientationOf(shot));
            values.values.Add(shot.fieldOfView);
        }
        out.Write(ModelCameraHead{camera.key, positions.values[0], orientations.values[0], values.values[0],
                                  ModelCount(positions.times), ModelCount(orientations.times),
                                  ModelCount(values.times)});
        ModelWriteInSeconds(out, positions);
        ModelWriteInSeconds(out, orientations);
        ModelWriteInSeconds(out, values);
    }
    return out.Take();
}

ByteArray WriteOutlines(std::span<const ModelOutlinePoint> points) {
    ByteWriter out = BeginChunk(MODEL_OUTLINES_VERSION, ModelCount(points));
    ModelWriteArrays(out, points);
    return out.Take();
}

ByteArray WriteSolids(std::span<const ModelSightSolid> solids) {
    ByteWriter out = BeginChunk(MODEL_CHUNK_VERSION, ModelCount(solids));
    for (const auto& [flags, planes] : solids) {
        out.Write(ModelSightSolidHead{ModelExport(MDLEXP_SIGHT_FLAGS, flags), ModelCount(planes)});
        ModelWriteArrays(out, planes);
    }
    return out.Take();
}

}  // namespace

ModelPlan::ModelPlan(const ModelDesc& desc)
    : model(desc),
      signature{},
      looks(ListLooks(desc)),
      sequences(desc.sequences),
      points(ListPoints(desc)),
      lights(desc.lights),
      slots(ListSlots(desc)),
      visibilityCount(CountVisibilities(desc)) {
    for (const ModelBoneDesc& bone : model.bones)
        signature.bones = HashBytes(std::as_bytes(std::span(&bone.parent, 1)), signature.bones);
    std::ranges::stable_sort(lights, {}, [](const ModelLightDesc& light) { return light.spot.bone; });

    // A sequence in the skeleton would hide one with the same id in an animation file.
    constexpr uint32_t UNUSED_ID = 0xFFFFFFFE;
    if (sequences.IsEmpty())
        sequences.Add({model.animationFiles.IsEmpty() ? MODEL_SEQUENCE_REST : UNUSED_ID});
    std::ranges::stable_sort(sequences, {}, &ModelSequenceDesc::id);
    int32_t start = 0;
    for (const ModelSequenceDesc& sequence : sequences)
        starts.Add(std::exchange(start, start + ToTicks(sequence.seconds) + TICKS_BETWEEN_SEQUENCES));
}

uint32_t ModelPlan::FindLook(const ModelLook& look) const {
    return static_cast<uint32_t>(std::ranges::find(looks, look) - looks.begin());
}

uint32_t ModelPlan::FindPoint(const ModelSpot& spot) const {
    const auto isThere = [&](const ModelPointDesc& p) {
        return !p.key && p.spot.bone == spot.bone && p.spot.position == spot.position;
    };
    return static_cast<uint32_t>(std::ranges::find_if(points, isThere) - points.begin());
}

void ModelWriteFileList(CRiffWriter& file, EModelChunk chunk, std::span<const FileId> fileIds) {
    if (fileIds.empty()) return;
    ByteWriter out = BeginChunk(MODEL_CHUNK_VERSION, ModelCount(fileIds));
    for (const FileId fileId : fileIds) out.WriteString(FilePath(fileId).GetCoded());
    file.Set(chunk, out.Take());
}

void ModelDesc::AddOutline(const Outline& corners) {
    for (const auto [x, y] : corners)
        outlines.Add({.layer = 0, .flags = 0, .portal = 0, .portalLayer = 0, .position = {x, y, 0}});
    outlines.Add(outlines[outlines.Count() - corners.Count()]);
    outlines.Top().flags = MODEL_FLAG_COLLISION_END;
}

void ModelDesc::AddSolid(const Outline& corners, float bottomHeight, float topHeight, uint32_t flags) {
    TArray<Plane> planes = {{AXIS_UP, -topHeight}, {-AXIS_UP, bottomHeight}};
    for (size_t i = 0; i < corners.Count(); ++i) {
        const Coord2f along = MathNormalize(corners[(i + 1) % corners.Count()] - corners[i]),
                      out = {along.y, -along.x};
        planes.Add({{out.x, out.y, 0}, -MathDot(out, corners[i])});
    }
    solids.Add({flags, std::move(planes)});
}

ByteArray ModelWrite(const ModelDesc& model) {
    const ModelPlan plan(model);
    CRiffWriter file(model.image.IsEmpty() ? RIFF_TYPE_MODEL : RIFF_TYPE_MODEL_WITH_IMAGES);
    ModelWriteGeometry(plan, file);
    if (model.kind != MODEL_KIND_PART) ModelWriteSkeleton(plan, file);
    ModelWriteFileList(file, MODEL_CHUNK_COMPACT_ANIMATION_FILES, model.animationFiles);
    if (!model.cameras.IsEmpty()) file.Set(MODEL_CHUNK_COMPACT_CAMERAS, WriteCameras(plan));
    if (!model.outlines.IsEmpty()) file.Set(MODEL_CHUNK_COMPACT_OUTLINES, WriteOutlines(model.outlines));
    if (!model.solids.IsEmpty()) file.Set(MODEL_CHUNK_COMPACT_SIGHT_SOLIDS, WriteSolids(model.solids));
    file.Set(MODEL_CHUNK_IMAGE, model.image);
    file.Set(MODEL_CHUNK_SECOND_IMAGE, model.imageMask);
    return file.Save();
}
