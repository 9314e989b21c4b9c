#include "Base/Os/Window/Monitor.h"

#include <SDL2/SDL_video.h>

#include <algorithm>

#include "Base/Os/Window/Desktop.h"
#include "Base/Rtl/Math.h"

namespace {

RectI ToRect(const SDL_Rect& rect) { return {rect.x, rect.y, rect.x + rect.w, rect.y + rect.h}; }

int64_t GetDistance(const RectI& a, const RectI& b) {
    const int64_t x = std::max({0, a.x0 - b.x1, b.x0 - a.x1});
    const int64_t y = std::max({0, a.y0 - b.y1, b.y0 - a.y1});
    return x * x + y * y;
}

}  // namespace

TArray<WindowMonitor> WindowGetMonitors() {
    TArray<WindowMonitor> monitors;
    if (!CDesktop::Open()) return monitors;
    for (int i = 0; i < SDL_GetNumVideoDisplays(); ++i) {
        SDL_Rect area = {}, workArea;
        SDL_DisplayMode mode = {};
        SDL_GetDisplayBounds(i, &area);
        // Nobody reserves room where no window manager runs.
        if (SDL_GetDisplayUsableBounds(i, &workArea) || SDL_RectEmpty(&workArea)) workArea = area;
        SDL_GetDesktopDisplayMode(i, &mode);
        const char* name = SDL_GetDisplayName(i);
        monitors.Add(
            {name ? name : "", ToRect(area), ToRect(workArea), static_cast<uint32_t>(mode.refresh_rate)});
    }
    return monitors;
}

TArray<WindowDisplayMode> WindowGetDisplayModes(uint32_t monitor) {
    TArray<WindowDisplayMode> modes;
    if (!CDesktop::Open()) return modes;
    const auto index = static_cast<int>(monitor);
    for (int i = 0; i < SDL_GetNumDisplayModes(index); ++i) {
        SDL_DisplayMode mode;
        if (SDL_GetDisplayMode(index, i, &mode)) continue;
        modes.Add({{static_cast<uint32_t>(mode.w), static_cast<uint32_t>(mode.h)},
                   SDL_BITSPERPIXEL(mode.format),
                   static_cast<uint32_t>(mode.refresh_rate)});
    }
    return modes;
}

uint32_t MonitorFind(const TArray<WindowMonitor>& monitors, const RectI& rect) {
    uint32_t best = 0;
    const auto shown = [&](uint32_t i) {
        const RectI part = MathRectIntersect(monitors[i].area, rect);
        return MathRectIsEmpty(part) ? 0 : int64_t{part.Width()} * part.Height();
    };
    for (uint32_t i = 1; i < monitors.Count(); ++i) {
        const bool more = shown(i) > shown(best);
        const bool nearer = GetDistance(monitors[i].area, rect) < GetDistance(monitors[best].area, rect);
        if (more || (!shown(best) && nearer)) best = i;
    }
    return best;
}
