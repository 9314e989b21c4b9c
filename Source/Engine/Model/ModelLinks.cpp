#include "Base/Rtl/Log.h"
#include "Engine/Model/ModelObject.h"

namespace {

constexpr uint32_t TARGET_KEY = 0x64B0B3FA;
constexpr uint32_t LINK_STATE = MODEL_FLAG_LINKED | MODEL_FLAG_REMOVE_WHEN_DONE | MODEL_FLAG_WORLD_SPACE |
                                MODEL_FLAG_FOLLOWS_SEQUENCE | MODEL_FLAG_FOLLOWS_ALPHA |
                                MODEL_FLAG_IGNORES_HIDING;

std::optional<uint32_t> FindPoint(const CModel& model, uint32_t key) {
    const TArray<ModelAttachmentPoint>& points = model.GetRig().points;
    const auto found = std::ranges::find(points, key, &ModelAttachmentPoint::key);
    if (found == points.end()) return {};
    return found - points.begin();
}

bool HangsFrom(const CModel& model, const CModel& ancestor) {
    return &model == &ancestor || (model.parent && HangsFrom(*model.parent, ancestor));
}

void BindEmitters(CModel& child) {
    if (!child.dynamics) return;
    const CModel* parent = child.parent;
    if (parent && parent->Has(MODEL_FLAG_LOADED))
        child.dynamics->SetEmitterModel(parent->grModel, parent->geometry->data.geosets.Count());
    else
        child.dynamics->SetEmitterModel(nullptr, 0);
}

}  // namespace

void IModelLink(CModel& parent, uint32_t key, const HModel& handle, uint32_t flags) {
    CModel& child = IModelGet(handle);
    if (child.parent) return LogPrintf(LOG_ERROR, "ModelLink(): Trying to link model that is already linked");
    if (HangsFrom(parent, child)) return LogPrintf(LOG_ERROR, "ModelLink(): Trying to link model to itself");
    const std::optional<uint32_t> point = FindPoint(parent, key);
    if (!point) return;
    const bool isRemoved = flags & MODEL_LINK_REMOVE_WHEN_DONE;
    // A child without a valid file would never be done.
    if (isRemoved && !child.Has(MODEL_FLAG_LOADED))
        return LogPrintf(LOG_ERROR, "Model %s: invalid model file cannot be linked",
                         child.skeleton->name.GetDisplayName());

    parent.links.Add({handle, *point, GR_MATRIX_IDENTITY});
    parent.flags |= MODEL_FLAG_CHANGED;
    child.parent = &parent;
    child.flags |= MODEL_FLAG_LINKED | MODEL_FLAG_CHANGED | (parent.flags & MODEL_CREATE_FULL_DETAIL);
    child.Set(MODEL_FLAG_REMOVE_WHEN_DONE, isRemoved);
    child.Set(MODEL_FLAG_IGNORES_HIDING, flags & MODEL_LINK_IGNORE_HIDING);
    child.Set(MODEL_FLAG_WORLD_SPACE, flags & MODEL_LINK_WORLD_SPACE);
    child.Set(MODEL_FLAG_FOLLOWS_ALPHA, !(flags & MODEL_LINK_OWN_ALPHA));
    child.Set(MODEL_FLAG_FOLLOWS_SEQUENCE, !(flags & MODEL_LINK_OWN_SEQUENCE));
    if (child.Has(MODEL_FLAG_FOLLOWS_ALPHA)) IModelSetAlpha(child, parent.alpha);
    if (child.Has(MODEL_FLAG_FOLLOWS_SEQUENCE))
        IModelPlay(child, parent.players.GetMain().sequence->id,
                   isRemoved ? MODEL_PLAY_CUT | MODEL_PLAY_ONCE : MODEL_PLAY_CUT);
    BindEmitters(child);
}

void IModelUnlink(CModel& parent, size_t link) {
    const HModel handle = std::move(parent.links[link].model);
    parent.links.RemoveSwap(link);
    CModel& child = IModelGet(handle);
    child.parent = nullptr;
    child.flags &= ~LINK_STATE;
    BindEmitters(child);
    IModelUpdateWorld(child);
}

void IModelRestoreLinks(CModel& model, std::span<const uint32_t> keys) {
    for (size_t i = keys.size(); i-- > 0;) {
        if (const std::optional<uint32_t> point = FindPoint(model, keys[i])) {
            model.links[i].point = *point;
            BindEmitters(IModelGet(model.links[i].model));
        } else {
            IModelUnlink(model, i);
        }
    }
    BindEmitters(model);
}

void ModelLink(const HModel& parent, uint32_t key, const HModel& child, uint32_t flags) {
    IModelLink(IModelGet(parent), key, child, flags);
}

void ModelUnlink(const HModel& handle, uint32_t key, const HModel& iLink) {
    CModel& parent = IModelGet(handle);
    ASSERT(iLink);
    const auto link = std::ranges::find(parent.links, iLink, &ModelLinkedChild::model);
    if (link != parent.links.end() && link->point == FindPoint(parent, key))
        IModelUnlink(parent, static_cast<size_t>(link - parent.links.begin()));
}

void ModelListAttachKeys(const HModel& model, TArray<uint32_t>& keys) {
    for (const ModelAttachmentPoint& point : IModelGet(model).GetRig().points) keys.Add(point.key);
}

void ModelGetLinkPoints(const HModel& handle, uint32_t key, TArray<Coord3f>& positions,
                        TArray<Coord3f>* directions) {
    const CModel& model = IModelGet(handle);
    if (!model.Has(MODEL_FLAG_LOADED)) return;
    const bool isPosed = model.Has(MODEL_FLAG_POSED);
    for (size_t i = 0; i < model.points.Count(); ++i) {
        if (model.GetRig().points[i].key != key) continue;
        positions.Add(isPosed ? model.points[i].position : model.position);
        if (directions) directions->Add(isPosed ? MathNormalize(model.points[i].direction) : model.forward);
    }
}

std::optional<GrSphere> ModelGetTargetPoint(const HModel& model, uint32_t kind) {
    TArray<Coord3f> positions;
    ModelGetLinkPoints(model, TARGET_KEY, positions);
    if (kind != MODEL_TARGET_CAMERA || positions.Count() != 1) return {};
    return GrSphere{positions[0], ModelGetBoundingCylinder(model, MODEL_TARGET_CAMERA).radius};
}

float IModelStopEffects(CModel& model, bool retire) {
    if (retire) model.flags |= MODEL_FLAG_RETIRING;
    float longest = model.dynamics ? model.dynamics->StopEmitting() : 0;
    for (const ModelLinkedChild& link : model.links)
        longest = std::max(longest, IModelStopEffects(IModelGet(link.model), retire));
    return longest;
}

float ModelStopEffects(const HModel& model, bool retire) {
    return IModelStopEffects(IModelGet(model), retire);
}
