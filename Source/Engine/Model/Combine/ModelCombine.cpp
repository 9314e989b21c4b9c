#include "Engine/Model/Combine/ModelCombine.h"

#include "Base/Rtl/Log.h"
#include "Engine/Model/Combine/ComboMesh.h"

namespace {

constexpr size_t GROUPS_MAX = 256;

bool Fits(const ModelPart& part, const ModelSkeletonData& skeleton) {
    const ModelGeometryData& geometry = *part.geometry;
    if (geometry.signature != skeleton.signature) return false;

    const Result<void> checked = ModelCheckMatch(geometry, skeleton);
    if (!checked)
        LogPrintf(LOG_ERROR, "Model: '%s' cannot be combined: %s", part.name.GetDisplayName(),
                  checked.Error());
    return static_cast<bool>(checked);
}

class CCombiner {
public:
    CCombiner(const ModelSkeletonData& skeleton, std::span<const ComboSet> sets, ModelCombined& result)
        : m_skeleton(skeleton), m_sets(sets), m_geometry(result.geometry), m_rig(result.rig) {
        m_usedBones.SetCount(skeleton.bones.Count());
    }

    void Run(bool keepsPoints) {
        if (keepsPoints) m_rig.points = m_skeleton.points;
        for (uint32_t set = 0; set < m_sets.size(); ++set) {
            m_geometry.materials.Add(m_sets[set].material);
            for (const ModelCloth* cloth : m_sets[set].cloths) AddCloth(set, *cloth);
            for (const ComboSet::Cloud& cloud : m_sets[set].clouds) AddCloud(set, cloud);
        }
        ForEachEffectBone([&](uint32_t bone) { m_usedBones[bone] = true; });
        const CComboMeshes meshes(m_sets, m_usedBones);

        const TArray<uint32_t> slots = PruneBones();
        ForEachEffectBone([&](uint32_t& bone) { bone = slots[bone]; });
        for (uint32_t set = 0; set < m_sets.size(); ++set) {
            if (m_sets[set].geosets.IsEmpty()) continue;
            List(m_sets[set].visibilityTrack, MODEL_VISIBLE_GEOSET,
                 m_geometry.geosets.Add(meshes.Write(set, slots)));
        }
        m_geometry.transformCount = std::max(m_rig.slotCount, 1u);
        for (size_t i = 0; i < m_rig.points.Count(); ++i)
            List(m_rig.points[i].visibilityTrack, MODEL_VISIBLE_POINT, i);
        KeepTexAnimations();
    }

private:
    void List(uint32_t visibilityTrack, EModelVisibleKind kind, size_t index) {
        if (!visibilityTrack || visibilityTrack > MODEL_MAX_VISIBILITY_TRACKS) return;
        auto& lists = m_geometry.visibilityLists;
        if (lists.Count() < visibilityTrack) lists.SetCount(visibilityTrack);
        lists[visibilityTrack - 1].Add({kind, static_cast<uint32_t>(index)});
    }

    void AddCloth(uint32_t set, ModelCloth cloth) {
        cloth.material = set;
        List(m_sets[set].visibilityTrack, MODEL_VISIBLE_CLOTH, m_geometry.cloths.Add(std::move(cloth)));
    }

    // Each of the cloud's emitters gets an attachment point of its own.
    void AddCloud(uint32_t set, const ComboSet::Cloud& source) {
        const auto index = static_cast<uint32_t>(m_geometry.clouds.Add(source.part->clouds[source.index]));
        m_geometry.clouds[index].material = set;
        m_geometry.obstacles.Append(source.obstacles);
        List(m_sets[set].visibilityTrack, MODEL_VISIBLE_CLOUD, index);
        for (ModelEmitter emitter : source.part->emitters) {
            if (emitter.cloud != source.index) continue;
            emitter.cloud = index;
            emitter.point = static_cast<uint32_t>(m_rig.points.Add({0, emitter.position, emitter.bone, 0}));
            m_geometry.emitters.Add(emitter);
        }
    }

