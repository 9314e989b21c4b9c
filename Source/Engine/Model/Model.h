// Models: the people and things that stand and move on the ground. A model is one placed and animated copy of
// a model file; all copies share what was read from the file. It lives as long as a handle to it, or a link.
//
//     const HModel guard = ModelCreate(GUARD_MODEL, position);
//     ModelLink(guard, RIGHT_HAND, ModelCreateAt(TORCH_MODEL, {}));
//     ModelPlaySequence(guard, WALK);
//
//     ModelUpdate(seconds);                       // once in each frame
//     ModelViewSet(eye, direction);               // once for each view
//     ModelAnimate(guard, seconds, &drawList);    // once for each model in it
//     GrModelListSetCamera(drawList);
//     GrDeviceRenderModels(drawList);
//
// Making a model never fails: a file that is missing or damaged gives a white post that ModelIsLoaded tells
// apart, and a line in the log. Models face +y, and up is −z. All on the interactive thread; Data/ModelFile.h
// has what can be known of a file without a model, on any thread.
#pragma once

#include <array>
#include <optional>

#include "Base/File/FilePath.h"
#include "Engine/Gr/Scene/GrModel.h"
#include "Engine/Model/Format/ModelMaterial.h"
#include "Engine/Model/Format/ModelTrack.h"
#include "Engine/Model/ModelFlags.h"

class CModel;
using HModel = THandle<CModel>;

using ModelBlitTextures = std::array<HGrTexture, MODEL_NUM_TEX_BLITIDS>;

constexpr Coord3f MODEL_FORWARD = {0, 1, 0};
constexpr Coord3f MODEL_UP = {0, 0, -1};

// The module

// The effects file (0 for none) and a second one for models on disk, before the first model is made.
void ModelEffectsLoad(FileId fileId, const FilePath& path = {});
// After the graphics device has come, and before it goes.
void ModelImpostorsInit();
void ModelImpostorsRelease();
// After the last model has gone.
void ModelShutdown();
// Whether what was read from files stays for a while even when there is no model at all.
void ModelSetKeepUnusedData(bool keep);

// Once in each frame: the clock of everything that loops by itself, and the module's housekeeping.
void ModelUpdate(float seconds);
void ModelSetWind(const Coord3f& wind);

// The viewer, by whom detail levels and impostors are chosen and to whom billboards turn. Views are a stack:
// one that is drawn inside another pushes first.
void ModelViewSet(const Coord3f& eye, const Coord3f& direction);
void ModelViewPush();
void ModelViewPop();

// Counted switches: each call raises or lowers one by one, and it acts while it is above 0.
int ModelDisableImpostors(bool raise);  // returns the change
void ModelForceFullDetail(bool raise);
void ModelSuppressMaterialWait(bool raise);  // models are drawn before their textures are there

// Whether lit textures are doubled in brightness, for maps whose lights are halved. Of models made later.
void ModelSetModulate2x(bool on);
bool ModelGetModulate2x();
void ModelToggleDebugFlag();

// Making models. Flags are EModelCreateFlags.

// Waits for the file, unless ModelPreload has said that it's there.
HModel ModelCreate(const FilePath& fileName, const Coord3f& position, uint32_t flags = 0,
                   const ModelBlitTextures& textures = {});
inline HModel ModelCreateAt(const FilePath& fileName, const Coord3f& position) {
    return ModelCreate(fileName, position);
}
// Starts reading the file, and then keeps it for a while. False as long as ModelCreate would have to wait.
bool ModelPreload(const FilePath& fileName);

// A skeleton without anything to draw, and then, as often as needed, the parts that are combined on it. Links
// and sequences outlast a change of parts. `classFlags`, if given, gets each part's, or 0 for a part that
// doesn't fit the skeleton.
HModel ModelCreateWithSkeleton(const FilePath& skelFileName, const Coord3f& position, uint32_t flags = 0,
                               const ModelBlitTextures& textures = {});
void ModelLoadGeometryFiles(const HModel& model, std::span<const FilePath> geomFileNames,
                            std::span<uint32_t> classFlags = {});
void ModelLoadGeometryFileIds(const HModel& model, std::span<const FileId> fileIds,
                              std::span<uint32_t> classFlags = {});

