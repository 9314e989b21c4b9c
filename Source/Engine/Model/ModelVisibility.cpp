// Which of a model's submodels are seen, and in how much detail.
#include "Engine/Model/ModelObject.h"

namespace {

// For a model as large as a person.
constexpr float REDUCED_DISTANCE = 500, LOWEST_DISTANCE = 1250;
constexpr uint8_t LOWEST_DETAIL = MODEL_DETAIL_LEVELS - 1;

uint8_t ChooseDetail(const CModel& model, const ModelWorld& world) {
    if (world.fullDetail || model.Has(MODEL_CREATE_FULL_DETAIL)) return 0;
    const float distanceSq = MathLengthSq(model.position - world.GetView().eye) * model.detailScale;
    if (distanceSq < REDUCED_DISTANCE * REDUCED_DISTANCE) return 0;
    return distanceSq < LOWEST_DISTANCE * LOWEST_DISTANCE ? 1 : LOWEST_DETAIL;
}

void SetDetail(CModel& model, uint8_t level) {
    const std::span<const HGrGeoset> geosets = model.geometry->GetGeosets(level);
    if (!std::ranges::equal(geosets, model.geometry->GetGeosets(model.detailLevel))) {
        static TArray<HGrGeometry> s_geometry;
        for (const HGrGeoset& geoset : geosets) s_geometry.Add(geoset);
        GrModelSetGeosets(model.grModel, s_geometry);
        s_geometry.Clear();
    }
    if (model.dynamics) model.dynamics->SetReducedCloth(level > 0);
    model.detailLevel = level;
    model.flags |= MODEL_FLAG_CHANGED;
}

}  // namespace

void IModelApplyVisibility(CModel& model) {
    const ModelGeometryData& data = model.geometry->data;
    const auto firstCloud = static_cast<uint32_t>(data.geosets.Count());
    const auto firstCloth = static_cast<uint32_t>(firstCloud + data.clouds.Count());
    const auto show = [&](uint32_t submodel, bool isShown) {
        GrModelSetSubmodelVisible(model.grModel, submodel, isShown);
        if (submodel < firstCloud && model.Has(MODEL_FLAG_DISPLAY_FOLLOWS))
            GrModelSetSubmodelVisible(model.displayModel, submodel, isShown);
    };

    for (uint32_t i = 0; i < data.SubmodelCount(); ++i) {
        const bool isCloud = i >= firstCloud && i < firstCloth;
        const uint32_t hiddenBy = isCloud ? uint32_t{MODEL_ANIMATE_HIDE_PARTICLES}
                                          : MODEL_FLAG_RETIRING | uint32_t{MODEL_ANIMATE_HIDE_GEOMETRY};
        const bool isTooFine =
            i < firstCloud && data.geosets[i].isFineDetail && model.detailLevel == LOWEST_DETAIL;
        show(i, !(model.hiding & hiddenBy) && !isTooFine);
    }
    for (ModelPointState& point : model.points) point.isVisible = true;
    if (model.dynamics) model.dynamics->ShowAll();

    const size_t listCount = std::min<size_t>(data.visibilityLists.Count(), MODEL_MAX_VISIBILITY_TRACKS);
    for (size_t track = 0; track < listCount; ++track) {
        if (model.visibilityMask >> track & 1) continue;
        for (const auto [kind, index] : data.visibilityLists[track]) {
            switch (kind) {
                case MODEL_VISIBLE_GEOSET:
                case MODEL_VISIBLE_SUBMODEL: show(index, false); break;
                case MODEL_VISIBLE_CLOTH: show(firstCloth + index, false); break;
                case MODEL_VISIBLE_LIGHT: model.dynamics->HideLight(index); break;
                case MODEL_VISIBLE_CLOUD: model.dynamics->HideCloud(index); break;
                case MODEL_VISIBLE_POINT: model.points[index].isVisible = false; break;
            }
        }
    }
}

void IModelUpdateDetailAndHiding(CModel& model, const ModelWorld& world, uint32_t flags) {
    const uint8_t level = flags & MODEL_ANIMATE_KEEP_DETAIL ? model.detailLevel : ChooseDetail(model, world);
    const uint32_t hiding = (flags & (MODEL_ANIMATE_HIDE_PARTICLES | MODEL_ANIMATE_HIDE_GEOMETRY)) |
                            (model.flags & MODEL_FLAG_RETIRING);
    if (level == model.detailLevel && hiding == model.hiding) return;
    if (level != model.detailLevel) SetDetail(model, level);
    model.hiding = hiding;
    IModelApplyVisibility(model);
}
