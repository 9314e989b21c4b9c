// What is drawn: one record for each visible submodel of a render call. The scene fills it when it queues a
// model, the render call sorts and lights it, and the driver draws it. Everything that may change before the
// driver gets there is copied into the queue's memory; what is pointed to otherwise can't change or go while
// the draw is queued.
#pragma once

#include "Engine/Gr/Ddi/DdiDevice.h"
#include "Engine/Gr/Ddi/DdiId.h"
#include "Engine/Gr/Geom/GrFrustum.h"

// Static geometry, as the drivers upload it once: a triangle list. Lives in the geoset, which changes it in
// place and then releases its driver id.
struct DdiGeoset {
    uint32_t id;               // DDI_ID_GEOSET
    uint32_t fvf;              // EGrFvf; always with a position
    uint32_t vertexCount;      // of all vertices
    uint32_t usedVertexCount;  // the first ones, beyond which no index points
    std::span<const std::byte> vertices;
    std::span<const uint16_t> indices;
};

// Where dynamic geometry writes itself.
struct DdiDynamicOutput {
    std::span<std::byte> vertices;         // room for as many as it said, in its format
    std::span<uint16_t> indices;           // likewise
    std::span<const GrMatrix> transforms;  // of the draw: what moves its groups
    const GrFrustum& camera;
    uint32_t flags;  // EGrMaterialFlags of the draw
};

// Geometry that is made anew for each draw. A driver asks for the format and the counts, makes room, and has
// the object write into it; the answers don't change until that is done.
class IDdiDynamic {
public:
    virtual uint32_t GetFvf() const = 0;
    virtual uint32_t GetVertexCount() const = 0;
    // 0: every three vertices are a triangle.
    virtual uint32_t GetIndexCount() const { return 0; }
    // Returns whether the vertices are in world space already, and the transforms must not be applied again.
    virtual bool Output(const DdiDynamicOutput& output) = 0;

protected:
    ~IDdiDynamic() = default;
};

// The value of a named material constant (see IDdiMaterials).
struct DdiConstant {
    uint32_t id;
    Coord4f value;
};

struct DdiDraw {
    // Either a geoset, or a dynamic geometry.
    const DdiGeoset* geoset;
    IDdiDynamic* dynamic;

    const GrFrustum* camera;
    std::span<const GrMatrix> transforms;      // one for each skinning group; at least one
    std::span<const GrMatrix> texTransforms;   // by slot; what lies beyond is the identity
    std::span<const GrMatrix> texProjections;  // by slot
    std::span<const DdiConstant> constants;    // sorted by id; they win over the device's

    uint32_t shaderId;
    uint32_t shaderFlags;  // EDdiShaderFlags
    uint32_t materialId;
    uint32_t materialFlags;  // EGrMaterialFlags
    uint32_t color;          // ARGB 8888
    uint32_t cameraId;
    float depth;        // of the nearest point, as a part of the camera's far distance; never negative
    uint32_t modelTag;  // names the model in messages

    // Set when the render call puts its draws in order.
    uint32_t lightMask;   // light slots that light it
    uint32_t drawGroup;   // draws with the same number may change places among themselves
    float materialDepth;  // the smallest depth at which the call draws this material
    bool isDepthSorted;   // then it keeps its place among the draws of its vertex format
};

// A light, as it is loaded into a slot. Colours are red, green, blue and may be above 1.
enum EGrLightType : uint8_t {
    GR_LIGHT_DIRECTIONAL,
    GR_LIGHT_OMNI,
    GR_LIGHTTYPES,
};
struct DdiLight {
    EGrLightType type;
    Coord3f color;
    Coord3f ambientColor;
    Coord3f vector;  // position, or unit direction
    float nearDistance;
    float farDistance;  // +infinity: reaches everything
};
