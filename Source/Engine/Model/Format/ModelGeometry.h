// The half of a model file that is seen: meshes, materials, lights and effects. Plain data, checked as
// ModelRead.h says. Its bones are matrix slots; in the parts of a composited model, indices of bones.
#pragma once

#include <array>

#include "Engine/Model/Format/ModelMaterial.h"
#include "Engine/Model/Format/ModelRead.h"
#include "Engine/Model/Format/ModelRecords.h"
#include "Engine/Model/Format/ModelTrack.h"

struct ModelLightAnimation {
    uint32_t light;  // index
    TModelTrack<ModelLightColor> color;
    TModelTrack<float> intensity, nearDistance, farDistance;
};

// The skinning groups of a mesh: each blends one to four bones evenly.
struct ModelGroups {
    TArray<uint32_t> boneCounts;
    TArray<uint32_t> bones;  // of one group after the other
};

struct ModelGeoset {
    uint32_t material = 0;
    bool isFineDetail = false;  // hidden at the lowest detail level
    uint32_t fvf = 0;           // EGrFvf, with a position
    uint32_t vertexCount = 0;
    SharedBytes vertices;  // in the order of their groups
    // A level that has as many indices as the one before it is a copy of that one.
    std::array<TArray<uint16_t>, MODEL_DETAIL_LEVELS> indices;
    ModelGroups groups;
    TArray<ModelSeam> seams;  // by rising vertex
};

struct ModelCollisionMesh {
    TArray<uint16_t> indices;
    TArray<Coord3f> positions;
};

struct ModelCloth {
    uint32_t material = 0;
    uint32_t flags = 0;  // EModelClothFlags
    float weight = 1;    // above 0
    uint32_t rigidness = 1;
    uint32_t fvf = 0;
    uint32_t vertexCount = 0, lockedCount = 0;
    ByteArray vertices;
    TArray<uint16_t> indices;
    ModelGroups groups;
    TArray<uint32_t> vertexGroups;  // of the locked vertices, or with MODEL_CLOTH_SOFT_LOCKED of all
    TArray<GrClothCollider> colliders;
    TArray<float> softWeights;  // none, or one for each vertex that isn't locked
    TArray<GrClothConstraint> springs;

    // Without MODEL_CLOTH_NO_REDUCED_LEVEL.
    uint32_t reducedVertexCount = 0;
    TArray<uint16_t> reducedIndices;
    TArray<GrClothConstraint> reducedSprings;
    TArray<GrClothBlend> transitions;
};

struct ModelEmitter {
    uint32_t point;    // index of its attachment point
    uint32_t cloud;    // index
    uint32_t ordinal;  // among its cloud's emitters, in the geometry's order
    uint32_t bone;     // with the position: where combining puts its attachment point
    Coord3f position;
    GrCloudEmitterDesc desc;
};

enum EModelGeometryFlags : uint32_t {
    MODEL_GEOMETRY_FLAG_MODEL_FRAME = 0x1,  // an effect needs the slot after the last, for the model's frame
    MODEL_GEOMETRY_FLAG_RESERVE_TEX_IDENTITY_TRANSFORM = 0x4,
    MODEL_GEOMETRY_FLAG_RESERVE_TEX_PROJECTION_TRANSFORM = 0x8,
    MODEL_GEOMETRY_FLAG_SWAYS = 0x20,
    // Not from the file.
    MODEL_GEOMETRY_FLAG_FROM_DISK = 0x40,
};

struct ModelGeometryData {
    uint32_t flags = 0;  // EModelGeometryFlags
    uint32_t classFlags = 0;
    ModelSignature signature{};
    uint32_t transformCount = 0;  // above the highest slot that a mesh, cloth or effect names

    ModelNames textureNames, materialFiles;
    TArray<ModelMaterial> materials;  // the layered ones first

    // In the order of the graphics model's submodels.
    TArray<ModelGeoset> geosets;
    TArray<ModelCloud> clouds;
    TArray<ModelCloth> cloths;
    TArray<ModelLightningSystem> lightningSystems;
    TArray<ModelStreakSystem> streakSystems;

    TArray<ModelEmitter> emitters;      // by rising attachment point
    TArray<GrCloudObstacle> obstacles;  // of one cloud after the other
    TArray<ModelLightningSource> lightningSources;
    TArray<ModelLightningTarget> lightningTargets;
    TArray<ModelStreakEmitter> streakEmitters;  // by rising first point
    TArray<ModelLight> lights;
    TArray<ModelLightAnimation> lightAnimations;
    TArray<ModelCollisionMesh> collisionMeshes;
    // What each of the skeleton's visibility tracks shows and hides. Tracks may outnumber the lists.
    TArray<TArray<ModelVisibleObject>> visibilityLists;

    size_t SubmodelCount() const {
        return geosets.Count() + clouds.Count() + cloths.Count() + lightningSystems.Count() +
               streakSystems.Count();
    }
};

// A file without the chunk gives a geometry with nothing to draw.
Result<ModelGeometryData> ModelReadGeometry(const CRiffReader& file);
