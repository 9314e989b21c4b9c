// Turns the layers of a material into passes of stages. A pass combines as many textures as the device can
// take at once, and ends early where the next layer must meet the frame buffer.
#pragma once

#include <optional>
#include <span>

#include "Base/Rtl/Array.h"
#include "Engine/Gr/Ddi/DdiStage.h"

struct GrStageLayer {
    EGrTexOp op;
    uint32_t flags;  // EGrTexFlags

    bool operator==(const GrStageLayer&) const = default;
};
constexpr size_t GR_STAGE_LAYERS_MAX = 32;

// Generated coordinates have three dimensions, and only they can be projected.
constexpr uint32_t GrTexFlagsComplete(uint32_t flags, int32_t texArray) {
    return texArray < 0 ? flags | DDI_TEXFLAG_PROCEDURAL_3D : flags & ~GR_TEXFLAG_PROJECTED;
}

struct GrCompiledPass {
    // The last record is the pass's own. Only the ops, the flags and the layer (as texLayer) are set. Empty
    // when there is no such pass.
    TArray<DdiStage> stages;
    bool isLast;
};
// `stageCounts` holds the records of each earlier pass, as they came back, and ends with the most that the
// device can take in this one, at least 2. Nothing when the layers make no sense together.
std::optional<GrCompiledPass> GrStageCompile(std::span<const GrStageLayer> layers,
                                             std::span<const uint32_t> stageCounts);

// The op that gives the same when its two inputs change places; GR_TEXOPS when there is none.
EGrTexOp GrTexOpReverse(EGrTexOp op);
