// The records of model files, byte for byte: what the expander, the reader and writers agree on. Code that
// only uses a model wants ModelGeometry.h and ModelSkeleton.h.
//
// The archive holds a model in compact form. Expanding it gives two more chunk files, which are kept as
// further streams of the same file id. A record named ModelCompact… exists only in the compact form.
#pragma once

#include <cstdint>

#include "Base/Rtl/Math.h"
#include "Engine/Gr/Ddi/DdiStage.h"
#include "Engine/Gr/Effects/GrCloth.h"
#include "Engine/Gr/Effects/GrCloud.h"
#include "Engine/Gr/Effects/GrLightning.h"
#include "Engine/Gr/Effects/GrStreak.h"

enum EModelStream : uint32_t {
    MODEL_STREAM_COMPACT = 0,
    MODEL_STREAM_IMAGE = 1,
    MODEL_STREAM_EXPANDED = 2,
    MODEL_STREAM_INFO = 11,
    MODEL_STREAM_SECOND_IMAGE = 12,
};

enum EModelChunk : uint32_t {
    MODEL_CHUNK_COMPACT_GEOMETRY = 3000,
    MODEL_CHUNK_COMPACT_SKELETON = 3001,
    MODEL_CHUNK_COMPACT_OUTLINES = 3002,
    MODEL_CHUNK_COMPACT_TEXTURES = 3003,
    MODEL_CHUNK_COMPACT_SOUNDS = 3004,
    MODEL_CHUNK_COMPACT_ANIMATION_FILES = 3005,
    MODEL_CHUNK_COMPACT_CAMERAS = 3006,
    MODEL_CHUNK_COMPACT_SIGHT_SOLIDS = 3007,
    MODEL_CHUNK_COMPACT_MATERIAL_FILES = 3008,
    MODEL_CHUNK_COMPACT_SPAWNED_MODELS = 3009,

    MODEL_CHUNK_GEOMETRY = 4000,
    MODEL_CHUNK_SKELETON = 4001,
    MODEL_CHUNK_IMAGE = 4003,     // stands in the compact file, as does the second one
    MODEL_CHUNK_OUTLINES = 4004,  // in the information stream
    MODEL_CHUNK_TEXTURES = 4005,
    MODEL_CHUNK_SOUNDS = 4006,
    MODEL_CHUNK_CYLINDERS = 4007,  // in the information stream
    MODEL_CHUNK_ANIMATION_FILES = 4008,
    MODEL_CHUNK_CAMERAS = 4009,
    MODEL_CHUNK_SECOND_IMAGE = 4010,
    MODEL_CHUNK_SIGHT_SOLIDS = 4011,  // in the information stream
    MODEL_CHUNK_CLASS_FLAGS = 4012,   // in the information stream
    MODEL_CHUNK_MATERIAL_FILES = 4013,
    MODEL_CHUNK_SPAWNED_MODELS = 4014,
};

constexpr uint32_t MODEL_FILE_VERSION = 38;  // of geometry and skeleton
constexpr uint32_t MODEL_OUTLINES_VERSION = 2;
constexpr uint32_t MODEL_CHUNK_VERSION = 1;  // of all other chunks that have one

constexpr uint32_t MODEL_MAX_GEOSETS = 254;
constexpr uint32_t MODEL_MAX_VERTICES = 0x10000;  // of one mesh
constexpr uint32_t MODEL_MAX_BONES = 1024;
constexpr uint32_t MODEL_MAX_RIGIDNESS = 31;
constexpr uint32_t MODEL_MAX_CLOTH_TEXCOORDS = 4;
constexpr uint32_t MODEL_MAX_LIGHTS = 4;
constexpr uint32_t MODEL_MAX_VISIBILITY_TRACKS = 32;
constexpr uint32_t MDLEXP_MAX_MTL_SHADERS = 16;  // a material has fewer layers than this
constexpr uint32_t MAX_TRANSFORM_IDS = 4;        // bones of one skinning group
constexpr uint32_t MODEL_DETAIL_LEVELS = 3;
constexpr uint32_t MODEL_NO_BONE = 0xFFFFFFFF;  // an effect that moves with the model's own frame

