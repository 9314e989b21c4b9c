#include "Engine/Gr/Scene/GrModel.h"

#include <algorithm>
#include <cmath>
#include <limits>

#include "Base/Rtl/Log.h"
#include "Base/Rtl/Prop.h"
#include "Engine/Gr/Scene/GrModelObject.h"
#include "Engine/Gr/Scene/IGrGeoset.h"

namespace {

constexpr uint32_t RGB_MASK = 0x00FFFFFF;

CGrModel& Get(const HGrModel& model) {
    ASSERT(model);
    return *HandleGetObject(model);
}
CGrModel::Submodel& Get(const HGrModel& model, uint32_t submodel) {
    CGrModel& object = Get(model);
    ASSERT(submodel < object.submodels.Count());
    return object.submodels[submodel];
}
CGrModel& GetUpdated(const HGrModel& model) {
    CGrModel& object = Get(model);
    object.combiner.Update();
    return object;
}

void SetMaterial(CGrModel& model, CGrModel::Submodel& submodel, const HGrMaterial& material) {
    ASSERT(material);
    model.AssertFree();
    submodel.material = material;
    submodel.isReady = false;
}

void SetMatrix(TArray<GrMatrix>& matrices, uint32_t index, EGrTransform transform) {
    while (matrices.Count() <= index) matrices.Add(GR_MATRIX_IDENTITY);
    matrices[index] = GrTransformGet(transform);
}

}  // namespace

CGrModel::CGrModel(TArray<Submodel> newSubmodels) : submodels(std::move(newSubmodels)) { RebuildCombiner(); }

CGrModel::CGrModel(const CGrModel& source)
    : submodels(source.submodels),
      combiner(source.combiner),
      camera(source.camera),
      lightZone(source.lightZone),
      texTransforms(source.texTransforms),
      texProjections(source.texProjections) {}

CGrModel::~CGrModel() {
    if (cachedCount) LogPrintf(LOG_ERROR, "Model 0x%x closed while cached.", tag);
    ASSERT(!cachedCount);
}

void CGrModel::RebuildCombiner() {
    TArray<const CGrGeometry*> geometry;
    for (uint32_t i = 0; i < submodels.Count(); ++i) geometry.Add(&GetGeometry(i));
    combiner.Build(std::move(geometry));
}

bool CGrModel::Prepare(Submodel& submodel) {
    if (submodel.isReady) return true;
    if (!IGrMaterialIsUsable(submodel.material)) return false;
    submodel.isReady = true;
    submodel.info = IGrMaterialGetInfo(submodel.material);
    if (submodel.info.shaderFlags & DDI_SHADER_TEX_PROJECTION) {
        const uint32_t count = GrMaterialGetTexTransformCount(submodel.material);
        while (texProjections.Count() < count) texProjections.Add(GR_MATRIX_IDENTITY);
    }
    return true;
}

HGrModel GrModelCreate(std::span<const GrSubmodelDesc> descs) {
    ASSERT(PropIsInteractive());
    ASSERT(!descs.empty());
    TArray<CGrModel::Submodel> submodels;
    for (const GrSubmodelDesc& desc : descs) {
        ASSERT(desc.geometry && desc.material);
        submodels.Add({desc.geometry, desc.material, desc.color, desc.visible});
    }
    return HandleCreate<CGrModel>(std::move(submodels));
}

HGrModel GrModelDuplicate(const HGrModel& model) { return HandleCreate<CGrModel>(std::as_const(Get(model))); }

// Looks

