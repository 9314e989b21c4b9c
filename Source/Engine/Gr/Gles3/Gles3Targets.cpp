#include "Engine/Gr/Gles3/Gles3Targets.h"

#include <algorithm>

#include "Base/Rtl/Log.h"
#include "Engine/Gr/Gles3/Gles3Gpu.h"

namespace {

// Without alpha, so that what is drawn can't make the window transparent.
constexpr GLenum BACK_FORMAT = GL_RGB8;

GLuint CreateRenderbuffer(GLenum format, Coord2u dims, uint32_t samples) {
    GLuint name;
    glGenRenderbuffers(1, &name);
    glBindRenderbuffer(GL_RENDERBUFFER, name);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? static_cast<GLsizei>(samples) : 0, format,
                                     static_cast<GLsizei>(dims.x), static_cast<GLsizei>(dims.y));
    return name;
}

GLuint CreateTexture(Coord2u dims) {
    GLuint name;
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    glTexStorage2D(GL_TEXTURE_2D, 1, BACK_FORMAT, static_cast<GLsizei>(dims.x), static_cast<GLsizei>(dims.y));
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    return name;
}

bool IsComplete() { return glCheckFramebufferStatus(GL_FRAMEBUFFER) == GL_FRAMEBUFFER_COMPLETE; }

void Blit(GLuint from, GLuint to, Coord2u dims) {
    const auto width = static_cast<GLint>(dims.x), height = static_cast<GLint>(dims.y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
    glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace

CGles3Targets::CGles3Targets(CGles3Textures& textures) : m_textures(textures) {
    glGenFramebuffers(1, &m_textureFramebuffer);
    glGenFramebuffers(1, &m_copyFramebuffer);
}

CGles3Targets::~CGles3Targets() {
    Free(m_back, m_samples <= 1);
    Free(m_resolved, true);
    glDeleteRenderbuffers(1, &m_largeDepth);
    glDeleteFramebuffers(1, &m_textureFramebuffer);
    glDeleteFramebuffers(1, &m_copyFramebuffer);
}

void CGles3Targets::Free(Buffers& buffers, bool isColorTexture) {
    glDeleteFramebuffers(1, &buffers.framebuffer);
    isColorTexture ? glDeleteTextures(1, &buffers.color) : glDeleteRenderbuffers(1, &buffers.color);
    glDeleteRenderbuffers(1, &buffers.depth);
    buffers = {};
}

bool CGles3Targets::SetBackBuffer(Coord2u dims, uint32_t samples) {
    GLint maxSamples = 1;
    glGetIntegerv(GL_MAX_SAMPLES, &maxSamples);
    samples = std::clamp(samples, 1u, static_cast<uint32_t>(std::max(maxSamples, 1)));
    if (dims == m_backDims && samples == m_samples && m_back.framebuffer) return true;

    const bool isTarget = m_targetTextureId == DDI_INVALID_ID;
    Free(m_back, m_samples <= 1);
    Free(m_resolved, true);
    m_backDims = dims;
    m_samples = samples;
    while (Gles3LogError()) {
    }
    m_textures.SelectWorkUnit();

    glGenFramebuffers(1, &m_back.framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, m_back.framebuffer);
    if (samples > 1) {
        m_back.color = CreateRenderbuffer(BACK_FORMAT, dims, samples);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, m_back.color);
    } else {
        m_back.color = CreateTexture(dims);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_back.color, 0);
    }
    m_back.depth = CreateRenderbuffer(GL_DEPTH24_STENCIL8, dims, samples);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, m_back.depth);
    bool isThere = IsComplete();
    if (samples > 1) {
        glGenFramebuffers(1, &m_resolved.framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, m_resolved.framebuffer);
        m_resolved.color = CreateTexture(dims);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, m_resolved.color, 0);
        isThere = isThere && IsComplete();
    }
    if (isTarget) {
        m_target = m_back.framebuffer;
        m_targetDims = dims;
    }
    BindTarget();
    if (isThere && !glGetError()) return true;
    LogPrintf(LOG_ERROR, "There is no memory for a back buffer of %u x %u with %u samples", dims.x, dims.y,
              samples);
    if (samples > 1) return SetBackBuffer(dims, 1);
    m_backDims = {};  // so that the next call tries again
    return false;
}