// Parts, skeletons and animation files that were made for each other have equal signatures.
struct ModelSignature {
    uint32_t bones;
    uint32_t visibility;

    bool operator==(const ModelSignature&) const = default;
};

// Geometry

enum EModelGeometrySections : uint32_t {
    MODEL_SECTION_ALWAYS_GROUPS = 0x1,  // no section: every vertex gets a group, as combining needs
    MODEL_SECTION_LIGHTS = 0x2,
    MODEL_SECTION_PARTICLES = 0x4,
    MODEL_SECTION_GEOSETS = 0x8,
    MODEL_SECTION_COLLISION_MESHES = 0x10,
    MODEL_SECTION_CLOTH = 0x20,
    MODEL_SECTION_LIGHT_ANIMATIONS = 0x40,
    MODEL_SECTION_LIGHTNING = 0x80,
    MODEL_SECTION_VISIBILITY_LISTS = 0x100,
    MODEL_SECTION_STREAKS = 0x200,
    MODEL_SECTION_TAGGED_MESHES = 0x400,  // collision meshes behind a word each, which nothing uses
};

enum EModelGeometryClass : uint32_t {
    MODEL_CLASS_NEVER_FADES = 0x40,  // as a prop that stands in the camera's way
    MODEL_CLASS_UNLINKED = 0x200,    // as an effect it stays where it was made
    MODEL_CLASS_SWAYS = 0x1000,      // in the wind, as ground cover
    MODEL_CLASS_TEX_IDENTITY = 0x8000,
    MODEL_CLASS_TEX_PROJECTION = 0x10000,
};

struct ModelCompactGeometryHeader {
    uint32_t version;
    uint32_t reserved0;
    uint32_t sections;  // EModelGeometrySections
    ModelSignature signature;
    uint32_t reserved1;
    uint8_t layeredMaterialCount, binaryMaterialCount;
    uint16_t constantCount;
    uint8_t layerCount, binaryTextureCount;
    uint16_t texTransformCount;
    uint32_t hasBlitIds;
    uint32_t classFlags;
    float costLimits[MODEL_DETAIL_LEVELS - 1];  // of the reduced detail levels; 0: no such level
};
constexpr bool ModelAreMaterialCountsValid(const ModelCompactGeometryHeader& header) {
    return header.layeredMaterialCount != UINT8_MAX && header.layerCount <= INT8_MAX && header.hasBlitIds < 8;
}
struct ModelParticleCounts {
    uint32_t byteCount, cloudCount, emitterCount, obstacleCount;
};
struct ModelGeometryHeader : ModelCompactGeometryHeader {
    uint8_t lightCount, streakSystemCount, streakEmitterCount, padding;
    ModelParticleCounts particles;
    uint32_t geosetCount, visibilityListCount;
    uint16_t collisionMeshCount, taggedMeshCount, lightAnimationCount, lightningSystemCount;
};
static_assert(sizeof(ModelCompactGeometryHeader) == 48 && sizeof(ModelGeometryHeader) == 84);

struct ModelLightColor {
    uint8_t r, g, b;
};
enum EModelLightKind : uint8_t { MODEL_LIGHT_OMNI, MODEL_LIGHT_DIRECTIONAL };
struct ModelLight {
    EModelLightKind kind;
    ModelLightColor color;
    float intensity;
    float nearDistance, farDistance;  // a far distance of 0: no attenuation
    Coord3f vector;                   // the position or direction, in the frame of its bone's pivot
};
// Four tracks follow, with times in seconds.
struct ModelLightAnimationHead {
    uint32_t lightId;  // counted from 1
    uint32_t reserved;
    uint32_t colorCount, intensityCount, nearCount, farCount;
};

