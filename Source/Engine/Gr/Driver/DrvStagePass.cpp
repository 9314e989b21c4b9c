#include "Engine/Gr/Driver/DrvStagePass.h"

#include <algorithm>

#include "Engine/Gr/Ddi/DdiShader.h"

namespace {

// How a stage combines its arguments, for each EGrTexOp.
struct StageOp {
    EShaderStageOp op = SHADER_STAGE_DISABLE;  // disabled ones only work between a pass and the frame buffer
    bool swaps = false;                        // the first argument is what lies below
    bool complements = false;                  // takes 1 − S, so that inverting S means taking it as it is
};
constexpr StageOp STAGE_OPS[GR_TEXOPS] = {
    {SHADER_STAGE_SELECT_1},                           // GR_TEXOP_LOAD
    {},                                                // GR_TEXOP_ALPHA_TEST
    {},                                                // GR_TEXOP_ALPHA_TEST_LOW
    {SHADER_STAGE_ADD},                                // GR_TEXOP_ADD
    {},                                                // GR_TEXOP_ADD_ALPHA
    {SHADER_STAGE_MODULATE_ALPHA_ADD_COLOR},           // GR_TEXOP_ADD_DEST_ALPHA
    {SHADER_STAGE_ADD_SMOOTH},                         // GR_TEXOP_ADD_SMOOTH
    {SHADER_STAGE_BLEND_TEXTURE_ALPHA},                // GR_TEXOP_BLEND
    {},                                                // GR_TEXOP_BLEND_INVERSE
    {},                                                // GR_TEXOP_BLEND_COLOR
    {},                                                // GR_TEXOP_BLEND_COLOR_INVERSE
    {SHADER_STAGE_BLEND_TEXTURE_ALPHA_PREMULTIPLIED},  // GR_TEXOP_PREMULTIPLIED
    {},                                                // GR_TEXOP_ADD_INVERSE_ALPHA
    {SHADER_STAGE_MODULATE},                           // GR_TEXOP_MODULATE
    {SHADER_STAGE_MODULATE_2X},                        // GR_TEXOP_MODULATE_2X
    {SHADER_STAGE_MODULATE, false, true},              // GR_TEXOP_DARKEN
    {SHADER_STAGE_SELECT_2},                           // GR_TEXOP_KEEP
    {},                                                // GR_TEXOP_ALPHA_TEST_LOW_REVERSED
    {},                                                // GR_TEXOP_ALPHA_TEST_REVERSED
    {SHADER_STAGE_MODULATE_ALPHA_ADD_COLOR, true},     // GR_TEXOP_ADD_DEST_ALPHA_REVERSED
    {},                                                // GR_TEXOP_ADD_ALPHA_REVERSED
    {SHADER_STAGE_BLEND_CURRENT_ALPHA},                // GR_TEXOP_BLEND_INVERSE_REVERSED
    {SHADER_STAGE_BLEND_CURRENT_ALPHA, true},          // GR_TEXOP_BLEND_REVERSED
    {SHADER_STAGE_BUMP},                               // GR_TEXOP_BUMP
};

// How a pass meets the frame buffer, for each EGrTexOp.
struct FrameOp {
    EDrvBlend source, dest;
    bool testsAlpha = false;
    uint32_t hazeFlag = 0;  // EDrvPassFlags
};
constexpr FrameOp FRAME_OPS[GR_TEXOPS] = {
    {DRV_BLEND_ONE, DRV_BLEND_ZERO},
    {DRV_BLEND_ONE, DRV_BLEND_ZERO, true},
    {DRV_BLEND_ONE, DRV_BLEND_ZERO, true},
    {DRV_BLEND_ONE, DRV_BLEND_ONE, false, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_SOURCE_ALPHA, DRV_BLEND_ONE, true, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_ONE, DRV_BLEND_SOURCE_ALPHA, true, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_ONE, DRV_BLEND_INVERSE_SOURCE_COLOR, false, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_SOURCE_ALPHA, DRV_BLEND_INVERSE_SOURCE_ALPHA, true},
    {DRV_BLEND_INVERSE_SOURCE_ALPHA, DRV_BLEND_SOURCE_ALPHA, true},
    {DRV_BLEND_SOURCE_COLOR, DRV_BLEND_INVERSE_SOURCE_COLOR, false, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_INVERSE_SOURCE_COLOR, DRV_BLEND_SOURCE_COLOR, false, DRV_PASS_HAZE_WHITE},
    {DRV_BLEND_ONE, DRV_BLEND_INVERSE_SOURCE_ALPHA, false, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_INVERSE_SOURCE_ALPHA, DRV_BLEND_ONE, true, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_DEST_COLOR, DRV_BLEND_ZERO, false, DRV_PASS_HAZE_WHITE},
    {DRV_BLEND_DEST_COLOR, DRV_BLEND_SOURCE_COLOR, false, DRV_PASS_HAZE_GRAY},
    {DRV_BLEND_ZERO, DRV_BLEND_INVERSE_SOURCE_COLOR, false, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_ZERO, DRV_BLEND_ONE},
    {DRV_BLEND_ONE, DRV_BLEND_ZERO, true},
    {DRV_BLEND_ONE, DRV_BLEND_ZERO, true},
    {DRV_BLEND_SOURCE_ALPHA, DRV_BLEND_ONE, true, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_ONE, DRV_BLEND_SOURCE_ALPHA, true, DRV_PASS_HAZE_BLACK},
    {DRV_BLEND_SOURCE_ALPHA, DRV_BLEND_INVERSE_SOURCE_ALPHA, true},
    {DRV_BLEND_INVERSE_SOURCE_ALPHA, DRV_BLEND_SOURCE_ALPHA, true},
    {DRV_BLEND_ZERO, DRV_BLEND_ZERO},
};

// The alpha arguments' bits stand one above those of the colour.
uint8_t GetFirstArg(uint32_t args, bool complements) {
    const uint8_t arg = args & DDI_ARG_TEXTURE_COLOR    ? SHADER_ARG_TEXTURE
                        : args & DDI_ARG_DIFFUSE_COLOR  ? SHADER_ARG_DIFFUSE
                        : args & DDI_ARG_CONSTANT_COLOR ? SHADER_ARG_FACTOR
                                                        : SHADER_ARG_CURRENT;
    const bool inverts = args & DDI_ARG_INVERT_COLOR;
    return inverts != complements ? arg | SHADER_ARG_COMPLEMENT : arg;
}
uint8_t GetSecondArg(uint32_t args) {
    const uint8_t arg = args & DDI_ARG_BELOW_DIFFUSE_COLOR    ? SHADER_ARG_DIFFUSE
                        : args & DDI_ARG_BELOW_CONSTANT_COLOR ? SHADER_ARG_FACTOR
                                                              : SHADER_ARG_CURRENT;
    return args & DDI_ARG_BELOW_INVERT_COLOR ? arg | SHADER_ARG_COMPLEMENT : arg;
}
void SetOp(EGrTexOp texOp, uint32_t args, EShaderStageOp& op, uint8_t (&stageArgs)[2]) {
    const StageOp& row = STAGE_OPS[texOp];
    op = row.op;
    stageArgs[row.swaps] = GetFirstArg(args, row.complements);
    stageArgs[!row.swaps] = GetSecondArg(args);
}

uint32_t GetCoord(const DdiStage& stage) {
    if (stage.texLayer < 0) return SHADER_TEXGEN_NONE;
    uint32_t coord = 0;
    switch (stage.texArray) {
        case GR_TEXARRAY_POSITION: coord = SHADER_TEXGEN_POSITION | SHADER_TEXGEN_VIEW; break;
        case GR_TEXARRAY_NORMAL: coord = SHADER_TEXGEN_NORMAL | SHADER_TEXGEN_VIEW; break;
        case GR_TEXARRAY_REFLECTION:
            coord = SHADER_TEXGEN_EYE | SHADER_TEXGEN_VIEW | SHADER_TEXGEN_REFLECT;
            break;
        default:
            ASSERT(stage.texArray >= 0 && stage.texArray < 8);
            coord = static_cast<uint32_t>(stage.texArray);
    }
    if (stage.texFlags & GR_TEXFLAG_PROJECTED) {
        ASSERT(stage.texFlags & DDI_TEXFLAG_PROCEDURAL_3D);
        ASSERT(stage.texArray < 0);
        coord |= SHADER_TEXGEN_OUT_XYZW;
    }
    if (stage.texTransform >= 0)
        coord |=
            stage.texFlags & DDI_TEXFLAG_PROCEDURAL_3D ? SHADER_TEXGEN_MATRIX_3D : SHADER_TEXGEN_MATRIX_2D;
    // Cube maps need all three.
    if (stage.texArray < 0) coord |= SHADER_TEXGEN_OUT_XYZ;
    return coord;
}

bool IsBump(const DdiStage& stage) {
    return stage.colorOp == GR_TEXOP_BUMP || stage.alphaOp == GR_TEXOP_BUMP;
}

DrvSamplerStates GetSampler(const DdiStage& stage, const DrvDevice& device) {
    DrvSamplerStates states{.magFilter = DRV_FILTER_LINEAR, .minFilter = DRV_FILTER_LINEAR};
    const bool wantsBest = device.hasBestFilter || stage.texFlags & GR_TEXFLAG_ANISOTROPIC;
    if (wantsBest && device.limits.anisotropy >= 4 && !IsBump(stage)) {
        states.minFilter = DRV_FILTER_ANISOTROPIC;
        states.maxAnisotropy = std::min(device.limits.anisotropy, device.limits.stageAnisotropy);
    }
    const bool blendsMips =
        device.blendsMips || device.hasBestFilter || stage.texFlags & GR_TEXFLAG_MIP_BLENDED;
    states.mipFilter =
        blendsMips && !(stage.texFlags & GR_TEXFLAG_MIP_NEAREST) ? DRV_FILTER_LINEAR : DRV_FILTER_POINT;
    if (stage.texFlags & GR_TEXFLAG_SHARP)
        states.mipBias = -0.5f;
    else if (stage.texFlags & GR_TEXFLAG_BLURRED)
        states.mipBias = 0.5f;
    if (stage.texLayer >= 0 && stage.texFlags & GR_TEXFLAG_CLAMP_U) states.addressU = DRV_ADDRESS_CLAMP;
    if (stage.texLayer >= 0 && stage.texFlags & GR_TEXFLAG_CLAMP_V) states.addressV = DRV_ADDRESS_CLAMP;
    return states;
}

void SetAlphaTest(EGrTexOp frameOp, bool isHigh, DrvPassStates& states) {
    // Any alpha passes there.
    if (frameOp == GR_TEXOP_ADD_DEST_ALPHA) return;
    states.alphaTest = 1;
    states.alphaReference = isHigh                                                                 ? 0xC0
                            : frameOp == GR_TEXOP_ALPHA_TEST || frameOp == GR_TEXOP_ALPHA_TEST_LOW ? 0x80
                                                                                                   : 1;
    states.alphaCompare = SHADER_COMPARE_GREATER_EQUAL;
    if (frameOp == GR_TEXOP_ALPHA_TEST_LOW || frameOp == GR_TEXOP_BLEND_INVERSE) {
        states.alphaReference = 0xFF - states.alphaReference;
        states.alphaCompare = SHADER_COMPARE_LESS_EQUAL;
    }
}

DrvPassStates GetStates(const DdiStage& last, uint32_t shaderFlags, bool isAlphaHigh) {
    DrvPassStates states;
    const FrameOp& frameOp = FRAME_OPS[last.colorOp];
    if (last.colorOp != GR_TEXOP_LOAD) {
        states.blend = 1;
        states.sourceBlend = frameOp.source;
        states.destBlend = frameOp.dest;
        if (frameOp.testsAlpha) SetAlphaTest(last.colorOp, isAlphaHigh, states);
    }
    states.cull = shaderFlags & DDI_SHADER_CULL_BACK    ? DRV_CULL_BACK
                  : shaderFlags & DDI_SHADER_CULL_FRONT ? DRV_CULL_FRONT
                                                        : DRV_CULL_NONE;
    if (shaderFlags & DDI_SHADER_STENCIL_INCREMENT)
        states.stencilPass = DRV_STENCIL_INCREMENT;
    else if (shaderFlags & DDI_SHADER_STENCIL_DECREMENT)
        states.stencilPass = DRV_STENCIL_DECREMENT;
    else if (shaderFlags & DDI_SHADER_STENCIL_TEST)
        states.stencilCompare = SHADER_COMPARE_LESS;
    else
        states.stencilPass = DRV_STENCIL_REPLACE;
    if (last.texFlags & GR_TEXFLAG_WIREFRAME) states.fill = DRV_FILL_WIREFRAME;
    return states;
}

}  // namespace

