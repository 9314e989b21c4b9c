// Graphics models: what the scene draws. A model is a list of submodels, each a piece of geometry with a
// material, and what drawing them needs: transforms, a camera, a light zone and a render layer.
//
//     const HGrModel model = GrModelCreate({{.geometry = quad, .material = material}});
//     GrModelSetTransform(model, 0);       // from the current world transform
//     GrModelSetCamera(model);             // from the current projection and view
//     GrDeviceRenderModels({&model, 1});   // GrRender.h
//
// Between a render call and the end of its sub-frame a model must keep its geometry, materials, camera and
// light zone; everything else may change at once, and its handle may be closed. On the interactive thread.
#pragma once

#include <initializer_list>

#include "Engine/Gr/Material/GrMaterial.h"
#include "Engine/Gr/Scene/GrGeoset.h"
#include "Engine/Gr/Scene/GrLight.h"

class CGrModel;
using HGrModel = THandle<CGrModel>;

struct GrSubmodelDesc {
    HGrGeometry geometry;
    HGrMaterial material;
    uint32_t color = 0xFFFFFFFF;  // ARGB 8888
    bool visible = true;
};
HGrModel GrModelCreate(std::span<const GrSubmodelDesc> submodels);
inline HGrModel GrModelCreate(std::initializer_list<GrSubmodelDesc> submodels) {
    return GrModelCreate(std::span(submodels.begin(), submodels.size()));
}
// Shares geometry, materials, camera and light zone, and has transforms and colours of its own.
HGrModel GrModelDuplicate(const HGrModel& model);

// Many placed geosets baked into one submodel, or into several where 16-bit indices can't reach.
struct GrModelInstance {
    HGrGeoset geoset;
    GrMatrix world;
    GrMatrix texture;  // for the first texture-coordinate set
};
// How the baked vertices get a texture-coordinate set that the geoset lacks.
enum EGrModelTexCoords : uint8_t {
    GR_MODEL_TEXCOORDS_KEEP,
    GR_MODEL_TEXCOORDS_POSITION,  // x and y of the instance
    GR_MODEL_TEXCOORDS_ZERO,
};
HGrModel GrModelCreateTransformed(std::span<const GrModelInstance> instances, const HGrMaterial& material,
                                  std::span<const EGrModelTexCoords> texCoords = {});

void GrModelSetVisible(const HGrModel& model, bool visible);
void GrModelSetSubmodelVisible(const HGrModel& model, uint32_t submodel, bool visible);
void GrModelSetColor(const HGrModel& model, uint32_t color);
void GrModelSetSubmodelColor(const HGrModel& model, uint32_t submodel, uint32_t color);
void GrModelSetAlpha(const HGrModel& model, uint8_t alpha);
// Names the model in messages.
void GrModelSetTag(const HGrModel& model, uint32_t tag);
void GrModelSetLayer(const HGrModel& model, uint32_t layer);
void GrModelSetMaterial(const HGrModel& model, const HGrMaterial& material);
void GrModelSetSubmodelMaterial(const HGrModel& model, uint32_t submodel, const HGrMaterial& material);
// Transforms keep their values.
void GrModelSetSubmodelGeometry(const HGrModel& model, uint32_t submodel, const HGrGeometry& geometry);
void GrModelSetGeosets(const HGrModel& model,
                       std::span<const HGrGeometry> geometry);  // of the first submodels
void GrModelSetSubmodelConstant(const HGrModel& model, uint32_t submodel, uint32_t constantId,
                                const Coord4f& value);

// Copies of the current transforms (GrTransform.h): the world transform that moves skinning groups, and those
// of texture coordinates. One with shear, or with numbers that can't be, becomes the identity and is logged.
void GrModelSetTransform(const HGrModel& model, uint32_t index);
void GrModelLoadTransform(const HGrModel& model, uint32_t index);  // and back
void GrModelSetTexTransform(const HGrModel& model, uint32_t index);
void GrModelSetTexProjection(const HGrModel& model, uint32_t index);
// The first world transforms all at once, such as a skeleton's. Those that no geometry uses are left out.
void GrModelSetTransforms(const HGrModel& model, std::span<const GrMatrix> transforms);

void GrModelSetCamera(const HGrModel& model);
void GrModelListSetCamera(std::span<const HGrModel> models);
// With a camera that was kept from GrCameraGet.
void GrModelListSetCamera(std::span<const HGrModel> models, const THandle<class CGrCamera>& camera);
// No zone: the one that is the default when the model is drawn.
void GrModelSetLightZone(std::span<const HGrModel> models, const HGrLightZone& zone);
void GrModelListUseDefaultLightZone(std::span<const HGrModel> models);

// Whether their translucent parts write no depth, so that nothing is missing behind them.
void GrModelListSetHidesNothing(std::span<const HGrModel> models, bool hideNothing);

// Guards models that a list holds without owning them: none may go until it is taken out again.
void GrModelListCache(std::span<const HGrModel> models);
void GrModelListUncache(std::span<const HGrModel> models);

// Whether something is nearer than `distance`, which becomes the hit's. The direction is a unit vector; a
// slope makes the ray a cone.
bool GrModelIntersectRay(const HGrModel& model, const Coord3f& origin, const Coord3f& direction, float slope,
                         float& distance, bool skipTranslucent = false);

// An upright cylinder about the point that holds all models.
struct GrCylinder {
    float radius;
    float low, high;
};
GrCylinder GrBoundGetModelsCylinder(std::span<const HGrModel> models, const Coord3f& point);
