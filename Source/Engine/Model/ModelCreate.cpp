#include <limits>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Scene/GrBuild.h"
#include "Engine/Gr/Scene/GrModelLayers.h"
#include "Engine/Model/Combine/ModelCombine.h"
#include "Engine/Model/Data/ModelCache.h"
#include "Engine/Model/ModelObject.h"

namespace {

constexpr ModelCylinder PERSON;
constexpr uint32_t PLACEHOLDER_SIDES = 4;
// How deep and how many may hang on one model for it to spawn more. The richest spell has a few dozen.
constexpr size_t SPAWN_DEPTH_MAX = 8;
constexpr size_t SPAWN_COUNT_MAX = 256;

// What a model has from its graphics objects, and loses with them.
constexpr uint32_t BUILT_FLAGS = MODEL_FLAG_LOADED | MODEL_FLAG_ANIMATED | MODEL_FLAG_COLOR_TRACKS |
                                 MODEL_FLAG_ANIMATED_CONSTANTS | MODEL_FLAG_PARTICLES_ALIVE |
                                 MODEL_FLAG_COLOR_EFFECT | MODEL_FLAG_PROJECTION_EFFECT | MODEL_FLAG_IMPOSTOR;

// The files of the models whose events are being carried out, each for the one before it.
TArray<FilePath> s_spawning;

size_t CountHanging(const CModel& model) {
    size_t count = model.links.Count();
    for (const ModelLinkedChild& link : model.links) count += CountHanging(IModelGet(link.model));
    return count;
}

void FindWhatMoves(CModel& model) {
    const ModelSkeletonData& skeleton = model.skeleton->data;
    const ModelRig& rig = model.GetRig();
    model.Set(MODEL_FLAG_COLOR_TRACKS, !skeleton.colorTracks.IsEmpty());
    model.Set(MODEL_FLAG_ANIMATED_CONSTANTS,
              std::ranges::any_of(model.geometry->data.materials, &ModelMaterial::isBinary));
    model.movesByItself = model.Has(MODEL_FLAG_COLOR_TRACKS | MODEL_FLAG_ANIMATED_CONSTANTS) ||
                          model.dynamics || !rig.texAnimations.IsEmpty() ||
                          std::ranges::any_of(rig.bones, &ModelRigBone::flags);
    model.Set(MODEL_FLAG_ANIMATED, model.movesByItself || skeleton.flags & MODEL_SKELETON_FLAG_ANIMATED ||
                                       !model.skeleton->lineage.IsEmpty());
}

// False when there is nothing to draw, or it can't be.
bool BuildGraphics(CModel& model) {
    CModelGeometry& geometry = *model.geometry;
    if (!geometry.Prepare(model.skeleton)) return false;
    TArray<HGrGeometry> pieces;
    for (const HGrGeoset& geoset : geometry.GetGeosets(0)) pieces.Add(geoset);
    if (CModelDynamics::AreNeeded(geometry.data)) {
        model.dynamics = CModelDynamics::Create(geometry, model.skeleton->data);
        if (!model.dynamics) return false;
        pieces.Append(model.dynamics->GetGeometry());
    }

    model.flags |= MODEL_FLAG_LOADED | MODEL_FLAG_COLOR_CHANGED;
    FindWhatMoves(model);
    IModelAcquireMaterials(model);
    TArray<GrSubmodelDesc> submodels;
    for (const HGrGeometry& piece : pieces) {
        const uint32_t material = geometry.GetMaterials().GetSubmodels()[submodels.Count()].material;
        submodels.Add({piece, model.opaqueSet->materials[material].handle});
    }
    model.grModel = GrModelCreate(submodels);
    GrModelSetTag(model.grModel,
                  model.GetTag(geometry.name.IsEmpty() ? MODEL_TAG_COMBINED : MODEL_TAG_PLAIN));
    IModelApplyTint(model);
    IModelApplyMaterials(model);
    return true;
}

void StartLife(CModel& model) {
    const ModelSkeleton& skeleton = *model.skeleton;
    if (!model.Has(MODEL_CREATE_NO_SOUNDS)) model.sounds.StartLoops(skeleton, model.GetPlacement());
    model.Set(MODEL_FLAG_SOUNDS_PLAYING, model.sounds.IsPlaying());
    const TArray<ModelEvent>& events = skeleton.data.events;
    if (!events.IsEmpty() && events.Top().time == MODEL_EVENT_AT_BUILD)
        IModelSpawn(model, skeleton, events.Top());
}

// Gives the model the geometry, in place of any that it had.
void Build(CModel& model, std::shared_ptr<CModelGeometry> geometry) {
    TArray<uint32_t> linkKeys;
    for (const ModelLinkedChild& link : model.links) linkKeys.Add(model.GetRig().points[link.point].key);
    model.flags = (model.flags & ~BUILT_FLAGS) | MODEL_FLAG_CHANGED;
    model.awaitsParts = false;
    model.impostor = nullptr;
    model.dynamics = nullptr;
    model.opaqueSet = model.fadeSet = nullptr;
    model.detailLevel = 0;
    model.hiding = 0;
    model.visibilityMask = ~0u;
    model.geometry = std::move(geometry);

    if (!BuildGraphics(model))
        model.grModel = GrBuildRingModel({0, 0}, PERSON.radius, -PERSON.upper, 0, PLACEHOLDER_SIDES,
                                         GrBuildColorMaterial(0xFFFFFFFF));
    GrModelSetLayer(model.grModel, model.layer);
    // Where a rig has the skeleton's own points, they come first, and stay as they were until the next frame.
    model.points.SetCount(model.GetRig().points.Count());
    for (ModelPointState& point : model.points) point.isVisible = true;
    IModelRestoreLinks(model, linkKeys);
    IModelRebuildDisplay(model);
    if (model.Has(MODEL_FLAG_LOADED) && !std::exchange(model.wasLoaded, true)) StartLife(model);
}

std::shared_ptr<CModelGeometry> MakeEmptyGeometry() {
    return std::make_shared<CModelGeometry>(FilePath(), ModelGeometryData());
}

std::shared_ptr<CModelGeometry> Combine(const CModel& model, std::span<const ModelPart> parts,
                                        std::span<uint32_t> classFlags = {}) {
    const ModelSkeleton& skeleton = *model.skeleton;
    const auto isEmpty = [](const ModelPart& part) { return !part.geometry->SubmodelCount(); };
    if (!skeleton.data.IsValid() || std::ranges::any_of(parts, isEmpty)) return MakeEmptyGeometry();
    if (!(skeleton.data.flags & MODEL_SKELETON_FLAG_COMPOSITED)) {
        LogPrintf(LOG_ERROR, "Model: '%s' is no skeleton for parts", skeleton.name.GetDisplayName());
        return MakeEmptyGeometry();
    }

    std::optional<ModelBlitSlots> given;
    if (model.Has(MODEL_CREATE_GIVEN_TEXTURES)) {
        given.emplace();
        for (uint32_t slot = 0; slot < MODEL_NUM_TEX_BLITIDS; ++slot)
            (*given)[slot] = !!model.blitTextures[slot];
    }
    ModelCombined combined = ModelCombine(skeleton.data, skeleton.name, parts, given);
    if (!classFlags.empty()) std::ranges::copy(combined.classFlags, classFlags.begin());
    return std::make_shared<CModelGeometry>(FilePath(), std::move(combined.geometry),
                                            std::move(combined.rig));
}

}  // namespace