std::optional<DrvPass> DrvMakeStagePass(std::span<const DdiStage> stages, uint32_t passIndex,
                                        uint32_t shaderFlags, const DrvDevice& device) {
    ASSERT(stages.size() >= 2 && stages.size() - 1 <= SHADER_TEXTURES_MAX && stages.back().IsLast());
    const DdiStage& last = stages.back();
    // No driver has GR_CAPS_PROGRAMS, which such a pass needs.
    if (last.pixelProgramId != DDI_INVALID_ID || last.vertexProgramId != DDI_INVALID_ID) return {};
    if (stages.size() - 1 > device.limits.stageCount) return {};

    DrvPass pass;
    pass.flags = FRAME_OPS[last.colorOp].hazeFlag;
    if (passIndex && shaderFlags & (DDI_SHADER_WIREFRAME | DDI_SHADER_TRANSLUCENT))
        pass.flags |= DRV_PASS_DEPTH_LESS_EQUAL;
    if (shaderFlags & (DDI_SHADER_STENCIL_INCREMENT | DDI_SHADER_STENCIL_DECREMENT | DDI_SHADER_NO_COLOR))
        pass.flags |= DRV_PASS_NO_COLOR;
    else if (shaderFlags & DDI_SHADER_ALPHA_ONLY)
        pass.flags |= DRV_PASS_ALPHA_ONLY;

    bool isAlphaHigh = false;
    for (const DdiStage& stage : stages.first(stages.size() - 1)) {
        ASSERT(stage.colorOp < GR_TEXOPS && stage.alphaOp < GR_TEXOPS);
        if (IsBump(stage) && !device.limits.hasBumpStages) return {};
        ShaderStage made;
        SetOp(stage.colorOp, stage.args, made.colorOp, made.colorArgs);
        // The arguments only count for the alpha where it changes.
        SetOp(stage.alphaOp, stage.alphaOp == GR_TEXOP_KEEP ? 0 : stage.args >> 1, made.alphaOp,
              made.alphaArgs);
        if (made.colorOp == SHADER_STAGE_DISABLE || made.alphaOp == SHADER_STAGE_DISABLE) return {};
        if (stage.alphaOp != GR_TEXOP_KEEP) isAlphaHigh = stage.texFlags & GR_TEXFLAG_OPAQUE;
        pass.stages.Add(made);

        constexpr uint32_t diffuseArgs = DDI_ARG_DIFFUSE_COLOR | DDI_ARG_DIFFUSE_ALPHA |
                                         DDI_ARG_BELOW_DIFFUSE_COLOR | DDI_ARG_BELOW_DIFFUSE_ALPHA;
        constexpr uint32_t diffuseFlags = GR_TEXFLAG_DIFFUSE_COLOR | GR_TEXFLAG_DIFFUSE_ALPHA;
        if (stage.args & diffuseArgs || stage.texFlags & diffuseFlags)
            pass.vertexFlags |= SHADER_VERTEX_DIFFUSE;
        if (stage.texLayer >= 0 && stage.texFlags & GR_TEXFLAG_DEPTH_EQUAL)
            pass.flags &= ~DRV_PASS_DEPTH_LESS_EQUAL;

        const uint32_t index = pass.textureCount++;
        pass.textures[index] = {stage.texLayer, GetSampler(stage, device)};
        pass.coords[index] = GetCoord(stage);
        pass.transforms[index] = DRV_TRANSFORM_NONE;
        if (stage.texTransform >= 0) {
            pass.transforms[index] = static_cast<uint32_t>(stage.texTransform);
            if (stage.texFlags & DDI_TEXFLAG_BUMP) pass.transforms[index] |= DRV_TRANSFORM_BUMP;
        }
    }
    pass.coordCount = pass.textureCount;
    pass.states = GetStates(last, shaderFlags, isAlphaHigh);
    return pass;
}
