// A model as its maker describes it, and the writer that turns that into a compact model file. Positions are
// in the model's frame at rest, times in seconds, and files are named by id. The writer does the chores:
// groups, sorting, attachment points for effects, one time line for all sequences.
//
//     ModelDesc sign = {.bones = {{}, {POST, At(0, 20, 90)}}};
//     sign.meshes.Add({post + board.OnBones({BOARD}), LookPainted(SIGN_TEXTURE)});
//     sign.sequences.Add({.seconds = 3, .motions = {{BOARD, ModelKeysOf(3, 12, Swing)}}});
//     return ModelWrite(sign);
//
// What the format can't hold is the maker's mistake, and fatal.
#pragma once

#include "Engine/Model/Format/ModelInfo.h"
#include "Engine/Model/Format/ModelTrack.h"
#include "Sandbox/Content/Model/ModelLook.h"
#include "Sandbox/Content/Shape/Shapes.h"

constexpr uint32_t MODEL_SEQUENCE_REST = 0x33E46F23;

// Bones stand in the order of a walk through their tree: a bone's parent is the bone before it, or an
// ancestor of that one.
struct ModelBoneDesc {
    uint32_t parent = MODEL_NO_BONE;
    Coord3f pivot{};
    uint32_t flags = 0;  // MODEL_BONE_BILLBOARD and MODEL_BONE_BILLBOARD_UPRIGHT
};

// A place that moves with a bone.
struct ModelSpot {
    Coord3f position{};
    uint32_t bone = 0;
};

// `visibility` is a number from 1 to 31 that sequences can hide; 0 is always there.
struct ModelPointDesc {
    uint32_t key;
    ModelSpot spot = {};
    uint32_t visibility = 0;
};

struct ModelMeshDesc {
    Mesh mesh;
    ModelLook look;
    uint32_t flags = 0;  // EModelCompactGeosetFlags; tangents and bitangents are worked out
    uint32_t visibility = 0;
};

struct ModelClothDesc {
    Mesh mesh;  // without two vertices at one place
    ModelLook look;
    // How firmly a vertex follows its bones: 1 is locked, 0 hangs free.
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
// The colours of its look go over the particles' ages.
struct ModelCloudDesc {
    ModelLook look;
    GrCloudDesc desc;  // but for its transform
    TArray<ModelEmitterDesc> emitters;
    TModelKeys<float> sizes = {};    // over the particles' ages, times their scale
    uint32_t frame = MODEL_NO_BONE;  // the bone that carries living particles along; none: they stay behind
    GrCloudFlipbook flipbook = {};
    TArray<GrCloudObstacle> obstacles = {};
    uint32_t visibility = 0;
};

struct ModelBoltEnd {
    ModelSpot spot;
    EGrLightningShape shape = GR_LIGHTNING_BALL;
    GrRange size = {0, 0};
    float period = 0.2f;  // of a source
};
// The colours of its look go over the bolts' ages.
struct ModelLightningDesc {
    ModelLook look;
    GrLightningDesc desc;  // but for its transform
    TArray<ModelBoltEnd> sources, targets;
    uint32_t flags = 0;  // EModelLightningFlags
};

// It takes the colours of its look.
struct ModelStreakDesc {
    ModelLook look;
    GrStreakEmitterDesc desc;
    ModelSpot from, to;
    uint32_t visibility = 0;
};

// An omni light; a bone carries at most one. Keys start anew with each sequence, as do those of cameras.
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
// It only moves in a model that has a mesh or an effect, which may be hidden.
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

// Turns are about the bone's pivot; moves and turns are in its parent's frame. Without keys it rests.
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
    uint32_t id = MODEL_SEQUENCE_REST;  // several with one id are variants
    float seconds = 1;
    TArray<ModelMotion> motions = {};
    float loopStart = 0;      // where it goes on after its end
    bool blendsSeam = false;  // for a loop that doesn't end as it began
    float value = 0;          // for the game, such as the speed that a walk was made for
    bool isLayer = false;     // it can be played over others, on the bones that it moves
    TArray<ModelActionPoint> actionPoints = {};
    TArray<ModelSoundDesc> sounds = {};
    TModelKeys<FileId> spawns = {};   // models that appear, each at the point that its own `linkKey` names
    TArray<ModelHiding> hidden = {};  // in the order of time
};

struct ModelTexAnimationDesc {
    uint32_t id;  // layers name it
    TModelKeys<Coord3f> offsets = {}, scales = {};
    bool isBySequence = false;  // otherwise it loops
};

// The skeleton, the parts and the animation files of one figure all have the same parents for their bones. An
// animation file is of its skeleton's kind, and has only bones and sequences.
enum EModelKind {
    MODEL_KIND_WHOLE,
    MODEL_KIND_COMPOSITED,  // a skeleton, on which parts are combined
    MODEL_KIND_PART,  // meshes, cloth and clouds. What their looks animate is lost: tracks are the skeleton's
};

struct ModelDesc {
    EModelKind kind = MODEL_KIND_WHOLE;
    TArray<ModelBoneDesc> bones = {{}};
    TArray<ModelPointDesc> points = {};
    TArray<ModelSequenceDesc> sequences =
        {};  // none: one of rest, which gives way to those of animation files
    TArray<FileId> animationFiles = {};
    TArray<ModelTexAnimationDesc> texAnimations = {};

    TArray<ModelMeshDesc> meshes = {};
    TArray<ModelClothDesc> cloths = {};
    TArray<ModelCloudDesc> clouds = {};
    TArray<ModelLightningDesc> lightning = {};
    TArray<ModelStreakDesc> streaks = {};
    TArray<ModelLightDesc> lights = {};
    TArray<ModelCameraDesc> cameras = {};
    TArray<ModelSoundDesc> sounds = {};                  // that play all the time
    TArray<std::pair<uint32_t, FileId>> soundKeys = {};  // that the game asks for
    FileId companion = 0;                                // a model that hangs from it for good

    // For maps: surfaces to walk on, which count as layers from 1; where walkers can't go; what blocks sight.
    TArray<Mesh> floors = {};
    TArray<ModelOutlinePoint> outlines = {};
    TArray<ModelSightSolid> solids = {};

    TArray<ModelCylinder> cylinders = {};  // none: the one round its meshes
    std::array<float, 2> costLimits = {};  // of the reduced detail levels: see MeshReduce.h; 0: none
    bool allowsImpostors = false;
    float impostorDistance = 0;
    uint32_t geometryClass = 0, skeletonClass = 0;  // EModelGeometryClass, EModelSkeletonClass
    uint32_t linkKey = 0;
    float scale = 0;
    ByteArray image = {}, imageMask = {};  // texture files, for the interface

    // A closed outline on the ground that walkers go round.
    void AddOutline(const Outline& corners);
    // As ground cover it is a circle that walkers go round. After its meshes have been added.
    void SetObstacle(float radius, float height);
    // An upright prism over a convex outline.
    void AddSolid(const Outline& corners, float bottomHeight, float topHeight,
                  uint32_t flags = MDLEXP_SIGHT_FLAGS[0]);
};

ByteArray ModelWrite(const ModelDesc& model);