enum EModelMaterialBits : uint8_t {
    MDLEXP_MTL_TWO_SIDED = 0x1,
    MDLEXP_MTL_SORT_NEAREST = 0x2,  // both together sort by the middle
    MDLEXP_MTL_SORT_FARTHEST = 0x4,
    MDLEXP_MTL_NO_DEPTH_WRITE = 0x8,
    MDLEXP_MTL_COLOR_BY_SEQUENCE = 0x10,
    MDLEXP_MTL_PARTICLES = 0x20,
};
enum EModelTexBits : uint32_t {
    MDLEXP_TEX_ADD_ARG = 0x1,
    MDLEXP_TEX_MODULATE_ARG = 0x2,
    MDLEXP_TEX_CONSTANT_COLOR = 0x4,
    MDLEXP_TEX_DIFFUSE_COLOR = 0x8,
    MDLEXP_TEX_IDENTITY = 0x10,
    MDLEXP_TEX_OPAQUE = 0x20,
    MDLEXP_TEX_TRANSFORM = 0x40,
    MDLEXP_TEX_CLAMP_U = 0x80,
    MDLEXP_TEX_CLAMP_V = 0x100,
    MDLEXP_TEX_CONSTANT_ALPHA = 0x800,
    MDLEXP_TEX_DIFFUSE_ALPHA = 0x1000,
    MDLEXP_TEX_BLURRED = 0x2000,
    MDLEXP_TEX_SHARP = 0x4000,
    MDLEXP_TEX_MIP_BLENDED = 0x8000,
    MDLEXP_TEX_DEPTH_EQUAL = 0x10000,  // only in the effects file, whose words are wide enough
};
// The graphics core's values, by the exporter's numbers.
inline constexpr std::pair<uint32_t, uint32_t> MDLEXP_TEX_FLAGS[] = {
    {MDLEXP_TEX_ADD_ARG, GR_TEXFLAG_ADD_ARG},
    {MDLEXP_TEX_MODULATE_ARG, GR_TEXFLAG_MODULATE_ARG},
    {MDLEXP_TEX_CONSTANT_COLOR, GR_TEXFLAG_CONSTANT_COLOR},
    {MDLEXP_TEX_DIFFUSE_COLOR, GR_TEXFLAG_DIFFUSE_COLOR},
    {MDLEXP_TEX_IDENTITY, GR_TEXFLAG_TEXTURE_IDENTITY},
    {MDLEXP_TEX_OPAQUE, GR_TEXFLAG_OPAQUE},
    {MDLEXP_TEX_TRANSFORM, GR_TEXFLAG_TRANSFORM},
    {MDLEXP_TEX_CLAMP_U, GR_TEXFLAG_CLAMP_U},
    {MDLEXP_TEX_CLAMP_V, GR_TEXFLAG_CLAMP_V},
    {MDLEXP_TEX_CONSTANT_ALPHA, GR_TEXFLAG_CONSTANT_ALPHA},
    {MDLEXP_TEX_DIFFUSE_ALPHA, GR_TEXFLAG_DIFFUSE_ALPHA},
    {MDLEXP_TEX_BLURRED, GR_TEXFLAG_BLURRED},
    {MDLEXP_TEX_SHARP, GR_TEXFLAG_SHARP},
    {MDLEXP_TEX_MIP_BLENDED, GR_TEXFLAG_MIP_BLENDED},
    {MDLEXP_TEX_DEPTH_EQUAL, GR_TEXFLAG_DEPTH_EQUAL},
};
inline constexpr EGrTexOp MDLEXP_TEX_OPS[] = {
    GR_TEXOP_LOAD,           GR_TEXOP_ADD,         GR_TEXOP_ADD_ALPHA,
    GR_TEXOP_ADD_DEST_ALPHA, GR_TEXOP_BLEND,       GR_TEXOP_BLEND_INVERSE,
    GR_TEXOP_MODULATE,       GR_TEXOP_MODULATE_2X, GR_TEXOP_ALPHA_TEST,
    GR_TEXOP_ALPHA_TEST_LOW, GR_TEXOP_BLEND_COLOR, GR_TEXOP_BLEND_COLOR_INVERSE,
    GR_TEXOP_ADD_SMOOTH};
