// All that commands and settings have set on one device, in the form in which drawing needs it. The device's
// side of a driver writes it, and the drawing side only reads.
#pragma once

#include <array>
#include <functional>

#include "Engine/Gr/Ddi/DdiDraw.h"
#include "Engine/Gr/Ddi/DdiServices.h"
#include "Engine/Gr/Shader/ShaderCode.h"

struct DrvHaze {
    bool isOn = false;
    bool hasHeight = false;  // DdiCmdSetHazeRange
    uint32_t color = 0;      // ARGB 8888
    Coord4f colorVector{};   // red, green, blue, 1
    // With these, a program that always reckons with the height gets the haze of the distance alone.
    static constexpr Coord4f NO_HEIGHT = {0, 1, 0, 1};
    // start, 1 / (2 · (end − start)), 1 / (end − start), end / (end − start)
    Coord4f heightVector = NO_HEIGHT;
    Coord4f distanceVector{};  // near, far, 1 / (far − near), far / (far − near)
};

// A light as vertex programs read it.
struct DrvLight {
    EGrLightType type = GR_LIGHT_DIRECTIONAL;
    Coord4f color{};   // w is an omni light's range
    Coord4f vector{};  // direction, or position with 1 / (32 / range) in w
    Coord3f ambient{};
};

// What the machine's interface takes. The defaults are those of any GPU of today.
struct DrvLimits {
    uint32_t caps = 0;  // EGrCaps that the device has found beyond its adapter's
    uint32_t vendorId = 0, modelId = 0;
    std::array<uint32_t, 2> familyLevels = {2, 2};  // 0 to 2: the quality that the adapter is fit for

    uint32_t textureSize = 2048;
    uint32_t anisotropy = 1;
    uint32_t stageAnisotropy = 16;                           // the most in a pass without a pixel program
    uint32_t stageCount = 8;                                 // of such a pass
    uint16_t pixelVersion = 0xFFFF, vertexVersion = 0xFFFF;  // the highest; 0x104 is 1.4
    uint32_t boneLimit = 67;                                 // matrices in a vertex program's palette
    // Programs are made for at least so many omni lights, of which some may be dark. Where another lamp comes
    // near, no new program holds up the frame.
    uint32_t omniLightsMin = SHADER_LIGHTS_MAX;

    bool skinsGeosets = true;  // else the processor does
    bool hasInstances = true;
    bool mixesBuffers = true;    // one buffer can hold vertices and indices
    bool hasBaseVertex = false;  // indices count from a draw's first vertex, not from their buffer's
    bool hasBumpStages = true;
    bool hasHazeHeight = true;
    bool blendsMips = true;
    bool drawsInWindows = true;  // else only in full screen
};

struct DrvDevice {
    uint32_t deviceId;
    const DdiServices& services;
    uint32_t adapter = 0;
    DrvLimits limits{};
    // Destroys all vertex and index buffers, unless a batch is being drawn. They are made anew as needed.
    std::function<void()> releaseBuffers{};

    DrvHaze haze{};
    std::array<DrvLight, GR_LIGHT_SLOTS> lights{};
    TArray<Plane> clipPlanes{};  // in world space

    // Settings. When one of them changes, the shaders are made anew (CDrvDraw::ExpireShaders).
    uint32_t shaderDetail = 3;   // GR_METRIC_DETAIL
    bool hasBestFilter = false;  // GR_METRIC_TEXTURE_FILTER
    bool blendsMips = false;     // GR_METRIC_MIP_FILTER

    // The current target
    bool hasDepth = true;
};
