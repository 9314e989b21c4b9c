// How materials describe a pass to the drivers: a run of stages, each combining a texture or a colour with
// the result so far, and a last record that says how the pass meets the frame buffer.
#pragma once

#include <cstdint>

#include "Engine/Gr/Ddi/DdiId.h"

// S is the new layer (or, at the end of a pass, the pass), D what lies below it; a means its alpha.
enum EGrTexOp : uint8_t {
    GR_TEXOP_LOAD,                          // S
    GR_TEXOP_ALPHA_TEST,                    // S where its alpha is high
    GR_TEXOP_ALPHA_TEST_LOW,                // S where its alpha is low
    GR_TEXOP_ADD,                           // S + D
    GR_TEXOP_ADD_ALPHA,                     // D + S·Sa
    GR_TEXOP_ADD_DEST_ALPHA,                // S + D·Sa
    GR_TEXOP_ADD_SMOOTH,                    // S + D − S·D
    GR_TEXOP_BLEND,                         // S·Sa + D·(1 − Sa)
    GR_TEXOP_BLEND_INVERSE,                 // S·(1 − Sa) + D·Sa
    GR_TEXOP_BLEND_COLOR,                   // S·S + D·(1 − S)
    GR_TEXOP_BLEND_COLOR_INVERSE,           // S·(1 − S) + D·S
    GR_TEXOP_PREMULTIPLIED,                 // S + D·(1 − Sa)
    GR_TEXOP_ADD_INVERSE_ALPHA,             // D + S·(1 − Sa)
    GR_TEXOP_MODULATE,                      // S·D
    GR_TEXOP_MODULATE_2X,                   // 2·S·D
    GR_TEXOP_DARKEN,                        // D·(1 − S)
    GR_TEXOP_FIRST_EFFECT,                  // layers of materials use only what stands above
    GR_TEXOP_KEEP = GR_TEXOP_FIRST_EFFECT,  // D
    // The ops that they are named after, with S and D exchanged.
    GR_TEXOP_ALPHA_TEST_LOW_REVERSED,
    GR_TEXOP_ALPHA_TEST_REVERSED,
    GR_TEXOP_ADD_DEST_ALPHA_REVERSED,
    GR_TEXOP_ADD_ALPHA_REVERSED,
    GR_TEXOP_BLEND_INVERSE_REVERSED,
    GR_TEXOP_BLEND_REVERSED,
    GR_TEXOP_BUMP,  // the layer shifts the next stage's coordinates
    GR_TEXOPS,      // their count, and "no op"
};

enum EGrTexFlags : uint32_t {
    // A layer may first be combined with an argument, by one of these …
    GR_TEXFLAG_ADD_ARG = 0x1,
    GR_TEXFLAG_MODULATE_ARG = 0x2,
    GR_TEXFLAG_MODULATE_2X_ARG = 0x4,
    GR_TEXFLAG_OP_ARG_MASK = 0x7,
    // … which is at most one colour and one alpha: the constant colour's (the model's) or the vertex's.
    GR_TEXFLAG_CONSTANT_COLOR = 0x8,
    GR_TEXFLAG_CONSTANT_ALPHA = 0x10,
    GR_TEXFLAG_DIFFUSE_COLOR = 0x20,
    GR_TEXFLAG_DIFFUSE_ALPHA = 0x40,
    GR_TEXFLAG_ARG_COLOR_MASK = 0x28,
    GR_TEXFLAG_ARG_ALPHA_MASK = 0x50,
    // What most layers want: times the colour that the lights give, the model's alpha, or its whole colour.
    GR_TEXFLAG_LIT = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_DIFFUSE_COLOR,
    GR_TEXFLAG_FADED = GR_TEXFLAG_MODULATE_ARG | GR_TEXFLAG_CONSTANT_ALPHA,
    GR_TEXFLAG_TINTED = GR_TEXFLAG_FADED | GR_TEXFLAG_CONSTANT_COLOR,