// The pieces of simple models, for those who draw them by the thousand without making models.
struct ModelClusterInfo {
    struct Entry {
        HGrGeoset geoset;  // null for a file that is missing, or isn't one geoset with one blended texture
        uint32_t textureIndex = 0;
        bool sways = false;
    };
    TArray<Entry> entries;        // one for each file
    TArray<HGrTexture> textures;  // each once, as blit sources
};
ModelClusterInfo ModelGetClusterInfo(std::span<const FilePath> fileNames);

// Each frame

// Moves the model and those linked to it on by so much time, and appends what is to be drawn. Without a list
// only its own sequences go on, and nothing is posed. Flags are EModelAnimateFlags; the result is
// EModelFlags, of which MODEL_FLAG_CHANGED says whether anything moved.
uint32_t ModelAnimate(const HModel& model, float seconds, TArray<HGrModel>* drawList, uint32_t flags = 0);

// Placement

// Forward and up are unit vectors. Mind that an upright model faces `forward`, but a tilted one leans another
// way than `up` says: see ModelPlacementMatrix.
void ModelSetPosition(const HModel& model, const Coord3f& position, const Coord3f& forward,
                      const Coord3f& up);
void ModelSetPositionForward(const HModel& model, const Coord3f& position, const Coord3f& forward);
void ModelMoveTo(const HModel& model, const Coord3f& position);  // and faces +y again
constexpr bool ModelIsScale(float scale) { return scale > 0 && scale < 10'000; }
void ModelSetScale(const HModel& model, float scale);
float ModelGetScale(const HModel& model);
// The matrix's rows are forward × up, forward and up, each with x and z negated. The props of stored maps are
// placed by that, so it stays. Any thread may call it.
GrMatrix ModelPlacementMatrix(const Coord3f& position, const Coord3f& forward, const Coord3f& up,
                              float scale = 1);

// Sequences. Several may share an id, as variants; an index counts through all. Flags are EModelPlayFlags.

// An id that the model lacks plays its fallback, or else the first sequence.
void ModelPlaySequence(const HModel& model, uint32_t id, uint32_t flags = 0);
void ModelPlaySequenceIndex(const HModel& model, uint32_t seqIndex, uint32_t flags = 0);
// Once, over whatever plays, and by at most the ratio (above 0, up to 1). Times are seconds, and both ramps
// lie within the blend time. Ignored while another such blend runs.
void ModelBlendSequence(const HModel& model, uint32_t seqIndex, float startOffset, float blendTime,
                        float rampInTime, float rampOutTime, float blendRatio);
// A layer moves only the bones that its sequence lists, such as a jaw.
void ModelAddLayerSequence(const HModel& model, uint32_t id, float weight, uint32_t flags = 0);
void ModelSetLayerSequenceTime(const HModel& model, uint32_t id, float fraction);
void ModelRemoveLayerSequence(const HModel& model, uint32_t id);

struct ModelFallbackSequence {
    uint32_t id, replacement;
};
// For all models, once.
void ModelSetFallbackSequences(std::span<const ModelFallbackSequence> fallbacks);

struct ModelSequenceRange {
    uint32_t count, first;
};
ModelSequenceRange ModelGetSequenceRange(const HModel& model, uint32_t id);
struct ModelSequenceInfo {
    uint32_t id;
    int32_t ticks;  // its length, in MODEL_TICKS_PER_SECOND
    float seconds;
    float value;  // what the file says of it, such as the speed for which a walk was made
};
// All 0 for a model without sequences.
ModelSequenceInfo ModelQuerySequence(const HModel& model, uint32_t seqIndex);
std::span<const ModelActionPoint> ModelGetSequenceActionPoints(const HModel& model, uint32_t seqIndex);
// Appends the id of each, in ascending order.
void ModelListSequences(const HModel& model, TArray<uint32_t>& ids);

// Links. Flags are EModelLinkFlags.

// The child hangs from the parent's first attachment point with the key, and is animated and drawn with it.
// Nothing happens when there is no such point, the child is linked already, or the parent hangs from it.
void ModelLink(const HModel& parent, uint32_t key, const HModel& child, uint32_t flags = 0);
void ModelUnlink(const HModel& parent, uint32_t key, const HModel& child);
void ModelListAttachKeys(const HModel& model, TArray<uint32_t>& keys);
// Appends where each attachment point with the key is in the world, and which way it faces. Until the model
// is posed, that is where the model is.
void ModelGetLinkPoints(const HModel& model, uint32_t key, TArray<Coord3f>& positions,
                        TArray<Coord3f>* directions = nullptr);
constexpr uint32_t MODEL_TARGET_CAMERA = 2;  // the only kind that models know
std::optional<GrSphere> ModelGetTargetPoint(const HModel& model, uint32_t kind);

// Looks

void ModelSetAlpha(const HModel& model, uint8_t alpha);
void ModelSetLayer(const HModel& model, uint32_t layer);
// 0 is the file's own; infinity makes it never an impostor.
void ModelSetImpostorDistance(const HModel& model, float distance);
void ModelSetShaderParam(const HModel& model, EModelShaderParam param, const Coord4f& value);
// Up to four at once, from 1 to 255; what they do stands in the effects file.
void ModelAddEffect(const HModel& model, uint32_t id);
void ModelRemoveEffect(const HModel& model, uint32_t id);
// Stops making particles, also in linked models; `retire` hides all but the particles that there are. Returns
// the seconds until the last one dies.
float ModelStopEffects(const HModel& model, bool retire);

// Null gives the model a new copy of its file's texture.
void ModelSetTexture(const HModel& model, uint32_t blitTexId, const HGrTexture& texture);
struct ModelTexture {
    HGrTexture texture;  // the model's own, to paint in; null if it can't be
    HGrTexture mask;     // the file's second one for the slot, which says where dye goes; often null
};
ModelTexture ModelGetTexture(const HModel& model, uint32_t blitTexId);
void ModelRestoreTexture(const HModel& model, uint32_t blitTexId);  // undoes the painting
HGrTexture ModelDefaultTexture(uint32_t textureFlags = 0);          // small and white

// For looking into models.
void ModelSetDisplayMode(const HModel& model, EModelDisplayMode mode);
bool ModelSetTextureView(const HModel& model, EModelTextureView view);

// Sounds

// For the sounds that the model plays, now and later.
void ModelSetSoundVariable(const HModel& model, uint32_t key, int32_t value);
// Appends the sound files that the model has for a key.
void ModelGetFiles(const HModel& model, uint32_t key, TArray<FilePath>& files);

// Questions

bool ModelIsLoaded(const HModel& model);
bool ModelIsPosed(const HModel& model);
const FilePath& ModelGetFileName(const HModel& model);  // of its skeleton
uint32_t ModelGetClassFlags(const HModel& model);       // of its geometry: see Format/ModelRecords.h
uint32_t ModelGetSkeletonFlags(const HModel& model);
// The key of the attachment point from which the model wants to hang; 0 for none.
uint32_t ModelGetCompanionFileId(const HModel& model);
float ModelGetSkeletonScale(const HModel& model);

// About the model's origin, unscaled. Heights count upward.
struct ModelBounds {
    float radius, upper, lower;
};
constexpr uint32_t MODEL_NUM_BOUNDS = 3;
ModelBounds ModelGetBoundingCylinder(const HModel& model, uint32_t index);

// A camera of the model's file, at the time of the sequence that plays.
struct ModelCameraView {
    Coord3f position = {0, 0, 0};
    Coord4f orientation = {-0.70710677f, 0, 0, 0.70710677f};  // a quaternion
    float value = 1;                                          // the field of view
};
ModelCameraView ModelGetCamera(const HModel& model, uint32_t key);

// Collision meshes, which are numbered from 1 as layers.

// The height of the layer's topmost surface above or below the point.
std::optional<float> ModelQueryHeight(const HModel& model, const Coord3f& point, uint32_t layer,
                                      float radius);
// Whether a layer is nearer than `distance`, which becomes the hit's. `layer` becomes the first that is, or
// 0. The direction is a unit vector.
bool ModelIntersectRay(const HModel& model, const Coord3f& origin, const Coord3f& direction, float radius,
                       float& distance, uint32_t& layer);
// The layer's triangles above and below the point, in the world; null when there are none. They are made anew
// only when they differ from those that the checksum stands for. Returns whether they were.
bool ModelQueryCollision(const HModel& model, const Coord3f& point, uint32_t layer, float radius,
                         HGrGeoset& geoset, uint32_t& checksum);