inline constexpr uint8_t MDLEXP_SORT_GROUPS[] = {0, 1, 2, 3, 4, 5, 5, 5, 11, 11, 15};
constexpr uint8_t MDLEXP_SORT_GROUP_MASK = 0x7F;
constexpr uint8_t MDLEXP_TEXPATH_CUBE = 0x80;    // beside the index of a texture's name
constexpr uint8_t MDLEXP_BLIT_SLOT_MASK = 0x1F;  // a slot counted from 1, or 0
constexpr uint8_t MDLEXP_BLIT_SECOND_TEXTURE = 0x20;

#pragma pack(push, 1)
struct ModelLayeredMaterialRecord {
    uint8_t flags;  // EModelMaterialBits
    uint8_t sortGroup;
    uint32_t colorTrackId;
    uint8_t pixelShaderId;
    uint8_t layerCount;
};
struct ModelBinaryMaterialRecord {
    uint8_t flags;  // EModelMaterialBits
    uint8_t fileIndex;
    uint32_t colorTrackId;
    uint8_t textureCount, constantCount, texTransformCount;
};

enum EModelClothFlags : uint8_t {
    MODEL_CLOTH_DOUBLE_SIDED = 0x1,
    MODEL_CLOTH_NO_REDUCED_LEVEL = 0x2,
    MODEL_CLOTH_SOFT_LOCKED = 0x40,  // all vertices have a group, not only the locked ones
};
// How the headers of both forms begin.
struct ModelClothHead {
    uint32_t groupCount, groupBoneCount;
    uint32_t material;
    uint8_t flags;  // EModelClothFlags
    float weight;
    uint8_t rigidness;
    uint8_t hasBendingSprings;
    uint8_t texCoordCount;
    uint16_t vertexCount;
    uint32_t indexCount;
};
struct ModelCompactClothHeader : ModelClothHead {
    uint16_t lockedCount;
    uint8_t colliderCount;
    uint16_t softLockCount;
};
struct ModelCompactSoftLock {
    uint16_t vertex;
    uint8_t weight;
};
struct ModelClothHeader : ModelClothHead {
    uint32_t lockedCount, colliderCount;
    uint16_t softWeightCount, springCount, reducedSpringCount, reducedVertexCount;
    uint32_t reducedIndexCount;
};
#pragma pack(pop)
static_assert(sizeof(ModelCompactClothHeader) == 31 && sizeof(ModelClothHeader) == 46);
static_assert(sizeof(GrClothCollider) == 36);

enum EModelLightningFlags : uint32_t {
    MODEL_LIGHTNING_TARGET_HEIGHT_FROM_PARAM = 0x1,
    MODEL_LIGHTNING_ENDS_FROM_PARAMS = 0x2,
    MODEL_LIGHTNING_OWN_TEXTURE_OFFSET = 0x4,
};
struct ModelLightningSystem {
    uint32_t flags;  // EModelLightningFlags
    uint32_t material;
    GrRange lifetime;  // from here on as in GrLightningDesc
    float strikeRate;
    uint32_t segmentCount;
    float scrollRate, textureLength, halfWidth, jitter;
    uint32_t sourceCount, targetCount;  // it takes the next so many of the geometry's
};
struct ModelLightningSource {
    uint32_t point;  // index of an attachment point
    EGrLightningShape shape;
    float period;
    GrRange size;
    uint32_t targetMask;
};
struct ModelLightningTarget {
    uint32_t point;
    EGrLightningShape shape;
    GrRange size;
};
static_assert(sizeof(ModelLightningSystem) == 48 && sizeof(ModelLightningSource) == 24);

