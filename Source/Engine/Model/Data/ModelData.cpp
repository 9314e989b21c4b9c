#include "Engine/Model/Data/ModelData.h"

#include "Base/Rtl/Log.h"

bool CModelGeometry::Prepare(const std::shared_ptr<ModelSkeleton>& skeleton) {
    if (m_skeleton) return m_materials.has_value();
    if (!data.SubmodelCount() || !skeleton->data.IsValid()) return false;
    m_skeleton = skeleton;

    Result<void> checked = m_rig ? Result<void>() : ModelCheckMatch(data, skeleton->data);
    if (checked && std::ranges::count(GetGeosets(0), nullptr))
        checked = FailCode(MODEL_ERROR_MESHES, "a geoset");
    if (!checked) {
        LogPrintf(LOG_ERROR, "Model: load failed on '%s' (%u)", skeleton->name.GetDisplayName(),
                  checked.ErrorCode());
        return false;
    }
    m_materials.emplace(name, data, skeleton->data, GetRig().texAnimations);
    return true;
}

std::span<const HGrGeoset> CModelGeometry::GetGeosets(uint32_t detailLevel) {
    TArray<HGrGeoset>& geosets = m_geosets[detailLevel];
    for (size_t i = geosets.Count(); i < data.geosets.Count(); ++i) {
        const ModelGeoset& source = data.geosets[i];
        const TArray<uint16_t>& indices = source.indices[detailLevel];
        if (detailLevel && indices.Count() == source.indices[detailLevel - 1].Count())
            geosets.Add(GetGeosets(detailLevel - 1)[i]);
        else
            geosets.Add(GrGeosetCreate(
                {source.fvf, source.vertices, indices, source.groups.boneCounts, source.groups.bones}));
    }
    return geosets;
}

const HGrGeoset& CModelGeometry::GetCollisionGeoset(uint32_t mesh) {
    for (size_t i = m_collisionGeosets.Count(); i < data.collisionMeshes.Count(); ++i)
        m_collisionGeosets.Add(GrGeosetCreate(GR_FVF_POSITION, data.collisionMeshes[i].positions,
                                              data.collisionMeshes[i].indices));
    return m_collisionGeosets[mesh];
}
