// Writes the vertex shaders of passes that bring none: they move and skin the vertices, light them, make
// texture coordinates and give the haze.
#pragma once

#include <array>

#include "Engine/Gr/Shader/ShaderCode.h"

enum EShaderHaze : uint8_t { SHADER_HAZE_DISTANCE, SHADER_HAZE_DISTANCE_AND_HEIGHT, SHADER_HAZE_NONE };

// Material files hold these bits.
enum EShaderVertexFlags : uint32_t {
    SHADER_VERTEX_DIFFUSE = 0x1,  // writes the vertex colour
    SHADER_VERTEX_DUAL_LIGHTING = 0x2,
    SHADER_VERTEX_VIEW_WEIGHTED = 0x4,
    SHADER_VERTEX_WRAP_LIGHTING = 0x8,
    SHADER_VERTEX_HALF_COLOR = 0x10,
};

// How a texture-coordinate set comes about: a set of the vertex (0 to 7) or one of these vectors in a space,
// and what is done with it. Material files hold these words.
enum EShaderTexGen : uint32_t {
    SHADER_TEXGEN_EYE = 8,
    SHADER_TEXGEN_HALF_ANGLE = 9,
    SHADER_TEXGEN_LIGHT = 10,
    SHADER_TEXGEN_NORMAL = 11,
    SHADER_TEXGEN_POSITION = 12,
    SHADER_TEXGEN_DEPTH = 13,
    SHADER_TEXGEN_OBJECT = 0x00,
    SHADER_TEXGEN_TANGENT = 0x10,
    SHADER_TEXGEN_VIEW = 0x20,
    SHADER_TEXGEN_WORLD = 0x30,
    SHADER_TEXGEN_OUT_XYZW = 0x100,  // also: the texture is read at xy / w
    SHADER_TEXGEN_OUT_XYZ = 0x200,
    SHADER_TEXGEN_SPHERE_BIAS = 0x400,
    SHADER_TEXGEN_REFLECT = 0x2000,
    SHADER_TEXGEN_MATRIX_2D = 0x8000,
    SHADER_TEXGEN_MATRIX_3D = 0x10000,
    SHADER_TEXGEN_TO_COLOR = 0x20000,
    SHADER_TEXGEN_COLOR_SWAP_XW = 0x40000,
    SHADER_TEXGEN_NONE = 0xFFFFFFFF,
};

struct ShaderVertexKey {
    uint32_t flags;             // EShaderVertexFlags
    uint32_t fvf;               // EGrFvf
    uint8_t directionalLights;  // up to SHADER_LIGHTS_MAX, like the omni lights
    uint8_t omniLights;
    EShaderHaze haze;
    uint8_t texGenCount;
    std::array<uint32_t, SHADER_TEXTURES_MAX> texGen;  // EShaderTexGen; unused ones are 0

    bool operator==(const ShaderVertexKey&) const = default;
};

// `boneCount` is the number of matrices in the palette of skinned vertices. Nothing when the registers don't
// suffice: ask for fewer lights.
std::optional<ShaderCode> ShaderGenerateVertex(const ShaderVertexKey& key, uint32_t boneCount);
