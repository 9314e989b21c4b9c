// A cache of the GPU's states, so that none is sent twice. Everything in this driver that changes one of
// these goes through here.
//
// Pictures stand in memory as they come from files, with the top row first. Vertex programs turn their
// positions over for that (see Glsl.h), so render targets are textures like any other, reading back needs no
// turning, and viewports count rows from the top. The back buffer is a framebuffer of the driver's own, which
// shares its depth buffer with render targets that aren't larger; presenting turns the finished picture over.
#pragma once

#include <GLES3/gl3.h>

#include "Engine/Gr/Driver/DrvPipeline.h"

class CGles3State {
public:
    // For the current context, whatever states it has.
    CGles3State() { Reset(); }
    // Somebody has changed states without asking: sends all of them.
    void Reset();

    void SetPassStates(const DrvPassStates& states);
    void SetDepthStates(const DrvDepthStates& states);
    void SetColorWrites(uint32_t mask);  // bits 0 to 3: red, green, blue, alpha
    void SetProgram(GLuint program);

    // Clearing obeys what drawing has switched off. Call this first.
    void PrepareClear();

private:
    void SetBlend(const DrvPassStates& states);
    void SetCull(uint32_t cull);
    void SetStencil(const DrvPassStates& states);

    DrvPassStates m_pass;
    DrvDepthStates m_depth;
    uint32_t m_colorWrites;
    GLuint m_program;
    bool m_hasMarks = false;  // in a stencil buffer, since the context was made
};
