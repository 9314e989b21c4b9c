// Models as the other scene and effect modules see them. What is returned lives until the model's transforms
// or geometry change.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Gr/Scene/IGrGeometry.h"

uint32_t IGrModelGetSubmodelCount(const HGrModel& model);
// The matrices of the submodel's skinning groups.
std::span<const GrMatrix> IGrModelGetSubmodelTransforms(const HGrModel& model, uint32_t submodel);
HGrGeometry IGrModelGetSubmodelGeometry(const HGrModel& model, uint32_t submodel);
size_t IGrModelGetTransformCount(const HGrModel& model);
const GrMatrix& IGrModelGetWorldTransform(const HGrModel& model, uint32_t index);
// In world space, one for each skinning group of the whole model.
std::span<const GrSphere> IGrModelGetTransformedBounds(const HGrModel& model);
uint32_t IGrModelGetTag(const HGrModel& model);
