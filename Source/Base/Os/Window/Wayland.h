// What EGL draws in on a Wayland desktop: SDL would draw in its own itself.
#pragma once

#include <memory>

#include "Base/Rtl/Coord.h"

struct SDL_Window;
struct wl_egl_window;

struct WaylandSurfaceClose {
    void operator()(wl_egl_window* surface) const;
};
using WaylandSurface = std::unique_ptr<wl_egl_window, WaylandSurfaceClose>;

// Null on other desktops.
WaylandSurface WaylandCreateSurface(SDL_Window* window, Coord2u size);
void WaylandResizeSurface(const WaylandSurface& surface, Coord2u size);
