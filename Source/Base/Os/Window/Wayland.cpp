#include "Base/Os/Window/Wayland.h"

#include <SDL2/SDL_syswm.h>
#include <wayland-egl.h>

void WaylandSurfaceClose::operator()(wl_egl_window* surface) const { wl_egl_window_destroy(surface); }

WaylandSurface WaylandCreateSurface(SDL_Window* window, Coord2u size) {
    SDL_SysWMinfo info;
    SDL_VERSION(&info.version);
    if (!SDL_GetWindowWMInfo(window, &info) || info.subsystem != SDL_SYSWM_WAYLAND) return nullptr;
    return WaylandSurface(
        wl_egl_window_create(info.info.wl.surface, static_cast<int>(size.x), static_cast<int>(size.y)));
}

void WaylandResizeSurface(const WaylandSurface& surface, Coord2u size) {
    if (surface)
        wl_egl_window_resize(surface.get(), static_cast<int>(size.x), static_cast<int>(size.y), 0, 0);
}