enum EModelCompactGeosetFlags : uint32_t {
    MDLEXP_GEOSET_NO_FIRST_REDUCTION = 0x2,
    MDLEXP_GEOSET_NO_SECOND_REDUCTION = 0x4,
    MDLEXP_GEOSET_TANGENTS = 0x8,
    MDLEXP_GEOSET_BITANGENTS = 0x10,
    MDLEXP_GEOSET_FINE_DETAIL = 0x20,
};
struct ModelCompactGeosetHead {
    uint32_t flags;  // EModelCompactGeosetFlags
    uint32_t material;
    uint32_t indexCount, vertexCount, texCoordCount, groupCount, groupBoneCount, seamCount;
};
constexpr uint16_t MODEL_GEOSET_FINE_DETAIL = 0x1;  // hidden at the lowest detail level
struct ModelGeosetHead {
    uint16_t material;
    uint16_t flags;
    uint32_t indexCounts[MODEL_DETAIL_LEVELS];
    uint32_t vertexCount;
    uint32_t format;  // the exporter's: see ModelFvf.h
    uint32_t groupCount, groupBoneCount, seamCount;
};
// A vertex that the parts of a combined model share: those with equal keys are welded. Reduction keeps it.
struct ModelSeam {
    uint16_t vertex;
    uint16_t padding;
    uint32_t keys[2];
};
struct ModelMeshHead {
    uint32_t indexCount, vertexCount;
};

struct ModelStreakSystem {
    uint32_t reserved0;
    uint32_t material;
    uint32_t bone;  // a matrix slot, or MODEL_NO_BONE
    uint32_t reserved1;
};
enum EModelStreakFlags : uint32_t {
    MODEL_STREAK_GRAPHICS_MASK = 0x7,  // EGrStreakFlags
    MODEL_STREAK_COLOR_BY_SEQUENCE = 0x8,
};
struct ModelStreakEmitter {
    uint32_t flags;
    uint32_t system;
    uint32_t points[2];     // indices of attachment points; it hangs on the first
    Coord3f velocities[2];  // with which its two edges drift, in the frame of the first point
    uint32_t reserved[7];
    float lifetime, dropPeriod, textureScale;
    uint32_t colorTrackId;  // 0: none
};
static_assert(sizeof(ModelStreakEmitter) == 84);

enum EModelVisibleKind : uint32_t {
    MODEL_VISIBLE_GEOSET,
    MODEL_VISIBLE_LIGHT,
    MODEL_VISIBLE_CLOUD,
    MODEL_VISIBLE_POINT,
    MODEL_VISIBLE_CLOTH,
    MODEL_VISIBLE_SUBMODEL,  // of any kind
};
struct ModelVisibleObject {
    EModelVisibleKind kind;
    uint32_t index;
};

struct ModelCloud {
    uint32_t flags;  // EGrCloudFlags
    uint32_t bone;   // a matrix slot, or MODEL_NO_BONE
    uint32_t material;
    uint32_t scaleTrackId;  // 0: none
    float scale;
    uint32_t reserved;
    float drag;
    Coord3f force, acceleration;
    GrRange lifetime;
    GrCloudFlipbook flipbook;              // all 0: none
    uint32_t emitterCount, obstacleCount;  // it takes the next so many of the file's
};
// Indexed by the exporter's numbers.
inline constexpr EGrCloudShape MDLEXP_EMITTER_SHAPES[] = {GR_CLOUD_RING, GR_CLOUD_LINE, GR_CLOUD_SURFACE,
                                                          GR_CLOUD_SPHERE, GR_CLOUD_RECTANGLE};
struct ModelEmitterRecord {
    Coord3f position;  // with the bone: where combining puts the emitter's attachment point
    uint32_t bone;
    uint8_t point;  // index of its attachment point
    uint8_t padding[3];
    GrCloudEmitterDesc desc;  // but with the exporter's number of the shape
};
// All of these are followed by as many EGrCloudObstacle.
struct ModelObstacleRecord {
    Plane plane;
    float damping;
};
static_assert(sizeof(ModelCloud) == 88 && sizeof(ModelEmitterRecord) == 80);

// Skeleton

