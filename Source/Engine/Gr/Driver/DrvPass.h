// One pass of a shader, ready to be drawn: everything that doesn't depend on what is drawn with it.
#pragma once

#include <memory>

#include "Engine/Gr/Driver/DrvStates.h"
#include "Engine/Gr/Shader/ShaderPixel.h"
#include "Engine/Gr/Shader/ShaderVertex.h"

class CDrvProgram;

// Material files hold these bits, too.
enum EDrvPassFlags : uint32_t {
    DRV_PASS_CULL_BACK = 0x1,
    DRV_PASS_CULL_FRONT = 0x2,
    DRV_PASS_NO_COLOR = 0x4,
    DRV_PASS_ALPHA_ONLY = 0x8,
    DRV_PASS_DEPTH_LESS_EQUAL = 0x10,  // passes after the first only draw where the depth is equal, else
    DRV_PASS_NO_DEPTH_TEST = 0x20,
    DRV_PASS_NO_DEPTH_WRITE = 0x40,
    // Haze must turn what is blended into the colour that changes nothing. Without these: the device's haze.
    DRV_PASS_HAZE_BLACK = 0x80,
    DRV_PASS_HAZE_GRAY = 0x100,
    DRV_PASS_HAZE_WHITE = 0x200,
};

constexpr uint32_t DRV_TRANSFORM_NONE = ~0u;
constexpr uint32_t DRV_TRANSFORM_BUMP =
    0x100;  // the slot is a texture projection's, to shift the next texture

struct DrvTexture {
    int32_t layer = -1;  // among the material's textures; −1: none
    DrvSamplerStates sampler;
};

// Byte code with the ids of what it reads. Passes share it.
using DrvCode = std::shared_ptr<const ShaderCode>;

// What a pass's program depends on besides the pass. Counts of lights stop at 7.
struct DrvVariant {
    uint16_t fvf = 0;  // EGrFvf
    uint8_t directionalLights : 3 = 0;
    uint8_t omniLights : 3 = 0;
    EShaderHaze haze : 2 = SHADER_HAZE_DISTANCE;
    uint8_t cubeMask : 7 = 0;  // which textures are cube maps
    uint8_t wrapsLighting : 1 = 0;
    bool isInstanced = false;

    bool operator==(const DrvVariant&) const = default;
};

struct DrvPass {
    uint32_t shaderId = 0;  // whose pass it is
    DrvPassStates states;
    uint32_t flags = 0;         // EDrvPassFlags
    uint32_t vertexFlags = 0;   // EShaderVertexFlags
    bool isPixelExact = false;  // see ShaderPixelOptions::readsCorners

    uint32_t textureCount = 0;
    uint32_t coordCount = 0;
    DrvTexture textures[SHADER_TEXTURES_MAX];
    uint32_t coords[SHADER_TEXTURES_MAX] = {};      // EShaderTexGen
    uint32_t transforms[SHADER_TEXTURES_MAX] = {};  // the model's slot for each coordinate set

    // Stages, where there is no pixel code. Without vertex code one is generated.
    TArray<ShaderStage> stages;
    DrvCode pixelCode;
    DrvCode vertexCode;

    // The programs that were made for it so far.
    struct Program {
        DrvVariant variant;
        std::shared_ptr<CDrvProgram> program;
    };
    TArray<Program> programs;
};
