// The object behind a model's handle, and what the files of this folder do to it.
#pragma once

#include "Engine/Model/Impostor/Impostor.h"
#include "Engine/Model/Material/ModelEffectSet.h"
#include "Engine/Model/Model.h"
#include "Engine/Model/ModelDynamics.h"
#include "Engine/Model/ModelSounds.h"
#include "Engine/Model/ModelWorld.h"

// What graphics models are tagged with, beside the id of the skeleton's file.
enum EModelTag : uint32_t {
    MODEL_TAG_IMPOSTOR = 0xC0000000,
    MODEL_TAG_DISPLAY = 0xD0000000,
    MODEL_TAG_COMBINED = 0xE0000000,
    MODEL_TAG_PLAIN = 0xF0000000,
};

struct ModelLinkedChild {
    HModel model;
    uint32_t point;
    GrMatrix frame;  // the point's, as it was last posed
};

enum EModelTextureWait : uint8_t {
    MODEL_WAIT_UNKNOWN,
    MODEL_WAIT_WAITING,
    MODEL_WAIT_FADING_IN,
    MODEL_WAIT_OVER,
};

class CModel final : public CHandleObject, public IModelPassageListener {
public:
    CModel(std::shared_ptr<ModelSkeleton> skeleton, const Coord3f& position, uint32_t flags,
           const ModelBlitTextures& textures);
    ~CModel() override;

    bool Has(uint32_t flag) const { return flags & flag; }
    void Set(uint32_t flag, bool isSet) { flags = isSet ? flags | flag : flags & ~flag; }
    uint32_t GetTag(EModelTag kind) const { return skeleton->name.GetFileId() | kind; }
    const ModelRig& GetRig() const { return Has(MODEL_FLAG_LOADED) ? geometry->GetRig() : skeleton->rig; }
    GrMatrix GetPlacement() const;  // without the scale
    void OnPassage(const ModelSequence& sequence, int32_t from, int32_t to) override;

    // Members go in the reverse order: first what borrows from the files' data, then that, and then the
    // count.
    ModelCount count;
    const std::shared_ptr<ModelSkeleton> skeleton;
    std::shared_ptr<CModelGeometry> geometry;

    // What a frame looks at even when nothing has changed stands together.
    uint32_t flags;  // EModelFlags and EModelCreateFlags
    Coord3f position;
    float detailScale;         // makes the squared distance that of a person
    float impostorDistanceSq;  // from which it is one
    uint32_t hiding = 0;       // the EModelAnimateFlags that hid something in the last frame
    uint8_t detailLevel = 0;
    uint8_t alpha = 255;
    uint8_t appliedAlpha = 255;  // less while it fades in, or into its impostor
    EModelTextureWait textureWait = MODEL_WAIT_UNKNOWN;
    bool movesByItself = false;  // even while its sequences stand still
    bool hasEvents = false;
    HGrModel grModel, displayModel;
    std::unique_ptr<CModelImpostor> impostor;
    TArray<ModelLinkedChild> links;
    CModelPlayers players;

    Coord3f forward = MODEL_FORWARD, up = MODEL_UP;
    float scale = 1;
    GrMatrix world;  // from its placement, or from the point that it hangs on
    CModel* parent = nullptr;
    TArray<ModelPointState> points;  // one for each of the rig's
    uint32_t visibilityMask = ~0u;
    uint32_t layer = 0;
    bool awaitsParts = false;  // a bare skeleton is no fault, and shows no placeholder
    bool wasLoaded = false;    // what happens once, when it first has something to draw, has happened

    std::unique_ptr<CModelDynamics> dynamics;
    CModelSounds sounds;

    ModelBlitTextures blitTextures;
    ModelEffectSet effects;
    std::shared_ptr<const CMdlMtlSet> opaqueSet, fadeSet;
    std::array<Coord4f, MODEL_PARAMS> params = {{{}, {}, {}, {0.4f, 0.4f, 0.5f, 1}}};
    int64_t texturesReadyAt = 0;
    EModelDisplayMode displayMode = MODEL_DISPLAY_NONE;
    EModelTextureView textureView = MODEL_VIEW_TEXTURES;
};

inline CModel& IModelGet(const HModel& iModel) {
    ASSERT(iModel);
    return *HandleGetObject(iModel);
}

// ModelCreate.cpp
HModel IModelCreate(std::shared_ptr<CModelGeometry> geometry, std::shared_ptr<ModelSkeleton> skeleton,
                    const Coord3f& position, uint32_t flags, const ModelBlitTextures& textures = {});
// Makes a model of the file and links it, unless that file is what led to this model.
void IModelSpawn(CModel& model, const ModelSkeleton& home, const ModelEvent& event);

// ModelPlacement.cpp
void IModelPlace(CModel& model, const Coord3f& position, const Coord3f& forward, const Coord3f& up,
                 bool isOriented);
void IModelUpdateWorld(CModel& model);

// ModelSequences.cpp
void IModelPlay(CModel& model, uint32_t id, uint32_t flags);

// ModelLinks.cpp
void IModelLink(CModel& parent, uint32_t key, const HModel& child, uint32_t flags);
void IModelUnlink(CModel& parent, size_t link);
// After its graphics model and its points have been made anew. `keys` has the key of each link's point.
void IModelRestoreLinks(CModel& model, std::span<const uint32_t> keys);
float IModelStopEffects(CModel& model, bool retire);

// ModelLooks.cpp, for loaded models.
// Loads textures and takes the material sets, but doesn't put them on the graphics model.
void IModelAcquireMaterials(CModel& model);
// For all parts, when the model is built. Streaks keep it.
void IModelApplyTint(const CModel& model);
void IModelApplyMaterials(CModel& model);
bool IModelMtlsAreLoaded(const CModel& model);
void IModelSetAlpha(CModel& model, uint8_t alpha);
void IModelSetAppliedAlpha(CModel& model, uint8_t alpha);
void IModelAnimateLooks(CModel& model, const ModelMoment& moment);

// ModelVisibility.cpp, for loaded models. Flags are EModelAnimateFlags.
void IModelUpdateDetailAndHiding(CModel& model, const ModelWorld& world, uint32_t flags);
void IModelApplyVisibility(CModel& model);

// ModelDisplay.cpp
void IModelRebuildDisplay(CModel& model);

// ModelImpostor.cpp
void IModelCreateImpostor(CModel& model);
