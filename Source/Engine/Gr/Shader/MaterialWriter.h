// Writes material files: the program of a post-processing pass, and the materials of tests and sandboxes.
//
//     MaterialWrite({.textureCount = 1, .texArrayRange = 1},
//                   {.textures = {{.layer = 0}},
//                    .programs = {*vertex, *pixel},
//                    .techniques = {{.passes = {{.textures = {0}, .pixelProgram = 1, .vertexProgram = 0}}}}});
//
// What the numbers mean stands with those who read them: MaterialFile.h and DrvCompiledPass.h.
#pragma once

#include <string>

#include "Engine/Gr/Shader/ShaderAssembler.h"

// Textures, as the shaders sample them. States are a packed block: a mask, then a value for each set bit.
struct MaterialTexture {
    int32_t layer = 0;
    TArray<uint32_t> states = {};
};
// Filtered when near, when far and between mipmaps. Above 1 the anisotropy keeps it sharp in a flat view.
inline MaterialTexture MaterialSmoothTexture(int32_t layer, uint32_t anisotropy = 1) {
    constexpr uint32_t FILTERS = 0xE0, ANISOTROPY = 0x400, LINEAR = 2, ANISOTROPIC = 3;
    if (anisotropy == 1) return {layer, {FILTERS, LINEAR, LINEAR, LINEAR}};
    return {layer, {FILTERS | ANISOTROPY, LINEAR, ANISOTROPIC, LINEAR, anisotropy}};
}
// Filtered alike, but without repeating.
inline MaterialTexture MaterialClampedTexture(int32_t layer, uint32_t anisotropy = 1) {
    constexpr uint32_t ADDRESSES = 0x6, FILTERS = 0xE0, ANISOTROPY = 0x400;
    constexpr uint32_t CLAMP = 3, LINEAR = 2, ANISOTROPIC = 3;
    const uint32_t far = anisotropy > 1 ? ANISOTROPIC : LINEAR;
    return {layer, {ADDRESSES | FILTERS | ANISOTROPY, CLAMP, CLAMP, LINEAR, far, LINEAR, anisotropy}};
}

// Repeats sideways only.
inline MaterialTexture MaterialBandTexture(int32_t layer) {
    constexpr uint32_t ADDRESS_V = 0x4, FILTERS = 0xE0, CLAMP = 3, LINEAR = 2;
    return {layer, {ADDRESS_V | FILTERS, CLAMP, LINEAR, LINEAR, LINEAR}};
}

constexpr uint32_t MATERIAL_NO_PROGRAM = ~0u, MATERIAL_NO_TRANSFORM = ~0u;
constexpr uint32_t MATERIAL_PASS_CULL_BACK = 0x1;
constexpr uint32_t MATERIAL_PASS_DEPTH_LESS_EQUAL = 0x10;
// The states of a pass that draws only edges. Its material has MATERIAL_BIT_WIREFRAME.
inline TArray<uint32_t> MaterialWireframe() {
    constexpr uint32_t FILL = 1u << 8, WIREFRAME = 2;
    return {FILL, 0, WIREFRAME};
}
// The states of a pass that is blended by its alpha.
inline TArray<uint32_t> MaterialBlendByAlpha() {
    constexpr uint32_t SOURCE = 1u << 19, DESTINATION = 1u << 20, ENABLED = 1u << 27;
    constexpr uint32_t ALPHA = 5, INVERSE_ALPHA = 6;
    return {SOURCE | DESTINATION | ENABLED, 0, ALPHA, INVERSE_ALPHA, true};
}
// The states of a pass that multiplies what is there with twice its colour.
inline TArray<uint32_t> MaterialModulate2x() {
    constexpr uint32_t SOURCE = 1u << 19, DESTINATION = 1u << 20, ENABLED = 1u << 27;
    constexpr uint32_t SOURCE_COLOR = 3, DESTINATION_COLOR = 9;
    return {SOURCE | DESTINATION | ENABLED, 0, DESTINATION_COLOR, SOURCE_COLOR, true};
}
struct MaterialPass {
    TArray<uint32_t> states = {};    // a packed block with two masks
    TArray<uint32_t> textures = {};  // by number
    uint32_t pixelProgram = 0;
    uint32_t vertexProgram = MATERIAL_NO_PROGRAM;  // one is generated for these coordinates:
    TArray<uint32_t> coords = {}, transforms = {};
    uint32_t vertexFlags = 0;
    uint32_t flags = 0;
};
struct MaterialTechnique {
    std::string name = "high";  // the first letter says from which detail on it is used: h, m or l
    TArray<MaterialPass> passes;
    uint16_t pixelVersion = 0x101, vertexVersion = 0x101;  // that the device must have
};
struct MaterialShaders {
    TArray<MaterialTexture> textures;
    TArray<ShaderAssembly> programs;
    TArray<MaterialTechnique> techniques;
};
// The chunk "DX9S" alone, with its header.
ByteArray MaterialWriteShaders(const MaterialShaders& shaders);

enum EMaterialSortCode : uint8_t {
    MATERIAL_SORT_OPAQUE = 1,
    MATERIAL_SORT_BACKGROUND = 2,
    MATERIAL_SORT_WATER = 5,
    MATERIAL_SORT_TRANSLUCENT = 8,
    MATERIAL_SORT_OVERLAY = 10
};
// What a material needs of those who draw it.
enum EMaterialBits : uint16_t {
    MATERIAL_BIT_LIT = 0x2,
    MATERIAL_BIT_TANGENT_FRAMES = 0x8,
    MATERIAL_BIT_WIREFRAME = 0x10,
    MATERIAL_BIT_MODEL_COLOR = 0x20,
    MATERIAL_BIT_NORMALS = 0x40,
    MATERIAL_BIT_TRANSLUCENT = 0x80,
    MATERIAL_BIT_ORDERED = 0x100,
};
struct MaterialDesc {
    uint8_t textureCount = 0;
    uint8_t texArrayRange = 0;
    uint8_t texTransformRange = 0;
    uint8_t sortCode = 0;
    uint16_t bits = 0;
    uint16_t cubeMask = 0;
};
ByteArray MaterialWrite(const MaterialDesc& desc, const MaterialShaders& shaders);
