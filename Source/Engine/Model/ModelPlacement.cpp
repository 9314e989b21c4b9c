#include "Base/Rtl/Log.h"
#include "Engine/Model/Anim/ModelMatrix.h"
#include "Engine/Model/ModelObject.h"

namespace {

bool IsUnit(const Coord3f& v) { return std::abs(MathLengthSq(v) - 1) <= 0.01f; }

}  // namespace

GrMatrix ModelPlacementMatrix(const Coord3f& position, const Coord3f& forward, const Coord3f& up,
                              float scale) {
    const auto row = [](const Coord3f& v, float offset) { return Coord4f{-v.x, v.y, -v.z, offset}; };
    return ModelMatrixScale(GrMatrixFromRows(row(MathCross(forward, up), position.x),
                                             row(forward, position.y), row(up, position.z)),
                            scale);
}

GrMatrix CModel::GetPlacement() const {
    return Has(MODEL_FLAG_ORIENTED) ? ModelPlacementMatrix(position, forward, up) : ModelMatrixAt(position);
}

void IModelUpdateWorld(CModel& model) {
    model.world = ModelMatrixScale(model.GetPlacement(), model.scale);
    model.flags |= MODEL_FLAG_CHANGED;
}

void IModelPlace(CModel& model, const Coord3f& position, const Coord3f& forward, const Coord3f& up,
                 bool isOriented) {
    model.position = position;
    model.forward = forward;
    model.up = up;
    model.Set(MODEL_FLAG_ORIENTED, isOriented);
    IModelUpdateWorld(model);
    if (model.impostor) model.impostor->SetPlacement(position, forward, up);
}

void ModelSetPosition(const HModel& model, const Coord3f& position, const Coord3f& forward,
                      const Coord3f& up) {
    if (IsUnit(forward) && IsUnit(up)) return IModelPlace(IModelGet(model), position, forward, up, true);
    LogPrintf(LOG_ERROR, "ModelSetPosition: Invalid forward(%f,%f,%f) mag %f or up(%f,%f,%f) mag %f",
              forward.x, forward.y, forward.z, MathLengthSq(forward), up.x, up.y, up.z, MathLengthSq(up));
    IModelPlace(IModelGet(model), position, MODEL_FORWARD, MODEL_UP, true);
}

void ModelSetPositionForward(const HModel& model, const Coord3f& position, const Coord3f& forward) {
    if (!IsUnit(forward))
        LogPrintf(LOG_ERROR, "ModelSetPosition: Invalid forward(%f,%f,%f)", forward.x, forward.y, forward.z);
    IModelPlace(IModelGet(model), position, forward, MODEL_UP, true);
}

void ModelMoveTo(const HModel& model, const Coord3f& position) {
    IModelPlace(IModelGet(model), position, MODEL_FORWARD, MODEL_UP, false);
}

void ModelSetScale(const HModel& handle, float scale) {
    CModel& model = IModelGet(handle);
    ASSERT(ModelIsScale(scale));
    model.scale = scale;
    IModelUpdateWorld(model);
}

float ModelGetScale(const HModel& model) { return IModelGet(model).scale; }
