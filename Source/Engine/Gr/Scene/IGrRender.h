// How a render call comes together: each model files what its camera sees, then the call sorts that, has it
// lit and sends it off.
#pragma once

#include <array>

#include "Engine/Gr/Device/IGrDevice.h"
#include "Engine/Gr/Scene/GrRender.h"

struct GrQueuedDraw {
    DdiDraw* draw;         // in the queue's memory
    const GrBound* bound;  // in world space; the model's, like the zone
    const HGrLightZone* lightZone;
};
using GrSortGroups = std::array<TArray<GrQueuedDraw>, GR_SORTS>;

// Appends the models' visible submodels to their sort groups, in order. Everything in the draws is filled
// except what the render call sets (see DdiDraw), and copied where it may change before the queue is sent.
// Until the sub-frame ends (GR_STEP_SUB_FRAME_MODELS) the model may not change its geometry, materials,
// camera or zone.
void IGrModelQueue(CDdiQueue& queue, std::span<const HGrModel> models, uint32_t flags, GrSortGroups& groups);

// The rest of the call: sorts the groups, has their draws lit and adds the batches to the queue.
void IGrRenderGroups(CDdiQueue& queue, GrSortGroups& groups, uint32_t flags);

// Gives every light that reaches the bound a slot of the driver, and tells them in `lightMask`. `usedMask`
// holds the slots of the batch so far, which stay as they are, and grows. False when there are not enough:
// the lights that got a slot are in the mask all the same.
bool IGrLightGather(CDdiQueue& queue, const HGrLightZone& zone, const GrBound& bound, uint32_t& lightMask,
                    uint32_t& usedMask);