CModel::CModel(std::shared_ptr<ModelSkeleton> newSkeleton, const Coord3f& newPosition, uint32_t createFlags,
               const ModelBlitTextures& textures)
    : skeleton(std::move(newSkeleton)),
      flags((createFlags & MODEL_CREATE_FLAGS) | MODEL_FLAG_ORIENTED),
      position(newPosition),
      impostorDistanceSq(std::numeric_limits<float>::infinity()),
      blitTextures(textures) {
    const ModelSkeletonData& data = skeleton->data;
    const auto [radius, upper, lower] = data.cylinders[0];
    detailScale = PERSON.upper / std::max(2 * radius, upper - lower);
    if (data.IsValid()) players = CModelPlayers(data.sequences[0]);
    if (Has(MODEL_CREATE_NO_TEXTURE_WAIT)) textureWait = MODEL_WAIT_OVER;
    hasEvents = !data.soundEvents.IsEmpty() || std::ranges::any_of(skeleton->files, [](const auto* file) {
        return !file->events.IsEmpty();
    });
    IModelUpdateWorld(*this);
}

CModel::~CModel() {
    while (!links.IsEmpty()) IModelUnlink(*this, links.Count() - 1);
}

HModel IModelCreate(std::shared_ptr<CModelGeometry> geometry, std::shared_ptr<ModelSkeleton> skeleton,
                    const Coord3f& position, uint32_t flags, const ModelBlitTextures& textures) {
    HModel handle = HandleCreate<CModel>(std::move(skeleton), position, flags, textures);
    CModel& model = IModelGet(handle);
    // The geometry that comes with a composited skeleton is a part like any other.
    if (model.skeleton->data.flags & MODEL_SKELETON_FLAG_COMPOSITED && !geometry->name.IsEmpty())
        geometry = Combine(model, {{{&geometry->data, geometry->name}}});
    Build(model, std::move(geometry));
    if (!model.Has(MODEL_CREATE_NO_IMPOSTOR)) IModelCreateImpostor(model);
    return handle;
}

