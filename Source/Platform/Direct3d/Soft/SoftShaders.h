// Builds the programs for a draw, from shader byte code or from texture stages.
#pragma once

#include "Base/Rtl/Result.h"
#include "Platform/Direct3d/D3dTypes.h"
#include "Platform/Direct3d/Soft/SoftProgram.h"

// The id of a vertex program's input: one component of the element with this usage and index.
constexpr uint32_t SoftMakeElementId(uint32_t usage, uint32_t index) { return (usage * 16 + index) * 4; }

// The program's outputs are the position, and then one for each bit of `varyings`, which stand for
// ESoftVarying.
Result<SoftProgram> SoftMakeVertexProgram(std::span<const uint32_t> tokens, uint32_t constants,
                                          uint64_t varyings);

// Pixel programs read some states from registers after the shader's constants.
enum ESoftPixelRegister : uint32_t {
    SOFT_REGISTER_FACTOR = D3D_PIXEL_CONSTANTS,
    SOFT_REGISTER_FOG_COLOR,
    SOFT_REGISTER_ALPHA_REFERENCE,  // in x, from 0 to 255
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

// States that are compiled into a pixel program.
struct SoftPixelOptions {
    uint8_t alphaOutcomes = SOFT_ANY_OUTCOME;  // results that pass the alpha test
    bool hasFog = false;
    uint8_t cubes = 0, projected = 0;  // a bit for each sampler
    // The number of an earlier sampler with the same texture and states, counted from 1; 0 for none. If both
    // are read at the same coordinates, the texture is read only once.
    std::array<uint8_t, D3D_STAGES> twins = {};
    std::array<SoftStage, D3D_STAGES> stages = {};

    auto operator<=>(const SoftPixelOptions&) const = default;
};

// A pixel program's outputs are red, green, blue and alpha, and the following two.
constexpr uint32_t SOFT_OUTPUT_KEEP = 4;  // 0 drops the pixel
constexpr uint32_t SOFT_OUTPUT_DEPTH = 5;
struct SoftPixelProgram : SoftProgram {
    uint64_t varyings = 0;  // the program's first inputs
    bool dropsPixels = false;
    bool makesDepth = false;
    // If the program can drop pixels: a shorter program that computes only SOFT_OUTPUT_KEEP.
    SoftProgram keep = {};
};

// Without tokens, the texture stages are compiled.
Result<SoftPixelProgram> SoftMakePixelProgram(std::span<const uint32_t> tokens,
                                              const SoftPixelOptions& options);