    template <class Function>
    void ForEachEffectBone(Function&& function) {
        for (ModelCloth& cloth : m_geometry.cloths) {
            for (uint32_t& bone : cloth.groups.bones) function(bone);
            for (GrClothCollider& collider : cloth.colliders) function(collider.transformIndex);
        }
        for (ModelCloud& cloud : m_geometry.clouds)
            if (cloud.bone != MODEL_NO_BONE) function(cloud.bone);
    }

    // Keeps the used bones, those of attachment points, and their ancestors. Returns each bone's slot.
    TArray<uint32_t> PruneBones() {
        const TArray<ModelBone>& bones = m_skeleton.bones;
        TArray<uint8_t> kept = m_usedBones;
        for (const ModelAttachmentPoint& point : m_rig.points) kept[point.bone] = true;
        for (size_t i = bones.Count(); i-- > 0;)
            if (kept[i] && bones[i].parent != MODEL_NO_BONE) kept[bones[i].parent] = true;

        TArray<uint32_t> numbers, slots;
        const auto renumber = [&](uint32_t bone) { return bone == MODEL_NO_BONE ? bone : numbers[bone]; };
        for (uint32_t i = 0; i < bones.Count(); ++i) {
            numbers.Add(kept[i] ? m_rig.AddBone(m_skeleton, i, renumber(bones[i].parent), m_usedBones[i])
                                : MODEL_NO_BONE);
            slots.Add(kept[i] ? m_rig.bones.Top().slot : MODEL_NO_SLOT);
        }
        for (ModelAttachmentPoint& point : m_rig.points) point.bone = renumber(point.bone);
        return slots;
    }

    void KeepTexAnimations() {
        for (uint32_t i = 0; i < m_skeleton.texAnimations.Count(); ++i) {
            const uint32_t id = m_skeleton.texAnimations[i].id;
            const auto names = [id](const ModelMaterial& material) {
                return std::ranges::count(material.layers, id, &ModelLayer::texAnimationId) ||
                       std::ranges::count(material.texTransforms, id, &ModelTexTransform::texAnimationId);
            };
            if (id && std::ranges::any_of(m_geometry.materials, names)) m_rig.texAnimations.Add(i);
        }
    }

    const ModelSkeletonData& m_skeleton;
    const std::span<const ComboSet> m_sets;
    ModelGeometryData& m_geometry;
    ModelRig& m_rig;
    TArray<uint8_t> m_usedBones;  // they need a matrix slot
};

}  // namespace

ModelCombined ModelCombine(const ModelSkeletonData& skeleton, const FilePath& skeletonName,
                           std::span<const ModelPart> parts, std::optional<ModelBlitSlots> givenTextures) {
    ASSERT(skeleton.flags & MODEL_SKELETON_FLAG_COMPOSITED);
    ModelCombined result;
    ModelGeometryData& geometry = result.geometry;
    geometry.signature = skeleton.signature;

    CComboGatherer gatherer(givenTextures);
    for (const ModelPart& part : parts) {
        const bool fits = Fits(part, skeleton);
        result.classFlags.Add(fits ? part.geometry->classFlags : 0);
        if (!fits) continue;
        geometry.classFlags |= part.geometry->classFlags;
        geometry.flags |= part.geometry->flags;
        gatherer.Add(part);
    }
    const TArray<ComboSet> sets = gatherer.Finish(geometry);
    CCombiner(skeleton, sets, result).Run(!givenTextures);

    const auto hasTooMany = [](const ModelGeoset& geoset) {
        return geoset.groups.boneCounts.Count() > GROUPS_MAX;
    };
    if (std::ranges::any_of(geometry.geosets, hasTooMany))
        LogPrintf(LOG_ERROR, "Too many groups for '%s'", skeletonName.GetDisplayName());
    return result;
}