HModel ModelCreate(const FilePath& fileName, const Coord3f& position, uint32_t flags,
                   const ModelBlitTextures& textures) {
    auto [geometry, skeleton] = ModelFileLoad(fileName);
    return IModelCreate(std::move(geometry), std::move(skeleton), position, flags, textures);
}

HModel ModelCreateWithSkeleton(const FilePath& skelFileName, const Coord3f& position, uint32_t flags,
                               const ModelBlitTextures& textures) {
    const HModel model = IModelCreate(MakeEmptyGeometry(), ModelFileLoadSkeleton(skelFileName), position,
                                      flags | MODEL_CREATE_NO_IMPOSTOR, textures);
    IModelGet(model).awaitsParts = true;
    return model;
}

void ModelLoadGeometryFiles(const HModel& handle, std::span<const FilePath> geomFileNames,
                            std::span<uint32_t> classFlags) {
    CModel& model = IModelGet(handle);
    ASSERT(!geomFileNames.empty());
    ASSERT(classFlags.empty() || classFlags.size() >= geomFileNames.size());
    std::ranges::fill(classFlags, 0);
    TArray<std::shared_ptr<CModelGeometry>> held;
    TArray<ModelPart> parts;
    for (const FilePath& name : geomFileNames) {
        held.Add(ModelFileLoadGeometry(name));
        parts.Add({&held.Top()->data, name});
    }
    model.layer = GR_MODEL_LAYER_CHARACTERS;
    Build(model, Combine(model, parts, classFlags));
}

void ModelLoadGeometryFileIds(const HModel& model, std::span<const FileId> fileIds,
                              std::span<uint32_t> classFlags) {
    TArray<FilePath> names;
    for (const FileId id : fileIds) names.Add(id);
    ModelLoadGeometryFiles(model, names, classFlags);
}

void IModelSpawn(CModel& model, const ModelSkeleton& home, const ModelEvent& event) {
    if (event.kind != MODEL_EVENT_SPAWN) return;
    const FilePath name = FileResolveName(home.name, home.data.spawnedModels[event.nameIndex]);
    // A model that is being built isn't linked to its parent yet.
    TArray<FilePath> ancestors = s_spawning;
    const CModel* root = &model;
    for (const CModel* ancestor = &model; ancestor; ancestor = ancestor->parent) {
        ancestors.Add(ancestor->skeleton->name.ToLower());
        root = ancestor;
    }
    if (ancestors.Count() > SPAWN_DEPTH_MAX || std::ranges::count(ancestors, name.ToLower())) {
        LogPrintfThrottled(LOG_ERROR, "Model: '%s' spawns itself", name.GetDisplayName());
        return;
    }
    if (CountHanging(*root) >= SPAWN_COUNT_MAX) {
        LogPrintfThrottled(LOG_ERROR, "Model: '%s' is one too many on '%s'", name.GetDisplayName(),
                           root->skeleton->name.GetDisplayName());
        return;
    }

    std::swap(s_spawning, ancestors);
    const HModel child = ModelCreate(name, {0, 0, 0}, model.flags & MODEL_CREATE_NO_SOUNDS);
    std::swap(s_spawning, ancestors);
    if (const uint32_t key = ModelGetCompanionFileId(child))
        IModelLink(model, key, child,
                   event.time == MODEL_EVENT_AT_BUILD ? EModelLinkFlags{} : MODEL_LINK_REMOVE_WHEN_DONE);
}
