// Sort groups, and the flags of materials and of the shaders behind them. Flags without a name pass through.
#pragma once

#include <cstdint>

// Submodels are drawn in groups, from 1 up. Those without a name here differ only in their place.
enum EGrSort : uint8_t {
    GR_SORT_DEFAULT = 0,  // the material's own choice; nothing is ever drawn in it
    GR_SORT_OPAQUE = 2,   // as 1 and 3
    GR_SORT_TRANSLUCENT = 11,
    GR_SORT_STENCIL_INCREMENT = 12,
    GR_SORT_STENCIL_DECREMENT = 13,
    GR_SORT_STENCIL_TEST = 14,
    GR_SORT_OVERLAY = 16,  // only drawn when a call asks for it, and then alone
    GR_SORTS = 17,
};

enum EGrMaterialFlags : uint32_t {
    GR_MATERIAL_WAIT_FOR_TEXTURES = 0x2,  // not drawn until all of them are there
    GR_MATERIAL_DEPTH_EQUAL = 0x4,
    GR_MATERIAL_NO_COLOR = 0x8,
    GR_MATERIAL_ALPHA_ONLY = 0x10,
    GR_MATERIAL_NO_DEPTH_TEST = 0x20,
    GR_MATERIAL_NO_DEPTH_WRITE = 0x40,
    GR_MATERIAL_DISABLE_CULLING = 0x80,
    GR_MATERIAL_NO_HAZE = 0x100,
    GR_MATERIAL_NO_ANTIALIAS = 0x200,
    GR_MATERIAL_WRAP_LIGHTING = 0x800,
    GR_MATERIAL_NO_DIRECTIONAL_LIGHTS = 0x1000,
    GR_MATERIAL_HALF_COLOR = 0x2000,  // the model's colour at half intensity
    GR_MATERIAL_HALF_LIGHTING = 0x4000,
    // Triangles from back to front, by their nearest, middle or farthest corner.
    GR_MATERIAL_SORT_NEAREST = 0x20000,
    GR_MATERIAL_SORT_CENTER = 0x40000,
    GR_MATERIAL_SORT_FARTHEST = 0x80000,
    GR_MATERIAL_SORT_MASK = 0xE0000,
    GR_MATERIAL_STENCIL_INCREMENT = 0x100000,
    GR_MATERIAL_STENCIL_DECREMENT = 0x200000,
    GR_MATERIAL_STENCIL_TEST = 0x400000,
    GR_MATERIAL_PIXEL_EXACT = 0x2000000,  // texels meet pixels: what text and the interface want

    // What everything flat on the screen is drawn with.
    GR_MATERIAL_INTERFACE = GR_MATERIAL_PIXEL_EXACT | GR_MATERIAL_NO_ANTIALIAS | GR_MATERIAL_NO_HAZE |
                            GR_MATERIAL_DISABLE_CULLING | GR_MATERIAL_NO_DEPTH_WRITE |
                            GR_MATERIAL_NO_DEPTH_TEST,
};

enum EDdiShaderFlags : uint32_t {
    DDI_SHADER_CULL_BACK = 0x4,
    DDI_SHADER_CULL_FRONT = 0x8,
    DDI_SHADER_CULL_NONE = 0x10,  // without any of the three, each pass of a compiled shader decides
    DDI_SHADER_NO_COLOR = 0x20,
    DDI_SHADER_ALPHA_ONLY = 0x40,
    DDI_SHADER_NO_DEPTH_TEST = 0x80,
    DDI_SHADER_NO_DEPTH_WRITE = 0x100,
    DDI_SHADER_HALF_LIGHTING = 0x1000,
    DDI_SHADER_OPAQUE_FIRST = 0x2000,
    DDI_SHADER_TEX_PROJECTION = 0x4000,   // a bump stage, which takes a texture projection
    DDI_SHADER_CONSTANT_COLOR = 0x20000,  // reads the model's colour
    DDI_SHADER_DXTL = 0x40000,
    DDI_SHADER_LIT = 0x80000,  // reads the vertex colour, which lights give where vertices have none
    DDI_SHADER_NORMALS = 0x100000,
    DDI_SHADER_TANGENT_FRAMES = 0x200000,
    DDI_SHADER_ORDERED = 0x400000,  // translucent in a way that depends on the order of drawing
    DDI_SHADER_STENCIL_INCREMENT = 0x800000,
    DDI_SHADER_STENCIL_DECREMENT = 0x1000000,
    DDI_SHADER_STENCIL_TEST = 0x2000000,
    DDI_SHADER_STENCIL_MASK = 0x3800000,
    DDI_SHADER_TRANSLUCENT = 0x4000000,
    DDI_SHADER_NO_REPLACE = 0x8000000,  // no pass replaces the frame buffer
    DDI_SHADER_PROGRAMS = 0x10000000,
    DDI_SHADER_VERTEX_PROGRAMS = 0x20000000,
    DDI_SHADER_WIREFRAME = 0x40000000,
    DDI_SHADER_PIXEL_EXACT = 0x80000000,
};
