#include "Engine/Model/Format/ModelRead.h"

#include "Engine/Model/Format/ModelCursor.h"
#include "Engine/Model/Format/ModelGeometry.h"
#include "Engine/Model/Format/ModelSkeleton.h"

ModelNames ModelReadNames(std::span<const std::byte> chunk) {
    CModelCursor in(chunk);
    ModelNames names =
        in.ReadEach(in.Read<uint32_t>(), [&](CModelCursor&) { return in.ReadString<char16_t>(); });
    return in.IsSound() ? names : ModelNames();
}

ByteArray ModelWriteNames(const ModelNames& names) {
    ByteWriter out;
    if (!names.IsEmpty()) out.Write(static_cast<uint32_t>(names.Count()));
    for (const std::u16string& name : names) out.WriteString(name);
    return out.Take();
}

namespace {

size_t CountBones(const ModelSkeletonData& skeleton, uint32_t flag) {
    return std::ranges::count_if(skeleton.bones, [&](const ModelBone& bone) { return bone.flags & flag; });
}

// Others do with the identity, but generated coordinates have their projection from the animation.
bool NeedsTexAnimation(const ModelMaterial& material) {
    return std::ranges::any_of(material.layers, [](const ModelLayer& layer) {
        return layer.texArray < 0 && layer.texture.flags & GR_TEXFLAG_TRANSFORM;
    });
}

Result<void> CheckPart(const ModelGeometryData& part, const ModelSkeletonData& skeleton) {
    if (part.transformCount > skeleton.bones.Count()) return FailCode(MODEL_ERROR_BONES, "too few bones");
    if (!part.lights.IsEmpty()) return FailCode(MODEL_ERROR_LIGHTS, "lights in a part");
    if (!part.lightningSystems.IsEmpty()) return FailCode(MODEL_ERROR_LIGHTNING, "lightning in a part");
    if (!part.streakSystems.IsEmpty()) return FailCode(MODEL_ERROR_STREAKS, "streaks in a part");
    for (const ModelEmitter& emitter : part.emitters)
        if (emitter.bone >= skeleton.bones.Count())
            return FailCode(MODEL_ERROR_PARTICLES, "an emitter has no bone");
    constexpr uint32_t NEEDED = GR_FVF_POSITION | GR_FVF_GROUP | GR_FVF_NORMAL;
    for (const ModelGeoset& geoset : part.geosets)
        if ((geoset.fvf & (NEEDED | GR_FVF_DIFFUSE)) != NEEDED)
            return FailCode(MODEL_ERROR_MESHES, "vertices that can't be combined");
    return {};
}

bool AreAllPointsThere(const ModelGeometryData& geometry, size_t pointCount) {
    TArray<uint32_t> points;
    for (const auto& emitter : geometry.emitters) points.Add(emitter.point);
    for (const auto& emitter : geometry.streakEmitters) points.Append(emitter.points);
    for (const auto& source : geometry.lightningSources) points.Add(source.point);
    for (const auto& target : geometry.lightningTargets) points.Add(target.point);
    for (const auto& list : geometry.visibilityLists)
        for (const ModelVisibleObject& object : list)
            if (object.kind == MODEL_VISIBLE_POINT) points.Add(object.index);
    return ModelAreBelow(points, pointCount);
}

}  // namespace

Result<void> ModelCheckMatch(const ModelGeometryData& geometry, const ModelSkeletonData& skeleton) {
    if (skeleton.texAnimations.IsEmpty() && std::ranges::any_of(geometry.materials, NeedsTexAnimation))
        return FailCode(MODEL_ERROR_TEX_ANIMATIONS, "a material has no texture animation");
    if (skeleton.flags & MODEL_SKELETON_FLAG_COMPOSITED) return CheckPart(geometry, skeleton);

    // An effect in the model's own frame counts the first slot, which needs no bone.
    const size_t slotCount = skeleton.bones.Count() - CountBones(skeleton, MODEL_BONE_NO_SLOT);
    if (geometry.transformCount > std::max<size_t>(slotCount, 1))
        return FailCode(MODEL_ERROR_BONES, "too few bones");
    if (CountBones(skeleton, MODEL_BONE_LIGHT) > geometry.lights.Count())
        return FailCode(MODEL_ERROR_LIGHTS, "a bone has no light");
    if (ModelSum(skeleton.bones, &ModelBone::PointCount) != skeleton.points.Count() ||
        !AreAllPointsThere(geometry, skeleton.points.Count()))
        return FailCode(MODEL_ERROR_POINTS, "an attachment point is missing");
    return {};
}
