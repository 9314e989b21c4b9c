// Results, formats, memory pools and capabilities of the Direct3D layer.
#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <string>

#include "Base/Rtl/Coord.h"

class IWindow;

enum ED3dResult : uint32_t {
    D3D_OK,
    D3D_DEVICE_LOST,       // can't be reset yet
    D3D_DEVICE_NOT_RESET,  // was lost, and can be reset now
    D3D_DRIVER_ERROR,
    D3D_NOT_AVAILABLE,
    D3D_INVALID_CALL,
    D3D_OUT_OF_VIDEO_MEMORY,
    D3D_OUT_OF_MEMORY,
};

// The created object, or null and the reason.
template <class T>
struct TD3dMade {
    TD3dMade(std::shared_ptr<T> made) : object(std::move(made)) {}
    TD3dMade(ED3dResult failure) : result(failure) {}

    std::shared_ptr<T> object;
    ED3dResult result = D3D_OK;
};

// Channels are named from the highest to the lowest bits of a little-endian word.
enum ED3dFormat : uint32_t {
    D3D_FORMAT_NONE,
    D3D_FORMAT_A8R8G8B8,
    D3D_FORMAT_X8R8G8B8,
    D3D_FORMAT_A4R4G4B4,
    D3D_FORMAT_A1R5G5B5,
    D3D_FORMAT_R8G8B8,
    D3D_FORMAT_R5G6B5,
    D3D_FORMAT_X1R5G5B5,
    D3D_FORMAT_R32F,
    D3D_FORMAT_A8L8,
    D3D_FORMAT_A4L4,
    D3D_FORMAT_L8,
    D3D_FORMAT_A8,
    D3D_FORMAT_V8U8,  // signed
    D3D_FORMAT_DXT1,
    D3D_FORMAT_DXT2,
    D3D_FORMAT_DXT3,
    D3D_FORMAT_DXT4,
    D3D_FORMAT_DXT5,
    D3D_FORMAT_INTZ,  // depth and stencil; can also be sampled
    D3D_FORMAT_D24S8,
    D3D_FORMAT_D16,
    D3D_FORMATS,
};

enum ED3dPool : uint32_t {
    D3D_POOL_DEFAULT,  // video memory; must be released before a reset
    D3D_POOL_MANAGED,  // copied to video memory when used, so it survives a reset
    D3D_POOL_SYSTEM,   // system memory; its textures can't be used for drawing
};

enum ED3dUsage : uint32_t { D3D_USAGE_PLAIN, D3D_USAGE_RENDER_TARGET, D3D_USAGE_DEPTH_STENCIL };

// Types of multisampling. All other values are the number of samples.
constexpr uint32_t D3D_MULTISAMPLE_NONE = 0;
constexpr uint32_t D3D_MULTISAMPLE_NONMASKABLE = 1;  // the quality decides the number of samples
struct D3dMultisample {
    uint32_t type = D3D_MULTISAMPLE_NONE;
    uint32_t quality = 0;

    bool operator==(const D3dMultisample&) const = default;
};

constexpr uint32_t D3D_STAGES = 8;  // texture stages, samplers and coordinate sets
constexpr uint32_t D3D_VERTEX_CONSTANTS = 256;
constexpr uint32_t D3D_PIXEL_CONSTANTS = 224;

struct D3dIdentifier {
    std::string description = "Tessarine software renderer";
    uint32_t vendorId = 0;
    uint32_t deviceId = 0;
    uint64_t driverVersion = uint64_t{1} << 48;  // four parts of 16 bits
};

// The defaults are the renderer's full capabilities.
struct D3dCaps {
    bool hasHardwareRasterization = true;
    bool hasHardwareTransform = true;
    bool hasFullScreenGamma = true;
    bool hasLinearMipFilter = true;
    bool hasCubeMipmaps = true;
    bool takesAnyTextureSize = true;  // otherwise only powers of two
    uint32_t maxAnisotropy = 16;      // 1: no anisotropic filter
    uint32_t maxTextureSize = 8192;
    uint32_t maxClipPlanes = 0;
    uint32_t maxBlendStages = D3D_STAGES;
    uint32_t maxSimultaneousTextures = D3D_STAGES;
    uint32_t maxVertexConstants = D3D_VERTEX_CONSTANTS;
    // 0x104 stands for 1.4, and 0 for none.
    uint32_t vertexShaderVersion = 0x300;
    uint32_t pixelShaderVersion = 0x300;
};

struct D3dDisplayMode {
    Coord2u size = {};
    uint32_t refreshRate = 0;
    ED3dFormat format = D3D_FORMAT_X8R8G8B8;
};

enum ED3dInterval : uint32_t { D3D_INTERVAL_DEFAULT, D3D_INTERVAL_ONE, D3D_INTERVAL_IMMEDIATE };

// The window's owner controls its position. The device only shows frames in it.
struct D3dPresentation {
    IWindow* window = nullptr;  // must outlive the device; without a window, frames aren't shown
    Coord2u size = {};
    ED3dFormat format = D3D_FORMAT_X8R8G8B8;
    ED3dFormat depthFormat = D3D_FORMAT_D24S8;
    D3dMultisample multisample = {};
    bool isWindowed = true;
    bool isLockable = false;   // for the back buffer
    uint32_t refreshRate = 0;  // for full screen; 0 for the default
    ED3dInterval interval = D3D_INTERVAL_DEFAULT;
};

// Where vertices are processed.
enum ED3dBehavior : uint32_t {
    D3D_CREATE_PURE = 0x10,
    D3D_CREATE_SOFTWARE_VERTICES = 0x20,
    D3D_CREATE_HARDWARE_VERTICES = 0x40,
};

struct D3dGammaRamp {
    std::array<uint16_t, 256> red, green, blue;

    bool operator==(const D3dGammaRamp&) const = default;
};
