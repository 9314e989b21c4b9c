// The one call that draws: 3D views, the interface, impostors and full-screen passes all go through it.
#pragma once

#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Scene/GrModel.h"

enum EGrRenderFlags : uint32_t {
    GR_RENDER_ANY_ORDER = 0x1,   // for draws that need no order by distance
    GR_RENDER_OVERLAY = 0x2,     // only materials of GR_SORT_OVERLAY, which are left out otherwise
    GR_RENDER_OPAQUE = 0x4,      // only opaque ones
    GR_RENDER_NOT_OPAQUE = 0x8,  // all but those
};

// Draws what each model's camera sees of it, ordered by their materials' sort groups, into the current
// target.
void GrDeviceRenderModels(std::span<const HGrModel> models, uint32_t flags = 0, const HGrDevice& device = {});
