// Makes the programs for a draw, from byte code or from texture stages.
#pragma once

#include "Base/Rtl/Result.h"
#include "Platform/Direct3d/D3dTypes.h"
#include "Platform/Direct3d/Soft/SoftProgram.h"

// The id of a vertex program's input: one component of the element with this usage and index.
constexpr uint32_t SoftMakeElementId(uint32_t usage, uint32_t index) { return (usage * 16 + index) * 4; }

// Its outputs are the position, then one for each bit of `varyings`, which stand for ESoftVarying.
Result<SoftProgram> SoftMakeVertexProgram(std::span<const uint32_t> tokens, uint32_t constants,
                                          uint64_t varyings);

// Pixel programs find some states in registers behind the shader's constants.
enum ESoftPixelRegister : uint32_t {
    SOFT_REGISTER_FACTOR = D3D_PIXEL_CONSTANTS,
    SOFT_REGISTER_FOG_COLOR,
    SOFT_REGISTER_ALPHA_REFERENCE,  // in x, of 255
    SOFT_REGISTER_BUMP,             // a matrix for each stage
    SOFT_PIXEL_REGISTERS = SOFT_REGISTER_BUMP + D3D_STAGES,
};

struct SoftStage {
    struct Channel {
        uint8_t op = D3D_OP_DISABLE;
        uint8_t args[2] = {};

        auto operator<=>(const Channel&) const = default;
    };
    Channel color, alpha;
    uint8_t coordSet = 0;

    auto operator<=>(const SoftStage&) const = default;
};

// The states that are built into a pixel program.
struct SoftPixelOptions {
    uint8_t alphaOutcomes = SOFT_ANY_OUTCOME;  // that pass the alpha test
    bool hasFog = false;
    uint8_t cubes = 0, projected = 0;  // a bit for each sampler
    // An earlier sampler that reads the same, counted from 1. What both read at one place is read once.
    std::array<uint8_t, D3D_STAGES> twins = {};
    std::array<SoftStage, D3D_STAGES> stages = {};

    auto operator<=>(const SoftPixelOptions&) const = default;
};

// Its outputs are red, green, blue and alpha, and these two.
constexpr uint32_t SOFT_OUTPUT_KEEP = 4;  // 0 drops the pixel
constexpr uint32_t SOFT_OUTPUT_DEPTH = 5;
struct SoftPixelProgram : SoftProgram {
    uint64_t varyings = 0;  // its first inputs
    bool dropsPixels = false;
    bool makesDepth = false;
    // What it needs to tell which pixels are kept, which is its only output. Only when it drops some.
    SoftProgram keep = {};
};

// Without tokens the stages count.
Result<SoftPixelProgram> SoftMakePixelProgram(std::span<const uint32_t> tokens,
                                              const SoftPixelOptions& options);
