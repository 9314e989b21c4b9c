// Render targets (FBOs): the back buffer, which is a framebuffer of our own with its first row on top, or a
// texture.
#pragma once

#include "Engine/Gr/Ddi/DdiDriver.h"
#include "Engine/Gr/Gles3/Gles3Textures.h"

class CGles3Targets {
public:
    explicit CGles3Targets(CGles3Textures& textures);
    ~CGles3Targets();
    CGles3Targets(const CGles3Targets&) = delete;
    CGles3Targets& operator=(const CGles3Targets&) = delete;

    bool SetBackBuffer(Coord2u dims, uint32_t samples);
    EDdiResult SetTarget(const DdiCmdSetTarget& target);
    Coord2u GetTargetDims() const { return m_targetDims; }

    EDdiResult CopyBackBuffer(uint32_t textureId);
    void ReadBack(const ImgView& dest);
    // The finished picture, without multisampling: a framebuffer to read from …
    GLuint ResolveBackBuffer();
    // … and its texture, in the work unit.
    void BindResolved();
    Coord2u GetBackBufferDims() const { return m_backDims; }
    void BindTarget() { glBindFramebuffer(GL_FRAMEBUFFER, m_target); }

private:
    struct Buffers {
        GLuint framebuffer = 0;
        GLuint color = 0;  // a texture, or with several samples a renderbuffer
        GLuint depth = 0;  // a renderbuffer
    };

    void Free(Buffers& buffers, bool isColorTexture);
    GLuint GetDepth(Coord2u dims);

    CGles3Textures& m_textures;
    Buffers m_back, m_resolved;
    Coord2u m_backDims{};
    uint32_t m_samples = 1;

    GLuint m_copyFramebuffer = 0;
    GLuint m_textureFramebuffer = 0;
    GLuint m_largeDepth = 0;  // for textures that the back buffer's depth doesn't fit
    Coord2u m_largeDepthDims{};

    GLuint m_target = 0;  // the current framebuffer
    Coord2u m_targetDims{};
    uint32_t m_targetTextureId = DDI_INVALID_ID;
};