    GR_TEXFLAG_CLAMP_U = 0x80,  // otherwise the texture repeats
    GR_TEXFLAG_CLAMP_V = 0x100,
    GR_TEXFLAG_CLAMP = GR_TEXFLAG_CLAMP_U | GR_TEXFLAG_CLAMP_V,
    GR_TEXFLAG_TRANSFORM = 0x800,   // coordinates go through the layer's texture transform
    GR_TEXFLAG_PROJECTED = 0x1000,  // three-dimensional; only for generated coordinates
    GR_TEXFLAG_ANISOTROPIC = 0x2000,
    GR_TEXFLAG_BLURRED = 0x4000,  // half a level smaller
    GR_TEXFLAG_SHARP = 0x8000,    // half a level larger
    GR_TEXFLAG_MIP_NEAREST = 0x10000,
    GR_TEXFLAG_MIP_BLENDED = 0x20000,
    GR_TEXFLAG_OPAQUE = 0x40000,             // the layer's alpha doesn't make the material translucent
    GR_TEXFLAG_DEPTH_EQUAL = 0x80000,        // once a stage has it, all later ones of all later passes do
    GR_TEXFLAG_DXTL = 0x100000,              // blended over the constant colour by its own alpha
    GR_TEXFLAG_TEXTURE_IDENTITY = 0x200000,  // no texture, only the argument
    GR_TEXFLAG_WIREFRAME = 0x400000,         // a pass of its own
    // Set by the core.
    DDI_TEXFLAG_BUMP = 0x800000,
    DDI_TEXFLAG_PROCEDURAL_3D = 0x1000000,  // coordinates are generated
};

// Generated texture coordinates, in place of the number of a coordinate set.
enum EGrTexArray : int32_t {
    GR_TEXARRAY_POSITION = -1,  // in view space
    GR_TEXARRAY_NORMAL = -2,    // in view space
    GR_TEXARRAY_REFLECTION = -3,
    GR_TEXARRAY_NONE = 0x7FFFFFFF,
};

// Where a stage's operands come from: the new value first, then what lies below. Without a source an operand
// is the previous stage's result.
enum EDdiStageArgs : uint32_t {
    DDI_ARG_TEXTURE_COLOR = 0x1,
    DDI_ARG_TEXTURE_ALPHA = 0x2,
    DDI_ARG_CONSTANT_COLOR = 0x4,
    DDI_ARG_CONSTANT_ALPHA = 0x8,
    DDI_ARG_DIFFUSE_COLOR = 0x10,
    DDI_ARG_DIFFUSE_ALPHA = 0x20,
    DDI_ARG_INVERT_COLOR = 0x40,
    DDI_ARG_INVERT_ALPHA = 0x80,
    DDI_ARG_BELOW_CONSTANT_COLOR = 0x100,
    DDI_ARG_BELOW_CONSTANT_ALPHA = 0x200,
    DDI_ARG_BELOW_DIFFUSE_COLOR = 0x400,
    DDI_ARG_BELOW_DIFFUSE_ALPHA = 0x800,
    DDI_ARG_BELOW_INVERT_COLOR = 0x1000,
    DDI_ARG_BELOW_INVERT_ALPHA = 0x2000,
};

struct DdiStage {
    uint32_t args = 0;                    // EDdiStageArgs
    EGrTexOp colorOp = GR_TEXOP_LOAD;     // of the last record: how the pass meets the frame buffer
    EGrTexOp alphaOp = GR_TEXOPS;         // GR_TEXOPS marks the last record
    uint32_t texFlags = 0;                // EGrTexFlags
    int32_t texLayer = -1;                // among the material's textures; −1: none
    int32_t texArray = GR_TEXARRAY_NONE;  // coordinate set, or EGrTexArray
    int32_t texTransform = -1;            // slot of the model's texture transforms; −1: none
    // Only in the last record of a pass that programs draw.
    uint32_t pixelProgramId = DDI_INVALID_ID;
    uint32_t vertexProgramId = DDI_INVALID_ID;

    bool IsLast() const { return alphaOp == GR_TEXOPS; }
    bool operator==(const DdiStage&) const = default;
};
