#include "Engine/Gr/Scene/GrRender.h"

#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Scene/GrDrawSort.h"
#include "Engine/Gr/Scene/IGrRender.h"

static bool IsLit(const DdiDraw& draw, bool isDebug) {
    if (draw.dynamic && !(draw.dynamic->GetFvf() & GR_FVF_NORMAL)) return false;
    return isDebug || (draw.shaderFlags & DDI_SHADER_LIT);
}

// Draws share the driver's light slots. Where they run out a new batch begins, with all slots free again.
static void SendBatches(CDdiQueue& queue, std::span<const GrQueuedDraw> queued, bool isDebug) {
    const std::span<const DdiDraw*> draws = queue.Alloc<const DdiDraw*>(queued.size());
    uint32_t usedSlots = 0;
    size_t first = 0;
    for (size_t i = 0; i < queued.size(); ++i) {
        DdiDraw& draw = *queued[i].draw;
        draws[i] = &draw;
        draw.lightMask = 0;
        if (!IsLit(draw, isDebug)) continue;
        const auto gather = [&] {
            return IGrLightGather(queue, *queued[i].lightZone, *queued[i].bound, draw.lightMask, usedSlots);
        };
        if (gather() || i == first) continue;
        queue.Add(DdiCmdDrawBatch{.ambientColor = 0, .draws = draws.subspan(first, i - first)});
        first = i;
        usedSlots = draw.lightMask = 0;
        // A draw that even a whole batch is too small for keeps the lights that it got.
        gather();
    }
    queue.Add(DdiCmdDrawBatch{.ambientColor = 0, .draws = draws.subspan(first)});
}

void IGrRenderGroups(CDdiQueue& queue, GrSortGroups& groups, uint32_t flags) {
    static CGrDrawSorter sorter;
    static TArray<GrQueuedDraw> queued;

    ASSERT(groups[GR_SORT_DEFAULT].IsEmpty());
    const bool isDebug = IGrDeviceIsDebug(queue.GetDeviceId());
    if (isDebug)
        for (const TArray<GrQueuedDraw>& draws : groups)
            for (const GrQueuedDraw& one : draws) IGrDeviceSubstituteDebug(queue.GetDeviceId(), *one.draw);
    sorter.Sort(groups, flags & GR_RENDER_ANY_ORDER);

    queued.Clear();
    uint32_t drawGroup = 0;
    for (uint32_t group = 1; group < GR_SORTS; ++group) {
        const EGrSortRule rule = GrSortGetRule(group);
        ++drawGroup;
        for (const GrQueuedDraw& one : groups[group]) {
            if (rule == GR_SORT_RULE_STATE) ++drawGroup;
            one.draw->drawGroup = drawGroup;
            one.draw->isDepthSorted = rule == GR_SORT_RULE_FARTHEST_FIRST;
            if (one.draw->materialFlags & GR_MATERIAL_HALF_COLOR)
                one.draw->color = one.draw->color >> 1 & 0x7F7F7F7F;
        }
        queued.Append(groups[group]);
    }
    if (!queued.IsEmpty()) SendBatches(queue, queued, isDebug);
}

void GrDeviceRenderModels(std::span<const HGrModel> models, uint32_t flags, const HGrDevice& device) {
    static GrSortGroups groups;

    if (!IGrDeviceBeginSubFrame(device)) return;
    CDdiQueue& queue = DdiQueueGet(IGrDeviceGetId(device));
    GrPerfCounterAdd(GR_COUNTER_RENDER_CALLS, 1);
    GrPerfCounterAdd(GR_COUNTER_MODELS, static_cast<uint32_t>(models.size()));

    for (TArray<GrQueuedDraw>& draws : groups) draws.Clear();
    IGrModelQueue(queue, models, flags, groups);
    IGrRenderGroups(queue, groups, flags);
}
