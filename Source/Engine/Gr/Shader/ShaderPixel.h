// How a pass colours its pixels, in words that every GPU interface understands: texture stages, and what
// goes with them or with a pixel program.
#pragma once

#include "Engine/Gr/Shader/ShaderCode.h"

// As state blocks number them.
enum EShaderCompare : uint8_t {
    SHADER_COMPARE_NEVER = 1,
    SHADER_COMPARE_LESS,
    SHADER_COMPARE_EQUAL,
    SHADER_COMPARE_LESS_EQUAL,
    SHADER_COMPARE_GREATER,
    SHADER_COMPARE_NOT_EQUAL,
    SHADER_COMPARE_GREATER_EQUAL,
    SHADER_COMPARE_ALWAYS,
};

// What the pass and its textures ask of a pixel program beyond its code. One interface writes it into the
// program, another has states for it.
struct ShaderPixelOptions {
    uint32_t projectedMask = 0;  // bit i: texture i is read at xy / w (up to version 1.3, and by stages)
    uint32_t cubeMask = 0;       // bit i: texture i is a cube map (up to version 1.4, and by stages)
    // Texts, the interface and full-screen passes are made for pixels that take what lies at their top left
    // corner. With this they must; otherwise they may take what lies in their middle.
    bool readsCorners = false;
    bool hasHaze = true;
    // Pixels whose alpha fails are discarded; it counts as the nearest of 256 steps. Without a test a program
    // holds no discard, which would cost every pixel its early depth test.
    EShaderCompare alphaTest = SHADER_COMPARE_ALWAYS;
    uint8_t alphaReference = 0;
    float textureBias[SHADER_TEXTURES_MAX] = {};  // levels, added to those that the sampling takes

    bool operator==(const ShaderPixelOptions&) const = default;
};

// A stage of passes without a pixel program, as state blocks number operations and arguments.
enum EShaderStageOp : uint8_t {
    SHADER_STAGE_DISABLE = 1,
    SHADER_STAGE_SELECT_1 = 2,
    SHADER_STAGE_SELECT_2 = 3,
    SHADER_STAGE_MODULATE = 4,
    SHADER_STAGE_MODULATE_2X = 5,
    SHADER_STAGE_ADD = 7,
    SHADER_STAGE_ADD_SMOOTH = 11,
    SHADER_STAGE_BLEND_TEXTURE_ALPHA = 13,
    SHADER_STAGE_BLEND_TEXTURE_ALPHA_PREMULTIPLIED = 15,
    SHADER_STAGE_BLEND_CURRENT_ALPHA = 16,
    SHADER_STAGE_MODULATE_ALPHA_ADD_COLOR = 18,
    SHADER_STAGE_BUMP = 22,
};
enum EShaderStageArg : uint8_t {
    SHADER_ARG_DIFFUSE = 0,
    SHADER_ARG_CURRENT = 1,
    SHADER_ARG_TEXTURE = 2,
    SHADER_ARG_FACTOR = 3,
    SHADER_ARG_COMPLEMENT = 0x10,
};
struct ShaderStage {
    EShaderStageOp colorOp = SHADER_STAGE_DISABLE;
    uint8_t colorArgs[2] = {SHADER_ARG_TEXTURE, SHADER_ARG_CURRENT};
    EShaderStageOp alphaOp = SHADER_STAGE_DISABLE;
    uint8_t alphaArgs[2] = {SHADER_ARG_TEXTURE, SHADER_ARG_CURRENT};

    bool operator==(const ShaderStage&) const = default;
};

constexpr uint32_t SHADER_INSTANCE_REGISTERS = 192;  // constants of all instances of a draw together
