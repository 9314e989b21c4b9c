// One frame of one model, and of those that hang on it.
#include "Engine/Gr/Scene/GrTransform.h"
#include "Engine/Model/Anim/ModelMatrix.h"
#include "Engine/Model/ModelObject.h"

namespace {

constexpr int64_t FADE_IN_TICKS = 40'000;
// Any of these in a child's result counts as a change of its parent.
constexpr uint32_t BUSY_FLAGS = MODEL_FLAG_CHANGED | MODEL_FLAG_PARTICLES_ALIVE | MODEL_FLAG_COLOR_CHANGED |
                                MODEL_FLAG_COLOR_TRACKS | MODEL_FLAG_ANIMATED_CONSTANTS;

struct Frame {
    const ModelWorld& world;
    int32_t ticks;
    TArray<HGrModel>* drawList;
    uint32_t flags;            // EModelAnimateFlags
    uint8_t alphaLimit = 255;  // what its impostor, or its parent's fade, leaves for the model

    void Draw(const HGrModel& model) const {
        if (!(flags & MODEL_ANIMATE_NO_DRAW)) drawList->Add(model);
    }
};

// A model is done with it before the models that hang on it begin.
CModelPose s_pose;

// A model whose textures are late isn't seen until they are there, and then fades in.
uint8_t GetAlphaAfterWaiting(CModel& model, int64_t now) {
    if (model.textureWait != MODEL_WAIT_FADING_IN) {
        if (!IModelMtlsAreLoaded(model)) {
            model.textureWait = MODEL_WAIT_WAITING;
            return 0;
        }
        model.texturesReadyAt = model.textureWait == MODEL_WAIT_WAITING ? now : now - FADE_IN_TICKS;
        model.textureWait = MODEL_WAIT_FADING_IN;
    }
    const int64_t elapsed = now - model.texturesReadyAt;
    if (elapsed < FADE_IN_TICKS) return static_cast<uint8_t>(model.alpha * elapsed / FADE_IN_TICKS);
    model.textureWait = MODEL_WAIT_OVER;
    return model.alpha;
}

// Posing

void PoseTextures(const CModel& model, int64_t clock) {
    const std::span<const CModelMaterials::TexAnimation> animations =
        model.geometry->GetMaterials().GetTexAnimations();
    if (animations.empty()) return;
    const CGrTransformScope scope(GR_TRANSFORM_TEXTURE);
    for (uint32_t slot = 0; const auto& [animation, isProjected] : animations) {
        GrTransformSet(GR_TRANSFORM_TEXTURE,
                       ModelPoseTexAnimation(*animation, model.players, clock, isProjected));
        GrModelSetTexTransform(model.grModel, slot++);
    }
}

void PosePoints(CModel& model, const ModelRig& rig) {
    for (size_t i = 0; i < model.points.Count(); ++i) {
        const GrMatrix frame = s_pose.GetFrame(rig.points[i].bone, rig.points[i].position);
        model.points[i].position = frame.GetTranslation();
        model.points[i].direction = {frame.m[0][1], frame.m[1][1], frame.m[2][1]};
    }
    for (ModelLinkedChild& link : model.links) {
        link.frame = s_pose.GetFrame(rig.points[link.point].bone, rig.points[link.point].position);
        if (CModel& child = IModelGet(link.model); child.Has(MODEL_FLAG_WORLD_SPACE))
            IModelPlace(child, link.frame.GetTranslation(),
                        MathNormalize(link.frame.Direction(MODEL_FORWARD)),
                        MathNormalize(link.frame.Direction(MODEL_UP)), true);
    }
}

void PoseDisplay(const CModel& model) {
    if (!model.displayModel) return;
    GrModelSetTransforms(model.displayModel, model.Has(MODEL_FLAG_DISPLAY_FOLLOWS)
                                                 ? s_pose.GetSlots()
                                                 : std::span(&model.world, 1));
}

void Pose(CModel& model, const Frame& frame) {
    const ModelSkeleton& skeleton = *model.skeleton;
    const ModelRig& rig = model.geometry->GetRig();
    s_pose.Compute(rig, skeleton.files, model.players, model.world, frame.world.GetView().billboards);
    // The slot after the geometry's own stays the identity: effects that lie in the world are drawn with it.
    const std::span<const GrMatrix> slots = s_pose.GetSlots();
    GrModelSetTransforms(model.grModel,
                         slots.first(std::min<size_t>(slots.size(), model.geometry->data.transformCount)));
    PoseDisplay(model);
    PosePoints(model, rig);
    PoseTextures(model, frame.world.clock);
    model.flags |= MODEL_FLAG_POSED;

    const ModelPlayer& main = model.players.GetMain();
    const ModelMoment moment = {main.time, frame.world.clock};
    IModelAnimateLooks(model, moment);
    const uint32_t mask = ModelPoseVisibility(skeleton.files[main.sequence->fileIndex]->visibilityTracks,
                                              main.time, model.visibilityMask);
    if (std::exchange(model.visibilityMask, mask) != mask) IModelApplyVisibility(model);

    if (!model.dynamics) return;
    const auto getPlace = [&](EModelShaderParam param) {
        return Coord3f{model.params[param].x, model.params[param].y, model.params[param].z};
    };
    model.dynamics->Step({s_pose, model.grModel, model.points, moment, std::max(frame.ticks, 0),
                          model.appliedAlpha / 255.0f, frame.world.wind,
                          getPlace(MODEL_PARAM_LIGHTNING_SOURCE), getPlace(MODEL_PARAM_LIGHTNING_TARGET)});
    model.Set(MODEL_FLAG_PARTICLES_ALIVE, model.dynamics->HasLiveParticles());
}

// The frame

uint32_t Animate(CModel& model, const Frame& frame, bool isCarried);

GrMatrix GetChildFrame(const CModel& parent, const ModelLinkedChild& link, uint32_t childClass) {
    if (childClass & MODEL_CLASS_AT_PARENT_POSITION) return ModelMatrixAt(parent.position);
    return childClass & MODEL_CLASS_AT_PARENT_PLACEMENT ? parent.GetPlacement() : link.frame;
}

// Returns whether anything is going on among them.
bool AnimateChildren(CModel& parent, const Frame& frame, bool wasPosed) {
    bool isBusy = false;
    for (size_t i = 0; i < parent.links.Count(); ++i) {
        const ModelLinkedChild& link = parent.links[i];
        CModel& child = IModelGet(link.model);
        if (child.Has(MODEL_FLAG_WORLD_SPACE)) continue;
        const uint32_t childClass = child.skeleton->data.classFlags;
        if (!parent.points[link.point].isVisible && !child.Has(MODEL_FLAG_IGNORES_HIDING) &&
            !(childClass & MODEL_CLASS_IGNORES_HIDING)) {
            child.flags |= MODEL_FLAG_CHANGED;  // it has to catch up
            continue;
        }
        if (wasPosed || child.Has(MODEL_FLAG_CHANGED)) {
            child.position = parent.position;
            child.world = ModelMatrixScale(GetChildFrame(parent, link, childClass), child.scale);
        }

        const bool fadesAlong = child.Has(MODEL_FLAG_FOLLOWS_ALPHA) && parent.appliedAlpha < parent.alpha;
        Frame own = {frame.world, frame.ticks, frame.drawList, frame.flags,
                     fadesAlong ? parent.appliedAlpha : uint8_t{255}};
        if (frame.flags & MODEL_ANIMATE_HIDE_PARTICLES && childClass & MODEL_CLASS_EFFECT_MASK)
            own.flags |= MODEL_ANIMATE_NO_DRAW;
        const uint32_t result = Animate(child, own, wasPosed);
        if (child.Has(MODEL_FLAG_REMOVE_WHEN_DONE) && !(result & MODEL_FLAG_CHANGED))
            IModelUnlink(parent, i--);
        else
            isBusy |= (result & BUSY_FLAGS) != 0;
    }
    return isBusy;
}

uint32_t DrawPlaceholder(CModel& model, const Frame& frame) {
    if (!frame.drawList || model.awaitsParts) return model.flags;
    model.flags &= ~MODEL_FLAG_CHANGED;
    for (const HGrModel& drawn : {model.grModel, model.displayModel}) {
        if (!drawn) continue;
        GrModelSetTransforms(drawn, {&model.world, 1});
        frame.Draw(drawn);
    }
    return model.flags;
}

// `isCarried`: its parent has moved it.
uint32_t Animate(CModel& model, const Frame& frame, bool isCarried) {
    if (model.Has(MODEL_FLAG_SOUNDS_PLAYING)) {
        model.sounds.Move(model.GetPlacement());
        model.Set(MODEL_FLAG_SOUNDS_PLAYING, model.sounds.IsPlaying());
    }
    if (!model.Has(MODEL_FLAG_LOADED)) return DrawPlaceholder(model, frame);

    IModelUpdateDetailAndHiding(model, frame.world, frame.flags);
    const bool wasChanged = isCarried || model.Has(MODEL_FLAG_CHANGED);
    if (frame.drawList) model.flags &= ~MODEL_FLAG_CHANGED;
    // Time passes for a prop too, but changes nothing about it.
    if (model.players.Advance(frame.ticks, model.hasEvents ? &model : nullptr) &&
        model.Has(MODEL_FLAG_ANIMATED | MODEL_FLAG_REMOVE_WHEN_DONE))
        model.flags |= MODEL_FLAG_CHANGED;
    if (model.Has(MODEL_FLAG_REMOVE_WHEN_DONE) && !model.Has(MODEL_FLAG_CHANGED)) {
        if (IModelStopEffects(model, true) <= 0) return model.flags;
        model.flags |= MODEL_FLAG_CHANGED;
        IModelUpdateDetailAndHiding(model, frame.world, frame.flags);
    }
    if (!frame.drawList) return model.flags;

    const uint8_t alpha =
        model.textureWait == MODEL_WAIT_OVER ? model.alpha : GetAlphaAfterWaiting(model, frame.world.clock);
    if (const uint8_t applied = std::min(alpha, frame.alphaLimit); applied != model.appliedAlpha)
        IModelSetAppliedAlpha(model, applied);
    if (model.appliedAlpha) frame.Draw(model.grModel);
    if (model.displayModel) frame.Draw(model.displayModel);

    const bool needsPose =
        wasChanged || model.movesByItself || model.Has(MODEL_FLAG_CHANGED | MODEL_FLAG_COLOR_CHANGED);
    if (needsPose) Pose(model, frame);
    const bool isBusy = !model.links.IsEmpty() && AnimateChildren(model, frame, needsPose);
    return isBusy ? model.flags | MODEL_FLAG_CHANGED : model.flags;
}

// Returns whether nothing is left for the model itself to do.
bool DrawImpostor(CModel& model, Frame& frame) {
    const ModelView& view = frame.world.GetView();
    CModelImpostor& impostor = *model.impostor;
    const CModelImpostor::Wishes wishes = {.isAtOnce = (frame.flags & MODEL_ANIMATE_NO_IMPOSTOR_FADE) != 0,
                                           .isSecondView = (frame.flags & MODEL_ANIMATE_KEEP_DETAIL) != 0};
    if (!impostor.Update(view.eye, model.impostorDistanceSq, frame.world.clock, wishes)) return false;
    if (!frame.drawList) return true;
    // The model has been seen, so it won't fade in when it comes near.
    model.textureWait = MODEL_WAIT_OVER;
    frame.Draw(impostor.Place(view.billboards.full, view.eye, model.scale));
    if (wishes.isAtOnce) {
        impostor.SetAlpha(model.alpha);
        return true;
    }
    frame.alphaLimit = impostor.SplitAlpha(model.alpha);
    return impostor.IsFullyShown();
}

}  // namespace

uint32_t ModelAnimate(const HModel& handle, float seconds, TArray<HGrModel>* drawList, uint32_t flags) {
    CModel& model = IModelGet(handle);
    Frame frame = {IModelGetWorld(), ModelTicks(seconds), drawList, flags};
    if (model.Has(MODEL_FLAG_IMPOSTOR) && !frame.world.impostorsOff && DrawImpostor(model, frame))
        return model.flags & ~MODEL_FLAG_CHANGED;
    return Animate(model, frame, false);
}
