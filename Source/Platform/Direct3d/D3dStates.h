// The states of a Direct3D device, and their values. Material files contain the numbers of render states
// below 64, of sampler states, and of their values. Floats are passed as their bits. The comments give each
// state's value after a reset.
#pragma once

#include <cstdint>

enum ED3dRenderState : uint32_t {
    D3D_RS_FILL_MODE = 8,         // D3D_FILL_SOLID
    D3D_RS_ALPHA_TEST = 15,       // off
    D3D_RS_SOURCE_BLEND = 19,     // D3D_BLEND_ONE
    D3D_RS_DEST_BLEND = 20,       // D3D_BLEND_ZERO
    D3D_RS_CULL_MODE = 22,        // D3D_CULL_COUNTERCLOCKWISE
    D3D_RS_ALPHA_REFERENCE = 24,  // 0, from 0 to 255
    D3D_RS_ALPHA_COMPARE = 25,    // D3D_COMPARE_ALWAYS
    D3D_RS_ALPHA_BLEND = 27,      // off
    D3D_RS_FOG_COLOR = 34,        // 0, as ARGB
    D3D_RS_STENCIL_PASS = 55,     // D3D_STENCIL_KEEP; for pixels that pass all tests
    D3D_RS_STENCIL_COMPARE = 56,  // D3D_COMPARE_ALWAYS; compares the reference with the buffer

    D3D_RS_DEPTH_TEST = 64,    // on; if off, depth isn't written either
    D3D_RS_DEPTH_WRITE,        // on
    D3D_RS_DEPTH_COMPARE,      // D3D_COMPARE_LESS_EQUAL
    D3D_RS_DEPTH_BIAS,         // 0, a float added to the depth of 0 … 1
    D3D_RS_STENCIL,            // off
    D3D_RS_STENCIL_REFERENCE,  // 0
    D3D_RS_COLOR_WRITES,       // 0xF; bits 0 to 3 are red, green, blue and alpha
    D3D_RS_FOG,                // off; applied after the pixel shader, with the vertex shader's fog output
    D3D_RS_TEXTURE_FACTOR,     // 0xFFFFFFFF, as ARGB
    // The following states are stored, but have no effect.
    D3D_RS_MULTISAMPLE,  // on
    D3D_RS_DITHER,
    D3D_RS_AMBIENT,
    D3D_RS_NORMALIZE_NORMALS,
    D3D_RS_LOCAL_VIEWER,
    D3D_RENDER_STATES,
};

enum ED3dSamplerState : uint32_t {
    D3D_SS_ADDRESS_U = 1,  // D3D_ADDRESS_WRAP
    D3D_SS_ADDRESS_V = 2,
    D3D_SS_ADDRESS_W = 3,
    D3D_SS_MAG_FILTER = 5,       // D3D_FILTER_POINT
    D3D_SS_MIN_FILTER = 6,       // D3D_FILTER_POINT
    D3D_SS_MIP_FILTER = 7,       // D3D_FILTER_NONE
    D3D_SS_MIP_BIAS = 8,         // 0, a float
    D3D_SS_MAX_ANISOTROPY = 10,  // 1
    D3D_SAMPLER_STATES,
};

enum ED3dStageState : uint32_t {
    D3D_TS_COLOR_OP = 1,  // D3D_OP_MODULATE in stage 0, else D3D_OP_DISABLE, which ends the stages
    D3D_TS_COLOR_ARG_1,   // D3D_ARG_TEXTURE
    D3D_TS_COLOR_ARG_2,   // D3D_ARG_CURRENT
    D3D_TS_ALPHA_OP,      // D3D_OP_SELECT_1 in stage 0, else D3D_OP_DISABLE, which keeps the alpha
    D3D_TS_ALPHA_ARG_1,   // D3D_ARG_TEXTURE
    D3D_TS_ALPHA_ARG_2,   // D3D_ARG_CURRENT
    // A float matrix, 0. A texel (x, y) shifts texture coordinates by (x × m00 + y × m10, x × m01 + y × m11):
    // those of the next stage after D3D_OP_BUMP in this stage, and those of this stage for texbem in a pixel
    // shader.
    D3D_TS_BUMP_00,
    D3D_TS_BUMP_01,
    D3D_TS_BUMP_10,
    D3D_TS_BUMP_11,
    D3D_TS_COORD_INDEX,           // the stage's number; the coordinate set that it reads
    D3D_TS_TRANSFORM_FLAGS = 24,  // 0
    D3D_STAGE_STATES,
};
// Divides coordinates by their fourth component, in stages and in pixel shaders before 1.4.
constexpr uint32_t D3D_TRANSFORM_PROJECTED = 0x100;

