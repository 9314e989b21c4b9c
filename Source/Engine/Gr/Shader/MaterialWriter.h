// Writes material files: the program of a post-processing pass, and the materials of tests and sandboxes.
//
//     MaterialWrite({.textureCount = 1, .texArrayRange = 1},
//                   {.textures = {{.layer = 0}}, .programs = {*vertex, *pixel},
//                    .techniques = {{.passes = {{.textures = {0}, .pixelProgram = 1, .vertexProgram =
//                    0}}}}});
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
constexpr uint32_t MATERIAL_NO_PROGRAM = ~0u;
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

struct MaterialDesc {
    uint8_t textureCount = 0;
    uint8_t texArrayRange = 0;
    uint8_t texTransformRange = 0;
    uint8_t sortCode = 0;
    uint16_t bits = 0;
    uint16_t cubeMask = 0;
};
ByteArray MaterialWrite(const MaterialDesc& desc, const MaterialShaders& shaders);
