// The machine's OpenGL ES: a context for each device, and the surface that it shows pictures on.
#pragma once

#include <EGL/egl.h>

#include <memory>

#include "Base/Os/Window/Window.h"

class CGles3Context {
public:
    // Null with the reason in the log. Without a window it has nothing to show pictures on.
    static std::unique_ptr<CGles3Context> Create(IWindow* window);
    ~CGles3Context();
    CGles3Context(const CGles3Context&) = delete;
    CGles3Context& operator=(const CGles3Context&) = delete;

    void MakeCurrent();
    // Shows what was drawn into framebuffer 0. False when the context is lost.
    bool Swap(bool waitsForScreen);
    Coord2u GetSurfaceDims() const;

private:
    CGles3Context() = default;
    bool Init(IWindow* window);

    EGLDisplay m_display = EGL_NO_DISPLAY;
    EGLContext m_context = EGL_NO_CONTEXT;
    EGLSurface m_surface = EGL_NO_SURFACE;
    int m_interval = -1;
    unsigned (*m_getResetStatus)() = nullptr;  // where the context tells
    void* m_x11 = nullptr;                     // the desktop's connection, where there is one of this kind
};