enum ED3dFill : uint32_t { D3D_FILL_WIREFRAME = 2, D3D_FILL_SOLID };
// The triangles that are skipped, by their orientation on the screen.
enum ED3dCull : uint32_t { D3D_CULL_NONE = 1, D3D_CULL_CLOCKWISE, D3D_CULL_COUNTERCLOCKWISE };

// Each value − 1 is a set of three bits: less, equal and greater.
enum ED3dCompare : uint32_t {
    D3D_COMPARE_NEVER = 1,
    D3D_COMPARE_LESS,
    D3D_COMPARE_EQUAL,
    D3D_COMPARE_LESS_EQUAL,
    D3D_COMPARE_GREATER,
    D3D_COMPARE_NOT_EQUAL,
    D3D_COMPARE_GREATER_EQUAL,
    D3D_COMPARE_ALWAYS,
};

enum ED3dBlend : uint32_t {
    D3D_BLEND_ZERO = 1,
    D3D_BLEND_ONE,
    D3D_BLEND_SOURCE_COLOR,
    D3D_BLEND_INVERSE_SOURCE_COLOR,
    D3D_BLEND_SOURCE_ALPHA,
    D3D_BLEND_INVERSE_SOURCE_ALPHA,
    D3D_BLEND_DEST_ALPHA,
    D3D_BLEND_INVERSE_DEST_ALPHA,
    D3D_BLEND_DEST_COLOR,
    D3D_BLEND_INVERSE_DEST_COLOR,
    D3D_BLEND_SOURCE_ALPHA_SATURATE,
};

enum ED3dStencil : uint32_t {
    D3D_STENCIL_KEEP = 1,
    D3D_STENCIL_ZERO,
    D3D_STENCIL_REPLACE,
    D3D_STENCIL_INCREMENT,
    D3D_STENCIL_DECREMENT,
    D3D_STENCIL_INVERT,
    D3D_STENCIL_INCREMENT_WRAP,
    D3D_STENCIL_DECREMENT_WRAP,
};

enum ED3dAddress : uint32_t { D3D_ADDRESS_WRAP = 1, D3D_ADDRESS_MIRROR, D3D_ADDRESS_CLAMP };
enum ED3dFilter : uint32_t { D3D_FILTER_NONE, D3D_FILTER_POINT, D3D_FILTER_LINEAR, D3D_FILTER_ANISOTROPIC };

// The function of a stage's arguments a and b. The result is clamped to 0 … 1.
enum ED3dStageOp : uint32_t {
    D3D_OP_DISABLE = 1,
    D3D_OP_SELECT_1,
    D3D_OP_SELECT_2,
    D3D_OP_MODULATE,
    D3D_OP_MODULATE_2X,
    D3D_OP_ADD,
    D3D_OP_ADD_SMOOTH,                         // a + b × (1 − a)
    D3D_OP_BLEND_TEXTURE_ALPHA,                // from b to a
    D3D_OP_BLEND_TEXTURE_ALPHA_PREMULTIPLIED,  // a + b × (1 − the texture's alpha)
    D3D_OP_BLEND_CURRENT_ALPHA,                // from b to a
    D3D_OP_MODULATE_ALPHA_ADD_COLOR,           // a + a's alpha × b
    D3D_OP_BUMP,                               // keeps the colour, and shifts the next stage's coordinates
};

// The diffuse colour is white if the vertex shader doesn't write one. In stage 0, D3D_ARG_CURRENT is the
// diffuse colour too.
enum ED3dStageArg : uint32_t {
    D3D_ARG_DIFFUSE,
    D3D_ARG_CURRENT,
    D3D_ARG_TEXTURE,
    D3D_ARG_FACTOR,
    D3D_ARG_COMPLEMENT = 0x10,  // added to one of the others
};
