// What each model contributes to a render call.

#include <limits>

#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Scene/GrModelObject.h"
#include "Engine/Gr/Scene/IGrGeoset.h"
#include "Engine/Gr/Scene/IGrRender.h"
#include "Engine/Gr/Scene/IGrTransform.h"

namespace {

constexpr uint32_t OPAQUE_SORT_MAX = 3;

// For each device, the models that its queue points into.
TArray<TArray<HGrModel>>& GetQueued() {
    static auto& queued = *new TArray<TArray<HGrModel>>;
    return queued;
}

// Thousands of models don't fit into the processor's caches, and waiting for them would take longer than all
// the rest of a render call. So their memory is asked for some models ahead.
constexpr size_t FETCH_DISTANCE = 8;

void Fetch(const void* memory, size_t size) {
    constexpr size_t lineSize = 64;
    for (size_t i = 0; i < size; i += lineSize) __builtin_prefetch(static_cast<const std::byte*>(memory) + i);
}

void FetchAhead(std::span<const HGrModel> models) {
    if (models.size() > 2 * FETCH_DISTANCE)
        Fetch(HandleGetObject(models[2 * FETCH_DISTANCE]), sizeof(CGrModel));
    if (models.size() <= FETCH_DISTANCE) return;
    const CGrModel& model = *HandleGetObject(models[FETCH_DISTANCE]);
    Fetch(model.submodels.data(), sizeof(CGrModel::Submodel));
    model.combiner.Fetch();
}

void EndSubFrame(uint32_t deviceId) {
    if (deviceId >= GetQueued().Count()) return;
    TArray<HGrModel>& models = GetQueued()[deviceId];
    for (size_t i = 0; i < models.Count(); ++i) {
        if (i + FETCH_DISTANCE < models.Count())
            __builtin_prefetch(&HandleGetObject(models[i + FETCH_DISTANCE])->queuedCount);
        --HandleGetObject(models[i])->queuedCount;
    }
    models.Clear();
}

void Hold(uint32_t deviceId, const HGrModel& model) {
    auto& queued = GetQueued();
    if (deviceId >= queued.Count()) {
        queued.SetCount(deviceId + 1);
        IGrDeviceRegisterStep(GR_STEP_SUB_FRAME_MODELS, EndSubFrame);
    }
    ++HandleGetObject(model)->queuedCount;
    queued[deviceId].Add(model);
}

bool IsWanted(uint32_t sortOrder, uint32_t flags) {
    if ((sortOrder == GR_SORT_OVERLAY) != ((flags & GR_RENDER_OVERLAY) != 0)) return false;
    const bool isOpaque = sortOrder <= OPAQUE_SORT_MAX;
    return !(flags & (isOpaque ? GR_RENDER_NOT_OPAQUE : GR_RENDER_OPAQUE));
}

void QueueModel(CDdiQueue& queue, const HGrModel& handle, uint32_t flags, GrSortGroups& groups) {
    ASSERT(handle);
    const uint32_t deviceId = queue.GetDeviceId();
    CGrModel& model = *HandleGetObject(handle);
    Hold(deviceId, handle);
    model.combiner.Update();
    const GrFrustum& camera = GrCameraGetFrustum(model.camera);
    static TArray<float> depths;
    depths.SetCountRaw(model.submodels.Count());
    GrBoundTestFrustum(model.combiner.GetBounds(), camera, depths);
    const uint32_t detailLevel = IGrDeviceGetDetailLevel(deviceId);

    // Copied when the first submodel is seen; they may change before the queue is sent.
    std::span<const GrMatrix> transforms, texTransforms, texProjections;
    uint32_t triangles = 0, vertices = 0, queuedCount = 0;
    for (uint32_t i = 0; i < model.submodels.Count(); ++i) {
        CGrModel::Submodel& submodel = model.submodels[i];
        if (!submodel.isVisible || !GrMaterialIsLoaded(submodel.material) || !model.Prepare(submodel))
            continue;
        const GrMaterialInfo& info = submodel.info;
        if (!IsWanted(info.sortOrder, flags)) continue;
        if (depths[i] == std::numeric_limits<float>::infinity()) continue;
        CGrGeometry& geometry = *HandleGetObject(submodel.geometry);
        const uint32_t triangleCount = geometry.GetDrawnTriangleCount();
        if (!triangleCount) continue;

        if (transforms.empty()) {
            transforms = queue.Copy(model.combiner.GetAllMatrices());
            texTransforms = queue.Copy(model.texTransforms);
            texProjections = queue.Copy(model.texProjections);
        }
        const bool isGeoset = geometry.GetIdType() == DDI_ID_GEOSET;
        DdiDraw& draw = queue.Alloc<DdiDraw>(1)[0];
        draw = {.geoset = isGeoset ? &static_cast<const CGrGeoset&>(geometry).GetData() : nullptr,
                .dynamic = isGeoset ? nullptr : &static_cast<CGrDynamic&>(geometry),
                .camera = &camera,
                .transforms =
                    transforms.subspan(model.combiner.GetFirstGroup(i), model.combiner.GetGroupCount(i)),
                .texTransforms = texTransforms,
                .texProjections = texProjections,
                .constants = submodel.constants.IsEmpty() ? std::span<const DdiConstant>()
                                                          : queue.Copy(submodel.constants),
                .shaderId = info.shaderId,
                .shaderFlags = info.shaderFlags,
                .materialId = info.materialId,
                .materialFlags = info.materialFlags,
                .color = submodel.color,
                .cameraId = IGrCameraGetId(model.camera),
                .depth = std::max(depths[i], 0.0f),
                .modelTag = model.tag,
                .lightMask = 0,
                .drawGroup = 0,
                .materialDepth = 0,
                .isDepthSorted = false};
        if (model.hidesNothing && info.shaderFlags & DDI_SHADER_TRANSLUCENT) {
            draw.shaderFlags |= DDI_SHADER_NO_DEPTH_WRITE;
            draw.materialFlags |= GR_MATERIAL_NO_DEPTH_WRITE;
        }
        groups[info.sortOrder].Add({&draw, &model.combiner.GetBound(i), &model.lightZone});
        IGrMaterialTouchTextures(submodel.material, deviceId, detailLevel);
        triangles += triangleCount;
        vertices += geometry.GetDrawnVertexCount();
        ++queuedCount;
    }

    IGrDeviceGetLayerTriangles(deviceId)[model.layer] += static_cast<float>(triangles);
    GrPerfCounterAdd(GR_COUNTER_TRIANGLES, triangles);
    GrPerfCounterAdd(GR_COUNTER_VERTICES, vertices);
    GrPerfCounterAdd(GR_COUNTER_SUBMODELS, static_cast<uint32_t>(model.submodels.Count()));
    GrPerfCounterAdd(GR_COUNTER_SUBMODELS_QUEUED, queuedCount);
    GrPerfCounterAdd(GR_COUNTER_TRANSFORMS,
                     static_cast<uint32_t>(model.texTransforms.Count() + model.combiner.GetTransformCount()));
}

}  // namespace

void IGrModelQueue(CDdiQueue& queue, std::span<const HGrModel> models, uint32_t flags, GrSortGroups& groups) {
    for (size_t i = 0; i < models.size(); ++i) {
        FetchAhead(models.subspan(i));
        QueueModel(queue, models[i], flags, groups);
    }
}
