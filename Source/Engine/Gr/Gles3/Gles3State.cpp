#include "Engine/Gr/Gles3/Gles3State.h"

#include <GLES3/gl31.h>

#include <utility>

#include "Base/Rtl/Log.h"

namespace {

void Enable(GLenum capability, bool isOn) { isOn ? glEnable(capability) : glDisable(capability); }

GLenum GetBlendFactor(uint32_t blend) {
    switch (blend) {
        case DRV_BLEND_ZERO: return GL_ZERO;
        case DRV_BLEND_ONE: return GL_ONE;
        case DRV_BLEND_SOURCE_COLOR: return GL_SRC_COLOR;
        case DRV_BLEND_INVERSE_SOURCE_COLOR: return GL_ONE_MINUS_SRC_COLOR;
        case DRV_BLEND_SOURCE_ALPHA: return GL_SRC_ALPHA;
        case DRV_BLEND_INVERSE_SOURCE_ALPHA: return GL_ONE_MINUS_SRC_ALPHA;
        case DRV_BLEND_DEST_ALPHA: return GL_DST_ALPHA;
        case DRV_BLEND_INVERSE_DEST_ALPHA: return GL_ONE_MINUS_DST_ALPHA;
        case DRV_BLEND_DEST_COLOR: return GL_DST_COLOR;
        case DRV_BLEND_INVERSE_DEST_COLOR: return GL_ONE_MINUS_DST_COLOR;
        case DRV_BLEND_SOURCE_ALPHA_SATURATE: return GL_SRC_ALPHA_SATURATE;
    }
    LogPrintfThrottled(LOG_DEBUG, "unsupported DX blend mode 0x%x, using GL_ONE", blend);
    return GL_ONE;
}

GLenum GetCompare(uint32_t compare) {
    switch (compare) {
        case SHADER_COMPARE_NEVER: return GL_NEVER;
        case SHADER_COMPARE_LESS: return GL_LESS;
        case SHADER_COMPARE_EQUAL: return GL_EQUAL;
        case SHADER_COMPARE_LESS_EQUAL: return GL_LEQUAL;
        case SHADER_COMPARE_GREATER: return GL_GREATER;
        case SHADER_COMPARE_NOT_EQUAL: return GL_NOTEQUAL;
        case SHADER_COMPARE_GREATER_EQUAL: return GL_GEQUAL;
        case SHADER_COMPARE_ALWAYS: return GL_ALWAYS;
    }
    LogPrintfThrottled(LOG_DEBUG, "unsupported DX comparison function 0x%x, using GL_ALWAYS", compare);
    return GL_ALWAYS;
}

GLenum GetStencilOp(uint32_t op) {
    switch (op) {
        case DRV_STENCIL_KEEP: return GL_KEEP;
        case DRV_STENCIL_ZERO: return GL_ZERO;
        case DRV_STENCIL_REPLACE: return GL_REPLACE;
        case DRV_STENCIL_INCREMENT: return GL_INCR;
        case DRV_STENCIL_DECREMENT: return GL_DECR;
        case DRV_STENCIL_INVERT: return GL_INVERT;
        case DRV_STENCIL_INCREMENT_WRAP: return GL_INCR_WRAP;
        case DRV_STENCIL_DECREMENT_WRAP: return GL_DECR_WRAP;
    }
    LogPrintfThrottled(LOG_DEBUG, "unsupported DX stencil operation 0x%x, using GL_KEEP", op);
    return GL_KEEP;
}

}  // namespace

void CGles3State::Reset() {
    glDisable(GL_SCISSOR_TEST);
    glFrontFace(GL_CCW);

    m_pass = {};
    SetBlend(m_pass);
    SetCull(m_pass.cull);
    SetStencil(m_pass);

    m_depth = {};
    glEnable(GL_DEPTH_TEST);
    glDepthMask(GL_TRUE);
    glDepthFunc(GL_LEQUAL);
    glDepthRangef(0, 1);

    m_colorWrites = 15;
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    m_program = 0;
    glUseProgram(0);  // or it would come before the pipeline
    glBindProgramPipeline(0);
}

void CGles3State::SetPassStates(const DrvPassStates& states) {
    if (states == m_pass) return;
    if (states.blend != m_pass.blend || states.sourceBlend != m_pass.sourceBlend ||
        states.destBlend != m_pass.destBlend)
        SetBlend(states);
    if (states.cull != m_pass.cull) SetCull(states.cull);
    if (states.stencilPass != m_pass.stencilPass || states.stencilCompare != m_pass.stencilCompare)
        SetStencil(states);
    m_pass = states;
}

void CGles3State::SetBlend(const DrvPassStates& states) {
    Enable(GL_BLEND, states.blend);
    glBlendFunc(GetBlendFactor(states.sourceBlend), GetBlendFactor(states.destBlend));
}

void CGles3State::SetCull(uint32_t cull) {
    Enable(GL_CULL_FACE, cull != DRV_CULL_NONE);
    if (cull != DRV_CULL_NONE) glCullFace(cull == DRV_CULL_FRONT ? GL_FRONT : GL_BACK);
}

// Most passes only erase marks. As long as nobody has made any, drawing is much faster without the test.
void CGles3State::SetStencil(const DrvPassStates& states) {
    const bool marksOrTests =
        states.stencilPass > DRV_STENCIL_REPLACE || states.stencilCompare != SHADER_COMPARE_ALWAYS;
    if (marksOrTests && !std::exchange(m_hasMarks, true)) glClear(GL_STENCIL_BUFFER_BIT);
    Enable(GL_STENCIL_TEST, m_hasMarks);
    glStencilOp(GL_KEEP, GL_KEEP, GetStencilOp(states.stencilPass));
    glStencilFunc(GetCompare(states.stencilCompare), 0, ~0u);
}

void CGles3State::SetDepthStates(const DrvDepthStates& states) {
    if (states == m_depth) return;
    if (states.tests != m_depth.tests) Enable(GL_DEPTH_TEST, states.tests);
    if (states.writes != m_depth.writes) glDepthMask(states.writes);
    if (states.compare != m_depth.compare) glDepthFunc(GetCompare(states.compare));
    // A polygon offset wouldn't move lines.
    if (states.bias != m_depth.bias) glDepthRangef(0, 1 + states.bias);
    m_depth = states;
}

void CGles3State::SetColorWrites(uint32_t mask) {
    if (mask == m_colorWrites) return;
    glColorMask(mask & 1, mask >> 1 & 1, mask >> 2 & 1, mask >> 3 & 1);
    m_colorWrites = mask;
}

void CGles3State::SetProgram(GLuint program) {
    if (program == m_program) return;
    glBindProgramPipeline(program);
    m_program = program;
}

void CGles3State::PrepareClear() {
    SetColorWrites(15);
    DrvDepthStates depth = m_depth;
    depth.writes = true;
    SetDepthStates(depth);
}
