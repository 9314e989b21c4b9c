// Materials as the other graphics modules see them.
#pragma once

#include "Engine/Gr/Ddi/DdiServices.h"
#include "Engine/Gr/Material/GrMaterial.h"

IDdiMaterials& IGrMaterialGetServices();

struct GrMaterialInfo {
    uint32_t shaderId;
    uint32_t shaderFlags;    // EDdiShaderFlags
    uint32_t materialId;     // of its textures
    uint32_t materialFlags;  // EGrMaterialFlags
    uint32_t sortOrder;      // never GR_SORT_DEFAULT
};
// Waits for the material's file. The answer doesn't change any more.
GrMaterialInfo IGrMaterialGetInfo(const HGrMaterial& material);
// False when its file is broken or doesn't fit its textures: then no driver may see it.
bool IGrMaterialIsUsable(const HGrMaterial& material);
// The device needs the textures that the material uses at this level of detail (GR_METRIC_DETAIL).
void IGrMaterialTouchTextures(const HGrMaterial& material, uint32_t deviceId, uint32_t detailLevel);

// Called by the device at each frame's end.
void IGrMaterialPollLoads();
