// The layer's life and its frames.

#include <set>

#include "Engine/Map/Props/PrLayer.h"
#include "Engine/Model/Format/ModelRecords.h"
#include "Engine/Model/ModelReadFiles.h"
#include "Engine/Services/PostProc/PostProc.h"

namespace {

constexpr uint32_t VIS_LEVEL = 3;  // whose cells the partition has
constexpr float DRAW_DISTANCE = 7 * CHUNK_DIMS, DRAW_DISTANCE_MAX = MAP_VIS_RADIUS_CHUNKS * CHUNK_DIMS;
constexpr float FADING_HEIGHT = 36;  // what is no higher hides nobody
// Props of one kind don't sway in step.
constexpr std::array PACES = {1.00f, 1.04f, 1.01f, 1.05f, 1.02f, 1.06f, 1.03f};

uint32_t s_detail = 1;

void LoadModels(PrLayer& layer) {
    TArray<FileId> files;
    for (const auto& [name, data] : layer.modelData) files.Add(name.GetFileId());
    const std::shared_ptr<void> held = ModelReadFiles(files);
    for (auto& [name, data] : layer.modelData) {
        data.name = name;
        data.specimen = ModelCreate(name, {}, MODEL_CREATE_NO_SOUNDS | MODEL_CREATE_NO_IMPOSTOR);
        data.bounds = ModelGetBoundingCylinder(data.specimen, 0);
        data.canFade = !(ModelGetClassFlags(data.specimen) & MODEL_CLASS_NEVER_FADES) &&
                       data.bounds.upper > FADING_HEIGHT;
    }
}

// A model without a size is built once, and then never seen again.
float GetReach(const Prop& prop) {
    constexpr float UNKNOWN = 200;
    const float reach = prop.pose.scale * prop.modelData->bounds.radius;
    return reach > 0 || prop.model ? reach : UNKNOWN;
}

void FollowPicture(PrLayer& layer) {
    const HGrTexture picture = PostProcGetSurface(POST_SURFACE_SCENE);
    if (picture == layer.picture) return;
    layer.picture = picture;
    for (const Prop& prop : layer.props)
        if (prop.model && prop.flags & PR_FLAG_BENDS_PICTURE)
            ModelSetTexture(prop.model, PR_BLIT_PICTURE, picture);
}

void Animate(PrLayer& layer, Prop& prop, float seconds, uint32_t frameStamp, TArray<HGrModel>& models,
             uint32_t flags = 0) {
    if (!prop.model) {
        IPrPropBuildModel(layer, prop);
        if (prop.entry.IsFiled()) layer.partition.UpdateCircle(prop, prop.Xy(), GetReach(prop));
    }
    const bool hasMoved = std::exchange(prop.frameStamp, frameStamp) == frameStamp;
    ModelAnimate(prop.model, hasMoved ? 0 : seconds, &models, flags);
}

void UpdateOpacity(const PrLayer& layer, Prop& prop, float seconds) {
    if (!prop.modelData->canFade) return;
    const float before = prop.fade.opacity;
    const std::span<const HGrModel> drawn = layer.GetDrawn(prop);
    prop.fade.Update(layer.view.IsHiddenBy(prop.Xy(), prop.modelData->bounds.radius, drawn), seconds);
    GrModelListSetHidesNothing(drawn, prop.fade.opacity < 1);
    if (prop.fade.opacity != before)
        ModelSetAlpha(prop.model, uint8_t(MathRoundToUnsigned(prop.fade.opacity * 255)));
}

}  // namespace

void PrDestroyer::operator()(PrLayer* props) const { delete props; }

PropsPtr PrCreate(const RectF& mapRect, const PrData& data, PrCubeMapSource getCubeMap) {
    PropsPtr layer(new PrLayer);
    layer->getCubeMap = std::move(getCubeMap);
    layer->drawDistance = std::min(float(s_detail) * DRAW_DISTANCE, DRAW_DISTANCE_MAX);
    layer->partition.Create(mapRect, MAP_VIS_TILES_PER_BIT_XY << VIS_LEVEL);
    for (const auto [id, index] : data.ids) layer->indexById[id] = index;
    for (const PrPropInfo& info : data.props) layer->modelData[info.model];
    LoadModels(*layer);
    std::set<std::pair<FilePath, uint32_t>> looks;
    for (const PrPropInfo& info : data.props)
        if (const uint32_t flags = IPrGetCreateFlags(info.flags); looks.emplace(info.model, flags).second)
            layer->primers.Add(info.model, flags);

    layer->props = std::vector<Prop>(data.props.Count());
    for (size_t i = 0; i < data.props.Count(); ++i) {
        const PrPropInfo& info = data.props[i];
        Prop& prop = layer->props[i];
        prop.modelData = &layer->modelData[info.model];
        prop.pose = info.pose;
        prop.flags = info.flags;
        if (!info.texture.IsEmpty()) prop.texture = GrTextureCreateFromFile(info.texture);
        if (prop.flags & PR_FLAG_ALWAYS_DRAWN)
            layer->alwaysDrawn.Add(&prop);
        else
            layer->partition.UpdateCircle(prop, prop.Xy(), GetReach(prop));
    }
    return layer;
}

void PrSetDetail(uint32_t multiplier) { s_detail = std::max(multiplier, 1u); }
void PrSetFadeEnabled(PrLayer& props, bool enable) { props.view.isFadeEnabled = enable; }

void PrUpdate(PrLayer& props, const Coord3f& camera, const Coord3f& target, float viewDistance,
              const CMapVisBits& visible) {
    props.view.camera = camera;
    props.view.target = target;
    for (TArray<Prop*>& list : props.visible) list.Clear();
    const int32_t radius =
        MathCeilToInt(std::min(viewDistance, props.drawDistance) / MapVisGetCellSize(VIS_LEVEL));
    props.partition.CollectVisible(
        {camera.x, camera.y}, std::max(radius, 0),
        [&](Coord2i cell) { return visible.GetMask(VIS_LEVEL, cell); },
        [&](Prop& prop, uint32_t views) {
            for (const EMapVisType view : {MAP_VIS_NORMAL, MAP_VIS_REFLECTION})
                if (views & 1 << view) props.visible[view].Add(&prop);
        });
    for (TArray<Prop*>& list : props.visible) list.Append(props.alwaysDrawn);
}

void PrRender(PrLayer& props, EMapVisType view, float seconds, uint32_t frameStamp, TArray<HGrModel>& models,
              TArray<HGrModel>* extraModels) {
    FollowPicture(props);
    if (view == MAP_VIS_REFLECTION) {
        for (Prop* prop : props.visible[view])
            Animate(props, *prop, seconds, frameStamp, models, MODEL_ANIMATE_KEEP_DETAIL);
        return;
    }

    ++props.renderCount;
    props.grModels.Clear();
    for (Prop* prop : props.visible[view]) {
        prop->renderCount = props.renderCount;
        prop->grIndex = uint32_t(props.grModels.Count());
        const float pace = PACES[(prop - props.props.data()) % PACES.size()];
        Animate(props, *prop, seconds * pace, frameStamp, props.grModels);
        prop->grCount = uint32_t(props.grModels.Count()) - prop->grIndex;
        UpdateOpacity(props, *prop, seconds);
        if (extraModels && prop->flags & PR_FLAG_BENDS_PICTURE) extraModels->Append(props.GetDrawn(*prop));
    }
    models.Append(props.grModels);
    props.primers.Draw(props.view.target, models);
}
