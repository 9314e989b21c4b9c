// What all models of one file share: its skeleton, and its geometry with the graphics objects made from it.
// ModelCache.h hands them out. On the interactive thread.
#pragma once

#include <map>
#include <memory>

#include "Engine/Model/Anim/ModelRig.h"
#include "Engine/Model/Material/ModelMaterials.h"

struct ModelSkeleton {
    FilePath name;
    ModelSkeletonData data;  // not valid when the file was missing or damaged
    ModelRig rig;
    TArray<std::shared_ptr<ModelSkeleton>> lineage;  // its animation files
    TArray<const ModelSkeletonData*> files;          // its own data, and then theirs
    TArray<ModelCamera> cameras;                     // read when the first is asked for

    // The skeleton that has the sequence's keys, deformers and events.
    const ModelSkeleton& GetHome(const ModelSequence& sequence) const {
        return sequence.fileIndex ? *lineage[sequence.fileIndex - 1] : *this;
    }
};

class CModelGeometry {
public:
    // The name is empty for a geometry that was combined from parts, and has a rig of its own.
    CModelGeometry(FilePath name, ModelGeometryData data, std::optional<ModelRig> rig = {})
        : name(std::move(name)), data(std::move(data)), m_rig(std::move(rig)) {}

    // Makes the graphics objects, and keeps the skeleton, at the first call. False, with the reason in the
    // log, when the two can't make a model.
    bool Prepare(const std::shared_ptr<ModelSkeleton>& skeleton);
    // Only for a prepared geometry.
    const ModelRig& GetRig() const { return m_rig ? *m_rig : m_skeleton->rig; }
    CModelMaterials& GetMaterials() { return *m_materials; }
    const CModelMaterials& GetMaterials() const { return *m_materials; }

    // Geosets are made when first asked for. One that can't be drawn is null.
    std::span<const HGrGeoset> GetGeosets(uint32_t detailLevel);
    const HGrGeoset& GetCollisionGeoset(uint32_t mesh);

    const FilePath name;
    const ModelGeometryData data;  // with nothing to draw when the file was missing or damaged
    std::map<uint32_t, TArray<GrSubmodelDesc>> displayShapes;  // by display mode

private:
    const std::optional<ModelRig> m_rig;
    std::shared_ptr<ModelSkeleton> m_skeleton;
    std::optional<CModelMaterials> m_materials;
    std::array<TArray<HGrGeoset>, MODEL_DETAIL_LEVELS> m_geosets;
    TArray<HGrGeoset> m_collisionGeosets;
};
