// Programs as GLSL ES 3.00 texts. Only text is made here; the driver compiles it, and fills what it declares:
//
//   vertex attributes   location i is input register v<i>: 0 position, 1 group, 2 normal, 3 tangent,
//                       4 bitangent, 5 colour, 7 + i texture-coordinate set i. Colours, groups and the words
//                       of packed tangent frames arrive as four normalized bytes in memory order.
//   vec4 gr_vertex[]    constant registers of the vertex program, as many as it reads
//   vec4 gr_instance[]  those of which each instance of a draw has its own, for one after the other
//   vec4 gr_pixel[]     those of the pixel program
//   vec4 gr_factor      of pixel programs: the colour factor of stages
//   vec4 gr_haze        the haze's colour
//   vec4 gr_bump[7]     (m00, m01, m10, m11) for each stage
//   gr_texture<i>       samplers
//
// Any vertex program must link with any pixel program, so vertex programs write everything that the latter
// may read, with the interface's defaults where the code gives nothing.
//
// Programs were written for clip space with depths from 0 to w. Every vertex program ends by turning its
// position over into a picture whose first row is the top one, and declares it invariant:
//     gl_Position = vec4(p.x, -p.y, 2.0 * p.z - p.w, p.w);
#pragma once

#include <string>

#include "Base/Rtl/Result.h"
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

// What the pass and its textures ask of a pixel program beyond its code.
struct GlslPixelOptions {
    uint32_t projectedMask = 0;  // bit i: texture i is read at xy / w (up to version 1.3, and by stages)
    uint32_t cubeMask = 0;       // bit i: texture i is a cube map (up to version 1.4, and by stages)
    // Texts, the interface and full-screen passes are made for pixels that take what lies at their top left
    // corner. With this they do; otherwise they take what lies in their middle.
    bool readsCorners = false;
    bool hasHaze = true;
    // Pixels whose alpha fails are discarded; it counts as the nearest of 256 steps. Without a test the text
    // holds no discard, which would cost every pixel its early depth test.
    EShaderCompare alphaTest = SHADER_COMPARE_ALWAYS;
    uint8_t alphaReference = 0;
    float textureBias[SHADER_TEXTURES_MAX] = {};  // levels, added to those that the sampling takes

    bool operator==(const GlslPixelOptions&) const = default;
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

constexpr uint32_t GLSL_INSTANCE_REGISTERS = 192;  // for all instances together

// `fvf` is the format of the vertices, which says whether normals, tangents and bitangents are packed.
Result<std::string> GlslTranslateVertex(std::span<const uint32_t> tokens, uint32_t fvf,
                                        std::span<const ShaderConstantUse> instanceConstants = {});
Result<std::string> GlslTranslatePixel(std::span<const uint32_t> tokens, const GlslPixelOptions& options);
// Stage i reads texture i at coordinate set i. Without `hasDiffuse` the vertex colour is white.
std::string GlslFromStages(std::span<const ShaderStage> stages, bool hasDiffuse,
                           const GlslPixelOptions& options);
