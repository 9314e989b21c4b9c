// The graphics device: a window, or a picture in memory, and the driver that draws there. Drawing goes in
// frames, which begin with the first drawing call and end with GrDeviceEndFrame:
//
//     GrDeviceClear(GR_CLEAR_COLOR | GR_CLEAR_DEPTH, 0xFF000000);
//     GrDeviceRenderModels(models);                                     // Engine/Gr/Scene/GrRender.h
//     GrDeviceEndFrame();
//
// There is normally one device. Every function takes it by itself, or the one that is given last. All on the
// interactive thread.
#pragma once

#include <string_view>

#include "Base/Rtl/Handle.h"
#include "Base/Rtl/Math.h"
#include "Engine/Gr/Ddi/DdiCommand.h"
#include "Engine/Gr/Ddi/DdiDriver.h"
#include "Engine/Gr/Material/GrMaterial.h"

class CGrDevice;
using HGrDevice = THandle<CGrDevice>;

// Creation

// Null when the driver refuses, with the reason in the log. The first device becomes the default one. It
// starts without a mode, or with the settings of another device.
HGrDevice GrDeviceCreate(EGrInterface interface = GR_INTERFACE_ANY, uint32_t adapter = 0,
                         const HGrDevice& copyFrom = {});
void GrDeviceSetDefault(const HGrDevice& device);
bool GrDeviceIsCreated();
EGrInterface GrDeviceGetInterface(const HGrDevice& device = {});

// Nothing past the last one.
std::optional<GrAdapterInfo> GrDeviceGetAdapterInfo(EGrInterface interface = GR_INTERFACE_ANY,
                                                    uint32_t adapter = 0);
TArray<GrDisplayMode> GrDeviceGetDisplayModes(EGrInterface interface = GR_INTERFACE_ANY,
                                              uint32_t adapter = 0);

// Settings. They take effect at the next GrDeviceValidate or drawing call.

void GrDeviceSetMode(EGrMode mode, const HGrDevice& device = {});
EGrMode GrDeviceGetMode(const HGrDevice& device = {});
void GrDeviceSetMetric(EGrMode mode, EGrMetric metric, uint32_t value, const HGrDevice& device = {});
// The current mode's metric; 0 when nobody has set it. Outside a frame the driver applies what waits first,
// so the answer is what it really does.
uint32_t GrDeviceGetMetric(EGrMetric metric, const HGrDevice& device = {});
uint32_t GrDeviceGetModeMetric(EGrMode mode, EGrMetric metric, const HGrDevice& device = {});
void GrDeviceSetTitle(std::u16string_view title, const HGrDevice& device = {});
void GrDeviceDisableCaps(uint32_t caps, const HGrDevice& device = {});
// False when the driver can't use the settings now; they wait for the next try.
bool GrDeviceValidate(const HGrDevice& device = {});

// Whether the driver can draw with the material. Waits for the material's file and builds its shader, so that
// nothing has to be built in the middle of play. The vertex format is that of what will be drawn with it.
bool GrDeviceValidateMaterial(const HGrMaterial& material, uint32_t fvf = 0, const HGrDevice& device = {});
// Has the driver make its copies of the textures now.
void GrDevicePreloadTextures(std::span<const HGrTexture> textures, const HGrDevice& device = {});

// Null when the device draws in memory.
IWindow* GrDeviceGetWindow(const HGrDevice& device = {});
// A texture with GR_TEXTURE_CURSOR, or none to hide the cursor.
void GrDeviceSetCursor(const HGrTexture& texture, Coord2i hotspot = {}, const HGrDevice& device = {});

// Drawing. What is set here holds for the calls after it.

// `color` is ARGB 8888, as every colour here.
void GrDeviceClear(uint32_t flags, uint32_t color = 0, const HGrDevice& device = {});
// Fractions of the target, with y from the bottom up.
void GrDeviceSetViewport(const RectF& rect, const HGrDevice& device = {});
// What lies on a plane's negative side is not drawn. No planes: all is.
void GrDeviceSetClipPlanes(std::span<const Plane> planes, const HGrDevice& device = {});
// A value of a material constant (GrMaterialConstantGetId) for everything that is drawn.
void GrDeviceSetConstant(uint32_t constantId, const Coord4f& value, const HGrDevice& device = {});

// No haze when far is 0 or below near.
void GrDeviceSetHaze(uint32_t color, float nearDistance, float farDistance, const HGrDevice& device = {});
// A second range, by height; off unless end is above start.
void GrDeviceSetHazeRange(float start, float end, const HGrDevice& device = {});
// Sets the haze aside for a scope.
class CGrHazeScope {
public:
    explicit CGrHazeScope(const HGrDevice& device = {});
    ~CGrHazeScope();
    CGrHazeScope(const CGrHazeScope&) = delete;
    CGrHazeScope& operator=(const CGrHazeScope&) = delete;

private:
    HGrDevice m_device;
};

// Draws into a texture until the next call; no texture is the back buffer. Without a depth texture the driver
// has its own. Between GrDeviceEndSubFrame and the first drawing after it.
void GrDeviceSetRenderTarget(const HGrTexture& texture, bool useDepth = true,
                             const HGrTexture& depthTexture = {}, const HGrDevice& device = {});
// Copies the back buffer into a texture of its size. False when the driver can't.
bool GrDeviceCopyRenderTarget(const HGrTexture& texture, const HGrDevice& device = {});
// Sends what was drawn so far. False when the driver failed, or can't draw into the target.
bool GrDeviceEndSubFrame(const HGrDevice& device = {});
// Shows the frame, and does the work that all graphics modules have once for each.
void GrDeviceEndFrame(const HGrDevice& device = {});
// The current target's image, in an uncompressed format; black and transparent where there is none. False
// when the driver can't read it, as while the device is lost.
bool GrDeviceReadBack(const ImgView& dest, const HGrDevice& device = {});

// Render targets lose their contents whenever this count rises.
uint32_t GrDeviceGetResetCount(const HGrDevice& device = {});
void GrDeviceReset(const HGrDevice& device = {});

// For looking into a scene
enum EGrDebug : uint8_t {
    GR_DEBUG_NONE,
    GR_DEBUG_PERF,  // normal drawing under the performance overlay (GrPerf.h)
    GR_DEBUG_OVERDRAW,
    GR_DEBUG_OVERDRAW_WIREFRAME,
    GR_DEBUG_WIREFRAME,
    GR_DEBUG_MATERIALS,  // a colour for each class: opaque, translucent, sorted
    GR_DEBUGS,
};
void GrDeviceSetDebugMode(EGrDebug mode, const HGrDevice& device = {});
EGrDebug GrDeviceGetDebugMode(const HGrDevice& device = {});
