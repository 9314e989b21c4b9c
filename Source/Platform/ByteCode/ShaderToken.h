// The elements of shader byte code: instruction tokens, parameter tokens, and the table of instructions.
#pragma once

#include <cstdint>
#include <string_view>

constexpr uint32_t SHADER_PIXEL_VERSION = 0xFFFF0000;  // version tokens from here on are for pixel shaders

enum EShaderRegister : uint8_t {
    SHADER_REGISTER_TEMP,
    SHADER_REGISTER_INPUT,
    SHADER_REGISTER_CONSTANT,
    SHADER_REGISTER_TEXTURE,  // in pixel shaders; in vertex shaders, the address register
    SHADER_REGISTER_RASTER,   // 0 position, 1 fog, 2 point size
    SHADER_REGISTER_COLOR,    // colours written by vertex shaders
    SHADER_REGISTER_OUTPUT,   // texture coordinates of vertex shaders; from 3.0 on, all outputs
    SHADER_REGISTER_INTEGER,
    SHADER_REGISTER_PIXEL,  // colours written by pixel shaders
    SHADER_REGISTER_DEPTH,
    SHADER_REGISTER_SAMPLER,
    SHADER_REGISTER_BOOL = 14,
    SHADER_REGISTER_LOOP = 15,
    SHADER_REGISTER_MISC = 17,
};

enum EShaderOp : uint16_t {
    SHADER_OP_NOP = 0,
    SHADER_OP_MOV = 1,
    SHADER_OP_ADD = 2,
    SHADER_OP_SUB = 3,
    SHADER_OP_MAD = 4,
    SHADER_OP_MUL = 5,
    SHADER_OP_RCP = 6,
    SHADER_OP_RSQ = 7,
    SHADER_OP_DP3 = 8,
    SHADER_OP_DP4 = 9,
    SHADER_OP_MIN = 10,
    SHADER_OP_MAX = 11,
    SHADER_OP_SLT = 12,
    SHADER_OP_SGE = 13,
    SHADER_OP_EXP = 14,
    SHADER_OP_LOG = 15,
    SHADER_OP_LRP = 18,
    SHADER_OP_FRC = 19,
    SHADER_OP_M4X4 = 20,
    SHADER_OP_M4X3 = 21,
    SHADER_OP_M3X4 = 22,
    SHADER_OP_M3X3 = 23,
    SHADER_OP_M3X2 = 24,
    SHADER_OP_DCL = 31,
    SHADER_OP_POW = 32,
    SHADER_OP_CRS = 33,
    SHADER_OP_SGN = 34,
    SHADER_OP_ABS = 35,
    SHADER_OP_NRM = 36,
    SHADER_OP_SINCOS = 37,
    SHADER_OP_REP = 38,
    SHADER_OP_ENDREP = 39,
    SHADER_OP_IF = 40,
    SHADER_OP_IFC = 41,
    SHADER_OP_ELSE = 42,
    SHADER_OP_ENDIF = 43,
    SHADER_OP_MOVA = 46,
    SHADER_OP_DEFB = 47,
    SHADER_OP_DEFI = 48,
    SHADER_OP_TEXCOORD = 64,
    SHADER_OP_TEXKILL = 65,
    SHADER_OP_TEX = 66,
    SHADER_OP_TEXBEM = 67,
    SHADER_OP_EXPP = 78,
    SHADER_OP_LOGP = 79,
    SHADER_OP_CND = 80,
    SHADER_OP_DEF = 81,
    SHADER_OP_CMP = 88,
    SHADER_OP_DP2ADD = 90,
    SHADER_OP_DSX = 91,
    SHADER_OP_DSY = 92,
    SHADER_OP_TEXLDL = 95,
    SHADER_OP_PHASE = 0xFFFD,
    SHADER_OP_COMMENT = 0xFFFE,
    SHADER_OP_END = 0xFFFF,
};

// What a declared input or output contains.
enum EShaderUsage : uint8_t {
    SHADER_USAGE_POSITION = 0,
    SHADER_USAGE_BLEND_INDICES = 2,
    SHADER_USAGE_NORMAL = 3,
    SHADER_USAGE_TEXCOORD = 5,
    SHADER_USAGE_TANGENT = 6,
    SHADER_USAGE_BINORMAL = 7,
    SHADER_USAGE_COLOR = 10,
    SHADER_USAGE_FOG = 11,
};
enum EShaderSampler : uint8_t { SHADER_SAMPLER_2D = 2, SHADER_SAMPLER_CUBE = 3, SHADER_SAMPLER_VOLUME = 4 };

struct ShaderOpInfo {
    EShaderOp op;
    std::string_view name;
    uint8_t parameters;    // number of tokens after the instruction token
    bool hasDest;          // the first parameter is the destination
    uint16_t minVersion;   // lower half of the version token
    bool isPixel = false;  // only in pixel shaders
};
// The instruction in a shader of this version; null if it has no such instruction.
const ShaderOpInfo* ShaderFindOp(uint32_t version, uint32_t op);
const ShaderOpInfo* ShaderFindOp(uint32_t version, std::string_view name);
// Whether the register is followed by constants.
constexpr bool ShaderIsDefinition(EShaderOp op) {
    return op == SHADER_OP_DEF || op == SHADER_OP_DEFI || op == SHADER_OP_DEFB;
}

constexpr uint32_t SHADER_PARAMETER = 0x80000000;  // marks parameter tokens
constexpr uint32_t SHADER_RELATIVE = 0x2000;       // the register index is relative to the address register
constexpr uint32_t SHADER_ADDRESS_SHIFT = 14;      // two unused bits: see CShaderReader
constexpr uint32_t SHADER_SATURATE = 0x100000;     // the result is clamped to 0 … 1
constexpr uint32_t SHADER_SWIZZLE_NONE = 0xE4;
constexpr uint32_t SHADER_MASK_ALL = 0xF;
constexpr uint32_t SHADER_MODIFIER_NOT = 13;  // for Boolean registers

// A decoded parameter token. Destination registers have a write mask, source registers a swizzle with two
// bits for each component.
struct ShaderParameter {
    EShaderRegister type;
    uint32_t index;
    bool isRelative;
    uint32_t addressComponent;  // the component of the address register
    uint32_t mask;
    uint32_t swizzle;
    uint32_t modifier;
    int shift;  // the result is multiplied by this power of two
    bool isSaturated;
};
constexpr ShaderParameter ShaderReadParameter(uint32_t token) {
    const auto shift = static_cast<int>(token >> 24 & 0xF);
    return {.type = static_cast<EShaderRegister>((token >> 28 & 0x7) | (token >> 8 & 0x18)),
            .index = token & 0x7FF,
            .isRelative = (token & SHADER_RELATIVE) != 0,
            .addressComponent = token >> SHADER_ADDRESS_SHIFT & 3,
            .mask = token >> 16 & 0xF,
            .swizzle = token >> 16 & 0xFF,
            .modifier = token >> 24 & 0xF,
            .shift = shift >= 8 ? shift - 16 : shift,
            .isSaturated = (token & SHADER_SATURATE) != 0};
}
constexpr uint32_t ShaderMakeParameter(EShaderRegister type, uint32_t index) {
    return SHADER_PARAMETER | index | (type & 0x7u) << 28 | (type & 0x18u) << 8;
}
