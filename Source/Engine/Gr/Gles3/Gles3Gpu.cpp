#include "Engine/Gr/Gles3/Gles3Gpu.h"

#include <GLES2/gl2ext.h>

#include "Base/Rtl/Log.h"

constexpr uint32_t SCREEN_PIXEL_BYTES = 8;  // in the window and in the back buffer
constexpr uint32_t STAGE_ANISOTROPY = 4;

bool Gles3IsSoftware(std::string_view renderer) {
    constexpr std::string_view NAMES[] = {"llvmpipe", "softpipe", "SwiftShader", "Software Rasterizer"};
    return std::ranges::any_of(NAMES,
                               [&](std::string_view name) { return renderer.find(name) != name.npos; });
}

uint32_t Gles3GetMaxAnisotropy() {
    // In software its time has no bound: a single pixel of ground that is seen edge-on has taken minutes.
    if (Gles3IsSoftware(reinterpret_cast<const char*>(glGetString(GL_RENDERER)))) return 1;
    if (!Gles3HasExtension("GL_EXT_texture_filter_anisotropic")) return 1;
    GLfloat anisotropy = 1;
    glGetFloatv(GL_MAX_TEXTURE_MAX_ANISOTROPY_EXT, &anisotropy);
    return static_cast<uint32_t>(anisotropy);
}

bool Gles3LogError() {
    const GLenum error = glGetError();
    if (error) LogPrintfThrottled(LOG_ERROR, "OpenGL ES reports error 0x%x", error);
    return error;
}

CGles3Gpu::~CGles3Gpu() { Gles3LogError(); }

DrvLimits CGles3Gpu::GetLimits() {
    GLint size = 0;
    glGetIntegerv(GL_MAX_TEXTURE_SIZE, &size);
    return {.textureSize = static_cast<uint32_t>(size),
            .anisotropy = Gles3GetMaxAnisotropy(),
            .stageAnisotropy = STAGE_ANISOTROPY};
}

EDrvChange CGles3Gpu::SetBackBuffer(const DrvBackBuffer& backBuffer) {
    m_textures.TryAgain();
    const bool isThere = m_targets.SetBackBuffer(backBuffer.dims, backBuffer.GetSamples());
    return isThere ? DRV_CHANGE_DONE : DRV_CHANGE_FAILED;
}

EDdiResult CGles3Gpu::SetTarget(const DdiCmdSetTarget& target, Coord2u& dims) {
    const EDdiResult result = m_targets.SetTarget(target);
    dims = m_targets.GetTargetDims();
    return result;
}

void CGles3Gpu::SetViewport(const TRect<uint32_t>& rect) {
    m_viewport = rect;
    ApplyViewport();
}

void CGles3Gpu::ApplyViewport() const {
    const auto [x0, y0, x1, y1] = m_viewport;
    glViewport(static_cast<GLint>(x0), static_cast<GLint>(y0), static_cast<GLsizei>(x1 - x0),
               static_cast<GLsizei>(y1 - y0));
}

void CGles3Gpu::Clear(const DdiCmdClear& clear) {
    m_pipeline.GetState().PrepareClear();
    const auto channel = [&](int shift) { return static_cast<GLfloat>(clear.color >> shift & 0xFF) / 255; };
    glClearColor(channel(16), channel(8), channel(0), channel(24));
    const GLbitfield buffers = (clear.flags & GR_CLEAR_COLOR ? GL_COLOR_BUFFER_BIT : 0u) |
                               (clear.flags & GR_CLEAR_DEPTH ? GL_DEPTH_BUFFER_BIT : 0u) |
                               (clear.flags & GR_CLEAR_STENCIL ? GL_STENCIL_BUFFER_BIT : 0u);
    const Coord2u dims = m_targets.GetTargetDims();
    if (m_viewport == TRect<uint32_t>{0, 0, dims.x, dims.y}) return glClear(buffers);
    // Only what can be drawn on.
    const auto [x0, y0, x1, y1] = m_viewport;
    glEnable(GL_SCISSOR_TEST);
    glScissor(static_cast<GLint>(x0), static_cast<GLint>(y0), static_cast<GLsizei>(x1 - x0),
              static_cast<GLsizei>(y1 - y0));
    glClear(buffers);
    glDisable(GL_SCISSOR_TEST);
}

EDdiResult CGles3Gpu::ReadBack(const ImgView& dest) {
    m_targets.ReadBack(dest);
    return DDI_RESULT_OK;
}

bool CGles3Gpu::Present(const DrvPresent& present) {
    const Coord2u dims = m_targets.GetBackBufferDims();
    DrvCountMemory(m_textures.EndFrame(), uint64_t{dims.x} * dims.y * SCREEN_PIXEL_BYTES);
    // An error stays until somebody asks.
    constexpr uint32_t ERROR_CHECK_FRAMES = 32;
    if (!(++m_frame % ERROR_CHECK_FRAMES)) Gles3LogError();
    if (!present.isShown) {
        // As showing it would. Or frames pile up in the driver, with every texture and buffer that they use,
        // until one has to wait for all of them.
        glFinish();
        return true;
    }
    m_presenter.Show(m_targets, m_context->GetSurfaceDims(), present.gamma);
    if (present.gamma != 1) {
        m_pipeline.GetState().Reset();
        m_buffers.ForgetBinding();
        ApplyViewport();
    }
    return m_context->Swap(present.waitsForScreen);
}
