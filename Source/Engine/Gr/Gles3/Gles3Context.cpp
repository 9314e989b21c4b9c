#include "Engine/Gr/Gles3/Gles3Context.h"

#include <EGL/eglext.h>

#include <cstring>
#include <map>

#include "Base/Rtl/Array.h"
#include "Base/Rtl/Log.h"
#include "Engine/Gr/Gles3/Gles3Format.h"

// Last, since its macros would break the headers above.
#include <X11/Xlib.h>

namespace {

CGles3Context* s_current;

// Displays are shared by all contexts that show on them, and must go before their window system does.
std::map<EGLDisplay, int>& GetDisplayUsers() {
    static auto& users = *new std::map<EGLDisplay, int>;
    return users;
}

EGLDisplay OpenDisplay(const WindowNative& native) {
    switch (native.system) {
        case WINDOW_SYSTEM_X11: return eglGetPlatformDisplay(EGL_PLATFORM_X11_KHR, native.display, nullptr);
        case WINDOW_SYSTEM_WAYLAND:
            return eglGetPlatformDisplay(EGL_PLATFORM_WAYLAND_KHR, native.display, nullptr);
        default: break;
    }
    const char* extensions = eglQueryString(EGL_NO_DISPLAY, EGL_EXTENSIONS);
    if (extensions && std::strstr(extensions, "EGL_MESA_platform_surfaceless"))
        return eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    return eglGetDisplay(EGL_DEFAULT_DISPLAY);
}

// Pictures are drawn into a framebuffer of our own, so the surface needs colours and nothing else.
EGLConfig ChooseConfig(EGLDisplay display, const WindowNative& native) {
    const EGLint attributes[] = {EGL_RENDERABLE_TYPE,
                                 EGL_OPENGL_ES3_BIT,
                                 EGL_SURFACE_TYPE,
                                 native.system == WINDOW_SYSTEM_NONE ? EGL_PBUFFER_BIT : EGL_WINDOW_BIT,
                                 EGL_RED_SIZE,
                                 8,
                                 EGL_GREEN_SIZE,
                                 8,
                                 EGL_BLUE_SIZE,
                                 8,
                                 EGL_NONE};
    EGLint count = 0;
    eglChooseConfig(display, attributes, nullptr, 0, &count);
    TArray<EGLConfig> configs;
    configs.SetCount(static_cast<size_t>(count));
    eglChooseConfig(display, attributes, configs.data(), count, &count);
    for (EGLConfig config : configs) {
        EGLint visual = 0;
        eglGetConfigAttrib(display, config, EGL_NATIVE_VISUAL_ID, &visual);
        if (!native.visual || static_cast<uint32_t>(visual) == native.visual) return config;
    }
    return nullptr;
}

bool Fail(const char* what) {
    LogPrintfThrottled(LOG_ERROR, "%s failed: 0x%x", what, eglGetError());
    return false;
}

}  // namespace

std::unique_ptr<CGles3Context> CGles3Context::Create(IWindow* window) {
    std::unique_ptr<CGles3Context> context(new CGles3Context);
    return context->Init(window) ? std::move(context) : nullptr;
}