enum EModelSkeletonSections : uint32_t {
    MODEL_SECTION_COMPOSITED = 0x1,  // this and the next are flags, without a section
    MODEL_SECTION_IMPOSTORS = 0x6,
    MODEL_SECTION_POINTS = 0x8,
    MODEL_SECTION_BONES = 0x10,
    MODEL_SECTION_TEX_ANIMATIONS = 0x20,
    MODEL_SECTION_COLOR_TRACKS = 0x40,
    MODEL_SECTION_VISIBILITY_TRACKS = 0x80,
    MODEL_SECTION_ACTION_POINTS = 0x100,
    MODEL_SECTION_SOUNDS = 0x200,
    MODEL_SECTION_CLOUD_SCALE_TRACKS = 0x400,
    MODEL_SECTION_FLOAT_TRACKS = 0x800,
    MODEL_SECTION_VECTOR_TRACKS = 0x1000,
    MODEL_SECTION_BYTE_TRACKS = 0x2000,
    MODEL_SECTION_DEFORMERS = 0x4000,
    MODEL_SECTION_EVENTS = 0x8000,
};

enum EModelSkeletonClass : uint32_t {
    MODEL_CLASS_IGNORES_HIDING = 0x4,  // linked, it goes on while its attachment point is hidden
    MODEL_CLASS_PITCHES = 0x8,         // with the ground under it
    MODEL_CLASS_FOLLOWS = 0x10,
    MODEL_CLASS_FACES_TARGET = 0x20,
    MODEL_CLASS_AT_PARENT_POSITION = 0x40,   // linked, it doesn't move with its attachment point
    MODEL_CLASS_AT_PARENT_PLACEMENT = 0x80,  // likewise, and it turns with its parent
    MODEL_CLASS_EFFECT_MASK = 0xF2,          // any of these: it is hidden with its parent's particles
};

constexpr uint32_t MDLEXP_CHUNKFLAG_LASTPOPCOUNTMASK = 0xFF;
constexpr uint32_t MDLEXP_CHUNKFLAG_ANIMATED = 0x80000000;

struct ModelCompactSkeletonHeader {
    uint32_t version;
    uint32_t reserved;
    uint32_t sections;  // EModelSkeletonSections
    ModelSignature signature;
    uint32_t cylinderCount, sequenceCount;
    uint32_t classFlags;
    float impostorDistance;  // 0: by its size
    uint32_t linkKey;        // the attachment point of the model that spawns this one
    float scale;
};
struct ModelSkeletonHeader : ModelCompactSkeletonHeader {
    uint32_t boneCount, boneChunkFlags;
    uint32_t pointCount, visibilityTrackCount;
    uint16_t actionPointCount, eventCount;
    uint32_t soundEventCount, soundKeyCount;
    uint32_t texAnimationCount, texAnimationChunkFlags;
    uint16_t colorTrackCount, deformerCount;
    uint8_t cloudScaleTrackCount, floatTrackCount, byteTrackCount, vectorTrackCount;
};
static_assert(sizeof(ModelCompactSkeletonHeader) == 44 && sizeof(ModelSkeletonHeader) == 88);

// Heights are measured upwards.
struct ModelCylinder {
    float radius = 36, upper = 72, lower = 0;
};
struct ModelCylinderRecord {
    uint32_t index;  // 0 to 2
    ModelCylinder cylinder;
};

// Where other models, emitters, streaks and lightning hang.
struct ModelAttachmentPoint {
    uint32_t key;
    Coord3f position;  // from its bone's pivot
    uint32_t bone;
    uint32_t visibilityTrack;  // counted from 1; 0: none
};

enum EModelBoneFlags : uint32_t {
    // How many matrices leave the stack before its parent's is on top. In a composited skeleton: the number
    // of its parent, counted from 1.
    MDLEXP_GEOANIMFLAG_POPCOUNTMASK = 0xFF,
    MODEL_BONE_POINT_COUNT_MASK = 0x1F00,  // it takes the next so many attachment points
    MODEL_BONE_LIGHT = 0x4000000,          // it takes the next light
    MODEL_BONE_NO_SLOT = 0x10000000,       // no vertex needs its matrix
    MODEL_BONE_BILLBOARD = 0x40000000,
    MODEL_BONE_BILLBOARD_UPRIGHT = 0x80000000,  // with the one before: turns only about the vertical
};
constexpr uint32_t MODEL_BONE_POINT_COUNT_SHIFT = 8;
constexpr uint32_t MDLEXP_MAX_ANIM_ACTIONPOINTS = 31;
struct ModelBoneHead {
    Coord3f pivot;
    uint32_t flags;  // EModelBoneFlags
};
struct ModelBoneKeyCounts {
    uint16_t translations, rotations, scales;
};

