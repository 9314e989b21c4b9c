// Vertex and pixel shaders as byte code: a version token, instructions, and an end token. Material
// files hold such code, and the generator and the assembler write it. What a program reads from outside
// stands in constant registers of four floats, named by ids.
#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "Base/Rtl/Array.h"
#include "Platform/ByteCode/ShaderToken.h"

// What the draw itself brings. Names in compiled programs are these in camel case with "gr" before them
// ("grWorldViewProj"); any other name is a material constant.
enum EShaderConstant : uint32_t {
    SHADER_CONSTANT_PROJECTION,
    SHADER_CONSTANT_VIEW,
    SHADER_CONSTANT_VIEW_PROJ,
    SHADER_CONSTANT_WORLD,
    SHADER_CONSTANT_WORLD_VIEW,
    SHADER_CONSTANT_WORLD_VIEW_PROJ,
    SHADER_CONSTANT_LIGHT_AMBIENT,
    SHADER_CONSTANT_LIGHT_DIR_DIFFUSE,  // eight ids for each kind of light value: one for each light
    SHADER_CONSTANT_LIGHT_DIR_DIR = SHADER_CONSTANT_LIGHT_DIR_DIFFUSE + 8,
    SHADER_CONSTANT_LIGHT_PT_DIFFUSE = SHADER_CONSTANT_LIGHT_DIR_DIR + 8,
    SHADER_CONSTANT_LIGHT_PT_POS = SHADER_CONSTANT_LIGHT_PT_DIFFUSE + 8,
    SHADER_CONSTANT_TEX_TRANS = SHADER_CONSTANT_LIGHT_PT_POS + 8,  // one for each texture-coordinate set
    SHADER_CONSTANT_CAMERA_POSITION = SHADER_CONSTANT_TEX_TRANS + 8,
    SHADER_CONSTANT_MODEL_COLOR,
    SHADER_CONSTANT_TIME,
    SHADER_CONSTANT_HAZE_COLOR,
    SHADER_CONSTANT_HAZE_HEIGHT,
    SHADER_CONSTANT_HAZE_PARAMS,
    SHADER_CONSTANT_BONES,
    SHADER_CONSTANTS,  // their count, 54; higher ids are this plus the id of a material constant
};

// Nothing for a material constant's name.
std::optional<uint32_t> ShaderFindConstant(std::string_view name);

// Where a program reads a constant.
struct ShaderConstantUse {
    uint32_t id;  // EShaderConstant, or a material constant
    uint16_t firstRegister;
    uint16_t registerCount;

    bool operator==(const ShaderConstantUse&) const = default;
};

struct ShaderCode {
    TArray<uint32_t> tokens;
    TArray<ShaderConstantUse> constants;
};

constexpr uint32_t SHADER_TEXTURES_MAX = 7;  // textures of a pass, and its coordinate sets
constexpr uint32_t SHADER_LIGHTS_MAX = 7;    // of each kind that a vertex program reckons with
constexpr uint32_t SHADER_BONES_MAX = 67;    // matrices for skinning, the last constants of a program
constexpr uint32_t SHADER_CONSTANTS_END = 53 + 3 * SHADER_BONES_MAX;  // registers for constants
