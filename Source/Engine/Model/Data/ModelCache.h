// Reads model files, once for all who use them. What nobody holds any more stays for a second at least, so
// that a model can be made again without reading its file. On the interactive thread.
//
//     const auto [geometry, skeleton] = ModelFileLoad(name);
//
// There is always a result: one that is empty where the file is missing or damaged, with the reason in the
// log. Names that differ only in case are the same.
#pragma once

#include "Engine/Model/Data/ModelData.h"

struct ModelFileData {
    std::shared_ptr<CModelGeometry> geometry;
    std::shared_ptr<ModelSkeleton> skeleton;
};
// What somebody has read already, so that it needn't be read again.
struct ModelFileContent {
    std::optional<ModelGeometryData> geometry;
    std::optional<ModelSkeletonData> skeleton;
};
// Loading waits for the file.
ModelFileData ModelFileLoad(const FilePath& name, ModelFileContent content = {});
std::shared_ptr<CModelGeometry> ModelFileLoadGeometry(const FilePath& name);
std::shared_ptr<ModelSkeleton> ModelFileLoadSkeleton(const FilePath& name);
void ModelFileLoadCameras(ModelSkeleton& skeleton);

bool ModelFileIsCached(const FilePath& name);  // its geometry
bool ModelFileHasCachedSkeleton(const FilePath& name);

// Destroys what nobody has held for a second, what nobody holds now, or that for one geometry.
void ModelPurgeUnusedData();
void ModelPurgeAllUnusedData();
void ModelPurgeGeometry(const FilePath& name);
