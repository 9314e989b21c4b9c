// Particle systems, or clouds: smoke, sparks, dust. Emitters give birth to particles, which move, bounce off
// planes, change colour and size with their age, and die.
//
//     const HGrCloud smoke = GrCloudCreate({.scale = 20, .lifetime = {2, 3}});
//     const uint32_t emitter = GrCloudAddEmitter(smoke, {.period = 0.05f, .velocity = {0, 0, -30}});
//     const HGrModel model = GrModelCreate({{.geometry = smoke, .material = soft}});
//     GrCloudSetEmitterTransform(smoke, emitter);  // from the current world transform, before each step
//     GrCloudStep(smoke, seconds);
//
// Particles live in the space that the model's transform moves. Numbers that make no sense in a model's data
// are set right, and named in the log. On the interactive thread.
#pragma once

#include "Engine/Gr/Effects/GrEffect.h"
#include "Engine/Gr/Scene/GrModel.h"

class CGrCloud;
using HGrCloud = THandle<CGrCloud>;
template <>
inline constexpr bool HANDLE_IS_A<CGrCloud, CGrGeometry> = true;

enum EGrCloudFlags : uint32_t {
    // Two triangles for each particle. Otherwise it is one larger triangle, and the material must clamp its
    // texture (GR_TEXFLAG_CLAMP_U and _V).
    GR_CLOUD_QUAD_GEOMETRY = 0x1,
    // Quads that lie in x and y, each turned its own way, and don't face the camera.
    GR_CLOUD_FLAT = 0x2,
};
struct GrCloudDesc {
    uint32_t transformIndex = 0;
    float scale = 1;            // the size of a particle
    Coord3f force{};            // moves light particles more than heavy ones
    Coord3f acceleration{};     // moves all alike
    float drag = 0;             // the part of the velocity that is lost in a second
    GrRange lifetime = {1, 1};  // in seconds, above 0
    uint32_t flags = 0;
};
HGrCloud GrCloudCreate(const GrCloudDesc& desc);

// Where particles are born; "across" and "up" are the first two rows of the emitter's transform. An unknown
// shape is a point.
enum EGrCloudShape : uint32_t {
    GR_CLOUD_RING,       // between two radii
    GR_CLOUD_LINE,       // across
    GR_CLOUD_SURFACE,    // at the vertices of a model; see GrCloudSetEmitterModel
    GR_CLOUD_RECTANGLE,  // `size.max` to either side across, and `size.min` up and down
    GR_CLOUD_SPHERE,     // between two radii
};
struct GrCloudEmitterDesc {
    EGrCloudShape shape = GR_CLOUD_RING;
    float period = 1;          // seconds from one particle to the next; above 0
    GrRange size = {0, 0};     // of the shape
    Coord3f velocity{};        // which all particles have
    GrRange inherit = {0, 0};  // how much of the emitter's own velocity they take along
    GrRange outward = {0, 0};  // speed away from the shape's middle, for each unit of the distance
    GrRange random = {0, 0};   // speed in any direction
    GrRange mass = {1, 1};     // above 0
};
// Returns the emitter's number.
uint32_t GrCloudAddEmitter(const HGrCloud& cloud, const GrCloudEmitterDesc& desc);

// Numbers that no emitter has are ignored, since emitters go when a cloud stops emitting.
void GrCloudSetEmitterTransform(const HGrCloud& cloud, uint32_t emitter);
// Particles are born on these submodels, which are geosets. The emitter keeps the model; null gives it back.
void GrCloudSetEmitterModel(const HGrCloud& cloud, uint32_t emitter, const HGrModel& model,
                            std::span<const uint32_t> submodels);

// What particles meet when they come from a plane's positive side.
enum EGrCloudObstacle : uint32_t {
    GR_CLOUD_BOUNCE,
    GR_CLOUD_PASS,  // only loses speed
    GR_CLOUD_STICK,
    GR_CLOUD_KILL,
};
struct GrCloudObstacle {
    Plane plane;
    EGrCloudObstacle type = GR_CLOUD_BOUNCE;
    float damping = 0;  // the part of the velocity that is lost
};
void GrCloudSetObstacles(const HGrCloud& cloud, std::span<const GrCloudObstacle> obstacles);

// Shows a texture's cells one after the other, row by row, from the first one on.
struct GrCloudFlipbook {
    uint32_t columns, rows;
    uint32_t firstCell = 0;
    uint32_t frameCount;
    float framesPerSecond;
};
void GrCloudSetFlipbook(const HGrCloud& cloud, const GrCloudFlipbook& flipbook);
// Over the particles' ages. No keys change nothing.
void GrCloudSetColorRamp(const HGrCloud& cloud, std::span<const GrColorKey> keys);
void GrCloudSetScaleRamp(const HGrCloud& cloud, std::span<const GrScaleKey> keys);

// Returns whether particles are alive. Emitters give birth to new ones where the flag isn't 0, or without
// flags all do.
bool GrCloudStep(const HGrCloud& cloud, float seconds);
bool GrCloudStep(const HGrCloud& cloud, float seconds, std::span<const uint32_t> emitFlags);
// Removes the emitters. Returns the seconds until the last particle dies.
float GrCloudStopEmitting(const HGrCloud& cloud);