// Textures share the back buffer's depth where it covers them.
GLuint CGles3Targets::GetDepth(Coord2u dims) {
    const auto covers = [&](Coord2u depth) { return depth.x >= dims.x && depth.y >= dims.y; };
    if (m_samples <= 1 && covers(m_backDims)) return m_back.depth;
    if (!covers(m_largeDepthDims)) {
        m_largeDepthDims = {std::max(dims.x, m_largeDepthDims.x), std::max(dims.y, m_largeDepthDims.y)};
        glDeleteRenderbuffers(1, &m_largeDepth);
        m_largeDepth = CreateRenderbuffer(GL_DEPTH24_STENCIL8, m_largeDepthDims, 1);
    }
    return m_largeDepth;
}

EDdiResult CGles3Targets::SetTarget(const DdiCmdSetTarget& target) {
    const bool isBack = target.textureId == DDI_INVALID_ID;
    if (isBack && target.depthTextureId == DDI_INVALID_ID) {
        m_target = m_back.framebuffer;
        m_targetDims = m_backDims;
        m_targetTextureId = DDI_INVALID_ID;
        BindTarget();
        return DDI_RESULT_OK;
    }

    // Looked up one after the other, since making one may move the other.
    GLuint depthTexture = 0;
    if (target.depthTextureId != DDI_INVALID_ID) {
        depthTexture = m_textures.Get(target.depthTextureId).name;
        if (!depthTexture) return DDI_RESULT_OUT_OF_MEMORY;
    }
    GLuint color = m_back.color;
    Coord2u dims = m_backDims;
    if (!isBack) {
        const Gles3Texture& texture = m_textures.Get(target.textureId);
        if (!texture.isRenderTarget || texture.target != GL_TEXTURE_2D) return DDI_RESULT_FAILED;
        if (!texture.name) return DDI_RESULT_OUT_OF_MEMORY;
        color = texture.name;
        dims = texture.dims;
    } else if (m_samples > 1) {
        return DDI_RESULT_FAILED;  // several samples can't share a texture's depth
    }

    glBindFramebuffer(GL_FRAMEBUFFER, m_textureFramebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, color, 0);
    if (depthTexture)
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_TEXTURE_2D, depthTexture, 0);
    else
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
                                  target.useDepth ? GetDepth(dims) : 0);
    if (!IsComplete()) {
        BindTarget();
        return DDI_RESULT_FAILED;
    }
    m_target = m_textureFramebuffer;
    m_targetDims = dims;
    m_targetTextureId = target.textureId;
    return DDI_RESULT_OK;
}

GLuint CGles3Targets::ResolveBackBuffer() {
    if (m_samples <= 1) return m_back.framebuffer;
    Blit(m_back.framebuffer, m_resolved.framebuffer, m_backDims);
    return m_resolved.framebuffer;
}

void CGles3Targets::BindResolved() {
    m_textures.SelectWorkUnit();
    glBindTexture(GL_TEXTURE_2D, m_samples > 1 ? m_resolved.color : m_back.color);
}

EDdiResult CGles3Targets::CopyBackBuffer(uint32_t textureId) {
    const Gles3Texture& texture = m_textures.Get(textureId);
    if (!texture.name || !texture.isRenderTarget || texture.dims != m_backDims) return DDI_RESULT_FAILED;
    const GLuint source = ResolveBackBuffer();
    // The back buffer may be drawn through the other one, with a texture's depth.
    glBindFramebuffer(GL_FRAMEBUFFER, m_copyFramebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.name, 0);
    Blit(source, m_copyFramebuffer, m_backDims);
    BindTarget();
    return DDI_RESULT_OK;
}

void CGles3Targets::ReadBack(const ImgView& dest) {
    const bool isBack = m_target == m_back.framebuffer;
    const auto width = static_cast<GLsizei>(m_targetDims.x), height = static_cast<GLsizei>(m_targetDims.y);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, isBack ? ResolveBackBuffer() : m_target);
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    if (!isBack && m_targetTextureId != DDI_INVALID_ID &&
        m_textures.Get(m_targetTextureId).format.source == GR_FORMAT_R32F) {
        TArray<Coord4f> pixels;
        pixels.SetCount(size_t{m_targetDims.x} * m_targetDims.y);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_FLOAT, pixels.data());
        CImage image(GR_FORMAT_R32F, m_targetDims, 1);
        auto* values = reinterpret_cast<float*>(image.GetBits().data());
        for (size_t i = 0; i < pixels.Count(); ++i) values[i] = pixels[i].x;
        DrvCopyPicture(dest, image);
    } else {
        CImage image(GR_FORMAT_ABGR8888, m_targetDims, 1);
        glReadPixels(0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, image.GetBits().data());
        DrvCopyPicture(dest, image);
    }
    BindTarget();
}
