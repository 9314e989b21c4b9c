// Cloth simulation: capes, banners and whatever else hangs and flutters. Its first vertices are locked and
// follow the model's transforms; the others hang from them, keep their distances, and move with wind and
// weight.
//
//     const HGrCloth cape = GrClothCreate({.vertices = bytes, .indices = indices, .lockedCount = 8});
//     GrClothSetConstraints(cape, 0, constraints);
//     const HGrModel model = GrModelCreate({{.geometry = cape, .material = wool}});
//     GrClothStepWithModel(cape, seconds, model, 0, {.acceleration = windAndGravity});
//
// What makes no sense in a model's data is left out, with the reason in the log. On the interactive thread.
#pragma once

#include "Engine/Gr/Scene/GrModel.h"

class CGrCloth;
using HGrCloth = THandle<CGrCloth>;
template <>
inline constexpr bool HANDLE_IS_A<CGrCloth, CGrGeometry> = true;

enum EGrClothFlags : uint32_t {
    GR_CLOTH_DOUBLE_SIDED = 0x1,  // draws every triangle from behind too
    GR_CLOTH_NORMALIZE = 0x2,     // normals get the length 1, which a scaled model needs to be lit right
};
struct GrClothDesc {
    uint32_t fvf = GR_FVF_POSITION | GR_FVF_TEXCOORDS(1);  // a position, and one to four sets
    std::span<const std::byte> vertices;
    std::span<const uint16_t> indices;
    uint32_t lockedCount = 0;
    // The skinning group that moves each vertex; where they end, group 0. The first vertex's group carries
    // the whole cloth along.
    std::span<const uint32_t> vertexGroups = {};
    std::span<const uint32_t> groupTransformCounts = {};  // as in GrGeosetDesc
    std::span<const uint32_t> transformIndices = {};
    uint32_t flags = 0;
};
// Null when the description can't be drawn.
HGrCloth GrClothCreate(const GrClothDesc& desc);

// Two vertices, and their distance at rest. Constraints act in the order of their vertices.
struct GrClothConstraint {
    uint16_t vertices[2];
    float length;
};
void GrClothSetConstraints(const HGrCloth& cloth, uint32_t level,
                           std::span<const GrClothConstraint> constraints);

// A simpler level of detail, level 1, which has only the first vertices. The others are told by three
// vertices of the simpler cloth, in case it becomes the full one again.
struct GrClothBlend {
    float weights[3];
    uint16_t vertices[3];
};
void GrClothAddLod(const HGrCloth& cloth, uint32_t vertexCount, std::span<const uint16_t> indices,
                   std::span<const GrClothBlend> removed);

// What the cloth can't enter. It moves with one of the model's transforms.
enum EGrClothCollider : uint32_t {
    GR_CLOTH_CAPSULE,  // from the point on, without end, along the axis
    GR_CLOTH_PLANE,    // through the point; the axis shows to the free side
    GR_CLOTH_SPHERE,
};
struct GrClothCollider {
    EGrClothCollider type = GR_CLOTH_SPHERE;
    uint32_t transformIndex = 0;
    Coord3f point{};
    Coord3f axis{};
    float radius = 0;
};
void GrClothAddCollider(const HGrCloth& cloth, const GrClothCollider& collider);

// For each vertex that isn't locked: from 0, which moves freely, to 1, which follows its group.
void GrClothSetSoftLock(const HGrCloth& cloth, std::span<const float> weights);

struct GrClothForces {
    uint32_t rigidness = 4;  // how often the constraints act in a step: 1 to 31
    Coord3f acceleration{};  // wind and gravity
    float mass = 1;          // light cloth stays behind when the model moves; 0 is as good as 1
};
// The submodel must be the one that draws the cloth. Steps have their own pace, 30 in a second and at most
// one in a call, and what is drawn moves evenly from one to the next.
void GrClothStepWithModel(const HGrCloth& cloth, float seconds, const HGrModel& model, uint32_t submodel,
                          const GrClothForces& forces);
// At most the levels that there are.
void GrClothSetLod(const HGrCloth& cloth, uint32_t level);
// When it is off, no cloth moves, and none is drawn.
void GrClothSetDetail(bool isOn);
