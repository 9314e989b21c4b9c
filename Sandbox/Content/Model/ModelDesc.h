// The description of a model, and the writer that converts it to a compact model file. Positions are in the
// model's frame at rest, times are in seconds, and files are identified by id. The writer adds groups,
// sorting, attachment points for effects, and one time line for all sequences.
//
//     ModelDesc sign = {.bones = {{}, {POST, At(0, 20, 90)}}};
//     sign.meshes.Add({post + board.OnBones({BOARD}), LookPainted(SIGN_TEXTURE)});
//     sign.sequences.Add({.seconds = 3, .motions = {{BOARD, ModelKeysOf(3, 12, Swing)}}});
//     return ModelWrite(sign);
//
// Anything that the format can't store is fatal.
#pragma once

#include "Engine/Model/Format/ModelInfo.h"
#include "Engine/Model/Format/ModelTrack.h"
#include "Sandbox/Content/Model/ModelLook.h"
#include "Sandbox/Content/Shape/Shapes.h"

constexpr uint32_t MODEL_SEQUENCE_REST = 0x33E46F23;

// Bones are in depth-first order: the parent of a bone is the bone before it, or one of that bone's
// ancestors.
struct ModelBoneDesc {
    uint32_t parent = MODEL_NO_BONE;
    Coord3f pivot{};
    uint32_t flags = 0;  // MODEL_BONE_BILLBOARD and MODEL_BONE_BILLBOARD_UPRIGHT
};

// A position that moves with a bone.
struct ModelSpot {
    Coord3f position{};
    uint32_t bone = 0;
};

// `visibility` is a number from 1 to 31 by which sequences can hide the point. 0 is always visible.
struct ModelPointDesc {
    uint32_t key;
    ModelSpot spot = {};
    uint32_t visibility = 0;
};

struct ModelMeshDesc {
    Mesh mesh;
    ModelLook look;
    uint32_t flags = 0;  // EModelCompactGeosetFlags; those for tangents and bitangents are set automatically
    uint32_t visibility = 0;
};

struct ModelClothDesc {
    Mesh mesh;  // no two vertices may have the same position
    ModelLook look;
    // How closely a vertex follows its bones: 1 is fixed, 0 hangs freely.
    std::function<float(const MeshVertex&)> hold;
    TArray<GrClothCollider> colliders = {};  // `transformIndex` is a bone
    float weight = 1;
    uint8_t rigidness = 4;
    bool resistsBending = true;
    uint32_t visibility = 0;
};

struct ModelEmitterDesc {
    ModelSpot spot;
    GrCloudEmitterDesc desc;
};
// The look's colours apply to the particles' ages.
struct ModelCloudDesc {
    ModelLook look;
    GrCloudDesc desc;  // except for its transform
    TArray<ModelEmitterDesc> emitters;
    TModelKeys<float> sizes = {};    // by the particles' ages, multiplied by their scale
    uint32_t frame = MODEL_NO_BONE;  // the bone that moves living particles; none: they stay behind
    GrCloudFlipbook flipbook = {};
    TArray<GrCloudObstacle> obstacles = {};
    uint32_t visibility = 0;
};

struct ModelBoltEnd {
    ModelSpot spot;
    EGrLightningShape shape = GR_LIGHTNING_BALL;
    GrRange size = {0, 0};
    float period = 0.2f;  // for a source
};
// The look's colours apply to the bolts' ages.
struct ModelLightningDesc {
    ModelLook look;
    GrLightningDesc desc;  // except for its transform
    TArray<ModelBoltEnd> sources, targets;
    uint32_t flags = 0;  // EModelLightningFlags
};

// Uses the colours of its look.
struct ModelStreakDesc {
    ModelLook look;
    GrStreakEmitterDesc desc;
    ModelSpot from, to;
    uint32_t visibility = 0;
};

// An omnidirectional light; a bone can have only one. The keys of lights and cameras restart with each
// sequence.
struct ModelLightDesc {
    ModelSpot spot;
    uint32_t color = 0xFFFFFF;
    float intensity = 1;
    float nearDistance = 0, farDistance = 0;
    TModelKeys<float> intensities = {};
    uint32_t visibility = 0;
};