void GrModelSetVisible(const HGrModel& model, bool visible) {
    for (auto& submodel : Get(model).submodels) submodel.isVisible = visible;
}
void GrModelSetSubmodelVisible(const HGrModel& model, uint32_t submodel, bool visible) {
    Get(model, submodel).isVisible = visible;
}
void GrModelSetColor(const HGrModel& model, uint32_t color) {
    for (auto& submodel : Get(model).submodels) submodel.color = color;
}
void GrModelSetSubmodelColor(const HGrModel& model, uint32_t submodel, uint32_t color) {
    Get(model, submodel).color = color;
}
void GrModelSetAlpha(const HGrModel& model, uint8_t alpha) {
    for (auto& submodel : Get(model).submodels)
        submodel.color = (submodel.color & RGB_MASK) | uint32_t{alpha} << 24;
}
void GrModelSetTag(const HGrModel& model, uint32_t tag) { Get(model).tag = tag; }
void GrModelSetLayer(const HGrModel& model, uint32_t layer) {
    ASSERT(layer < GR_LAYERS);
    Get(model).layer = layer;
}
void GrModelSetMaterial(const HGrModel& model, const HGrMaterial& material) {
    for (auto& submodel : Get(model).submodels) SetMaterial(Get(model), submodel, material);
}
void GrModelSetSubmodelMaterial(const HGrModel& model, uint32_t submodel, const HGrMaterial& material) {
    SetMaterial(Get(model), Get(model, submodel), material);
}
void GrModelSetSubmodelConstant(const HGrModel& model, uint32_t submodel, uint32_t constantId,
                                const Coord4f& value) {
    TArray<DdiConstant>& constants = Get(model, submodel).constants;
    const auto place = std::ranges::lower_bound(constants, constantId, {}, &DdiConstant::id);
    if (place != constants.end() && place->id == constantId)
        place->value = value;
    else
        constants.Insert(static_cast<size_t>(place - constants.begin()), {constantId, value});
}

void GrModelSetSubmodelGeometry(const HGrModel& model, uint32_t submodel, const HGrGeometry& geometry) {
    ASSERT(geometry);
    Get(model).AssertFree();
    Get(model, submodel).geometry = geometry;
    Get(model).RebuildCombiner();
}
void GrModelSetGeosets(const HGrModel& model, std::span<const HGrGeometry> geometry) {
    CGrModel& object = Get(model);
    ASSERT(!geometry.empty() && geometry.size() <= object.submodels.Count());
    object.AssertFree();
    for (size_t i = 0; i < geometry.size(); ++i) {
        ASSERT(geometry[i]);
        object.submodels[i].geometry = geometry[i];
    }
    object.RebuildCombiner();
}

// Places

void GrModelSetTransform(const HGrModel& model, uint32_t index) {
    CGrModel& object = Get(model);
    object.combiner.SetWorldTransform(index, GrTransformGet(GR_TRANSFORM_WORLD), object.tag);
}
void GrModelSetTransforms(const HGrModel& model, std::span<const GrMatrix> transforms) {
    CGrModel& object = Get(model);
    const size_t count = std::min(transforms.size(), object.combiner.GetTransformCount());
    for (uint32_t i = 0; i < count; ++i) object.combiner.SetWorldTransform(i, transforms[i], object.tag);
}
void GrModelLoadTransform(const HGrModel& model, uint32_t index) {
    const CGrCombiner& combiner = Get(model).combiner;
    ASSERT(index < combiner.GetTransformCount());
    GrTransformSet(GR_TRANSFORM_WORLD, combiner.GetWorldTransform(index));
}
void GrModelSetTexTransform(const HGrModel& model, uint32_t index) {
    SetMatrix(Get(model).texTransforms, index, GR_TRANSFORM_TEXTURE);
}
void GrModelSetTexProjection(const HGrModel& model, uint32_t index) {
    SetMatrix(Get(model).texProjections, index, GR_TRANSFORM_TEX_PROJECTION);
}

void GrModelSetCamera(const HGrModel& model) { GrModelListSetCamera({&model, 1}); }
void GrModelListSetCamera(std::span<const HGrModel> models) { GrModelListSetCamera(models, GrCameraGet()); }
void GrModelListSetCamera(std::span<const HGrModel> models, const HGrCamera& camera) {
    for (const HGrModel& model : models) {
        Get(model).AssertFree();
        Get(model).camera = camera;
    }
}
void GrModelSetLightZone(std::span<const HGrModel> models, const HGrLightZone& zone) {
    for (const HGrModel& model : models) {
        Get(model).AssertFree();
        Get(model).lightZone = zone;
    }
}
void GrModelListUseDefaultLightZone(std::span<const HGrModel> models) {
    GrModelSetLightZone(models, GrLightZoneGetDefault());
}