struct ModelVisibilityTrackHead {
    uint32_t controlBit, keyCount, initialState;
};

#pragma pack(push, 1)
struct ModelCompactSequence {
    uint32_t id;
    int32_t start, end;
    uint8_t firstActionPoint, endActionPoint;
    int32_t loopStart;
    float value;
};
struct ModelSequenceRecord {
    uint8_t fileIndex;  // 0: this file; otherwise the animation file, counted from 1
    ModelCompactSequence sequence;
};

constexpr uint32_t MODEL_SOUND_NO_SEQUENCE = 0x10000;        // in place of an index: it plays all the time
constexpr uint32_t MODEL_SOUND_NO_SEQUENCE_ID = 0xD3BDF2C9;  // the same in the compact form
constexpr uint32_t MODEL_SOUNDS_WIDE = 0x10000;              // beside their count
template <class Occurrence>                                  // a byte, or two in wide records
struct TModelCompactSound {
    int32_t time;
    uint32_t sequenceId;
    Occurrence occurrence;  // which of the sequences with that id
    uint8_t pathIndex;
    float range;
    int16_t offset[3];
};
struct ModelSoundRecord {
    int32_t time;
    uint32_t pathIndex;
    float range;
    int16_t offset[3];
};
#pragma pack(pop)
static_assert(sizeof(ModelSequenceRecord) == 23 && sizeof(ModelSoundRecord) == 18);

struct ModelSoundKey {
    uint32_t pathIndex;
    uint32_t reserved;
    uint32_t key;
};

struct ModelDeformerHead {
    uint32_t sequenceId, occurrence, reserved, boneCount;
};

enum EModelTexAnimationFlags : uint32_t {
    MODEL_TEX_ANIMATION_GLOBAL_CLOCK = 0x8000000,
    MODEL_TEX_ANIMATION_PROJECTED = 0x20000000,
};
struct ModelTexAnimationHead {
    Coord3f base;
    uint32_t flags;  // EModelTexAnimationFlags
    uint32_t id;
};
struct ModelTexAnimationKeyCounts {
    uint16_t offsets, scales;
};

struct ModelTrackHead {
    uint32_t id, keyCount;
};

constexpr uint32_t MODEL_EVENT_SPAWN = 0;             // the only kind that does something
constexpr int32_t MODEL_EVENT_AT_BUILD = 0x7FFFFFFF;  // as a time
struct ModelEventRecord {
    uint32_t kind, nameIndex;
};

// Three tracks follow, with times in seconds.
struct ModelCameraHead {
    uint32_t key;
    Coord3f position;
    Coord4f orientation;
    float value;
    uint32_t positionCount, orientationCount, valueCount;
};

// The information stream

struct ModelClassFlagsRecord {
    uint32_t geometry, skeleton;
};

enum EModelOutlineFlags : uint8_t {
    MODEL_FLAG_COLLISION_SINGLE = 0x1,  // a point by itself
    MODEL_FLAG_COLLISION_END = 0x2,     // the last of its outline
    MODEL_FLAG_COLLISION_PORTAL = 0x4,  // the edge to the next one leads to another layer
};
// A point of the outlines that walkers can't cross.
struct ModelOutlinePoint {
    uint8_t layer;   // 0: the ground; otherwise a collision mesh, counted from 1
    uint8_t flags;   // EModelOutlineFlags
    uint8_t portal;  // counted from 1; 0: none
    uint8_t portalLayer;
    Coord3f position;
};

// The flags of a solid, by its kind.
inline constexpr uint32_t MDLEXP_SIGHT_FLAGS[] = {0xC, 0xD, 0xE, 0x4, 0x8};
struct ModelSightSolidHead {
    uint32_t kind, planeCount;
};
