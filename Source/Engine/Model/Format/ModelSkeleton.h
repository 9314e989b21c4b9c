// The half of a model file that moves: bones, sequences, and every track and event on their time line. Plain
// data, checked as ModelRead.h says.
#pragma once

#include <array>

#include "Engine/Model/Format/ModelRead.h"
#include "Engine/Model/Format/ModelRecords.h"
#include "Engine/Model/Format/ModelTrack.h"

struct ModelBone {
    Coord3f pivot{};     // in the model's frame, at rest
    uint32_t flags = 0;  // EModelBoneFlags
    // An earlier bone, or MODEL_NO_BONE: worked out from the pop counts or the parent numbers.
    uint32_t parent = MODEL_NO_BONE;
    TModelTrack<Coord3f> translation;
    TModelTrack<Coord4f> rotation;  // unit quaternions
    TModelTrack<Coord3f> scale;

    uint32_t PointCount() const {
        return (flags & MODEL_BONE_POINT_COUNT_MASK) >> MODEL_BONE_POINT_COUNT_SHIFT;
    }
    bool HasKeys() const { return !translation.IsEmpty() || !rotation.IsEmpty() || !scale.IsEmpty(); }
};

// The track's state changes at each time. The times are as those of any track.
struct ModelVisibilityTrack {
    uint32_t controlBit;  // below 32
    uint32_t initialState;
    TArray<int32_t> times;
};

struct ModelSequence {
    uint32_t id;
    uint32_t fileIndex;  // 0: this skeleton has its keys; otherwise an animation file, counted from 1
    int32_t start, end;  // 0 <= start <= end
    int32_t loopStart;   // from the start; 0 to the length, both included
    float value;
    TArray<ModelActionPoint> actionPoints;
};

// The bones that a sequence drives when it is played as a layer.
struct ModelDeformer {
    uint32_t sequenceId, occurrence;
    TArray<uint32_t> bones;  // counted from 1; 0: one that combining has removed
};

struct ModelSoundEvent {
    uint32_t sequence;  // index; beyond the sequences it plays all the time
    int32_t time;       // from the sequence's start
    uint32_t pathIndex;
    float range;
    Coord3f offset;
};

struct ModelTexAnimation {
    uint32_t id;
    uint32_t flags;  // EModelTexAnimationFlags
    Coord3f base;
    TModelTrack<Coord3f> offset, scale;
};

struct ModelEvent {
    int32_t time;
    uint32_t kind;
    uint32_t nameIndex;  // with MODEL_EVENT_SPAWN: among the spawned models
};

enum EModelSkeletonFlags : uint32_t {
    MODEL_SKELETON_FLAG_IMPOSTORS = 0x1,
    MODEL_SKELETON_FLAG_ANIMATED = 0x2,
    MODEL_SKELETON_FLAG_COMPOSITED = 0x4,
};

struct ModelSkeletonData {
    uint32_t flags = 0;  // EModelSkeletonFlags
    uint32_t classFlags = 0;
    ModelSignature signature{};
    float impostorDistance = 0;
    uint32_t linkKey = 0;  // the attachment point of the model that spawns this one
    float scale = 0;       // 0 means 1
    std::array<ModelCylinder, 3> cylinders;

    ModelNames soundPaths, animationFiles, spawnedModels;

    TArray<ModelBone> bones;
    TArray<ModelAttachmentPoint> points;  // unless composited: in the order of their bones
    TArray<ModelSequence> sequences;      // by rising id
    TArray<ModelDeformer> deformers;
    TArray<ModelVisibilityTrack> visibilityTracks;  // at most 32
    TArray<ModelSoundEvent> soundEvents;            // by sequence, then time
    TArray<ModelSoundKey> soundKeys;                // by rising key
    TArray<ModelEvent> events;                      // by time; equal times may occur
    TArray<ModelTexAnimation> texAnimations;
    TArray<TModelNamedTrack<uint32_t>> colorTracks;  // ARGB 8888
    TArray<TModelNamedTrack<float>> cloudScaleTracks, floatTracks;
    TArray<TModelNamedTrack<uint8_t>> byteTracks;
    TArray<TModelNamedTrack<Coord4f>> vectorTracks;

    bool hasRest = false;  // behind its last record
    bool IsValid() const { return !sequences.IsEmpty(); }
};

// A file without the chunk gives a skeleton that isn't valid. Whoever loads the animation files checks that
// each has as many bones.
Result<ModelSkeletonData> ModelReadSkeleton(const CRiffReader& file);

struct ModelCamera {
    uint32_t key;
    // Where their tracks have no keys.
    Coord3f position;
    Coord4f orientation;
    float value;
    TModelTrack<Coord3f> positionKeys;
    TModelTrack<Coord4f> orientationKeys;
    TModelTrack<float> valueKeys;
};
Result<TArray<ModelCamera>> ModelReadCameras(const CRiffReader& file);
