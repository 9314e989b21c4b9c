// The device as the graphics modules above it see it, and how it calls them.
#pragma once

#include <array>

#include "Engine/Gr/Ddi/DdiPerf.h"
#include "Engine/Gr/Ddi/DdiQueue.h"
#include "Engine/Gr/Device/GrDevice.h"
#include "Engine/Gr/Material/IGrMaterial.h"

uint32_t IGrDeviceGetId(const HGrDevice& device);
uint32_t IGrDeviceGetCount();
// GR_METRIC_DETAIL, or 3 when nobody has set it.
uint32_t IGrDeviceGetDetailLevel(uint32_t deviceId);

// Begins a frame and a sub-frame unless they are open, and applies what waits. To be called before commands
// that draw. False when the driver has refused the target: what was drawn now would land in the one before.
bool IGrDeviceBeginSubFrame(const HGrDevice& device);

// Triangles that were queued for each render layer since the device was created.
std::array<float, GR_LAYERS>& IGrDeviceGetLayerTriangles(uint32_t deviceId);

// Whether a debug mode draws with materials of its own. They take the place of the draw's, and all such draws
// are lit, whatever their own shaders say.
bool IGrDeviceIsDebug(uint32_t deviceId);
void IGrDeviceSubstituteDebug(uint32_t deviceId, DdiDraw& draw);

// The steps that modules above have in a device's life, in the order in which they run. A module registers
// its step when it first has something to do there, which it may do again and again.
enum EGrStep : uint8_t {
    // After a sub-frame's queue was sent, and before a device goes
    GR_STEP_SUB_FRAME_MODELS,  // queued models are free to change again
    GR_STEP_SUB_FRAME_LIGHTS,
    // After a frame was shown
    GR_STEP_FRAME_FONTS,  // releases pages; also before a device goes
    GR_STEP_FRAME_LIGHTS,
    // … here the device runs the counters, materials and textures …
    GR_STEP_FRAME_FONT_RAMPS,
    // After the last device has gone
    GR_STEP_LAST_DEVICE_CAMERAS,
    GR_STEP_LAST_DEVICE_FONT_RAMPS,
    GR_STEPS,
};
using GrStep = void (*)(uint32_t deviceId);
void IGrDeviceRegisterStep(EGrStep step, GrStep function);