struct ModelShot {
    Coord3f eye, target;
    float fieldOfView = 1;  // in radians
};
// A camera moves only if the model has a mesh or an effect, which may be hidden.
struct ModelCameraDesc {
    uint32_t key;
    TModelKeys<ModelShot> shots;
};

struct ModelSoundDesc {
    FileId file;
    float seconds = 0;
    float range = 0;
    Coord3f offset{};
};

// Turns are about the bone's pivot. Moves and turns are in the parent's frame. Without keys, the bone rests.
struct ModelMotion {
    uint32_t bone;
    TModelKeys<Turn> turns = {};
    TModelKeys<Coord3f> moves = {}, scales = {};
};
struct ModelHiding {
    uint32_t visibility;
    float from = 0, to = INFINITY;
};
struct ModelSequenceDesc {
    uint32_t id = MODEL_SEQUENCE_REST;  // sequences with the same id are variants
    float seconds = 1;
    TArray<ModelMotion> motions = {};
    float loopStart = 0;      // where the sequence continues after its end
    bool blendsSeam = false;  // for a loop whose end differs from its start
    float value = 0;          // used by the game, for example the speed for which a walk was made
    bool isLayer = false;     // can be played on top of others, for the bones that it moves
    TArray<ModelActionPoint> actionPoints = {};
    TArray<ModelSoundDesc> sounds = {};
    TModelKeys<FileId> spawns = {};   // models that appear, each at the point that its `linkKey` names
    TArray<ModelHiding> hidden = {};  // sorted by time
};

struct ModelTexAnimationDesc {
    uint32_t id;  // layers refer to it
    TModelKeys<Coord3f> offsets = {}, scales = {};
    bool isBySequence = false;  // otherwise it loops independently of sequences
};

// The skeleton, the parts and the animation files of a figure must all have the same bones with the same
// parents. An animation file has the skeleton's kind, and contains only bones and sequences.
enum EModelKind {
    MODEL_KIND_WHOLE,
    MODEL_KIND_COMPOSITED,  // a skeleton with which parts are combined
    MODEL_KIND_PART,  // meshes, cloth and clouds. Their looks can't be animated: only skeletons have tracks
};

struct ModelDesc {
    EModelKind kind = MODEL_KIND_WHOLE;
    TArray<ModelBoneDesc> bones = {{}};
    TArray<ModelPointDesc> points = {};
    TArray<ModelSequenceDesc> sequences =
        {};  // without any: one resting sequence, unless animation files have one
    TArray<FileId> animationFiles = {};
    TArray<ModelTexAnimationDesc> texAnimations = {};

    TArray<ModelMeshDesc> meshes = {};
    TArray<ModelClothDesc> cloths = {};
    TArray<ModelCloudDesc> clouds = {};
    TArray<ModelLightningDesc> lightning = {};
    TArray<ModelStreakDesc> streaks = {};
    TArray<ModelLightDesc> lights = {};
    TArray<ModelCameraDesc> cameras = {};
    TArray<ModelSoundDesc> sounds = {};                  // played all the time
    TArray<std::pair<uint32_t, FileId>> soundKeys = {};  // played by the game
    FileId companion = 0;                                // a model that is always attached

    // For maps: floors, which count as layers from 1; outlines that walkers can't enter; solids that block
    // sight.
    TArray<Mesh> floors = {};
    TArray<ModelOutlinePoint> outlines = {};
    TArray<ModelSightSolid> solids = {};

    TArray<ModelCylinder> cylinders = {};  // without any: one around its meshes
    std::array<float, 2> costLimits = {};  // for the reduced detail levels: see MeshReduce.h; 0 for none
    bool allowsImpostors = false;
    float impostorDistance = 0;
    uint32_t geometryClass = 0, skeletonClass = 0;  // EModelGeometryClass, EModelSkeletonClass
    uint32_t linkKey = 0;
    float scale = 0;
    ByteArray image = {}, imageMask = {};  // texture files for the interface

    // Adds a closed outline on the ground that walkers can't enter.
    void AddOutline(const Outline& corners);
    // Makes a model of the ground cover block walkers, as a circle. Call it after adding its meshes.
    void SetObstacle(float radius, float height);
    // Adds an upright prism with a convex base.
    void AddSolid(const Outline& corners, float bottomHeight, float topHeight,
                  uint32_t flags = MDLEXP_SIGHT_FLAGS[0]);
};

ByteArray ModelWrite(const ModelDesc& model);