void GrModelListSetHidesNothing(std::span<const HGrModel> models, bool hideNothing) {
    for (const HGrModel& model : models) Get(model).hidesNothing = hideNothing;
}

void GrModelListCache(std::span<const HGrModel> models) {
    for (const HGrModel& model : models) ++Get(model).cachedCount;
}
void GrModelListUncache(std::span<const HGrModel> models) {
    for (const HGrModel& model : models) {
        ASSERT(Get(model).cachedCount);
        --Get(model).cachedCount;
    }
}

// Questions

bool GrModelIntersectRay(const HGrModel& model, const Coord3f& origin, const Coord3f& direction, float slope,
                         float& distance, bool skipTranslucent) {
    const bool isUnitVector = std::abs(MathLengthSq(direction) - 1) <= 0.02f;
    if (!isUnitVector)
        LogPrintf(LOG_ERROR, "(%g, %g, %g) magnitude %g", direction.x, direction.y, direction.z,
                  MathLength(direction));
    ASSERT(isUnitVector);
    CGrModel& object = GetUpdated(model);
    bool isHit = false;
    for (auto i = static_cast<uint32_t>(object.submodels.Count()); i-- > 0;) {
        CGrModel::Submodel& submodel = object.submodels[i];
        const CGrGeometry& geometry = object.GetGeometry(i);
        if (!submodel.isVisible || geometry.GetIdType() != DDI_ID_GEOSET) continue;
        if (skipTranslucent && object.Prepare(submodel) && submodel.info.shaderFlags & DDI_SHADER_TRANSLUCENT)
            continue;
        const GrBound& bound = object.combiner.GetBound(i);
        const bool isNear = slope == 0 ? GrBoundRayDistance(bound, origin, direction) < distance
                                       : GrBoundIntersectsCone(bound, origin, direction, slope);
        if (isNear &&
            IGrGeosetIntersectRay(static_cast<const CGrGeoset&>(geometry), object.combiner.GetMatrices(i),
                                  origin, direction, slope, distance))
            isHit = true;
    }
    return isHit;
}

GrCylinder GrBoundGetModelsCylinder(std::span<const HGrModel> models, const Coord3f& point) {
    constexpr float infinite = std::numeric_limits<float>::infinity();
    GrCylinder cylinder{0, infinite, -infinite};
    for (const HGrModel& model : models)
        for (const GrSphere& sphere : GetUpdated(model).combiner.GetSpheres()) {
            if (sphere.radius == 0) continue;
            const Coord3f offset = sphere.center - point;
            cylinder.radius = std::max(cylinder.radius, std::hypot(offset.x, offset.y) + sphere.radius);
            cylinder.low = std::min(cylinder.low, sphere.center.z - sphere.radius);
            cylinder.high = std::max(cylinder.high, sphere.center.z + sphere.radius);
        }
    return cylinder;
}

uint32_t IGrModelGetSubmodelCount(const HGrModel& model) {
    return static_cast<uint32_t>(Get(model).submodels.Count());
}

std::span<const GrMatrix> IGrModelGetSubmodelTransforms(const HGrModel& model, uint32_t submodel) {
    ASSERT(submodel < Get(model).submodels.Count());
    return GetUpdated(model).combiner.GetMatrices(submodel);
}
HGrGeometry IGrModelGetSubmodelGeometry(const HGrModel& model, uint32_t submodel) {
    return Get(model, submodel).geometry;
}
size_t IGrModelGetTransformCount(const HGrModel& model) { return Get(model).combiner.GetTransformCount(); }
const GrMatrix& IGrModelGetWorldTransform(const HGrModel& model, uint32_t index) {
    ASSERT(index < Get(model).combiner.GetTransformCount());
    return Get(model).combiner.GetWorldTransform(index);
}
std::span<const GrSphere> IGrModelGetTransformedBounds(const HGrModel& model) {
    return GetUpdated(model).combiner.GetSpheres();
}
uint32_t IGrModelGetTag(const HGrModel& model) { return Get(model).tag; }