bool CGles3Context::Init(IWindow* window) {
    const WindowNative native = window ? window->GetNative() : WindowNative{};
    if (native.system == WINDOW_SYSTEM_X11) m_x11 = native.display;
    m_display = OpenDisplay(native);
    if (m_display == EGL_NO_DISPLAY) return Fail("Opening an EGL display");
    ++GetDisplayUsers()[m_display];
    if (!eglInitialize(m_display, nullptr, nullptr)) return Fail("eglInitialize");
    eglBindAPI(EGL_OPENGL_ES_API);
    const EGLConfig config = ChooseConfig(m_display, native);
    if (!config) return Fail("eglChooseConfig");
    // Some drivers end the process when the GPU is reset, unless its program wants to know.
    const char* extensions = eglQueryString(m_display, EGL_EXTENSIONS);
    const bool tellsResets = extensions && std::strstr(extensions, "EGL_EXT_create_context_robustness");
    const EGLint attributes[] = {EGL_CONTEXT_CLIENT_VERSION, 3,
                                 tellsResets ? EGL_CONTEXT_OPENGL_RESET_NOTIFICATION_STRATEGY_EXT : EGL_NONE,
                                 EGL_LOSE_CONTEXT_ON_RESET_EXT, EGL_NONE};
    m_context = eglCreateContext(m_display, config, EGL_NO_CONTEXT, attributes);
    if (m_context == EGL_NO_CONTEXT) return Fail("eglCreateContext");

    if (native.system == WINDOW_SYSTEM_NONE) {
        constexpr EGLint tiny[] = {EGL_WIDTH, 1, EGL_HEIGHT, 1, EGL_NONE};
        m_surface = eglCreatePbufferSurface(m_display, config, tiny);
    } else {
        // An X11 window is passed by its address, a Wayland one by itself.
        void* handle = native.window;
        m_surface = eglCreatePlatformWindowSurface(
            m_display, config, native.system == WINDOW_SYSTEM_X11 ? &handle : handle, nullptr);
    }
    if (m_surface == EGL_NO_SURFACE) return Fail("Creating an EGL surface");
    if (!eglMakeCurrent(m_display, m_surface, m_surface, m_context)) return Fail("eglMakeCurrent");
    s_current = this;
    if (tellsResets)
        m_getResetStatus =
            reinterpret_cast<decltype(m_getResetStatus)>(eglGetProcAddress("glGetGraphicsResetStatusEXT"));
    if (Gles3HasExtension("GL_EXT_separate_shader_objects")) return true;
    LogPrintfThrottled(LOG_ERROR, "OpenGL ES can't build vertex and pixel programs by themselves");
    return false;
}

CGles3Context::~CGles3Context() {
    if (s_current == this) {
        eglMakeCurrent(m_display, EGL_NO_SURFACE, EGL_NO_SURFACE, EGL_NO_CONTEXT);
        s_current = nullptr;
    }
    if (m_surface != EGL_NO_SURFACE) eglDestroySurface(m_display, m_surface);
    if (m_context != EGL_NO_CONTEXT) eglDestroyContext(m_display, m_context);
    if (m_display != EGL_NO_DISPLAY && !--GetDisplayUsers()[m_display]) eglTerminate(m_display);
}

void CGles3Context::MakeCurrent() {
    if (s_current == this) return;
    if (!eglMakeCurrent(m_display, m_surface, m_surface, m_context)) Fail("eglMakeCurrent");
    s_current = this;
}

bool CGles3Context::Swap(bool waitsForScreen) {
    const int interval = waitsForScreen ? 1 : 0;
    if (interval != m_interval) eglSwapInterval(m_display, m_interval = interval);
    // Renderers without graphics hardware hang in a swap after the desktop's end. This notices it first, and
    // calls the window's lost handler.
    if (m_x11) XEventsQueued(static_cast<Display*>(m_x11), QueuedAfterReading);
    const bool isShown = eglSwapBuffers(m_display, m_surface);
    if (m_getResetStatus && m_getResetStatus()) {
        LogPrintfThrottled(LOG_ERROR, "The GPU was reset");
        return false;
    }
    if (isShown) return true;
    const EGLint error = eglGetError();
    LogPrintfThrottled(LOG_ERROR, "eglSwapBuffers failed: 0x%x", error);
    return error != EGL_CONTEXT_LOST;
}

Coord2u CGles3Context::GetSurfaceDims() const {
    EGLint width = 0, height = 0;
    eglQuerySurface(m_display, m_surface, EGL_WIDTH, &width);
    eglQuerySurface(m_display, m_surface, EGL_HEIGHT, &height);
    return {static_cast<uint32_t>(width), static_cast<uint32_t>(height)};
}
